/*
 * Fills a window with the player's achievements, taking records and points from the shared
 * Achievements object and texts and pictures from the table rows. Building the window wires its
 * buttons, fills in points and medal once, then picks the first page to show. Each page goes
 * through show, which empties the list and builds its rows anew. Rows, prizes and the medal open
 * boxes over the window, and what has been won can be shared in chat from there.
 */
#include "ui/honours/achievement_book.h"

#include <algorithm>
#include <array>
#include <functional>
#include <string>
#include <vector>

#include "app/chat/chat_mgr.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_box.h"
#include "app/display.h"
#include "app/records/own_union.h"
#include "app/views/goods.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/quests.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/scenery.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/achievement_ui.layout";
// What the second page and those after it show.
constexpr std::array categories = {4, 2, 3, 1, 5};
// The first page belongs to no category, so the five categories make six pages: tab 2 shows
// category 4, tab 6 category 5.
constexpr int pages = 1 + static_cast<int>(categories.size());

constexpr int to_world = 611400, to_union = 611401, is_shared = 679302, new_head = 611402,
              unlocked_by_it = 611403;
constexpr int points_so_far = 611417, points_to_next = 611418, rank_among_all = 611419;

Achievements& achievements() {
    return Achievements::getInstance();
}

std::string iconOf(const AchievementRow& row) {
    return "achievement/achieve_icon/" + std::string(row.image) + ".png";
}

// Into the world's chat, or the union's.
std::vector<ConfirmBox::Choice> waysToShare(const std::function<bool(ChatChannel)>& share) {
    // The choices are pressed long after this function has returned, so both lambdas keep their
    // own copy of share. The toast comes only when share reports success.
    const auto into = [share](ChatChannel channel) {
        return [share, channel] {
            if (share(channel)) toast(is_shared);
        };
    };
    std::vector<ConfirmBox::Choice> ways = {
        {std::string(getlang(to_world)), into(ChatChannel::world), ConfirmBox::green}};
    // A player without a union gets the world's chat as the only choice.
    if (ownUnion())
        ways.push_back({std::string(getlang(to_union)), into(ChatChannel::members), ConfirmBox::green});
    return ways;
}

// What is still to be reached is nothing to be proud of yet.
void showAchievement(engine::Panel& book, const AchievementRow& row, bool reached) {
    // Only the id is kept, which is all the chat needs, so this callback does not depend on the
    // row.
    const auto share = [id = row.id](ChatChannel channel) {
        return ChatMgr::getInstance().shareAchievement(channel, id);
    };
    ConfirmBox::show(book, {.title = std::string(getlang(row.name)),
                            .text = row.description(),
                            .picture = iconOf(row),
                            .choices = reached ? waysToShare(share) : std::vector<ConfirmBox::Choice>(),
                            .closes = false,
                            .closes_anywhere = true});
}

void showPrize(engine::Panel& book, const AchievementRow& row) {
    ConfirmBox::show(book,
                     {.title = std::string(getlang(new_head)),
                      .text = row.description() + "\n" + std::string(getlang(unlocked_by_it)),
                      .picture = "achievement/achieve_avatar/" + std::string(row.avatar_img.value_or("")),
                      .caption = std::string(getlang(row.name)),
                      .closes = false,
                      .closes_anywhere = true});
}

}  // namespace

AchievementBook::AchievementBook(engine::Panel& window)
    : window_(window), tabs_(window, "tab", pages, [this](int tab) { show(tab); }) {
    widget<Button>(window, "medal").onClick([this] { showMedal(); });
    widget<Button>(window, "back").onClick([] { openWindow(DialogId::hospital_books); });
    // The standing is filled in here alone. Changing tabs does not count the points again.
    showStanding();
    // After the news of an achievement it opens where that stands. In the long album it would be hard to
    // find: the first page has it.
    constexpr int album = 5;
    const int category = achievements().takeNewsInBook();
    const auto page = std::ranges::find(categories, category);
    // Category 2 is found at index 1 and opens tab 3. The album, category 5, and a category that
    // is not in the list both open tab 1.
    const bool opens_there = page != categories.end() && category != album;
    show(opens_there ? static_cast<int>(page - categories.begin()) + 2 : 1);
}

void AchievementBook::showStanding() {
    const auto points = achievements().countPoints();
    widget<Sprite>(window_, "head").setImage(headPicture(achievements().getHead()));
    widget<Sprite>(window_, "badge")
        .setImage("achievement/achieve_badge/" + std::string(points.medal->image));
    widget<Label>(window_, "medal_name").setText(getlang(points.medal->name));
    showProgress(widget<engine::Panel>(window_, "all"), {points.all.cur, points.all.max});
    for (std::size_t i = 0; i < categories.size(); ++i) {
        // A category without an entry counts as zero points instead of being left out, so each of
        // the numbered panels gets its text and bar.
        const auto found = points.of_category.find(categories[i]);
        const AchievementPoints of = found == points.of_category.end() ? AchievementPoints{} : found->second;
        auto& standing = widget<engine::Panel>(window_, "standing" + std::to_string(i + 1));
        widget<Label>(standing, "points").setText(formatNumber(of.cur) + "/" + formatNumber(of.max));
        widget<engine::Bar>(standing, "share").setPercent(static_cast<float>(of.percent()));
    }

    // A light runs over the medal now and then.
    const std::string effect = "achievement/achieve_badge/" + std::string(points.medal->effect);
    auto& light = widget<Sprite>(window_, "light");
    // The sheet plays at 24 pictures a second, then rests for two seconds before it starts again.
    light.run(repeatForever(sequence(animate(engine::wholeSheet(effect, 1.0 / 24)), engine::wait(2))));
}

void AchievementBook::show(int tab) {
    tabs_.show(tab);
    auto& rows = widget<engine::List>(window_, "rows");
    rows.clear();
    // Tabs count from 1 and the first is not a category, hence the 2 taken off: tab 4 reads
    // categories[2], which is 3. A tab below 1 must not get here, as the index would wrap around
    // to a huge number.
    const auto records = tab == 1 ? achievements().latest()
                                  : achievements().listOf(categories[static_cast<std::size_t>(tab) - 2]);
    for (const AchievementRecord& record : records) addRow(record);
    // The rows are laid out once, after the last has been added. Then the list goes back to its
    // start, so that a new page does not open where the former one was scrolled to.
    rows.arrange();
    rows.scrollTo({});
    showRoomLeft(window_, rows);
    window_.find("nothing")->setVisible(records.empty());
    window_.arrange();
}

void AchievementBook::addRow(const AchievementRecord& record) {
    const auto& row = *AchievementRow::get(record.id);
    // A full tally picks the layout, and the two layouts differ in their widgets: "reached" has a
    // date and a progress text, "open" has a panel with a bar. Each may be looked up only in its
    // own branch below.
    const bool reached = record.tally().isFull();
    auto made = engine::makeFromLayout(layout, reached ? "reached" : "open");
    // The cast is unchecked, so the root of both layouts has to be a button.
    auto& button = static_cast<Button&>(*made);
    widget<Sprite>(button, "icon").setImage(iconOf(row));
    widget<Label>(button, "name").setText(getlang(row.name));
    widget<Label>(button, "description").setText(row.description());
    widget<Label>(button, "points").setText(std::to_string(row.point_reward));
    if (reached) {
        widget<Label>(button, "date").setText(record.date);
        // A target of 1 says nothing the description does not, so the text stays empty. A target
        // of 30 is written out.
        widget<Label>(button, "progress").setText(row.target_1 > 1 ? shortNumber(row.target_1) : "");
    } else {
        showProgress(widget<engine::Panel>(button, "share"), record.tally());
    }
    auto& prize = widget<Button>(button, "prize");
    // Whether the prize is seen hangs on avatar_reward, but its picture and its click on
    // avatar_img.
    prize.setVisible(row.avatar_reward != 0);
    if (row.avatar_img) {
        auto& head = widget<Sprite>(prize, "head");
        head.setImage("achievement/achieve_avatar/" + std::string(*row.avatar_img));
        head.setGray(!reached);
        // The row is held by reference, so it has to live as long as the button does.
        prize.onClick([this, &row] { showPrize(window_, row); });
    }
    // Sharing is offered by the recorded time, not by the full tally that chose the layout. A
    // record with time 0 opens its box without choices.
    button.onClick([this, &row, given = record.time != 0] { showAchievement(window_, row, given); });
    // This hands the row over to the list and leaves made empty, so it comes after the widgets are
    // filled. The button reference still means the same node.
    widget<engine::List>(window_, "rows").addItem(std::move(made));
}

void AchievementBook::showMedal() {
    const auto points = achievements().countPoints();
    const int rank = achievements().rank();
    // Ranks are exact up to last_rank itself. Anything beyond it reads as ">" and that limit.
    const std::string place =
        rank > Achievements::last_rank ? ">" + std::to_string(Achievements::last_rank) : std::to_string(rank);
    // Medal, points and rank are copied when the box opens, so what is shared matches what the
    // player reads there even if the points change meanwhile.
    auto ways = waysToShare([id = points.medal->id, earned = points.all.cur, rank](ChatChannel channel) {
        return ChatMgr::getInstance().shareMedal(channel, id, earned, rank);
    });
    ConfirmBox::show(window_, {.title = std::string(getlang(points.medal->name)),
                               .text = fillText(points_so_far, std::to_string(points.all.cur)) + "\n" +
                                       fillText(points_to_next,
                                                std::to_string(points.medal->pointsToNext(points.all.cur))) +
                                       "\n" + fillText(rank_among_all, place),
                               .picture = "achievement/achieve_badge/" + std::string(points.medal->image),
                               .choices = std::move(ways),
                               .closes = false,
                               .closes_anywhere = true});
}
