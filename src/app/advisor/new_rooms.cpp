#include "app/advisor/new_rooms.h"

#include <algorithm>
#include <cmath>

#include "app/advisor/talk.h"
#include "app/life/on_show.h"
#include "app/progress/foresight.h"
#include "app/progress/research.h"
#include "app/rooms/room_mgr.h"
#include "app/views/goods.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "data/workplaces.h"

namespace {

constexpr int in_an_hour = 697864, less_waiting = 691807, nobody_works = 692241, hardly_needed = 692242,
              more_wait_elsewhere = 692360, staff_is_slow = 692361;

double lineIn(const hospital::Hour& hour, int type) {
    const auto line = hour.lines.find(type);
    return line == hour.lines.end() ? 0 : line->second;
}

// Nobody knows what a hundred times as much is: where hardly anything was learned before, it is told itself.
std::string gainFrom(double more, double before) {
    return "+" + (more < before ? asPercent(static_cast<int>(std::lround(100 * more / before)))
                                : shortNumber(std::llround(more)));
}

}  // namespace

void NewRooms::opened(int type) {
    // The very first ones are worth something only together: whoever builds the last of them hears it.
    const auto stands = [](int room) { return RoomMgr::getInstance().getRoomCountByType(room) > 0; };
    if (treatsPatients(type) && std::ranges::all_of(first_rooms, stands)) rooms_[type] = {};
}

std::vector<TalkEvent> NewRooms::look() {
    // So long the player has to staff it.
    constexpr int settling = 240;
    std::vector<TalkEvent> verdicts;
    const auto* const hospital = OnShow::getInstance().own();
    // In a contest all is different.
    if (!hospital || !Foresight::isPredictable()) return verdicts;
    for (auto& [type, room] : rooms_) {
        // Until its research is done, it can't show what it is good for.
        if (!Research::getInstance().isRoomOfUse(type) || ++room.seconds < settling) continue;
        const TalkEvent lacks_staff{talk::new_room_lacks_staff, type};
        if (!room.verdict && isStillAskedFor(lacks_staff, *hospital, {})) {
            verdicts.push_back(lacks_staff);
            continue;
        }
        if (!room.verdict) room.verdict = judge(type);
        if (room.verdict) verdicts.push_back({room.verdict->talk, type});
    }
    return verdicts;
}

void NewRooms::isTold(const TalkEvent& message) {
    const auto room = rooms_.find(*message.subject);
    if (room == rooms_.end()) return;
    // Once somebody works there, it can still show what it is good for.
    if (!room->second.verdict) return void(room->second = {});
    told_[room->first] = *room->second.verdict;
    rooms_.erase(room);
}

std::optional<NewRooms::Verdict> NewRooms::judge(int type) {
    constexpr double by_luck = 0.05, some_wait = 0.5;
    const int serves_as = servesAs(type);
    const auto hours = Foresight::getInstance().compare(serves_as);
    if (!hours) return std::nullopt;
    const auto& [now, without] = *hours;
    const double line = lineIn(now, serves_as), line_without = lineIn(without, serves_as);
    const double more = now.learned - without.learned;
    const bool brings_more = more > by_luck * without.learned;
    // Before the first of its kind nobody could have waited.
    const bool is_first = !without.lines.contains(serves_as);
    if (is_first ? !brings_more : line_without < some_wait)
        return Verdict{talk::new_room_is_idle, hardly_needed};
    if (brings_more) return Verdict{talk::new_room_helps, in_an_hour, gainFrom(more, without.learned)};
    if (line < line_without - some_wait) return Verdict{talk::new_room_helps, less_waiting};
    const int longest = now.longestLine().room_type;
    return longest == serves_as ? Verdict{talk::new_room_is_idle, staff_is_slow}
                                : Verdict{talk::new_room_is_idle, more_wait_elsewhere,
                                          std::string(getlang(RoomTypeRow::get(longest)->name))};
}

std::string NewRooms::brought(const TalkEvent& message) const {
    if (message.type == talk::new_room_lacks_staff) return std::string(getlang(nobody_works));
    const auto told = told_.find(*message.subject);
    if (told == told_.end()) return "";
    const auto& [talk, text, names] = told->second;
    return names.empty() ? std::string(getlang(text)) : fillText(text, names);
}
