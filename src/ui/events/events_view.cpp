/*
 * Lists what is on and what comes later, in three passes: running activities, today's occasions
 * and those the server announces. The constructor asks the server and draws at once with what is
 * known; the answer lands in next_ and draws the list again. When WhatsOn reports a change, both
 * the question and the drawing are repeated. Each pass ends in add(), which gives every row its
 * own clock.
 */
#include "ui/events/events_view.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/events/bonus_days.h"
#include "app/hospital_info.h"
#include "app/server_link.h"
#include "data/lang.h"
#include "data/occasion_levels.h"
#include "data/utils.h"
#include "data/visitors.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

using engine::Label;
using engine::widget;

namespace {

constexpr int ends_in = 609509, starts_in = 630046;

// Some add points, and two say all in their words.
std::string describe(int activity, int rate) {
    constexpr int points[] = {89015, 89017, 89024}, plain[] = {89021, 89022};
    // Both callers have made sure that the activity has a row.
    const int text = BuffRow::get(activity)->desc;
    if (std::ranges::count(plain, activity)) return std::string(getlang(text));
    const std::string strength = std::to_string(rate);
    return fillText(text, std::ranges::count(points, activity) ? strength : asPercent(strength));
}

WhatsOn::Occasion occasionOf(int activity, std::int64_t until) {
    const auto& row = *BuffRow::get(activity);
    // No way to open it is given here, and add() shows its button only where there is one.
    return {.title = row.name, .picture = "event/" + std::string(row.image) + ".png", .until = until};
}

}  // namespace

EventsView::EventsView(engine::Panel& window)
    : window_(window),
      rows_(widget<engine::List>(window, "rows")),
      listening_(
          ServerMessages::getInstance().listen(*this, {{"whats_next_resp", &EventsView::onWhatsNext}})) {
    // With the end of one, the next one may be near.
    const auto ask = [] { ServerLink::getInstance().send("whats_next"); };
    const auto again = [this, ask] {
        ask();
        show();
    };
    window.own(WhatsOn::getInstance().changed.listen(again));
    // The listener was set up in the initialiser list, so it is in place before the question goes
    // out.
    ask();
    show();
}

void EventsView::onWhatsNext(const Value& answer) {
    // What lies under "rs" is serialized once more and has to be unpacked before showLater() can
    // walk through it.
    next_ = unserialize(answer["rs"]);
    show();
}

void EventsView::show() {
    // Rows are not updated in place. Without clearing, each answer or change would add them all
    // again.
    rows_.clear();
    showActivities();
    for (const WhatsOn::Occasion& occasion : WhatsOn::today()) add(occasion, "", ends_in);
    showLater();
    // This counts the rows, so it must follow all three passes.
    window_.find("nothing")->setVisible(rows_.items().empty());
    rows_.arrange();
    window_.arrange();
}

void EventsView::showActivities() {
    for (const auto& [id, activity] : BonusDays::getInstance().running()) {
        // An activity without a row is skipped, as occasionOf() and describe() dereference it.
        if (BuffRow::get(id)) add(occasionOf(id, activity.stop_time), describe(id, activity.rate), ends_in);
    }
}

void EventsView::showLater() {
    for (const auto& [place, next] : next_) {
        const std::int64_t begins = next["begins"].integer();
        const int activity = next["activity"].whole();
        // next_ may be older than this drawing, so what has begun meanwhile is dropped: at server
        // time 1000 an entry for 1000 is skipped and one for 1001 stays.
        if (begins <= app().server_time) continue;
        // A name that WhatsOn knows comes first. Otherwise the entry counts as an activity, which
        // needs a row and must be of use at the hospital's level.
        if (const auto occasion = WhatsOn::later(next["name"].text(), begins)) {
            add(*occasion, "", starts_in);
        } else if (BuffRow::get(activity) && isOfUse(activity, HospitalInfo::getInstance().getLevel())) {
            add(occasionOf(activity, begins), describe(activity, next["num"].whole()), starts_in);
        }
    }
}

void EventsView::add(const WhatsOn::Occasion& occasion, const std::string& words, int clock) {
    auto& row = rows_.addItem(engine::makeFromLayout("ui/ui/event_ui.layout", "occasion"));
    auto& picture = widget<engine::Sprite>(row, "picture");
    picture.setRoom({124, 68});
    picture.setImage(occasion.picture);
    widget<Label>(row, "name").setText(getlang(occasion.title));
    widget<Label>(row, "words").setText(words);
    row.find("words")->setVisible(!words.empty());
    // The end is copied because the occasion may be a temporary of the caller. The row is captured
    // by reference, which fits since the timer runs on that same row.
    const auto count = [&row, clock, until = occasion.until] {
        // At its very end, the server is about to say what follows.
        const std::int64_t left = until - app().server_time;
        widget<Label>(row, "clock").setText(left > 0 ? fillText(clock, formatTime(left)) : "");
    };
    row.every(1, count);
    // Called once directly, so that the clock does not depend on the first tick.
    count();
    auto& go = widget<engine::Button>(row, "go");
    go.setVisible(static_cast<bool>(occasion.open));
    go.onClick(occasion.open);
}
