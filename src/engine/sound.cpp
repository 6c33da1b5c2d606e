#include "engine/sound.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <utility>

#include "engine/log.h"

namespace engine {
namespace {

// More effects at a time than anyone can tell apart.
constexpr int channelCount = 32;

using Music = std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)>;
using Chunk = std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)>;

int mixerVolume(float volume) {
    return static_cast<int>(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME);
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

bool openDevice() {
    const QuietErrors quiet;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0) {
        Mix_AllocateChannels(channelCount);
        return true;
    }
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
}

}  // namespace

struct Sound::Mixer {
    std::function<std::string(const std::string&)> find;
    bool device = false;

    Music track{nullptr, Mix_FreeMusic};
    std::string trackName;
    bool trackPaused = false;

    // Effects are short: once decoded they stay.
    std::map<std::string, Chunk> chunks;
    std::array<Handle, channelCount> onChannel{};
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

    Mix_Chunk* decode(const std::string& name, const std::string& path) {
        const auto known = chunks.find(path);
        if (known != chunks.end()) return known->second.get();
        Chunk chunk(Mix_LoadWAV(path.c_str()), Mix_FreeChunk);
        if (!chunk) report(name, Mix_GetError());
        return (chunks.emplace(path, std::move(chunk)).first->second).get();
    }

    int channelOf(Handle effect) const {
        const auto found = std::find(onChannel.begin(), onChannel.end(), effect);
        return effect == 0 || found == onChannel.end() ? -1 : static_cast<int>(found - onChannel.begin());
    }
};

Sound::Sound(std::function<std::string(const std::string&)> find, bool audible)
    : mixer_(std::make_unique<Mixer>()) {
    mixer_->find = std::move(find);
    mixer_->device = audible && openDevice();
}

Sound::~Sound() {
    if (!mixer_->device) return;
    stopMusic();
    stopEffects();
    mixer_->chunks.clear();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Sound::playMusic(const std::string& name) {
    stopMusic();
    const auto path = mixer_->locate(name);
    if (path.empty()) return;
    if (mixer_->device) {
        mixer_->track.reset(Mix_LoadMUS(path.c_str()));
        if (!mixer_->track || Mix_PlayMusic(mixer_->track.get(), -1) != 0)
            return mixer_->report(name, Mix_GetError());
    }
    mixer_->trackName = name;
}

void Sound::stopMusic() {
    mixer_->track.reset();
    mixer_->trackName.clear();
    mixer_->trackPaused = false;
}

void Sound::pauseMusic() {
    mixer_->trackPaused = true;
    if (mixer_->device) Mix_PauseMusic();
}

void Sound::resumeMusic() {
    mixer_->trackPaused = false;
    if (mixer_->device) Mix_ResumeMusic();
}

void Sound::setMusicVolume(float volume) {
    if (mixer_->device) Mix_VolumeMusic(mixerVolume(volume));
}

const std::string& Sound::music() const {
    return mixer_->trackName;
}

Sound::Handle Sound::playEffect(const std::string& name, bool repeats) {
    const auto path = mixer_->locate(name);
    if (path.empty()) return 0;
    const Handle effect = mixer_->last + 1;
    if (mixer_->device) {
        const auto chunk = mixer_->decode(name, path);
        const int channel = chunk ? Mix_PlayChannel(-1, chunk, repeats ? -1 : 0) : -1;
        if (channel < 0) return 0;
        mixer_->onChannel[channel] = effect;
    }
    if (repeats) mixer_->repeating.insert(effect);
    return mixer_->last = effect;
}

void Sound::stopEffect(Handle effect) {
    mixer_->repeating.erase(effect);
    const int channel = mixer_->channelOf(effect);
    if (channel >= 0) Mix_HaltChannel(channel);
}

void Sound::stopEffects() {
    mixer_->repeating.clear();
    if (mixer_->device) Mix_HaltChannel(-1);
}

void Sound::setEffectsVolume(float volume) {
    if (mixer_->device) Mix_Volume(-1, mixerVolume(volume));
}

bool Sound::playing(Handle effect) const {
    const int channel = mixer_->channelOf(effect);
    return mixer_->repeating.contains(effect) || (channel >= 0 && Mix_Playing(channel));
}

void Sound::pause() {
    if (!mixer_->device) return;
    Mix_Pause(-1);
    Mix_PauseMusic();
}

void Sound::resume() {
    if (!mixer_->device) return;
    Mix_Resume(-1);
    if (!mixer_->trackPaused) Mix_ResumeMusic();
}

}  // namespace engine
