#include "engine/sound.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "engine/log.h"
#include "engine/recording.h"
#include "engine/walls.h"

namespace engine {
namespace {

// More effects at a time than anyone can tell apart.
constexpr int channelCount = 32;

// How loud the music stays while something leads, and the seconds in which it gets ten times as loud or as
// soft: it makes room before the first note has sounded, and takes its time to return.
constexpr float musicBehind = 0.3f, musicRises = 5, musicFalls = 0.9f, musicMakesRoom = 0.2f;
constexpr float hardlyHeard = 0.01f;
// The same for what recedes: how loud it is behind the music. In a short rest it comes a little nearer, in a
// long one all the way, and a first bar later it is far away again. A last chord takes so many seconds to go.
constexpr float behindMusic = 0.45f, houseRises = 10, houseFalls = 4.5f;
constexpr double lastChordFades = 2.5;
constexpr int effectFadesOut = 250;  // milliseconds
// What recedes and repeats lies under all the rest: one hears neither its beginning nor its end.
constexpr int bedFades = 2500;
constexpr int musicFadesIn = 500, musicFadesOut = 500;  // milliseconds

using Music = std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)>;

int mixerVolume(float volume) {
    return static_cast<int>(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME);
}

// Whether it moved. `rises` and `falls` are the seconds in which it gets ten times as loud or as soft.
bool approach(float& heard, float aim, double seconds, float rises, float falls) {
    if (heard == aim) return false;
    const float times = std::pow(10.f, static_cast<float>(seconds) / (aim < heard ? falls : rises));
    heard = std::clamp(aim, heard / times, std::max(heard, hardlyHeard) * times);
    return true;
}

// Where effects are heard. The device's own thread is in here while anything plays.
struct Room {
    Walls walls;
    std::array<std::atomic<float>, channelCount> shares{};
    std::atomic<float> volume = 1;
};

void toTheWalls(int channel, void* stream, int bytes, void* room) {
    auto& here = *static_cast<Room*>(room);
    here.walls.hear(static_cast<const float*>(stream), static_cast<std::size_t>(bytes) / sizeof(float),
                    here.shares[static_cast<std::size_t>(channel)]);
}

// What the game plays leaves room for much at once, so the whole is lifted at the end, to be as loud as other
// programs are. Peaks that get too high are bent, not cut off.
void master(void* room, Uint8* stream, int bytes) {
    constexpr float lift = 3.8f, straight = 0.6f, rest = 1 - straight;
    auto* const samples = reinterpret_cast<float*>(stream);
    const std::size_t count = static_cast<std::size_t>(bytes) / sizeof(float);
    auto& here = *static_cast<Room*>(room);
    here.walls.answer(samples, count, here.volume);
    for (std::size_t i = 0; i < count; ++i) {
        samples[i] *= lift;
        const float over = std::abs(samples[i]) - straight;
        if (over > 0) samples[i] = std::copysign(straight + rest * std::tanh(over / rest), samples[i]);
    }
}

// The system's sound library fills the terminal with complaints when there is no sound card. Nobody needs
// them.
struct QuietErrors {
    QuietErrors() : terminal(::fcntl(2, F_DUPFD_CLOEXEC, 3)) {
        const int nowhere = ::open("/dev/null", O_WRONLY | O_CLOEXEC);
        if (terminal >= 0 && nowhere >= 0) ::dup2(nowhere, 2);
        if (nowhere >= 0) ::close(nowhere);
    }
    ~QuietErrors() {
        if (terminal < 0) return;
        ::dup2(terminal, 2);
        ::close(terminal);
    }
    int terminal;
};

// The system's sound service has ended, or somebody has pulled the plug. The device's own thread tells.
std::atomic<bool> deviceWent = false;
int hearOfDevices(void*, SDL_Event* event) {
    // Those that nobody plays on have no number.
    if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture && event->adevice.which != 0)
        deviceWent = true;
    return 0;
}

bool openDevice(Room& room) {
    const QuietErrors quiet;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    if (Mix_OpenAudioDevice(44100, AUDIO_F32SYS, 2, 1024, nullptr, 0) == 0) {
        Mix_AllocateChannels(channelCount);
        Mix_SetPostMix(master, &room);
        SDL_AddEventWatch(hearOfDevices, nullptr);
        return true;
    }
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
}

void closeDevice() {
    SDL_DelEventWatch(hearOfDevices, nullptr);
    // The next device would begin with what hears this one.
    Mix_SetPostMix(nullptr, nullptr);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    deviceWent = false;
}

}  // namespace

struct Sound::Mixer {
    FindFile find;
    Room room;
    bool device = false;
    // For how long it has been away.
    std::optional<double> missing;

    // The one that was stopped is heard for another moment, and the next one waits for its end. Freed while
    // it fades, it would hold up the game.
    Music track{nullptr, Mix_FreeMusic}, leaving{nullptr, Mix_FreeMusic};
    std::string trackName;
    bool trackRepeats = true, trackPaused = false, inBackground = false;
    float musicVolume = 1, musicHeard = 1, effectsVolume = 1, houseHeard = 1;
    double led = 0;                        // for so many seconds
    std::map<std::string, double> leftAt;  // in seconds, by the names of tracks

    // Effects are short: once decoded they stay.
    std::map<std::string, Recording> recordings;
    struct Channel {
        Handle effect = 0;
        const Recording* recording = nullptr;
        bool recedes = false;
        float walls = 0;
        Recording::Take take{};  // made for this time alone
    };
    std::array<Channel, channelCount> channels{};
    // Those that play until they are stopped, heard or not.
    std::set<Handle> repeating;
    Handle last = 0;
    std::set<std::string> reported;

    void report(const std::string& name, const std::string& why) {
        if (reported.insert(name).second) logError("The sound " + name + " can't be played: " + why);
    }

    std::string locate(const std::string& name) {
        auto path = find(name);
        if (path.empty()) report(name, "there is no such file");
        return path;
    }

    Recording& decode(const std::string& name, const std::string& path) {
        const auto [found, isNew] = recordings.try_emplace(path, path);
        if (isNew && !found->second.whole()) report(name, Mix_GetError());
        return found->second;
    }

    int channelOf(Handle effect) const {
        const auto found = std::ranges::find(channels, effect, &Channel::effect);
        return effect == 0 || found == channels.end() ? -1 : static_cast<int>(found - channels.begin());
    }

    void place(int channel, bool recedes, float walls) {
        const float near = recedes ? houseHeard : 1;
        Mix_Volume(channel, mixerVolume(effectsVolume * near));
        room.shares[static_cast<std::size_t>(channel)] = walls * near;
    }

    // Of how many others it is one.
    int crowd(const Recording& recording) const {
        int count = 0;
        for (int i = 0; i < channelCount; ++i) count += channels[i].recording == &recording && Mix_Playing(i);
        return count;
    }

    void startTrack() {
        double from = leftAt[trackName];
        // Newer content may have a shorter one of the same name.
        if (from >= Mix_MusicDuration(track.get())) from = 0;
        if (Mix_FadeInMusicPos(track.get(), trackRepeats ? -1 : 1, from > 0 ? musicFadesIn : 0, from) != 0)
            return loseTrack();
        if (trackPaused || inBackground) Mix_PauseMusic();
    }

    void loseTrack() {
        report(trackName, Mix_GetError());
        track.reset();
        trackName.clear();
    }

    void cutOff() {
        Mix_HaltMusic();
        leaving.reset();
    }

    bool start(const Recording& recording, Handle effect, const Effect& how) {
        const int channel = Mix_GroupAvailable(-1);
        if (channel < 0 || !recording.whole()) return false;
        // Nobody hears it, nor is it made up for later. What repeats may still go on then.
        if (inBackground && !how.repeats) return true;
        const int others = crowd(recording);
        float volume =
            std::clamp(how.volume, 0.f, 1.f) / (how.repeats ? 1.f : 1.f + static_cast<float>(others));
        double pitch = how.pitch;
        if (how.varies) {
            // Nobody knocks twice in the same way. Neighbours lie apart.
            pitch *= 0.965 + 0.07 * std::fmod(effect * 0.618, 1);
            volume *= static_cast<float>(1 - 0.22 * std::fmod(effect * 0.755, 1));
        }
        const auto ear = [&](float side) {
            return static_cast<Uint8>(255 * volume * std::min(1.f, 1 + std::clamp(side, -1.f, 1.f)));
        };
        Mix_SetPanning(channel, ear(-how.side), ear(how.side));
        place(channel, how.recedes, how.walls);
        Mix_RegisterEffect(channel, toTheWalls, nullptr, &room);
        Recording::Take take;
        if (pitch != 1) take = recording.take(pitch);
        Mix_Chunk* const heard = take.chunk ? take.chunk.get() : recording.whole();
        const int comes = how.repeats && how.recedes ? bedFades : 0;
        if (Mix_FadeInChannel(channel, heard, how.repeats ? -1 : 0, comes) < 0) return false;
        channels[channel] = {effect, &recording, how.recedes, how.walls, std::move(take)};
        led = std::max<double>(led, how.leads);
        return true;
    }
};

Sound::Sound(FindFile find, bool audible) : mixer_(std::make_unique<Mixer>()) {
    mixer_->find = std::move(find);
    mixer_->device = audible && openDevice(mixer_->room);
}

Sound::~Sound() {
    if (!mixer_->device) return;
    stopMusic();
    mixer_->cutOff();
    stopEffects();
    mixer_->channels = {};
    mixer_->recordings.clear();
    closeDevice();
}

// While the music is paused, the next piece waits, too.
void Sound::playMusic(const std::string& name, bool repeats) {
    const bool paused = mixer_->trackPaused;
    stopMusic();
    const auto path = mixer_->locate(name);
    if (path.empty()) return;
    mixer_->trackName = name;
    mixer_->trackRepeats = repeats;
    mixer_->trackPaused = paused;
    if (!mixer_->device) return;
    mixer_->track.reset(Mix_LoadMUS(path.c_str()));
    if (!mixer_->track) return mixer_->loseTrack();
    if (!mixer_->leaving) mixer_->startTrack();
}

void Sound::stopMusic() {
    Mixer& mixer = *mixer_;
    if (mixer.track && !mixer.leaving) {
        mixer.leftAt[mixer.trackName] = musicAt();
        if (Mix_FadeOutMusic(musicFadesOut)) mixer.leaving = std::move(mixer.track);
    }
    mixer.track.reset();
    mixer.trackName.clear();
    mixer.trackPaused = false;
    // What is paused would never fade.
    if (mixer.leaving && Mix_PausedMusic()) mixer.cutOff();
}

void Sound::pauseMusic() {
    mixer_->trackPaused = true;
    if (mixer_->device) Mix_PauseMusic();
}

void Sound::resumeMusic() {
    mixer_->trackPaused = false;
    if (mixer_->device) Mix_ResumeMusic();
}

bool Sound::musicPaused() const {
    return mixer_->trackPaused;
}

void Sound::setMusicVolume(float volume) {
    mixer_->musicVolume = volume;
}

const std::string& Sound::music() const {
    return mixer_->trackName;
}

double Sound::musicAt() const {
    const bool begun = mixer_->track && !mixer_->leaving;
    return begun ? std::max(0., Mix_GetMusicPosition(mixer_->track.get())) : 0;
}

bool Sound::musicFills() const {
    if (mixer_->trackName.empty()) return false;
    const bool ends = mixer_->track && !mixer_->leaving && !mixer_->trackRepeats;
    return !ends || musicAt() < Mix_MusicDuration(mixer_->track.get()) - lastChordFades;
}

Sound::Handle Sound::playEffect(const std::string& name, const Effect& how) {
    const auto path = mixer_->locate(name);
    if (path.empty()) return 0;
    const Handle effect = mixer_->last + 1;
    if (mixer_->device && !mixer_->start(mixer_->decode(name, path), effect, how)) return 0;
    if (how.repeats) mixer_->repeating.insert(effect);
    return mixer_->last = effect;
}

void Sound::stopEffect(Handle effect) {
    mixer_->repeating.erase(effect);
    const int channel = mixer_->channelOf(effect);
    if (channel >= 0) Mix_HaltChannel(channel);
}

void Sound::fadeEffect(Handle effect) {
    const bool lies_under_all = mixer_->repeating.erase(effect) > 0;
    const int channel = mixer_->channelOf(effect);
    if (channel >= 0 && Mix_Playing(channel))
        Mix_FadeOutChannel(channel, lies_under_all ? bedFades : effectFadesOut);
}

void Sound::stopEffects() {
    mixer_->repeating.clear();
    if (mixer_->device) Mix_HaltChannel(-1);
}

void Sound::setEffectsVolume(float volume) {
    mixer_->effectsVolume = mixer_->room.volume = volume;
    if (!mixer_->device) return;
    for (int i = 0; i < channelCount; ++i)
        mixer_->place(i, mixer_->channels[i].recedes, mixer_->channels[i].walls);
}

bool Sound::playing(Handle effect) const {
    const int channel = mixer_->channelOf(effect);
    return mixer_->repeating.contains(effect) || (channel >= 0 && Mix_Playing(channel));
}

// Until then everything goes its way in silence.
void Sound::findDeviceAgain(double seconds) {
    constexpr double looksEvery = 1;
    Mixer& mixer = *mixer_;
    const std::string track = mixer.trackName;
    const bool paused = mixer.trackPaused;
    if (mixer.device) {
        stopMusic();
        mixer.cutOff();
        // Another driver would take the device away from the service that is just starting.
        SDL_SetHint(SDL_HINT_AUDIODRIVER, SDL_GetCurrentAudioDriver());
        closeDevice();
        mixer.device = false;
        mixer.trackName = track;
        mixer.trackPaused = paused;
        mixer.missing = 0;
    }
    if ((*mixer.missing += seconds) < looksEvery) return;
    mixer.missing = 0;
    if (!openDevice(mixer.room)) return;
    mixer.device = true;
    mixer.missing.reset();
    setEffectsVolume(mixer.effectsVolume);
    Mix_VolumeMusic(mixerVolume(mixer.musicHeard));
    if (!track.empty()) playMusic(track, mixer.trackRepeats);
    if (mixer.inBackground) pause();
}

void Sound::advance(double seconds) {
    if (deviceWent || mixer_->missing) findDeviceAgain(seconds);
    if (!mixer_->device) return;
    if (mixer_->leaving && !Mix_PlayingMusic()) {
        mixer_->leaving.reset();
        if (mixer_->track) mixer_->startTrack();
    } else if (mixer_->track && !Mix_PlayingMusic()) {
        stopMusic();
        // That is long enough for the others to begin anew, too.
        mixer_->leftAt.clear();
        musicEnded();
    }
    mixer_->led -= seconds;
    const bool led = mixer_->led > 0;
    const float aim = led ? std::min(mixer_->musicVolume, musicBehind) : mixer_->musicVolume;
    if (approach(mixer_->musicHeard, aim, seconds, musicRises, led ? musicMakesRoom : musicFalls))
        Mix_VolumeMusic(mixerVolume(mixer_->musicHeard));
    // Each frame, since a channel that has faded in is as loud again as when it began.
    approach(mixer_->houseHeard, musicFills() ? behindMusic : 1, seconds, houseRises, houseFalls);
    for (int i = 0; i < channelCount; ++i) {
        const Mixer::Channel& one = mixer_->channels[i];
        if (one.recedes && Mix_Playing(i)) mixer_->place(i, true, one.walls);
    }
}

void Sound::pause() {
    mixer_->inBackground = true;
    if (!mixer_->device) return;
    Mix_Pause(-1);
    Mix_PauseMusic();
}

void Sound::resume() {
    mixer_->inBackground = false;
    if (!mixer_->device) return;
    Mix_Resume(-1);
    if (!mixer_->trackPaused) Mix_ResumeMusic();
}

}  // namespace engine
