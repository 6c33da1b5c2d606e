#pragma once

#include "app/sound/sound_type.h"

// What plays while nothing special goes on: the hospital's own music, or that of the challenge under way.
SOUND_TYPE hospitalMusic();
