/*
 * Lets the player pick a staff member for a statue and sends the choice to the server. selectTab()
 * picks the first member of a kind who has no statue yet, and choose() draws the strip of
 * candidates and the preview around that choice. Both work through chosen_, an id that is looked
 * up in the roster whenever it is needed and is empty when nobody can be chosen. The statue's own
 * id comes separately through asked(), and bind() needs both.
 */
#include "ui/facilities/statue_view.h"

#include <algorithm>

#include "app/config/dialog_id.h"
#include "app/staff/staff_roster.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/keep_up.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/statue_ui.layout";
constexpr int kinds = 3;
// The width of one scroll step: portraits of 84 with gaps of 8, so 9 * 92 = 828.
constexpr float nine_portraits = 9 * (84 + 8);

// Serves both as the number in the statue's picture name and as the statue_id that is sent.
std::string imageOf(const RosterMember& member) {
    return std::to_string(member.kind->image_id);
}

}  // namespace

StatueView::StatueView(Panel& window)
    : window_(window), tabs_(window, "tab", kinds, [this](int type) { selectTab(type); }) {
    widget<Button>(window, "previous").onClick([this] { scroll(-1); });
    widget<Button>(window, "next").onClick([this] { scroll(1); });
    widget<Button>(window, "confirm").onClick([this] { bind(); });
    selectTab(1);
    // Redraws while keeping the player's choice if that member is still in the roster, else picks
    // anew. The scroll position is saved first, because choose() empties the strip and selectTab()
    // scrolls it to the start.
    keepUp(window, [this] {
        auto& strip = widget<engine::List>(window_, "strip");
        const engine::Point where = strip.scrolled();
        StaffRoster::getInstance().find(chosen_) ? choose(chosen_) : selectTab(type_);
        strip.scrollTo(where);
    });
}

void StatueView::asked(const std::any& device, const std::any&) {
    if (const auto* const id = std::any_cast<std::string>(&device)) device_id_ = *id;
}

void StatueView::selectTab(int type) {
    type_ = type;
    tabs_.show(type);
    const auto members = StaffRoster::getInstance().getMemberListByType(type_);
    // If every member of this kind already has a statue, the choice becomes an empty id.
    const auto first = std::ranges::find_if(members, [](auto* member) { return member->statue_id.empty(); });
    choose(first == members.end() ? "" : (*first)->id);
    widget<engine::List>(window_, "strip").scrollTo({0, 0});
}

void StatueView::choose(const std::string& member_id) {
    // Copied before the strip is cleared, and member_id is not read after that: it may belong to
    // the click handler of a card that clear() removes.
    chosen_ = member_id;
    auto& strip = widget<engine::List>(window_, "strip");
    strip.clear();
    bool any = false;
    for (const auto* const member : StaffRoster::getInstance().getMemberListByType(type_)) {
        if (!member->statue_id.empty()) continue;
        any = true;
        auto& card = static_cast<Button&>(strip.addItem(engine::makeFromLayout(layout, "candidate")));
        widget<Sprite>(card, "face").setImage(portraitOf(*member));
        widget<Label>(card, "star").setText(std::to_string(member->star));
        // The chosen card is disabled, which marks it and keeps it from being chosen twice.
        card.setEnabled(member->id != chosen_);
        card.onClick([this, id = member->id] { choose(id); });
    }
    strip.arrange();

    const auto* const member = StaffRoster::getInstance().find(chosen_);
    window_.find("honoured")->setVisible(member != nullptr);
    // Depends on the candidates and not on the choice, so the note appears only when the strip is
    // empty.
    window_.find("nobody")->setVisible(!any);
    widget<Button>(window_, "confirm").setEnabled(member != nullptr);
    widget<Sprite>(window_, "statue")
        .setImage(member ? "statue/statue_preview/statue_big_" + imageOf(*member) + ".png"
                         : "statue/statue_preview/statue_big_default.png");
    if (member) {
        showName(widget<Label>(window_, "name"), *member);
        // As it will be.
        RosterMember after = *member;
        // Changes a copy, so the figures count the new statue while the roster's member stays as
        // it is until the server answers.
        after.statue_id = imageOf(*member);
        showFigures(window_, after);
    }
    window_.arrange();
}

// The direction is -1 or 1, so one press moves the strip by nine portraits.
void StatueView::scroll(float direction) {
    auto& strip = widget<engine::List>(window_, "strip");
    strip.scrollTo(strip.scrolled() + engine::Point{direction * nine_portraits, 0}, 0.25);
}

void StatueView::bind() {
    const auto* const member = StaffRoster::getInstance().find(chosen_);
    // Without a member or a statue id nothing is sent and the window stays open. Otherwise it
    // closes right after sending, without waiting for the answer.
    if (!member || device_id_.empty()) return;
    sendOnce("bind_statue", {{"statue_id", imageOf(*member)}, {"mem_id", member->id}, {"id", device_id_}});
    closeWindow(DialogId::statue);
}
