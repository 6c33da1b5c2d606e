/*
 * Collects the file names of all takes of the sounds from 1 to another_cure, then decodes each
 * file once and checks that its loudest sample is neither too faint nor near the 16-bit limit.
 */
#include "app/sound/sound_id.h"

#include <SDL_audio.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <set>
#include <span>

#include "engine/files.h"

namespace {

TEST(SoundType, EverySoundIsHeardAndNotCutOff) {
    const engine::Files files({GAME_RESOURCES, GAME_ART});
    std::set<std::string> names;
    for (int sound = 1; sound <= static_cast<int>(SoundId::another_cure); ++sound) {
        const SoundRow& row = soundRow(SoundId(sound));
        for (std::size_t take = 0; take < row.takes; ++take) names.insert(row.take(take));
        // An index one past the last take falls back to the row's path.
        EXPECT_EQ(row.take(row.takes), row.path);
    }
    for (const std::string& name : names) {
        SDL_AudioSpec kind;
        Uint8* bytes = nullptr;
        Uint32 length = 0;
        ASSERT_TRUE(SDL_LoadWAV(files.find(name).c_str(), &kind, &bytes, &length)) << name;
        ASSERT_EQ(kind.format, AUDIO_S16) << name;
        int peak = 0;
        // length counts bytes, two to a sample. Widening to int keeps abs(-32768) from
        // overflowing.
        for (const std::int16_t sample : std::span(reinterpret_cast<std::int16_t*>(bytes), length / 2))
            peak = std::max(peak, std::abs(int{sample}));
        SDL_FreeWAV(bytes);
        EXPECT_GT(peak, 300) << name;
        EXPECT_LT(peak, 30000) << name;
    }
}

}  // namespace
