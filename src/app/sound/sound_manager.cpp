#include "app/sound/sound_manager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/app.h"
#include "app/records/known_level.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/shake_head.h"

namespace {
constexpr float effects_volume = 0.3f;

// After a piece the band puts its instruments down. Then one hears the house, which is further away while
// they play.
constexpr int shortest_rest = 6, longest_rest = 12;  // seconds
// Joy isn't followed by silence.
constexpr int rest_after_a_fanfare = 3;
// While a great moment lasts, nobody else begins. A medal that comes this soon after it gets three notes, and
// a cure this soon after another one two.
constexpr double great_moment = 2, still_in_the_ear = 20;
constexpr double at_once = 0.3;
constexpr double its_first_bars = 5;
// What begins along with it, as the coins that it brings, is heard behind it.
constexpr double its_beginning = 1;
constexpr float behind_a_fanfare = 0.4f;
// Between two pieces, there is no music that joy has to be heard above.
constexpr float in_a_quiet_house = 0.6f;
// For what is softer, as it comes from beyond the edge, the music plays on.
constexpr float worth_a_pause = 0.5f;

// Whoever comes in hears the house first, and then one thing that calls after the other.
constexpr double comes_in = 4, between_signals = 2;

// In points beyond the edge of the screen.
constexpr float out_of_earshot = 300;
// What happens on the map is heard through the house, and what happens in the middle of the screen is
// nearest.
constexpr float in_the_house = 0.3f, at_the_edge = 0.25f, cured_at_the_edge = 0.6f;

// The last piece is for hospitals that have grown.
std::size_t piecesOf(SoundId music) {
    constexpr int has_grown = 20;
    const std::size_t all = soundRow(music).takes;
    return music == SoundId::hospital_music && knownLevel() < has_grown ? all - 1 : all;
}

// Nothing comes from one side alone.
constexpr float widest = 0.6f;
float sideOf(engine::Point from) {
    return widest * std::clamp(2 * from.x / engine::stage().size().width - 1, -1.f, 1.f);
}
}  // namespace

SoundManager::~SoundManager() {
    for (const auto& [sound, heard] : under_all_) engine::sound().fadeEffect(heard);
}

void SoundManager::begin() {
    for (Switch* one : {&sound_off_, &music_off_, &keeps_music_}) read(*one);
    known_ = true;
    touches_ = engine::engine().touched.listen([this] { playSound(SoundId::touch); });
    presses_ = engine::engine().pressed.listen([this] { playSound(SoundId::button); });
    refusals_ = engine::engine().refused.listen([this] { playSound(SoundId::refusal); });
    knocks_ = engine::knocked().listen([this] { playSound(SoundId::knock); });
    music_ends_ = engine::sound().musicEnded.listen([this] {
        medleys_.at(music_).goOn(piecesOf(music_));
        const bool was_great = engine::clock().now() < last_fanfare_ + still_in_the_ear;
        rest(was_great ? rest_after_a_fanfare : engine::random().between(shortest_rest, longest_rest));
    });
    // As loud as after switching them off and on.
    sound_off_.on ? suspendAllSound() : recoverAllSuspendSound();
}

void SoundManager::rest(int seconds) {
    rests_until_ = engine::clock().now() + seconds;
    rest_ = engine::scheduler().once(seconds, [this] { playSound(music_); });
}

void SoundManager::read(Switch& which) {
    which.on = engine::store().boolean(app().player_id + which.key);
}

void SoundManager::set(Switch& which, bool on) {
    which.on = on;
    // The title asks before it is known who plays.
    for (const std::string& player : {app().player_id, std::string()})
        engine::store().setBoolean(player + which.key, on);
    engine::store().flush();
}

void SoundManager::playSound(SoundId sound) {
    play(sound, {});
}

void SoundManager::playSound(SoundId sound, engine::Point from) {
    const engine::Size screen = engine::stage().size();
    const auto beyond = [](float at, float size) { return std::max({0.f, -at, at - size}); };
    const float away = std::hypot(beyond(from.x, screen.width), beyond(from.y, screen.height));
    if (away >= out_of_earshot) return;
    play(sound, {.volume = 1 - away / out_of_earshot, .side = sideOf(from), .walls = in_the_house});
}

bool SoundManager::playInPassing(SoundId sound, engine::Point from, float pitch) {
    const engine::Size screen = engine::stage().size();
    const bool seen = from.x >= 0 && from.x <= screen.width && from.y >= 0 && from.y <= screen.height;
    // A film has the floor.
    if (engine::sound().musicPaused()) return false;
    const double now = engine::clock().now();
    if (!known_ || sound_off_.on || !seen) return false;
    if (now < last_fanfare_ + great_moment && soundRow(sound).play != SoundRow::Play::around) return false;
    const float away =
        std::max(std::abs(2 * from.x / screen.width - 1), std::abs(2 * from.y / screen.height - 1));
    if (!bustle_.takes(sound, now, away)) return false;
    const auto heard = start(
        sound, {.pitch = pitch,
                .volume = std::lerp(1.f, sound == SoundId::cured ? cured_at_the_edge : at_the_edge, away),
                .side = sideOf(from),
                .walls = in_the_house});
    if (sound == SoundId::cured) cured_ = heard;
    return true;
}

void SoundManager::lieUnderAll(SoundId sound, float volume) {
    engine::Sound::Handle& heard = under_all_[sound];
    // A film has the floor.
    if (engine::sound().musicPaused()) volume = 0;
    const bool goes_on = volume > 0 && heard;
    if (!known_ || sound_off_.on || (goes_on && !bustle_.takes(sound, engine::clock().now()))) return;
    engine::sound().fadeEffect(std::exchange(heard, 0));
    if (volume > 0) heard = start(sound, {.repeats = true, .volume = volume, .walls = in_the_house});
}

engine::Sound::Handle SoundManager::start(SoundId sound, engine::Effect how) {
    using enum SoundRow::Play;
    const double now = engine::clock().now();
    if (sound == SoundId::medal && now < last_fanfare_ + still_in_the_ear) sound = SoundId::another_medal;
    if (sound == SoundId::cured && now < std::exchange(last_cure_, now) + still_in_the_ear)
        sound = SoundId::another_cure;
    const SoundRow& row = soundRow(sound);
    if (row.play == climbs) {
        const auto pitch = heap_.pitch(now);
        if (!pitch) return 0;
        how.pitch = *pitch;
    }
    how.varies = row.play == often || row.play == around || (row.play == again_always && !how.repeats);
    if (how.volume > worth_a_pause) how.leads = row.leads;
    if ((row.leads > 0 || row.play == tuned) && !engine::sound().musicFills()) how.volume *= in_a_quiet_house;
    const bool is_great = row.play == fanfare && how.leads > 0;
    // One is enough for two rooms that are ready together.
    if (is_great && now < last_fanfare_ + at_once && isHeard(sound)) return playing_[sound];
    if (now < last_fanfare_ + its_beginning && !how.repeats) how.volume *= behind_a_fanfare;
    if (is_great) {
        last_fanfare_ = now;
        // They would tread on each other.
        engine::sound().fadeEffect(cured_);
        if (rest_ && rests_until_ > now + rest_after_a_fanfare) rest(rest_after_a_fanfare);
    }
    how.recedes = row.play == around;
    const int key = keys_.at(engine::sound().music(), engine::sound().musicAt());
    if (row.play == sings) how.pitch = refrain_.pitch(sound, key);
    std::size_t take = how.repeats && !how.recedes ? 0 : takes_[sound]++;
    if (row.play == tuned || row.play == fanfare) {
        const Tuned nearest = tunedTo(key);
        how.pitch = nearest.pitch;
        take = nearest.take;
    }
    // A medal that is told of on the player's return: the music has only just begun.
    if (sound == SoundId::medal && engine::sound().musicAt() < its_first_bars) how.leads = 0;
    return engine::sound().playEffect(row.take(take), how);
}

void SoundManager::play(SoundId sound, engine::Effect how) {
    using enum SoundRow::Play;
    const SoundRow& row = soundRow(sound);
    if (row.play == music) {
        if (sound != std::exchange(music_, sound))
            next_signal_ = std::max(next_signal_, engine::clock().now() + comes_in);
        const Medley& medley = medleys_.try_emplace(sound, piecesOf(sound)).first->second;
        if (!known_ || music_off_.on) return;
        rest_.end();
        engine::sound().playMusic(row.take(medley.playing()), row.takes == 1);
    } else if (row.play == again_always || (known_ && !sound_off_.on)) {
        if ((sound == SoundId::phone || sound == SoundId::medal) && waits(sound)) return;
        how.repeats = row.play == again || row.play == again_always;
        playing_[sound] = start(sound, how);
    }
}

bool SoundManager::waits(SoundId signal) {
    const double now = engine::clock().now();
    // What calls before the hospital is there belongs to those who come in, too.
    const double turn = std::max(music_ == SoundId::title_music ? now + comes_in : now, next_signal_);
    engine::Registration& waiting = waiting_[signal];
    // Who calls twice meanwhile is heard once.
    if (waiting) return true;
    next_signal_ = turn + between_signals;
    if (turn <= now) return false;
    waiting = engine::scheduler().once(turn - now, [this, signal] {
        if (!sound_off_.on) playing_[signal] = start(signal, {});
        waiting_[signal].end();
    });
    return true;
}

void SoundManager::stopSoundPlay(SoundId sound) {
    const SoundRow& row = soundRow(sound);
    if (!row.stops) return;
    if (row.play == SoundRow::Play::music) {
        if (keeps_music_.on) return;
        rest_.end();
        engine::sound().stopMusic();
    } else if (const auto found = playing_.find(sound); found != playing_.end()) {
        engine::sound().stopEffect(found->second);
    }
}

bool SoundManager::isHeard(SoundId sound) const {
    const auto found = playing_.find(sound);
    return found != playing_.end() && engine::sound().playing(found->second);
}

void SoundManager::suspendAllSound() {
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
