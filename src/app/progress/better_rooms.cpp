#include "app/progress/better_rooms.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "app/life/on_show.h"
#include "app/progress/disease_record.h"
#include "app/rooms/room_mgr.h"
#include "app/rooms/upgrades.h"
#include "data/prices.h"
#include "data/workplaces.h"
#include "hospital/experience.h"

using namespace hospital;

namespace {

constexpr int hundredths = 100;

// How many of a hundred patients are cured and come by a room of each kind.
std::map<int, double> passing(const Hospital& hospital) {
    return curedOfHundred(hospital.conditions.level,
                          [](int disease) { return DiseaseRecord::getInstance().chance(disease); });
}

const hospital::Room* find(const Hospital& hospital, const std::string& room_id) {
    return hospital.rooms.find(OnShow::getInstance().rooms.idOf(room_id));
}

double gain(const Hospital& hospital, const std::string& room_id, const std::map<int, double>& passing) {
    const auto* const room = find(hospital, room_id);
    const auto come = room ? passing.find(room->type) : passing.end();
    if (come == passing.end()) return 0;
    const int star = starsIn(hospital, *room);
    const auto more = shareOf(hospital, *room, room->level + 1, star).of_its_kind() -
                      shareOf(hospital, *room, room->level, star).of_its_kind();
    return come->second * static_cast<double>(more) / hundredths;
}

}  // namespace

long long gainFromUpgrade(const std::string& room_id) {
    const auto* const hospital = OnShow::getInstance().hospital();
    return hospital ? std::llround(gain(*hospital, room_id, passing(*hospital))) : 0;
}

int experienceBy(const std::string& room_id) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const auto* const room = hospital ? find(*hospital, room_id) : nullptr;
    if (!room) return 0;
    const Share share = shareOf(*hospital, *room, room->level, starsIn(*hospital, *room));
    return share.counts() ? static_cast<int>(share.own / hundredths) : 0;
}

StarWorth worthOfStars(const std::string& member_id) {
    const auto* const hospital = OnShow::getInstance().hospital();
    const auto* const member =
        hospital ? hospital->people.find(OnShow::getInstance().idOf(member_id)) : nullptr;
    const auto* const room = member && member->isStaff() && member->spot == Spot::inside
                                 ? hospital->rooms.find(member->room)
                                 : nullptr;
    if (!room) return {};
    const int star = hospital->staff(member->id).star;
    const Share now = shareOf(*hospital, *room, room->level, star),
                next = shareOf(*hospital, *room, room->level, std::min(star + 1, top_star));
    return {.now = now.counts() ? static_cast<int>(now.own / hundredths) : 0,
            .next = static_cast<int>((next.of_its_kind() - now.of_its_kind()) / hundredths)};
}

std::optional<BestUpgrade> bestUpgrade(std::optional<long long> money, int kind) {
    const auto* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return std::nullopt;
    std::optional<BestUpgrade> best;
    std::pair<int, double> most;  // how soon it opens, and what it brings for a coin
    const auto come = passing(*hospital);
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        const auto* const next = nextRoomLevel(room->getRoomType(), room->getRoomLevel());
        const int serves = servesAs(room->getRoomType());
        if (!next || (kind && serves != kind)) continue;
        const bool is_open = canBeUpgraded(*room);
        const int levels_left = std::max(0, next->unlock - hospital->conditions.level);
        if (money ? !is_open || next->cost > *money : !is_open && !levels_left) continue;
        const double for_a_coin = gain(*hospital, id, come) / std::max(1, next->cost);
        const std::pair found{-levels_left, for_a_coin};
        if (for_a_coin <= 0 || (best && found <= most)) continue;
        most = found;
        best = {id, serves};
    }
    return best;
}
