// The tournament, played by somebody who plays sensibly, in the kept hospitals of some levels: how many of
// the hundred behind each door go home cured, why the others don't, and which place that is on Monday.
//
//     build/game/bench/bench_tournament [FIRST [LAST [STEP [SEED]]]]
//
// With UPGRADES=5 there are five more rooms where the patients wait longest. PLAYER=nobody only opens the
// doors.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/contests/busy.h"
#include "app/contests/tournament_mgr.h"
#include "app/hospital_info.h"
#include "data/patients.h"
#include "data/tournament.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "evening/grown.h"
#include "evening/newcomer.h"
#include "figure.h"
#include "play_game.h"
#include "ui/patients/disease_facts.h"

namespace {

constexpr std::int64_t saturday = 1'700'298'000, monday = saturday + 2 * 86400;

struct Weekend {
    int level = 0, rank = 0;
    std::vector<TournamentQuestRecord> doors;
    std::vector<int> points;  // of the whole group, the best first
    Diary diary;
    std::string losses;  // why patients left, as the hospital's own board says it
};

// Watches the player open one door after the other.
class Fighter {
 public:
    explicit Fighter(Weekend& weekend)
        : weekend_(weekend), player_(weekend.diary, engine::clock().now() + 1e6) {
        weekend.level = HospitalInfo::getInstance().getLevel();
        ended_ = TournamentMgr::getInstance().quest_ended.listen([this](const TournamentQuestRecord& record) {
            weekend_.doors.push_back(record);
            // Why patients left is told of the last one.
            if (!isOver()) weekend_.diary.chapters.clear();
        });
    }

    // False when all doors have been open.
    bool plays() {
        if (is_there_) {
            player_.play();
        } else if (!goesOn(Busy::tournament) && !isOver()) {
            TournamentMgr::getInstance().accept(TournamentMgr::getInstance().getTournamentInfo().next_door);
        }
        return !isOver();
    }

 private:
    bool isOver() const { return weekend_.doors.size() == tournament::doors.size(); }

    const bool is_there_ = !std::getenv("PLAYER");
    Weekend& weekend_;
    Newcomer player_;
    engine::Registration ended_;
};

// The game on this folder, until `done` says so. It is asked once the hospital stands.
template <class Done>
void play(const std::filesystem::path& folder, std::int64_t date, int seed, Done done) {
    Options options;
    options.data = folder;
    options.language = "en";
    playGame(options, date, seed, 3 * 3600, std::move(done));
}

// The rooms fit those who will come.
std::string preparation(int level, const Rooms& rooms) {
    const PatientFlowRow& hundreds = *PatientFlowRow::of(level);
    Rooms work;
    for (std::size_t i = 0; i < hundreds.p.size() && hundreds.p[i]; ++i)
        addWork(work, level, hundreds.p[i], hundreds.r[i]);
    return fit(work, rooms);
}

// Only while the game runs: some of the words are about its rooms.
std::string lossesIn(const Diary& diary) {
    std::string lines;
    for (const auto& [tens, chapter] : diary.chapters) {
        for (const auto& [why, patients] : chapter.left)
            lines += "      " + std::to_string(patients) + "  " + adviceText(why, 0, 0) + "\n";
    }
    return lines;
}

Weekend fight(int level, int seed) {
    const auto folder = std::filesystem::temp_directory_path() / ("arena-" + engine::randomHex(8));
    Weekend weekend;
    putUpHospital(folder, saturday - 2 * 86400, level, seed, preparation);
    std::optional<Fighter> fighter;
    play(folder, saturday, seed, [&] {
        if (!fighter) fighter.emplace(weekend);
        if (fighter->plays()) return false;
        fighter.reset();
        return true;
    });
    play(folder, monday, seed, [&] {
        for (const TournamentRankEntry& entry : TournamentMgr::getInstance().getRankInfo()) {
            weekend.points.push_back(entry.score);
            if (entry.isOwn()) weekend.rank = entry.rank;
        }
        weekend.losses = lossesIn(weekend.diary);
        return !weekend.points.empty();
    });
    std::filesystem::remove_all(folder);
    return weekend;
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto number = [&](int word, int otherwise) {
        return count > word ? std::atoi(words[word]) : otherwise;
    };
    const int first = number(1, 20), last = number(2, 40), step = number(3, 5), seed = number(4, 1);
    std::puts("level  cured behind each door  points  place   1st  15th  30th");
    for (int level = first; level <= last; level += step) {
        const Weekend weekend = fight(level, seed);
        int points = 0;
        std::printf("%5d ", weekend.level);
        for (const TournamentQuestRecord& door : weekend.doors) {
            std::printf("%4d/%d", door.cure, door.accept);
            points += door.score;
        }
        require(weekend.rank > 0 && weekend.doors.size() == tournament::doors.size(),
                "not all doors were open, or nobody was ranked");
        const auto at = [&](std::size_t place) {
            return weekend.points.size() < place ? 0 : weekend.points[place - 1];
        };
        std::printf(" %6d %6d %5d %5d %5d\n", points, weekend.rank, at(1), at(15), at(30));
        figure(("place at level " + std::to_string(weekend.level)).c_str(), weekend.rank, "",
               tournament::last_who_rises + 1);
        std::fputs(weekend.losses.c_str(), stdout);
        std::fflush(stdout);
    }
    return verdict();
}
