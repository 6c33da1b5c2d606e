#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/log.h"

// Every error that is logged while it lives.
class ErrorLines : public std::vector<std::string> {
    engine::Registration listening_ =
        engine::logLines().listen([this](engine::LogLevel level, std::string_view line) {
            if (level == engine::LogLevel::error) emplace_back(line);
        });
};
