#pragma once

#include <optional>

#include "engine/sprite.h"

// Whether a picture shows something there, and not an empty corner around what it shows.
bool isDrawnAt(const engine::Sprite& picture, engine::Point local);
// What colour that is; none where something shines through.
std::optional<engine::Color> colourAt(const engine::Sprite& picture, engine::Point local);

// How high stands what it shows: above it, pictures have room.
float heightOf(const engine::Image& picture);
