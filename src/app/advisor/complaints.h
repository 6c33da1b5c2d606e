// What is wrong in the hospital right now, as whoever walks through it would see it.
#pragma once

#include <optional>
#include <vector>

#include "hospital/hospital.h"

// Something that the advisor says: a row of the table "talk", and the room type, disease or number that it is
// about.
struct TalkEvent {
    int type = 0;
    std::optional<int> subject = {};
    bool operator==(const TalkEvent&) const = default;
};

// What a patient waits for, because the hospital doesn't have it.
enum class Lack { nothing, room, research };
Lack lackOf(const hospital::Hospital& hospital, const hospital::Person& patient);

// What keeps the hospital from working, and the player can mend: a room or a research that patients wait for,
// staff without a place to rest, litter and nobody to sweep it.
std::vector<TalkEvent> obstaclesIn(const hospital::Hospital& hospital);

// How the hospital is doing on the whole. Each has its own hour: `second` counts from when the doors opened.
std::vector<TalkEvent> conditionsIn(const hospital::Hospital& hospital, int second);

// Why somebody has left, if the advisor minds it.
std::optional<TalkEvent> wordsAbout(const hospital::Happening& happening);
