#include "app/life/atmosphere.h"

#include "app/life/on_show.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sound.h"
#include "engine/stage.h"

Atmosphere::~Atmosphere() {
    engine::sound().setMusicVolume(1);
}

void Atmosphere::begin() {
    constexpr float behind_a_window = 0.6f;
    constexpr double look_every = 1;
    constexpr std::size_t a_crowd = 8;
    covering_ = engine::scheduler().everyFrame([](double) {
        const bool covered = Attention::getInstance().doing() == Attention::Doing::reads;
        engine::sound().setMusicVolume(covered ? behind_a_window : 1);
    });
    listening_ = engine::scheduler().every(look_every, [] {
        const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
        if (!hospital) return;
        std::size_t waiting = 0;
        for (const hospital::Room& room : hospital->rooms) waiting += room.patients_in_line.size();
        const engine::Size screen = engine::stage().size();
        const auto hear = [middle = engine::Point{screen.width / 2, screen.height / 2}](SoundId sound) {
            SoundManager::getInstance().playInPassing(sound, middle);
        };
        SoundManager::getInstance().setBusy(waiting >= a_crowd);
        hear(SoundId::air);
        if (!Attention::getInstance().seesHospital()) return;
        if (waiting >= a_crowd) hear(SoundId::murmur);
        hear(waiting ? SoundId::far_away : SoundId::birds);
    });
}
