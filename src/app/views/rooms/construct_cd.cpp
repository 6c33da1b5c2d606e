/*
 * Keeps the moment at which a countdown ends and works out the seconds left from it whenever
 * asked, so no counter can drift; once entered, it looks every second whether the end has come.
 */
#include "app/views/rooms/construct_cd.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/clock.h"
#include "engine/engine.h"
#include "framework/pending.h"

ConstructCD::ConstructCD(CountdownKind, int seconds, int, int, std::function<void(Command)> callback)
    : callback_(std::move(callback)) {
    UpdateCD(seconds);
    pending("ConstructCD: what it shows");
}

int ConstructCD::GetCDTime() const {
    // Rounded up, 0.2 seconds left still count as 1.
    return static_cast<int>(std::ceil(std::max(0.0, end_time_ - engine::clock().date())));
}

void ConstructCD::UpdateCD(int seconds) {
    end_time_ = engine::clock().date() + seconds;
}

void ConstructCD::setPanelVisible(bool) {}
void ConstructCD::setCancelEnabled(bool) {}

void ConstructCD::entered() {
    every(1, [this] { TickerUpdate(); });
}

void ConstructCD::TickerUpdate() {
    if (GetCDTime() == 0) callback_(Command::finished);
}
