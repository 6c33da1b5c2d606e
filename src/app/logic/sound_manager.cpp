/*
 * Plays and stops sounds as their rows in a table say, and obeys three switches that are kept in
 * the store. Until Init has read them, known_ is false and only sounds marked again_always are
 * heard. Setting a switch only remembers it; volume and music change through the other methods.
 */
#include "app/logic/sound_manager.h"

#include "app/app.h"
#include "engine/engine.h"
#include "engine/store.h"

namespace {
constexpr float behind_a_window = 0.2f;
constexpr float effects_volume = 0.3f;
}  // namespace

void SoundManager::Init() {
    for (Switch* one : {&sound_off_, &music_off_, &keeps_music_}) read(*one);
    known_ = true;
    presses_ = engine::engine().pressed.listen([this] { playSound(SOUND_TYPE::BUTTON_MUSIC); });
    // As loud as after switching them off and on.
    sound_off_.on ? suspendAllSound() : recoverAllSuspendSound();
    // A window that was open when the last session ended has left it low.
    setVolumeSize(true);
}

void SoundManager::read(Switch& which) {
    // The key begins with the player's id, so each player has switches of their own, and the id
    // must be known before Init.
    which.on = engine::store().boolean(app().player_id + which.key);
}

void SoundManager::set(Switch& which, bool on) {
    which.on = on;
    engine::store().setBoolean(app().player_id + which.key, on);
    engine::store().flush();
}

void SoundManager::playSound(SOUND_TYPE sound) {
    using enum SoundRow::Play;
    const SoundRow& row = soundRow(sound);
    const std::string path(row.path);
    if (row.play == music) {
        // Music that is refused here is not remembered: after the switch is turned, it must be
        // asked for again.
        if (known_ && !music_off_.on) engine::sound().playMusic(path);
    } else if (row.play == again_always || (known_ && !sound_off_.on)) {
        // Whatever is not played once repeats. One handle is kept for each sound, the latest, and
        // that is the one stopSoundPlay stops.
        playing_[sound] = engine::sound().playEffect(path, row.play != once);
    }
}

void SoundManager::stopSoundPlay(SOUND_TYPE sound) {
    const SoundRow& row = soundRow(sound);
    if (!row.stops) return;
    if (row.play == SoundRow::Play::music) {
        if (!keeps_music_.on) engine::sound().stopMusic();
    } else if (const auto found = playing_.find(sound); found != playing_.end()) {
        engine::sound().stopEffect(found->second);
    }
}

void SoundManager::stopAllSound() {
    engine::sound().stopMusic();
    engine::sound().stopEffects();
}

void SoundManager::setVolumeSize(bool full) {
    engine::sound().setMusicVolume(full ? 1 : behind_a_window);
}

void SoundManager::suspendAllSound() {
    // Effects go on unheard, and the music is left alone.
    engine::sound().setEffectsVolume(0);
}

void SoundManager::recoverAllSuspendSound() {
    engine::sound().setEffectsVolume(effects_volume);
}

void SoundManager::setSoundSwitch(bool off) {
    set(sound_off_, off);
}
void SoundManager::setMusicSwitch(bool off) {
    set(music_off_, off);
}
void SoundManager::stopMusicSwitch(bool guard) {
    set(keeps_music_, guard);
}
