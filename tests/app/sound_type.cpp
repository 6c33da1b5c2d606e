/*
 * Checks that each SOUND_TYPE from 1 to WARTER, both included, names a file found in the resource
 * or art folder.
 */
#include "app/config/sound_type.h"

#include <gtest/gtest.h>

#include "engine/files.h"

namespace {

TEST(SoundType, EverySoundIsThere) {
    const engine::Files files({GAME_RESOURCES, GAME_ART});
    for (int sound = 1; sound <= static_cast<int>(SOUND_TYPE::WARTER); ++sound) {
        const std::string name(soundRow(SOUND_TYPE(sound)).path);
        EXPECT_TRUE(files.exists(name)) << name;
    }
}

}  // namespace
