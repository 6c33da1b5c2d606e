/*
 * Shows one running activity with its picture, name, description and remaining time, or a notice
 * when there is none to show. The constructor picks the activity that started last, asked()
 * switches to one given by id, and both go through show(). That stores the end time in ends_, from
 * which a one-second timer redraws the clock.
 */
#include "ui/events/actives_view.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/events/actives_mgr.h"
#include "data/lang.h"
#include "data/utils.h"
#include "data/visitors.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"

using engine::Label;
using engine::widget;

namespace {

// Some add points, and two say all in their words.
std::string describe(const ActivesMgr::Activity& activity) {
    constexpr int points[] = {89015, 89017, 89024}, plain[] = {89021, 89022};
    // The row is read without a test: show() comes here only after finding it.
    const int text = vexa_table_event::get_data(activity.id)->desc;
    if (std::ranges::count(plain, activity.id)) return std::string(getlang(text));
    const std::string strength = std::to_string(activity.rate);
    return fillText(text, std::ranges::count(points, activity.id) ? strength : asPercent(strength));
}

}  // namespace

ActivesView::ActivesView(engine::Panel& window) : window_(window) {
    const auto& running = ActivesMgr::getInstance().running();
    // For an empty map this is end(), which turns into id 0 below and so into the notice.
    const auto newest =
        std::ranges::max_element(running, {}, [](const auto& entry) { return entry.second.start_time; });
    window.every(1, [this] { showTime(); });
    show(newest == running.end() ? 0 : newest->first);
}

void ActivesView::asked(const std::any& activity, const std::any&) {
    // The pointer form of any_cast gives null for another type or an empty value, and the view
    // then stays as it is.
    if (const int* const id = std::any_cast<int>(&activity)) show(*id);
}

void ActivesView::show(int id) {
    const auto& running = ActivesMgr::getInstance().running();
    const auto found = running.find(id);
    const auto* const row = vexa_table_event::get_data(id);
    // Both are needed: the map gives rate and end, the row gives name and picture.
    const bool is_on = found != running.end() && row;
    window_.find("on")->setVisible(is_on);
    window_.find("nothing")->setVisible(!is_on);
    if (!is_on) return;
    widget<engine::Sprite>(window_, "picture").setImage("event/" + std::string(row->image) + ".png");
    widget<Label>(window_, "name").setText(getlang(row->name));
    widget<Label>(window_, "description").setText(describe(found->second));
    ends_ = found->second.stop_time;
    showTime();
    window_.arrange();
}

void ActivesView::showTime() {
    widget<Label>(window_, "clock").setText(formatTime(std::max<std::int64_t>(0, ends_ - app().server_time)));
}
