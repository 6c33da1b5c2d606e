#pragma once

#include <span>

// What the loading does, a step a frame, and where it waits. Steps are numbered from 1 to 100; those without
// a line do nothing.

struct LoadingAction {
    int step;
    void (*run)();
};

// The loading stays at a step, and does nothing of it, until this is true.
struct LoadingGate {
    int step;
    bool (*open)();
};

// In the order in which they are done.
std::span<const LoadingAction> loadingActions();
std::span<const LoadingGate> loadingGates();
