#pragma once

#include "app/sound/sound_id.h"

// What plays while nothing special goes on: the hospital's own music, or that of the challenge under way.
SoundId hospitalMusic();
