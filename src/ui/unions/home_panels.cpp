/*
 * Builds three popups over the union's page: one to give gems, one that lists the givers, and one
 * with the log of gifts, by line and by week. The donation box holds the typed amount to what the
 * player has and the union still needs, sends it, and closes when UnionGifts reports it donated.
 * The other two draw the data handed to them; the log's tabs refill a single list.
 */
#include "ui/unions/home_panels.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <string>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/unions/union_mgr.h"
#include "app/views/fit_rows.h"
#include "app/views/message_box_request.h"
#include "app/views/second_tap.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "framework/text.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::List;
using engine::Panel;
using engine::Sprite;
using engine::TextField;
using engine::widget;

namespace {

// --- Gems

// Only what the player has.
std::string gemsIn(const std::string& typed) {
    // Leading zeros and whatever isn't a digit are dropped, and the rest is held to the player's
    // gems: "0a120" with 50 gems becomes "50". Without digits or gems the result is empty, so the
    // field holds either nothing or a number from 1 up.
    std::string digits;
    for (const char letter : typed) {
        if (letter >= '0' && letter <= '9' && (letter != '0' || !digits.empty())) digits += letter;
    }
    const auto most = HospitalInfo::getInstance().getGems();
    return digits.empty() || most < 1 ? "" : std::to_string(std::min<std::int64_t>(std::stoll(digits), most));
}

int missingGems() {
    const UnionRecord& home = UnionMgr::getInstance().getUnionInfo();
    // A level that asks for 500, with 420 given, leaves 80. The row is used unchecked, so there
    // must be a union whose level is in the table.
    return UnionLevelRow::get(home.level)->diamond - static_cast<int>(home.cur_gold);
}

// --- The log

std::string wordsOf(const UnionGifts::Line& line) {
    constexpr int first = 631618;
    // The texts follow the numbers of the gifts, which start at 1: gift 1 takes 631618, gift 3
    // takes 631620.
    const int words = first + static_cast<int>(line.gift) - 1;
    const std::string points = formatNumber(line.points);
    if (line.gift == UnionGift::login) return fillText(words, points);
    return fillText(words, formatNumber(line.number), points);
}

// What it was, at a glance.
struct GiftSign {
    UnionGift gift;
    const char *picture, *colour;
};
constexpr GiftSign gift_signs[] = {{UnionGift::quest, "kit/icon_clipboard.png", "kit/tint_violet.png"},
                                   {UnionGift::race, "kit/icon_medal_gold.png", "kit/tint_amber.png"},
                                   {UnionGift::gems, "kit/icon_gem.png", "kit/tint_blue.png"},
                                   {UnionGift::transfer, "kit/icon_ambulance.png", "kit/tint_pink.png"},
                                   {UnionGift::login, "kit/icon_wave.png", "kit/tint_green.png"}};

engine::Node& addLine(List& lines, const char* kind, const std::string& words) {
    auto& row = lines.addItem(engine::makeFromLayout("ui/ui/union_log.layout", kind));
    widget<Label>(row, "words").setText(words);
    return row;
}

void addGift(List& lines, const UnionGifts::Line& line) {
    engine::Node& row = addLine(lines, "line", wordsOf(line));
    widget<Label>(row, "time").setText(formatAge(app().server_time - line.time));
    const auto* const sign = std::ranges::find(gift_signs, line.gift, &GiftSign::gift);
    // A gift without a row in the table keeps the pictures of the layout.
    if (sign == std::end(gift_signs)) return;
    widget<Sprite>(row, "cell").setImage(sign->colour);
    widget<Sprite>(row, "sign").setImage(sign->picture);
}

// Beside each other one sees which week was the best.
void addWeek(List& lines, const UnionGifts::Week& week, std::int64_t best) {
    constexpr int week_and_points = 631630;
    engine::Node& row =
        addLine(lines, "week", fillText(week_and_points, formatDate(week.begins), formatNumber(week.points)));
    // The best week fills its bar, and 100 points beside a best of 400 fill a quarter. If no week
    // has points, best is 0, and the 1 prevents a division by zero.
    widget<engine::Bar>(row, "share")
        .setPercent(100 * static_cast<float>(week.points) /
                    static_cast<float>(std::max<std::int64_t>(best, 1)));
}

void fill(List& lines, const UnionGifts::Log& log, int tab) {
    constexpr int by_week = 2;
    lines.clear();
    if (tab == by_week) {
        // The best week must be known before the first bar is drawn, hence two loops.
        std::int64_t best = 0;
        for (const auto& week : log.weeks) best = std::max(best, week.points);
        for (const auto& week : log.weeks) addWeek(lines, week, best);
    } else {
        for (const auto& line : log.lines) addGift(lines, line);
    }
    lines.arrange();
    lines.scrollTo({});
}

}  // namespace

void askForDonation(Panel& page) {
    if (HospitalInfo::getInstance().getGems() < 1) return askPlayer(MessageBoxRequest::gemShortage(1));
    Panel& box = addPopup(page, "ui/ui/union_donate.layout");
    auto& amount = widget<TextField>(box, "amount");
    amount.setFilter(gemsIn);
    const auto close = [&box] { box.parent()->remove(); };
    widget<Button>(box, "cancel").onClick(close);
    widget<Button>(box, "give").onClick([&amount, tap = std::make_shared<SecondTap>()] {
        constexpr int so_many_will_do = 631632;
        // std::stoi throws on an empty text, so this check comes first.
        if (amount.text().empty()) return;
        const int gems = std::stoi(amount.text());
        // With 80 missing, an amount of 100 brings the toast and sends nothing.
        if (gems > missingGems()) return toast(fillText(so_many_will_do, missingGems()));
        // The same SecondTap serves all clicks on this button, and the gems go out when it agrees
        // to the amount. The box stays open until the donation is reported.
        if (tap->on(gems)) UnionGifts::getInstance().donate(gems);
    });
    box.own(UnionGifts::getInstance().donated.listen(close));
}

void showGivers(Panel& page, const std::vector<UnionGifts::Giver>& givers) {
    constexpr const char* layout = "ui/ui/union_givers.layout";
    Panel& box = addPopup(page, layout);
    auto& list = widget<List>(box, "list");
    for (const auto& giver : givers) {
        auto& row = list.addItem(engine::makeFromLayout(layout, "giver"));
        widget<Label>(row, "name").setText(nameOfHospital(giver.name));
        widget<Label>(row, "points").setText(formatNumber(giver.points));
        widget<Label>(row, "gems").setText(formatNumber(giver.gems));
    }
    fitRows(box, list);
}

void showLog(Panel& page, const UnionGifts::Log& log) {
    constexpr int in_all = 631628, tabs = 2;
    constexpr float row = 56;
    // Five lines and three weeks give 5 * 56 = 280; an empty log still gets the height of two
    // rows, 112.
    constexpr std::size_t fewest = 2;
    Panel& box = addPopup(page, "ui/ui/union_log.layout");
    std::int64_t sum = 0;
    for (const auto& line : log.lines) sum += line.points;
    widget<Label>(box, "total").setText(fillText(in_all, formatNumber(sum)));
    auto& lines = widget<List>(box, "lines");
    for (int tab = 1; tab <= tabs; ++tab) {
        // The log is copied, because the buttons outlive this call and perhaps its argument. The
        // box and the list are held by reference, as the buttons live inside that box.
        widget<Button>(box, "tab" + std::to_string(tab)).onClick([&box, &lines, log, tab] {
            for (int other = 1; other <= tabs; ++other)
                widget<Button>(box, "tab" + std::to_string(other)).setEnabled(other != tab);
            fill(lines, log, tab);
        });
    }
    // Fills the first page through the same handler as a real tap, so the handlers must be set by
    // now.
    widget<Button>(box, "tab1").click();
    // As high as the longer page needs.
    fitRows(box, lines, row * static_cast<float>(std::max({log.lines.size(), log.weeks.size(), fewest})));
}
