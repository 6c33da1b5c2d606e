/*
 * Checks when sounds may be heard and how they are tuned to the music. Times are passed in as
 * numbers, so ten minutes of a hospital's noise take no waiting. Keys and pitches are compared in
 * semitones modulo 12, and the bounds on counts and gaps leave room for chance in what is chosen.
 */
#include "app/sound/bustle.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "app/sound/keys.h"
#include "game.h"

namespace {

class BustleTest : public GameTest {
 protected:
    // When each sound was heard in ten minutes in which all of them could be in each frame.
    static std::map<SoundId, std::vector<double>> listenTo(const std::vector<SoundId>& sounds) {
        // One Bustle hears all the sounds, so they compete with each other. In each of the 36,000
        // frames they are offered in the order of the list.
        Bustle bustle;
        std::map<SoundId, std::vector<double>> heard;
        for (int frame = 0; frame < 10 * 60 * 60; ++frame) {
            for (const SoundId sound : sounds) {
                if (bustle.takes(sound, frame / 60.)) heard[sound].push_back(frame / 60.);
            }
        }
        return heard;
    }
};

TEST_F(BustleTest, IsBusyAndNotLoud) {
    using enum SoundId;
    const std::vector all = {door, chatter, cough, sweeping, xray_room, pharmacy, drinking, vomiting};
    std::size_t count = 0;
    for (const auto& [sound, times] : listenTo(all)) {
        count += times.size();
        // adjacent_find looks for two neighbouring times that are too close: 10.0 and 12.5 would
        // be found, 10.0 and 13.0 not.
        const auto soon = [](double before, double after) { return after - before < 3; };
        EXPECT_EQ(std::ranges::adjacent_find(times, soon), times.end()) << soundRow(sound).path;
    }
    // Over ten minutes this means between 20 and 40 sounds a minute, all eight kinds together.
    EXPECT_GT(count, 10 * 20u);
    EXPECT_LT(count, 10 * 40u);
    EXPECT_LT(listenTo({xray_room})[xray_room].size(), 10 * 6u) << "a machine that works alone";
}

TEST_F(BustleTest, HearsFewerFeesTheMoreThereAre) {
    using enum SoundId;
    const std::size_t alone = listenTo({fee})[fee].size(),
                      in_a_crowd = listenTo({door, cough, fee})[fee].size();
    // The smaller count is held against the lower bound and the larger against the upper, so both
    // cases lie between 12 and 18 a minute.
    EXPECT_GT(std::min(alone, in_a_crowd), 10 * 12u);
    EXPECT_LT(std::max(alone, in_a_crowd), 10 * 18u);

    Bustle bustle;
    // Fees at 10, 16, 22 and so on: six seconds apart, none is dropped.
    for (int fees = 0; fees < 20; ++fees) EXPECT_TRUE(bustle.takes(fee, 10 + 6 * fees)) << "now and then";
}

// Whatever is heard with the music: a fourth up or down from G, wherever it has moved to.
TEST(Refrain, StaysInTheScaleAndMovesOn) {
    const std::set<int> scale = {0, 2, 4, 7, 9, 11};
    constexpr int g = 7;
    for (int key = -6; key < 6; ++key) {
        Refrain refrain;
        // No step can be 100, so the first pitch passes the comparison with the one before it.
        int last = 100;
        for (int i = 0; i < 20; ++i) {
            // A pitch is a ratio of frequencies: 2 is an octave and gives 12 semitones, 1 gives 0.
            const double moved = 12 * std::log2(refrain.pitch(SoundId::cured, key));
            const int steps = static_cast<int>(std::lround(moved));
            EXPECT_NEAR(moved, steps, 0.01);
            EXPECT_LE(std::abs(steps), 6);
            EXPECT_NE(steps, last);
            last = steps;
            // The sum is moved by 24 because % keeps the sign of a negative number; the least is 2
            // - 6 - 5 + 24 = 15. In key 0, two steps up turn 7, 12 and 2 into 9, 2 and 4, which
            // are all in the scale.
            for (const int note : {g, g + 5, g - 5})
                EXPECT_TRUE(scale.contains((note + steps - key + 24) % 12)) << steps << " in " << key;
        }
    }
}

TEST(Keys, AFanfareIsInTheKeyOfTheMusicAndNeverMovedFar) {
    for (int key = -6; key < 6; ++key) {
        const Tuned tuned = tunedTo(key);
        // There are two takes, in keys 0 and 5, so that one is near enough. Key -6 is six steps
        // from the first, but one step above the second: 5 + 1 + 6 = 12, which is 0 modulo 12.
        const int recorded_in = tuned.take == 0 ? 0 : 5;
        const int steps = static_cast<int>(std::lround(12 * std::log2(tuned.pitch)));
        EXPECT_EQ((recorded_in + steps - key + 24) % 12, 0) << key;
        EXPECT_LE(std::abs(steps), 4) << key;
    }
}

TEST_F(BustleTest, KnowsWhereTheMusicChangesItsKey) {
    const Keys keys;
    const std::string morning = "sound/city_sound.mp3";
    EXPECT_EQ(keys.at(morning, 1), 5);
    EXPECT_EQ(keys.at(morning, 70), -5);
    EXPECT_EQ(keys.at("sound/choujiang_bg.mp3", 0), -5);
    EXPECT_EQ(keys.at("", 0), 0);
}

TEST_F(BustleTest, PlaysAllPiecesOfAMedleyAndNoneSoonAgain) {
    Medley medley(8);
    std::vector<std::size_t> heard = {medley.playing()};
    for (int i = 0; i < 100; ++i) {
        medley.goOn(8);
        // Looks through the last five pieces at most. At the start there are fewer, and the
        // minimum keeps the search from beginning before the vector does.
        EXPECT_EQ(std::find(heard.end() - std::min<std::ptrdiff_t>(5, std::ssize(heard)), heard.end(),
                            medley.playing()),
                  heard.end());
        heard.push_back(medley.playing());
    }
    EXPECT_EQ(std::set(heard.begin(), heard.end()).size(), 8u);
}

TEST_F(BustleTest, PiecesOfAMedleyThatAreAlikeAreHeardNowAndThen) {
    struct Alike {
        std::set<std::size_t> pieces;
        int one_in, last;
    };
    // Each group starts with `last` at minus its distance, so that a piece heard at i = 0 passes:
    // 0 - (-4) = 4. Piece 10 is in both groups and has to keep both distances.
    std::vector<Alike> alike = {{{3, 4, 6, 10}, 4, -4}, {{0, 10}, 6, -6}};
    Medley medley(10);
    std::set<std::size_t> heard;
    for (int i = 0; i < 500; ++i) {
        heard.insert(medley.playing());
        for (auto& [pieces, one_in, last] : alike) {
            if (!pieces.contains(medley.playing())) continue;
            EXPECT_GE(i - std::exchange(last, i), one_in);
        }
        // The eleventh piece, number 10, joins after a hundred rounds. That all eleven are heard
        // shows that a medley takes in a piece it didn't begin with.
        medley.goOn(i < 100 ? 10 : 11);
    }
    EXPECT_EQ(heard.size(), 11u);
}

TEST_F(BustleTest, AHeapRisesForAsLongAsMoreIsGiven) {
    Heap heap;
    float last = 0;
    // With 1.3 seconds between them the pitch rises each time. After a pause of 46 seconds it has
    // fallen back, and another 0.02 seconds later there is no pitch at all, which means no sound.
    for (const double time : {10., 11.3, 12.6, 13.9}) {
        const float now = heap.pitch(time).value();
        EXPECT_GT(now, last);
        last = now;
    }
    EXPECT_LT(heap.pitch(60).value(), last);
    EXPECT_FALSE(heap.pitch(60.02)) << "a rattle";
}

}  // namespace
