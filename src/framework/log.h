#pragma once

#include "engine/log.h"

// The log is the engine's; the whole game writes into it.
using engine::logError;
using engine::logInfo;
using engine::LogLevel;
using engine::logLines;
