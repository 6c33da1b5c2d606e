#pragma once

#include <memory>
#include <string>

#include "engine/files.h"
#include "engine/signal.h"

namespace engine {

// How an effect is heard.
struct Effect {
    bool repeats = false;  // until it is stopped
    bool varies = false;   // a little higher or lower each time, as nobody knocks twice in the same way
    bool recedes = false;  // the other way round: it comes nearer as a piece ends, and goes with the next one
    float pitch = 1;       // so many times as high
    float volume = 1;
    float side = 0;      // from -1, all to the left, to 1
    float leads = 0;     // for so many seconds, the music steps back for it
    float walls = 0.1f;  // how much of it comes back from them
};

// One track of music and many effects at a time. On a machine without sound everything goes its way in
// silence. Volumes go from 0 to 1.
class Sound {
 public:
    // Of one started effect. Stopping one that has ended does nothing.
    using Handle = unsigned;

    // Without `audible` no device is opened.
    Sound(FindFile find, bool audible);
    ~Sound();
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    // In place of the music that plays. What was interrupted goes on where it was. It is heard again and
    // again, or until its end: then whoever listens says what follows.
    void playMusic(const std::string& name, bool repeats = true);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();
    bool musicPaused() const;
    Signal<> musicEnded;
    // It gets there within a moment.
    void setMusicVolume(float volume);
    // What plays or is paused; empty for none.
    const std::string& music() const;
    // For how many seconds it has played, from its beginning.
    double musicAt() const;
    // Whether there is more of it than a last chord that fades.
    bool musicFills() const;

    // 0 when it can't be played. Many of the same at once are a crowd: each is softer than the one before.
    Handle playEffect(const std::string& name, const Effect& how = {});
    void stopEffect(Handle effect);
    // What would get in the way of something greater is gone within a moment. What recedes and repeats goes
    // as it came, within some seconds: another one may take its place unnoticed.
    void fadeEffect(Handle effect);
    void stopEffects();
    void setEffectsVolume(float volume);
    bool playing(Handle effect) const;

    // Once a frame. When the system's sound service has started anew, all is heard again within a second.
    void advance(double seconds);

    // While the application is in the background.
    void pause();
    void resume();

 private:
    void findDeviceAgain(double seconds);

    struct Mixer;
    std::unique_ptr<Mixer> mixer_;
};

}  // namespace engine
