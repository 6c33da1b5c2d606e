#include "app/advisor/new_room.h"

#include <algorithm>
#include <cmath>

#include "app/advisor/talk.h"
#include "app/life/on_show.h"
#include "app/progress/foresight.h"
#include "app/progress/research.h"
#include "app/progress/usual_staff.h"
#include "data/lang.h"
#include "data/utils.h"
#include "data/workplaces.h"

namespace {

// In seconds: the old line has to go first.
constexpr int settling = 60, counted = 180;
constexpr double some_wait = 0.5;

// What is known of an hour by now.
double curedInAnHour() {
    const auto* const hour = Foresight::getInstance().hours().usual();
    return hour ? hour->cured : 0;
}

}  // namespace

void NewRoom::opened(int type) {
    type_ = type;
    seconds_ = waited_ = 0;
    cured_ = curedInAnHour();
    line_ = Foresight::getInstance().hours().lineBefore(servesAs(type)).value_or(0);
    is_told_ = !treatsPatients(type) || !cured_;
}

std::optional<TalkEvent> NewRoom::look() {
    const auto* const hospital = OnShow::getInstance().own();
    // Until its research is done, it can't show what it is good for; and in a contest all is different.
    if (is_told_ || !hospital || !Research::getInstance().isRoomOfUse(type_) || !Foresight::isPredictable())
        return std::nullopt;
    if (seconds_ < settling + counted) {
        if (++seconds_ <= settling) return std::nullopt;
        for (const hospital::Room& room : hospital->rooms) {
            if (room.type == servesAs(type_)) waited_ += static_cast<int>(room.patients_in_line.size());
        }
        return std::nullopt;
    }
    const int talk = moreCured() || isLineShorter() ? talk::new_room_helps
                     : lacksStaff()                 ? talk::new_room_lacks_staff
                                                    : talk::new_room_is_idle;
    return TalkEvent{talk, type_};
}

std::string NewRoom::brought(int type) const {
    constexpr int in_an_hour = 697864, less_waiting = 691807, nobody_works = 692241, hardly_needed = 692242;
    if (type != type_) return "";
    if (const int percent = moreCured()) return fillText(in_an_hour, "+" + asPercent(percent));
    if (isLineShorter()) return std::string(getlang(less_waiting));
    if (lacksStaff()) return std::string(getlang(nobody_works));
    // Where a line stands all the same, something else is missing.
    return std::string(lineNow() < some_wait ? getlang(hardly_needed) : "");
}

// In percent. Whoever is cured teaches.
int NewRoom::moreCured() const {
    return std::max(0, static_cast<int>(std::lround(100 * (curedInAnHour() / cured_ - 1))));
}

double NewRoom::lineNow() const {
    return static_cast<double>(waited_) / counted;
}

bool NewRoom::isLineShorter() const {
    return lineNow() < line_ - some_wait;
}

// In one of them nobody has ever worked.
bool NewRoom::lacksStaff() const {
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital) return false;
    const auto& regulars = UsualStaff::getInstance().regulars();
    for (const hospital::Room& room : hospital->rooms) {
        if (room.type == servesAs(type_) && !regulars.in(*hospital, room)) return true;
    }
    return false;
}
