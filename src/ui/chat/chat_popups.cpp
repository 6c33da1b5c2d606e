/*
 * Opens what a tap on a line of the chat leads to. For a speaker, a small box is laid beside the
 * line, with a button for each thing that can be done; a press takes the box away and then acts.
 * For an achievement or a medal, title, text and picture are put together here and handed to a
 * confirm box.
 */
#include "ui/chat/chat_popups.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/chat/chat_mgr.h"
#include "app/controls/confirm_box.h"
#include "app/display.h"
#include "app/hospital_info.h"
#include "app/progress/achievements.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/quests.h"
#include "data/unions.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "ui/chat/beside_chat.h"
#include "ui/windows/set_out.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

// The hospital comes into view first.
void visit(const ChatLine& line) {
    constexpr double chat_gone = 0.4;
    closeWindow(DialogId::chat);
    // The wait hangs on the window layer and not on the chat, which is closing. It takes copies of
    // the number and the name, since the line may be gone by the time it runs.
    UILayers::getInstance().getLayer(window_layer)->once(chat_gone, [pid = line.pid, name = line.name] {
        setOut(pid, name);
    });
}

void lookAtUnion(const ChatLine& line) {
    constexpr int opens_later = 609456;
    if (HospitalInfo::getInstance().getLevel() < union_founding_level) return toast(opens_later);
    // The line must have a union here; showSpeaker() offers this way for no other.
    openWindow(DialogId::unions, line.home->id);
}

std::string aboutAchievement(const ChatLine& line) {
    constexpr int did_it_on = 611405, did_it = 611406, so_did_you = 611407, not_yet = 611408;
    const std::string name = nameOfHospital(line.name);
    // Asks whether the player has the same achievement. The answer goes into the last sentence,
    // which is left out under the player's own line.
    const bool is_own_too = Achievements::getInstance().getIsComplete(line.what);
    return AchievementRow::get(line.what)->description() + "\n\n" +
           (line.date.empty() ? fillText(did_it, name) : fillText(did_it_on, name, line.date)) + "\n" +
           (line.isOwn() ? "" : std::string(getlang(is_own_too ? so_did_you : not_yet)));
}

std::string aboutMedal(const ChatLine& line) {
    constexpr int whose = 611415, points = 611417, rank = 611419;
    // Ranks are exact as far as the last one kept. If that were 100, rank 100 would read "100" and
    // rank 101 ">100".
    const int last = Achievements::last_rank;
    return fillText(whose, nameOfHospital(line.name)) + "\n\n" +
           fillText(points, std::to_string(line.points)) + "\n" +
           fillText(rank, line.rank > last ? ">" + std::to_string(last) : std::to_string(line.rank));
}

}  // namespace

void showSpeaker(Panel& chat, const ChatLine& line, ChatChannel channel, const engine::Node& row) {
    Panel& box = showBesideChat(chat, "person", {});
    widget<Label>(box, "name").setText(nameOfHospital(line.name));
    const bool in_world = channel == ChatChannel::world;
    const auto offer = [&](const char* name, bool offered, std::function<void()> act) {
        auto& button = widget<Button>(box, name);
        // What doesn't apply is removed and not merely hidden, so the height measured below counts
        // the remaining buttons alone.
        if (!offered) return button.remove();
        button.onClick([&box, act = std::move(act)] {
            box.parent()->remove();
            act();
        });
    };
    // Each way keeps its own copy of what it needs, because the press comes after this function
    // has returned.
    offer("profile", true, [pid = line.pid] { openWindow(DialogId::player, pid); });
    offer("visit", true, [line] { visit(line); });
    offer("union", in_world && line.home, [line] { lookAtUnion(line); });
    offer("report", in_world && !line.words, [line] { ChatMgr::getInstance().report(line); });
    offer("shield", in_world, [pid = line.pid] { ChatMgr::getInstance().shield(pid); });

    // As high as what it offers, beside the line as far as the screen goes.
    constexpr float edge = 22, beside = 8;
    auto& ways = widget<Panel>(box, "ways");
    // The buttons are arranged before the box is sized, since their height decides its own: 200 of
    // buttons make a box of 244.
    ways.arrange();
    box.setSize({box.size().width, ways.size().height + 2 * edge});
    // The line's middle is taken in coordinates of the screen, because the row and the box have
    // different parents.
    const float height = box.size().height, line_at = row.toScreen({0, row.size().height / 2}).y;
    // The box is centred on the line, but keeps 8 from the lower and the upper edge. With a height
    // of 244 and the line at 100 it would start at -22, and is moved up to 8. The stage must be at
    // least 16 higher than the box, or the two limits would cross.
    const float low =
        std::clamp(line_at - height / 2, beside, engine::stage().size().height - height - beside);
    // The box was made as a child of the veil, so its parent is the one that can place it. Until
    // here it had the default spot, as its height wasn't known.
    auto& veil = dynamic_cast<Panel&>(*box.parent());
    veil.setSpot(box, {.horizontal = engine::Spot::Edge::low,
                       .vertical = engine::Spot::Edge::low,
                       .offset = {chat.toScreen({chat.size().width, 0}).x + beside, low}});
    veil.arrange();
}

void showCard(Panel& chat, const ChatLine& line) {
    const bool is_medal = line.kind == ChatLine::Kind::medal;
    // The same number is looked up in both tables, but just the row that fits the kind of the line
    // is used. That row must exist; the other may be null.
    const auto* const medal = MedalRow::get(line.what);
    const auto* const achievement = AchievementRow::get(line.what);
    ConfirmBox::show(
        chat, {.title = std::string(getlang(is_medal ? medal->name : achievement->name)),
               .text = is_medal ? aboutMedal(line) : aboutAchievement(line),
               .picture = is_medal ? "achievement/achieve_badge/" + std::string(medal->image)
                                   : "achievement/achieve_icon/" + std::string(achievement->image) + ".png",
               .closes = false,
               .closes_anywhere = true});
}
