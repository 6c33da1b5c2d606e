#include "app/sound/hospital_music.h"

#include "app/app.h"
#include "app/records/stage_data.h"

SOUND_TYPE hospitalMusic() {
    return app().record<stageData>().isOn() ? SOUND_TYPE::STAGE_BACK_MUSIC : SOUND_TYPE::BACK_MUSIC;
}
