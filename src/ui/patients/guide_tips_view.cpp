#include "ui/patients/guide_tips_view.h"

#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/views/windows.h"
#include "data/characters.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/button.h"

using engine::Button;
using engine::Label;
using engine::Sprite;
using engine::widget;

namespace {

// The build menu's pages, by the numbers that the table has for them.
constexpr int to_rooms = 1, to_furniture = 2, to_best_doctor = -1;
constexpr int page_of_rooms = 3, page_of_furniture = 4, doctors = 1;

}  // namespace

GuideTipsView::GuideTipsView(engine::Panel& window) : window_(window) {
    engine::spriteFrames().load("status_icon/status.plist");
    widget<Button>(window, "go").onClick([this] { go(); });
}

void GuideTipsView::asked(const std::any& extra1, const std::any&) {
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
    leads_to_ = app().isMyCity ? status->func_button : 0;
    auto& button = widget<Button>(window_, "go");
    button.setVisible(leads_to_ != 0);
    if (leads_to_) button.setText(getlang(status->button_text));
    constexpr engine::Size with_button{640, 390}, without_button{640, 310};
    window_.setSize(leads_to_ ? with_button : without_button);
    window_.arrange();
}

void GuideTipsView::go() {
    if (leads_to_ == to_rooms) return openWindow(DialogId::build_menu, page_of_rooms);
    if (leads_to_ == to_furniture) return openWindow(DialogId::build_menu, page_of_furniture);
    leads_to_ == to_best_doctor ? openWindow(DialogId::staff, doctors) : openWindow(DialogId::staff);
}
