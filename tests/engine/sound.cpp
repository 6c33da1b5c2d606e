/*
 * Plays small generated WAV files through SDL_mixer and asks both Sound and the mixer what became
 * of them. The tests choose the audio driver in the environment before a Sound opens the device;
 * the dummy one needs no hardware. Two clocks matter: the mixer plays in real time on its own
 * thread, while Sound's own changes, such as volumes and the next piece, happen in advance().
 * Where a piece has to end or fade, a test therefore waits and then advances.
 */
#include "engine/sound.h"

#include <SDL_events.h>
#include <SDL_mixer.h>
#include <SDL_timer.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <vector>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/walls.h"
#include "log_lines.h"
#include "temporary_folder.h"

namespace {

// Half a second of nothing much, or less.
std::string wave(std::size_t bytes = 8000) {
    // Takes the first bytes of the number as they lie in memory, which is the order WAV wants on a
    // little-endian machine.
    const auto number = [](std::uint32_t value, int bytes) {
        return std::string(reinterpret_cast<const char*>(&value), static_cast<std::size_t>(bytes));
    };
    const std::string samples(bytes, '\x10');
    // The header describes one channel of 16-bit PCM at 8000 samples a second, thus 16000 bytes a
    // second: 8000 bytes last half a second, 200 only 12.5 ms. The size after "RIFF" leaves out
    // its own first 8 bytes, hence 36 and not 44.
    return "RIFF" + number(static_cast<std::uint32_t>(samples.size()) + 36, 4) + "WAVEfmt " + number(16, 4) +
           number(1, 2) + number(1, 2) + number(8000, 4) + number(16000, 4) + number(2, 2) + number(16, 2) +
           "data" + number(static_cast<std::uint32_t>(samples.size()), 4) + samples;
}

// The same calls have the same effects on a player's machine and on one without sound.
TEST(Sound, GoesItsWayHeardOrNot) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    const engine::Files files({folder.path}, folder.path);
    // Stored as .wav but asked for as .mp3 below: the search has to find the same name with
    // another ending.
    ASSERT_TRUE(files.write("sound/loop.wav", wave()));
    for (const bool audible : {true, false}) {
        ErrorLines errors;
        engine::Sound sound([&](const std::string& name) { return files.find(name); }, audible);
        sound.playMusic("sound/loop.mp3");
        EXPECT_EQ(sound.music(), "sound/loop.mp3");
        sound.setMusicVolume(0.2f);
        sound.pause();
        sound.resume();

        // Repeating effects do not end by themselves, so only the calls below can stop them, with
        // sound or without.
        const auto first = sound.playEffect("sound/loop.mp3", {.repeats = true}),
                   second = sound.playEffect("sound/loop.mp3", {.repeats = true});
        EXPECT_NE(first, second);
        sound.stopEffect(second);
        // Stopping what has already stopped must do no harm.
        sound.stopEffect(second);
        EXPECT_TRUE(sound.playing(first));
        EXPECT_FALSE(sound.playing(second));
        sound.stopEffects();
        EXPECT_FALSE(sound.playing(first));
        sound.stopMusic();
        EXPECT_EQ(sound.music(), "");
        EXPECT_TRUE(errors.empty());
    }
}

TEST(Sound, MusicStepsBackForAFanfare) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    ASSERT_TRUE(engine::Files({}, folder.path).write("loop.wav", wave()));
    engine::Sound sound([&](const std::string& name) { return folder.path / name; }, true);
    sound.playMusic("loop.wav");
    // The effect leads for 1.5 seconds, so after one second the music is still held back.
    ASSERT_NE(sound.playEffect("loop.wav", {.repeats = true, .leads = 1.5f}), 0u);
    sound.advance(1);
    // -1 asks for the volume without changing it.
    const int behind = Mix_VolumeMusic(-1);
    sound.stopEffects();
    // The volume returns in advance(), not at the moment the effect stops.
    sound.advance(1);
    EXPECT_GT(behind, 0);
    EXPECT_LT(behind, Mix_VolumeMusic(-1));
}

TEST(Walls, GiveBackToBothEarsWhatSoonFades) {
    engine::Walls walls;
    // Something short, on the left.
    std::vector<float> heard(2000);
    // Left and right alternate, so even places are the left ear. The sign changes every 20 frames,
    // a square wave of about 1100 Hz that lasts 1000 frames, or 23 ms.
    for (std::size_t i = 0; i < heard.size(); i += 2) heard[i] = i % 80 < 40 ? 0.5f : -0.5f;
    walls.hear(heard.data(), heard.size(), 1);
    // Each call fetches the next stretch of the echo, so the order of the calls is the order in
    // time.
    const auto loudest = [&](double seconds) {
        std::array<float, 2> most{};
        std::vector<float> back(2 * static_cast<std::size_t>(44100 * seconds));
        walls.answer(back.data(), back.size(), 1);
        for (std::size_t i = 0; i < back.size(); ++i) most[i % 2] = std::max(most[i % 2], std::abs(back[i]));
        return most;
    };
    // These cover 0 to 0.2, 0.2 to 0.8 and 0.8 to 1 second after the sound.
    const auto first = loudest(0.2), second = loudest(0.6), late = loudest(0.2);
    for (const std::size_t ear : {0, 1}) {
        EXPECT_GT(first[ear], 0.02f);
        // The echo may hardly exceed the 0.5 that went in, or it would build up.
        EXPECT_LT(first[ear], 0.6f);
        EXPECT_LT(second[ear], first[ear]);
        EXPECT_LT(late[ear], first[ear] / 100);
    }
    // Both ears hear the echo, but the side it came from hears more.
    EXPECT_GT(first[0], first[1]);
}

TEST(Sound, TellsWhenAPieceHasEnded) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    const engine::Files files({}, folder.path);
    ASSERT_TRUE(files.write("first.wav", wave(200)) && files.write("second.wav", wave(2000)));
    engine::Sound sound([&](const std::string& name) { return folder.path / name; }, true);
    int ended = 0;
    const engine::Registration ends = sound.musicEnded.listen([&] {
        ++ended;
        // Starts the next piece from within the event, which must not confuse the one that has
        // just ended.
        sound.playMusic("second.wav");
    });
    sound.playMusic("first.wav", false);
    // Goes on for at least 60 rounds, some 300 ms, even after the first end. The second piece
    // lasts 125 ms, so it would have ended again by then if it did not repeat.
    for (int i = 0; i < 400 && (i < 60 || !ended); ++i) {
        SDL_Delay(5);
        sound.advance(0.005);
    }
    EXPECT_EQ(ended, 1) << "the second is played again and again";
    EXPECT_EQ(sound.music(), "second.wav");
}

TEST(Sound, ThePieceBeforeFadesUntilTheNextOneBegins) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    const engine::Files files({}, folder.path);
    ASSERT_TRUE(files.write("first.wav", wave()) && files.write("second.wav", wave()));
    engine::Sound sound([&](const std::string& name) { return folder.path / name; }, true);
    int ended = 0;
    const engine::Registration ends = sound.musicEnded.listen([&] { ++ended; });
    // Waits for the mixer to finish the fade, 2 seconds at most; the one advance() then lets Sound
    // begin the piece that is due.
    const auto waits = [&] {
        for (int i = 0; i < 400 && Mix_FadingMusic() == MIX_FADING_OUT; ++i) SDL_Delay(5);
        sound.advance(0.005);
    };
    sound.playMusic("first.wav");
    sound.playMusic("second.wav");
    // The second piece is only noted for now; the first is still fading.
    EXPECT_EQ(Mix_FadingMusic(), MIX_FADING_OUT);
    waits();
    EXPECT_EQ(Mix_PlayingMusic(), 1);
    EXPECT_EQ(sound.music(), "second.wav");

    // A film begins in that moment, and the music is switched off and on.
    sound.playMusic("first.wav");
    sound.pauseMusic();
    // The fade stands still while the music is paused, so stopping must drop both the fade and the
    // pause. Otherwise the next piece would wait for an end that never comes.
    sound.stopMusic();
    sound.playMusic("second.wav");
    EXPECT_NE(Mix_FadingMusic(), MIX_FADING_OUT);
    EXPECT_EQ(Mix_PausedMusic(), 0);

    sound.stopMusic();
    waits();
    EXPECT_EQ(Mix_PlayingMusic(), 0);
    // The event is for pieces that run out, not for those replaced or stopped.
    EXPECT_EQ(ended, 0) << "it was stopped";
}

// A challenge may end while its player watches a film.
TEST(Sound, MusicThatBeginsDuringAPauseWaitsForItsEnd) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    ASSERT_TRUE(engine::Files({}, folder.path).write("loop.wav", wave()));
    engine::Sound sound([&](const std::string& name) { return folder.path / name; }, true);
    sound.playMusic("loop.wav");
    sound.pauseMusic();
    // Starting a piece makes the mixer play, so the pause has to be applied to the new one too.
    sound.playMusic("loop.wav");
    EXPECT_EQ(Mix_PausedMusic(), 1);
    sound.resumeMusic();
    EXPECT_EQ(Mix_PausedMusic(), 0);
}

TEST(Sound, ThatCannotBePlayedIsToldOnce) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    const engine::Files files({folder.path}, folder.path);
    // 30 bytes end in the middle of the format description: the file is found but cannot be
    // decoded.
    ASSERT_TRUE(files.write("broken.ogg", wave().substr(0, 30)));
    engine::Sound sound([&](const std::string& name) { return files.find(name); }, true);
    ErrorLines errors;
    for (int i = 0; i < 3; ++i) {
        // 0 stands for an effect that does not play.
        EXPECT_EQ(sound.playEffect("broken.mp3"), 0u);
        EXPECT_EQ(sound.playEffect("missing.mp3"), 0u);
        sound.playMusic("missing.mp3");
        sound.playMusic("broken.mp3");
        EXPECT_EQ(sound.music(), "");
    }
    // Twelve calls fail, but each of the two names is reported once, whether asked for as effect
    // or as music.
    EXPECT_EQ(errors.size(), 2u);
}

TEST(Sound, RestsWhileTheGameIsInTheBackground) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    ASSERT_TRUE(engine::Files({}, folder.path).write("loop.wav", wave()));
    engine::Engine engine({.resources = {folder.path}, .sound = true});
    ASSERT_NE(engine::sound().playEffect("loop.wav", {.repeats = true}), 0u);
    // In its first millisecond the mixer can't pause.
    SDL_Delay(2);
    engine.toBackground();
    // With -1 the mixer counts the paused channels, and just one effect was started.
    EXPECT_EQ(Mix_Paused(-1), 1);
    // The game may go on there.
    EXPECT_FALSE(engine::sound().playing(engine::sound().playEffect("loop.wav")));
    engine.toForeground();
    EXPECT_EQ(Mix_Paused(-1), 0);
}

TEST(Sound, GoesOnWhenTheSystemsSoundServiceHasStartedAnew) {
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    const TemporaryFolder folder;
    ASSERT_TRUE(engine::Files({}, folder.path).write("loop.wav", wave()));
    engine::Sound sound([&](const std::string& name) { return folder.path / name; }, true);
    sound.setEffectsVolume(0.5f);
    sound.playMusic("loop.wav");
    // Pretends that the output device has vanished, as SDL would report it.
    SDL_Event lost{};
    lost.type = SDL_AUDIODEVICEREMOVED;
    lost.adevice.which = 2;
    SDL_PushEvent(&lost);
    sound.advance(0.1);
    // 0 means that no device is open: the old one is closed first and a new one opened later.
    EXPECT_EQ(Mix_QuerySpec(nullptr, nullptr, nullptr), 0) << "the old device plays for nobody";
    // The wish for music outlasts the device, so that it can be taken up again.
    EXPECT_EQ(sound.music(), "loop.wav");
    sound.advance(1);
    EXPECT_EQ(Mix_PlayingMusic(), 1);
    // A newly opened mixer starts at full volume, so the setting has to be applied again.
    EXPECT_EQ(Mix_Volume(0, -1), MIX_MAX_VOLUME / 2);
    EXPECT_TRUE(sound.playing(sound.playEffect("loop.wav")));
}

TEST(Sound, SaysNothingOnAMachineWithoutIt) {
    ::setenv("SDL_AUDIODRIVER", "alsa", 1);
    ErrorLines errors;
    // ALSA's library writes its complaints straight to stderr, past the log, so capturing must
    // begin before the device is opened.
    testing::internal::CaptureStderr();
    const engine::Sound sound([](const std::string&) { return std::string(); }, true);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    EXPECT_TRUE(errors.empty());
}

}  // namespace
