#include "app/life/atmosphere.h"

#include "app/life/on_show.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"

void Atmosphere::begin() {
    constexpr double look_every = 5;
    constexpr std::size_t a_crowd = 8;
    listening_ = engine::scheduler().every(look_every, [] {
        const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
        if (!hospital || !Attention::getInstance().seesHospital()) return;
        std::size_t waiting = 0;
        for (const hospital::Room& room : hospital->rooms) waiting += room.patients_in_line.size();
        if (waiting && waiting < a_crowd) return;
        const engine::Size screen = engine::stage().size();
        SoundManager::getInstance().playInPassing(waiting ? SoundId::murmur : SoundId::birds,
                                                  {screen.width / 2, screen.height / 2});
    });
}
