#pragma once

#include <span>

// What the loading does, a step a frame, and where it waits. Steps are numbered from 1 to 100; those without
// a name do nothing, but let what was asked for arrive.
enum class LoadingStage {
    toasts = 1,
    ground = 2,
    record = 3,
    grounds = 4,
    level = 5,
    buttons = 6,
    ways = 7,
    devices = 8,
    countdowns = 9,
    diseases = 10,
    windows = 11,
    rooms = 36,
    people = 37,
    quests = 39,
    safes = 41,
    events = 43,
    society = 44,
    news = 45,
    settled = 100,
};

struct LoadingAction {
    LoadingStage stage;
    void (*run)();
};

// The loading stays at a step, and does nothing of it, until this is true.
struct LoadingGate {
    LoadingStage stage;
    bool (*open)();
};

// In the order in which they are done.
std::span<const LoadingAction> loadingActions();
std::span<const LoadingGate> loadingGates();
