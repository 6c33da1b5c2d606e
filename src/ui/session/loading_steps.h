#pragma once

#include <functional>
#include <span>
#include <string_view>

// What the loading does, a step a frame, and where it waits. Steps are numbered from 1 to 100; those without
// a line do nothing.

// The operation behind a name; without a function, its feature is still to come.
struct LoadingAction {
    int step;
    std::string_view name;
    std::function<void()> run;
};

// The loading stays at a step, and does nothing of it, until this is true.
struct LoadingGate {
    int step;
    bool (*open)();
};

// In the order in which they are done.
std::span<const LoadingAction> loadingActions();
std::span<const LoadingGate> loadingGates();
