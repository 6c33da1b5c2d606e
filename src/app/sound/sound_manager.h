#pragma once

#include <cstddef>
#include <map>
#include <string>

#include "app/sound/bustle.h"
#include "app/sound/keys.h"
#include "app/sound/sound_id.h"
#include "engine/geometry.h"
#include "engine/registration.h"
#include "engine/sound.h"
#include "framework/session.h"

// Plays the sounds of the game by name, as far as the player wants to hear them:
//
//     SoundManager::getInstance().playSound(SoundId::phone);
//
// Every button that is pressed clicks by itself.
class SoundManager : public SessionModule<SoundManager> {
 public:
    ~SoundManager();
    // Reads what this player chose; on the title, before anybody is known, what was chosen last on this
    // device. Until then all is silent.
    void begin();

    // Music takes the place of the music that plays.
    void playSound(SoundId sound);
    // An effect that comes from somewhere on the screen: from the left or the right, softer from beyond the
    // edge, and from far away not at all.
    void playSound(SoundId sound, engine::Point from);
    // What goes on in the hospital by itself, once and only now and then (Bustle): whether it was heard now.
    // Nobody hears what is off the screen. So many times as high as usual.
    bool playInPassing(SoundId sound, engine::Point from, float pitch = 1);
    // What is heard all the time, however slow the machine is: whoever wants it says so again and again, and
    // how loud it is now. 0 ends it.
    void lieUnderAll(SoundId sound, float volume);
    // Of an effect that was started several times, the last one stops.
    void stopSoundPlay(SoundId sound);
    bool isHeard(SoundId sound) const;

    void suspendAllSound();
    void recoverAllSuspendSound();

    // The player's choices, kept on this device: `off` silences from now on, and says nothing to what plays.
    void setSoundSwitch(bool off);
    void setMusicSwitch(bool off);
    // While it is set, stopSoundPlay lets the music play on.
    void stopMusicSwitch(bool guard);
    bool soundOff() const { return sound_off_.on; }
    bool musicOff() const { return music_off_.on; }

 private:
    struct Switch {
        std::string key;
        bool on = false;
    };
    void play(SoundId sound, engine::Effect how);
    // Whether a signal has to wait for its turn. It is played then.
    bool waits(SoundId signal);
    engine::Sound::Handle start(SoundId sound, engine::Effect how);
    // The music, until it goes on.
    void rest(int seconds);
    void read(Switch& which);
    void set(Switch& which, bool on);

    Switch sound_off_{"soundSwitch"}, music_off_{"musicSwitch"}, keeps_music_{"stopMusic"};
    bool known_ = false;
    double last_fanfare_ = -1000, last_cure_ = -1000, next_signal_ = -1000;
    engine::Sound::Handle cured_ = 0;
    std::map<SoundId, engine::Registration> waiting_;
    double rests_until_ = 0;
    Bustle bustle_;
    Heap heap_;
    Refrain refrain_;
    Keys keys_;
    engine::Registration touches_, presses_, refusals_, knocks_, music_ends_, rest_;
    SoundId music_ = SoundId::hospital_music;  // the last that was asked for
    std::map<SoundId, Medley> medleys_;
    std::map<SoundId, engine::Sound::Handle> playing_, under_all_;
    std::map<SoundId, std::size_t> takes_;
};
