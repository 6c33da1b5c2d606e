#pragma once

#include "app/views/attention.h"

// Looks at everything that may keep the player busy. Ask Attention, which asks this.
Attention::Doing whatPlayerDoes();
