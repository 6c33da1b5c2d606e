/*
 * Mixes music and background sounds by how busy the hospital is. Once a second bustle_ moves
 * towards the number of patients, and the sounds of the house follow it. The music is set in each
 * frame, from bustle_ and from whether something covers the hospital.
 */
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
    // The volume belongs to the engine and would otherwise stay lowered after this object is gone.
    engine::sound().setMusicVolume(1);
}

void Atmosphere::begin() {
    constexpr float behind_a_window = 0.6f, alone = 0.8f;
    constexpr double look_every = 1;
    covering_ = engine::scheduler().everyFrame([this](double) {
        const bool covered = Attention::getInstance().doing() == Attention::Doing::reads;
        // With bustle_ at 0 behind a window, this is 0.8 * 0.6 = 0.48.
        engine::sound().setMusicVolume(std::lerp(alone, 1.f, bustle_) * (covered ? behind_a_window : 1));
    });
    listening_ = engine::scheduler().every(look_every, [this] {
        const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
        if (!hospital) return;
        constexpr float few = 6, many = 15, half_a_minute = 30;
        // Up to 6 patients give 0, 15 or more give 1, and 9 give a third.
        const float busy =
            std::clamp((static_cast<float>(hospital->patientCount()) - few) / (many - few), 0.f, 1.f);
        // One step a second, of at most 1/30: from quiet to full takes half a minute.
        bustle_ += std::clamp(busy - bustle_, -1 / half_a_minute, 1 / half_a_minute);
        std::size_t waiting = 0;
        for (const hospital::Room& room : hospital->rooms) waiting += room.patients_in_line.size();
        const engine::Size screen = engine::stage().size();
        // Among many it comes from further away: about half as loud.
        const engine::Point from{screen.width / 2, screen.height / 2 * (1 + 0.63f * bustle_)};
        auto& sounds = SoundManager::getInstance();
        sounds.lieUnderAll(SoundId::air, std::lerp(0.35f, 0.2f, bustle_));
        sounds.lieUnderAll(SoundId::murmur, hospital->patientCount() > 0 ? std::lerp(0.5f, 1.f, bustle_) : 0);
        if (!Attention::getInstance().seesHospital()) return;
        if (waiting) sounds.playInPassing(SoundId::far_away, from);
        if (Daylight::getInstance().isDark())
            sounds.playInPassing(SoundId::crickets, from);
        else if (!waiting)
            sounds.playInPassing(SoundId::birds, from);
    });
}
