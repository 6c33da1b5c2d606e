// What there is to want in the kept hospitals: many patients or few, each room, upgrade, newcomer and
// research, what it takes of an hour's coins, and what it brings.
//
//     build/game/bench/bench_wants [LIVES [LEVEL ...]]
//
// Whoever lives the hour more often leaves less of a gain to luck. Beside each room stands what the game
// itself says of it, and how soon the build menu says all of that. It fails where fewer than two rooms are
// felt.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/progress/research.h"
#include "app/progress/sought_patients.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "data/applicants.h"
#include "data/crowd.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "figure.h"
#include "hospital/outlook.h"
#include "hospital/rooms.h"
#include "levels.h"
#include "play_game.h"

namespace {

constexpr std::int64_t wednesday = 1'699'952'400 + 86400;

using hospital::Hospital, hospital::Hour;

// The average of some lives. Each has its own luck, and the same one whatever has changed.
Hour hourOf(Hospital present, int lives, double pace = 1) {
    Hour sum;
    for (int life = 0; life < lives; ++life) {
        present.chance = engine::Random(static_cast<std::uint64_t>(life));
        hospital::Outlook outlook(present, pace,
                                  {hospital::seconds(SoughtPatients::pause), SoughtPatients::send});
        while (!outlook.isOver()) outlook.live(hospital::seconds(60));
        sum += outlook.hour();
    }
    sum *= 1. / lives;
    return sum;
}

Hospital withResearch(Hospital hospital, int reached) {
    if (const auto* const row = ResearchRow::get(reached))
        hospital.conditions.research[row->room_type] = row->id;
    return hospital;
}

Hospital withAnother(const Hospital& hospital, int type) {
    const HourChange change = anotherRoom(type);
    Hospital changed = withResearch(hospital, change.research);
    buildAnother(changed, change.another_room);
    return changed;
}

// What the game says of another room of each type, in percent of what is learned, as far as it knows that.
std::map<int, double> foretold() {
    std::map<int, double> said;
    for (const RoomTypeRow& type : RoomTypeRow::all()) {
        const bool is_offered = treatsPatients(type.id) &&
                                type.unlock_lv <= OnShow::getInstance().own()->conditions.level &&
                                roomPrice(type.id, RoomMgr::getInstance().getRoomCountByType(type.id));
        const auto brought = is_offered ? broughtBy(anotherRoom(type.id)) : std::nullopt;
        if (brought) said[type.id] = brought->learned.percent;
    }
    return said;
}

// What the price and the gain are of an hour.
class Wants {
 public:
    Wants(const Hospital& own, int lives) : own_(own), lives_(lives), usual_(hourOf(own, lives)) {
        std::printf("level %d: %lld coins; an hour has %.0f coins, %.0f cures and %.0f deaths\n",
                    own.conditions.level, static_cast<long long>(HospitalInfo::getInstance().getCoins()),
                    usual_.coins, usual_.cured, usual_.deaths);
    }

    // As many as may come, and the fewest.
    void tellPatients() const {
        for (const int choice : {1, 6}) tell("patients", choice, 0, hourOf(own_, lives_, paceOf(choice)));
    }

    void tellUpgrades() const {
        for (const Upgrade& one : upgrades())
            if (one.can_begin) tell("upgrade", one.kind, one.cost, one.more.percent, one.coins);
    }

    void tellApplicants() const {
        auto& staff = StaffRoster::getInstance();
        for (const int job : {1, 2}) {
            for (const EmployeeRow* const one : staff.getRecruitListByType(job)) {
                const int stars = staff.starOfRecruit(*one);
                const auto place = bestPlaceFor(job, stars);
                if (place)
                    tell(job == 1 ? "doctor" : "nurse", stars, applicantPrice(*one, stars).money,
                         place->more.percent, 0);
            }
        }
    }

    void tellResearch() const {
        for (const auto& line : Research::getInstance().lines()) {
            if (line.state == Research::Line::State::open && line.next)
                tell("research", line.reached->room_type, line.reached->upgrade_money,
                     hourOf(withResearch(own_, line.next->id), lives_));
        }
    }

    // How many are felt.
    int tellRooms() const {
        constexpr double is_felt = 1.03;
        int felt = 0;
        const std::map<int, double> said = foretold();
        double most = 0, too_high = 0, wrong = 0, promising = 0;
        for (const RoomTypeRow& type : RoomTypeRow::all()) {
            const auto price = roomPrice(type.id, RoomMgr::getInstance().getRoomCountByType(type.id));
            if (!price || !treatsPatients(type.id) || type.unlock_lv > own_.conditions.level) continue;
            const Hour hour = hourOf(withAnother(own_, type.id), lives_);
            const auto line = usual_.lines.find(type.id);
            const double waiting = line == usual_.lines.end() ? 0 : line->second;
            const double more = 100 * (hour.learned / usual_.learned - 1);
            const auto told = said.find(type.id);
            const double says = told == said.end() ? 0 : told->second;
            if (says > most) most = says, too_high = says - more;
            if (says > 0 || more > 0) ++promising, wrong += std::abs(says - std::max(more, 0.));
            std::printf("%4.1f wait, says %+5.1f %%", waiting, says);
            tell(isPlaceLeftFor(type.id) ? "room" : "on new land", type.id, price->money, hour);
            felt += hour.learned >= is_felt * usual_.learned;
        }
        std::printf("level %d: the game is wrong by %.1f points, and %+.1f too high where it says most\n",
                    own_.conditions.level, wrong / std::max(promising, 1.), too_high);
        return felt;
    }

 private:
    void tell(const char* what, int kind, long long cost, double percent, double more_coins) const {
        std::printf("  %-11s %3d %8lld coins, %5.1f min: %+5.1f %% XP, %+5.1f %% coins\n", what, kind, cost,
                    60. * static_cast<double>(cost) / usual_.coins, percent, 100 * more_coins / usual_.coins);
    }
    void tell(const char* what, int kind, long long cost, const Hour& hour) const {
        tell(what, kind, cost, 100 * (hour.learned / usual_.learned - 1), hour.coins - usual_.coins);
    }

    const Hospital& own_;
    int lives_;
    Hour usual_;
};

void tellWants(int level, int lives) {
    const Wants wants(*OnShow::getInstance().own(), lives);
    wants.tellPatients();
    wants.tellUpgrades();
    wants.tellApplicants();
    wants.tellResearch();
    const int felt = wants.tellRooms();
    figure(("level " + std::to_string(level) + ", rooms that are felt").c_str(), felt, "");
    require(felt >= 2, "there is nothing to want among rooms");
}

void visit(int level, int lives) {
    Options options;
    options.data = std::filesystem::temp_directory_path() / ("wants-" + engine::randomHex(8));
    options.language = "en";
    options.neighbours = 0;
    options.hospital = level;
    double began = 0;
    int frames = 0;
    bool is_told = false;
    playGame(options, wednesday, 1, 3600, [&] {
        // As in the build menu, if it opens at once.
        if (!is_told) {
            Foresight::getInstance().hurry();
            foretold();
            ++frames;
            is_told = Foresight::getInstance().hours().usual() && !Foresight::getInstance().isBusy();
            constexpr int a_second = 60;
            if (is_told)
                std::printf("level %d, %zu people: the build menu is complete after %d s\n", level,
                            OnShow::getInstance().own()->people.size(), frames / a_second);
        }
        // Until it is known who mostly works where.
        constexpr double settled = 600;
        if (!began) began = engine::clock().now();
        if (engine::clock().now() < began + settled) return false;
        tellWants(level, lives);
        return true;
    });
    std::filesystem::remove_all(options.data);
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto [lives, levels] = Levels(count, words, 3, {12, 20, 30, 40, 55});
    for (const int level : levels) visit(level, lives);
    return verdict();
}
