// What is wrong in the hospital right now, as whoever walks through it would see it.
#pragma once

#include <optional>
#include <vector>

#include "app/advisor/on_the_way.h"
#include "data/life_rules.h"
#include "hospital/hospital.h"

// Something that the advisor says: a row of the table "talk", and the room type, disease or number that it is
// about.
struct TalkEvent {
    int type = 0;
    std::optional<int> subject = {};
    // How many mind it: the more, the sooner it is said.
    int many = 0;
    bool operator==(const TalkEvent& other) const { return type == other.type && subject == other.subject; }
};

// What a patient waits for, because the hospital doesn't have it and won't have it soon.
enum class Lack { nothing, room, research };
Lack lackOf(const hospital::Hospital& hospital, const hospital::Person& patient,
            const OnTheWay& on_the_way = {});

// What keeps the hospital from working, and the player can mend: a room or a research that patients wait for,
// rooms where nobody works, the longest line, staff without a place to rest, litter and nobody to sweep it.
// First what most of them mind.
std::vector<TalkEvent> obstaclesIn(const hospital::Hospital& hospital, const OnTheWay& on_the_way = {});

// How many patients wait for a room of this type, in lines or about them.
int waitingFor(const hospital::Hospital& hospital, int room_type);

// How the hospital is doing on the whole. Each has its own hour: `second` counts from when the doors opened.
std::vector<TalkEvent> conditionsIn(const hospital::Hospital& hospital, int second);

// Whether the player could still do what is asked of them: the words may have waited until they closed the
// very window in which they did it, or stand on the board of reports since yesterday.
bool isStillAskedFor(const TalkEvent& wish, const hospital::Hospital& hospital, const OnTheWay& on_the_way);

// What the advisor minds of it: why somebody has left, or what no toilet was there for.
std::optional<TalkEvent> wordsAbout(const hospital::Happening& happening, const hospital::Hospital& hospital,
                                    const OnTheWay& on_the_way = {});

// What would have kept those who left for this reason, if the player can do something about it at once.
std::optional<TalkEvent> remedyFor(const hospital::Hospital& hospital, LeaveReason reason);
