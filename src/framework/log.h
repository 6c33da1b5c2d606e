#pragma once

#include <string_view>

#include "engine/signal.h"

// Lines for whoever looks after the running game. An error says what was expected and what was found.
void logInfo(std::string_view line);
void logError(std::string_view line);

enum class LogLevel { info, error };

// Told of every line: error reports listen here, and tests. What a listener logs itself is written, but not
// told.
engine::Signal<LogLevel, std::string_view>& logLines();
