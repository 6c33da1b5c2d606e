#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

// One track of music and many effects at a time. On a machine without sound everything goes its way in
// silence. Volumes go from 0 to 1.
class Sound {
 public:
    // Of one started effect. Stopping one that has ended does nothing.
    using Handle = unsigned;

    // `find` gives the path of a file that the game names, or an empty one. Without `audible` no device is
    // opened.
    Sound(std::function<std::string(const std::string& name)> find, bool audible);
    ~Sound();
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    // Again and again, in place of the music that plays.
    void playMusic(const std::string& name);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();
    void setMusicVolume(float volume);
    // What plays or is paused; empty for none.
    const std::string& music() const;

    // 0 when it can't be played.
    Handle playEffect(const std::string& name, bool repeats = false);
    void stopEffect(Handle effect);
    void stopEffects();
    void setEffectsVolume(float volume);
    bool playing(Handle effect) const;

    // While the application is in the background.
    void pause();
    void resume();

 private:
    struct Mixer;
    std::unique_ptr<Mixer> mixer_;
};

}  // namespace engine
