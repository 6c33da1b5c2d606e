/*
 * Explains one status and, at a tap, opens what helps against it. asked() finds the row by its id,
 * fills in texts and pictures and keeps the id in sign_; go() looks that id up in `ways` and runs
 * the function beside it. Until asked() has found a row, sign_ is 0, which leads to the staff
 * window.
 */
#include "ui/patients/guide_tips_view.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/people/head_sign.h"
#include "app/views/windows.h"
#include "data/characters.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/button.h"
#include "ui/patients/remedies.h"
#include "ui/rooms/room_ways.h"

using engine::Button;
using engine::Label;
using engine::Sprite;
using engine::widget;

namespace {

// What helps against each sign; 0 for all others.
const std::pair<int, void (*)()> ways[] = {
    {sign::sleepy, [] { leadToRoom(rest_room); }},
    {sign::tired, [] { leadToRoom(rest_room); }},
    {sign::toilet, [] { leadToRoom(toilet_room); }},
    {sign::cold, [] { remedyFor(LeaveReason::cold, 0, 0)(); }},
    {sign::thirsty, [] { remedyFor(LeaveReason::thirst, 0, 0)(); }},
    {sign::angry, [] { remedyFor(LeaveReason::plants, 0, 0)(); }},
    {sign::near_death, [] { openWindow(DialogId::staff, 1); }},
    {0, [] { openWindow(DialogId::staff); }},
};

}  // namespace

GuideTipsView::GuideTipsView(engine::Panel& window) : window_(window) {
    // The "#..._1" pictures set in asked() are frames of this sheet, so it has to be loaded before
    // them.
    engine::spriteFrames().load("status_icon/status.plist");
    widget<Button>(window, "go").onClick([this] { go(); });
}

void GuideTipsView::asked(const std::any& extra1, const std::any&) {
    // Anything but an int, or an id without a row, leaves the window and sign_ as they are.
    const auto* const id = std::any_cast<int>(&extra1);
    const auto* const status = id ? StatusBubbleRow::get(*id) : nullptr;
    if (!status) return;
    const auto& [title, what, tip] = status->text;
    widget<Label>(window_, "title").setText(getlang(title));
    widget<Label>(window_, "what").setText(getlang(what));
    widget<Label>(window_, "tip").setText(getlang(tip));
    widget<Sprite>(window_, "sign").setImage("#" + std::string(status->file) + "_1");
    if (status->guide_img)
        widget<Sprite>(window_, "picture").setImage("newbieguide/" + std::string(*status->guide_img));
    // On a visit there is nothing to be done.
    const bool leads = app().isMyCity && status->func_button;
    sign_ = *id;
    auto& button = widget<Button>(window_, "go");
    button.setVisible(leads);
    if (leads) button.setText(getlang(status->button_text));
    // Without the button the window is 80 lower.
    constexpr engine::Size with_button{640, 390}, without_button{640, 310};
    window_.setSize(leads ? with_button : without_button);
    window_.arrange();
}

void GuideTipsView::go() const {
    // The row with 0 matches whatever sign is left, so there is always a function to call and no
    // check for the end is needed. It has to stay last, as rows behind it would never be reached.
    std::ranges::find_if(ways, [this](const auto& way) {
        return way.first == sign_ || !way.first;
    })->second();
}
