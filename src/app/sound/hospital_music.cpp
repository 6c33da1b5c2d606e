/*
 * Asks the record anew at each call and remembers nothing.
 */
#include "app/sound/hospital_music.h"

#include "app/app.h"
#include "app/records/running_stage.h"

SoundId hospitalMusic() {
    return app().record<RunningStage>().isOn() ? SoundId::stage_music : SoundId::hospital_music;
}
