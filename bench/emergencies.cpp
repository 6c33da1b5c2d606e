// The emergencies of a day in the kept hospitals: how many of their patients the window expects to be cured,
// and how many then are.
//
//     build/game/bench/bench_emergencies [TRIES [LEVEL ...]]
//
// For whoever does nothing, for an ordinary player, who taps, and for one who has prepared as well: there
// come fewer other patients from ten minutes before.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <utility>

#include "app/contests/emergencies.h"
#include "app/contests/emergency_outlook.h"
#include "app/life/on_show.h"
#include "app/progress/hospital_controls.h"
#include "data/lang.h"
#include "data/patients.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/registration.h"
#include "evening/hands.h"
#include "figure.h"
#include "levels.h"
#include "play_game.h"

namespace {

// A Wednesday, on which nothing else goes on.
constexpr std::int64_t wednesday = 1'699'952'400 + 86400;

// Plays the same emergencies with three kinds of players and compares the forecast with the
// outcome. Each try is a game of its own in a new folder: it settles, takes on one of the offered
// batches, notes the forecast as soon as the emergency is there, and goes on until it has ended.
// The main function goes through levels, batches, players and seeds, prints each batch as it is
// finished, and adds up what was promised and cured for each kind of player.
enum class Who { nobody, ordinary, prepared };
constexpr Who everybody[] = {Who::nobody, Who::ordinary, Who::prepared};

struct Attempt {
    int kind = 0, expected = 0, cured = 0, seconds = 0;
    // Its num stays 0 until an emergency has been seen; both the game loop and the check after
    // each try rely on this.
    EmergencyRow row = {};
};

// Runs a forecast from the hospital as it is now to its end within this one call, so the game
// itself doesn't move on meanwhile.
int expectedNow(const Emergency& begun) {
    EmergencyOutlook outlook(*OnShow::getInstance().own(), begun.row(), begun.d_id);
    while (!outlook.isOver()) outlook.live(1000);
    return outlook.expected().cured;
}

Attempt play(int level, std::size_t place, Who who, int seed) {
    constexpr double settling = 600;
    constexpr int fewer = 6, rests_as_usual = 4;
    Options options;
    options.data = std::filesystem::temp_directory_path() / ("emergency-" + engine::randomHex(8));
    options.language = "en";
    options.neighbours = 0;
    options.hospital = level;
    Attempt attempt;
    std::optional<double> began;
    bool taken_on = false, ended = false;
    // Kept outside the callback, because the listener has to last from the first call until the
    // emergency is over.
    engine::Registration listening, changed;
    Hands hands;
    playGame(options, wednesday, seed, 2 * 3600, [&] {
        auto& emergencies = Emergencies::getInstance();
        const double now = engine::clock().now();
        // Done on the first call only. Whoever prepares lets in fewer patients from here on, so
        // the change has the whole settling time to work.
        if (!began) {
            began = now;
            emergencies.askForBatches();
            if (who == Who::prepared) HospitalControls::getInstance().save(fewer, rests_as_usual, false);
            listening = emergencies.ended.listen([&] {
                // Read while the end is being announced, when the emergency can still be asked
                // for.
                const Emergency& over = *Emergencies::getInstance().present();
                attempt.cured = over.num;
                // Time used, not time left: with 300 allowed and 120 left it is 180.
                attempt.seconds = over.row().time - over.secondsLeft();
                ended = true;
            });
        }
        if (who != Who::nobody) hands.play();
        const EmergencyBatch& batch = emergencies.batches()[place];
        // A kind of 0 means there is no batch at this place yet, so it is tried again on the next
        // call. The flag makes sure that only one emergency is created.
        if (!taken_on && now - *began > settling && batch.kind) {
            taken_on = true;
            attempt.kind = batch.kind;
            emergencies.create(batch.kind, false);
        }
        // The row is copied now because it is needed after the game is gone. The forecast is made
        // once, on the first call that finds the emergency.
        if (!attempt.row.num && emergencies.present()) {
            attempt.row = emergencies.present()->row();
            attempt.expected = expectedNow(*emergencies.present());
        }
        return ended;
    });
    std::filesystem::remove_all(options.data);
    return attempt;
}

std::string nameOf(int kind) {
    const auto* const patient = PatientRow::get(kind);
    const auto* const disease = patient ? DiseaseRow::get(patient->disease) : nullptr;
    return disease ? std::string(getlang(disease->name)) : "none";
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto [tries, levels] = Levels(count, words, 3, {20, 30, 40, 55});
    std::puts("level  expected, then cured of how many, and the XP for them: nobody, ordinary, prepared");
    // By who plays: what the window has promised, and what came true.
    std::map<Who, std::pair<double, double>> all;
    for (const int level : levels) {
        for (std::size_t place = 0; place < emergency_batches; ++place) {
            // Outlives the loops below, so the size, name and seconds printed come from the last
            // try of the prepared player.
            Attempt last;
            std::string told, learned;
            for (const Who who : everybody) {
                told += "   ";
                double promised = 0, brought = 0;
                for (int seed = 1; seed <= tries; ++seed) {
                    last = play(level, place, who, seed);
                    told += " " + std::to_string(last.expected) + ":" + std::to_string(last.cured);
                    require(last.row.num > 0, "an emergency was never begun");
                    all[who].first += last.expected;
                    all[who].second += last.cured;
                    // Adds up to a mean: with three tries, 120, 150 and 180 give 40 + 50 + 60 =
                    // 150.
                    promised += static_cast<double>(last.row.experienceFor(last.expected)) / tries;
                    brought += static_cast<double>(last.row.experienceFor(last.cured)) / tries;
                }
                learned += "   " + std::to_string(std::lround(promised)) + ":" +
                           std::to_string(std::lround(brought));
            }
            std::printf("%5d  of %d%s  %s, %d s\n          XP%s\n", level, last.row.num, told.c_str(),
                        nameOf(last.kind).c_str(), last.seconds, learned.c_str());
            std::fflush(stdout);
        }
    }
    // The window speaks for whoever taps now and then. Single tries differ.
    const auto ofPromised = [&](Who who) { return 100 * all[who].second / std::max(1., all[who].first); };
    figure("cured by nobody, of what the window promises", ofPromised(Who::nobody), "%", 100);
    // The share turned round: if 80 are cured of 100 promised, 1e4 / 80 gives 125 %, which is
    // above the mark of 110.
    figure("promised, of what an ordinary player cures", 1e4 / std::max(1., ofPromised(Who::ordinary)), "%",
           110);
    figure("the same for who has prepared", 1e4 / std::max(1., ofPromised(Who::prepared)), "%", 110);
    return verdict();
}
