#include "app/life/atmosphere.h"

#include <algorithm>
#include <cmath>

#include "app/life/on_show.h"
#include "app/map/daylight.h"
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
    constexpr float behind_a_window = 0.6f, alone = 0.8f;
    constexpr double look_every = 1;
    constexpr std::size_t a_crowd = 8;
    covering_ = engine::scheduler().everyFrame([this](double) {
        const bool covered = Attention::getInstance().doing() == Attention::Doing::reads;
        engine::sound().setMusicVolume(std::lerp(alone, 1.f, bustle_) * (covered ? behind_a_window : 1));
    });
    listening_ = engine::scheduler().every(look_every, [this] {
        const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
        if (!hospital) return;
        constexpr float few = 6, many = 15, half_a_minute = 30;
        const float busy =
            std::clamp((static_cast<float>(hospital->patientCount()) - few) / (many - few), 0.f, 1.f);
        bustle_ += std::clamp(busy - bustle_, -1 / half_a_minute, 1 / half_a_minute);
        std::size_t waiting = 0;
        for (const hospital::Room& room : hospital->rooms) waiting += room.patients_in_line.size();
        const engine::Size screen = engine::stage().size();
        // From in front of the screen, or from as far away as its edge.
        const auto hear = [screen](SoundId sound, float away) {
            SoundManager::getInstance().playInPassing(sound,
                                                      {screen.width / 2, screen.height / 2 * (1 + away)});
        };
        const float behind_the_crowd = 0.63f * bustle_;
        SoundManager::getInstance().setBusy(waiting >= a_crowd);
        hear(SoundId::air, behind_the_crowd);
        if (hospital->patientCount() > 0) hear(SoundId::murmur, 0.7f * (1 - bustle_));
        if (!Attention::getInstance().seesHospital()) return;
        if (waiting) hear(SoundId::far_away, behind_the_crowd);
        if (Daylight::getInstance().isDark())
            hear(SoundId::crickets, behind_the_crowd);
        else if (!waiting)
            hear(SoundId::birds, behind_the_crowd);
    });
}
