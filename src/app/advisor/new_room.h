// Whether the last new room was worth it: what it has changed once it has been open for a few minutes.
#pragma once

#include <optional>
#include <string>

#include "app/advisor/complaints.h"

class NewRoom {
 public:
    // From now on, what changes is its doing.
    void opened(int type);
    // Once a second: what there is to tell of it, until that has been told.
    std::optional<TalkEvent> look();
    void isTold() { is_told_ = true; }
    // In words; empty for any other type.
    std::string brought(int type) const;

 private:
    int moreCured() const;
    double lineNow() const;
    bool isLineShorter() const;
    bool lacksStaff() const;

    int type_ = 0, seconds_ = 0;
    int waited_ = 0;               // seconds that patients have spent in line since then
    double cured_ = 0, line_ = 0;  // in an hour, and before such rooms, when it opened
    bool is_told_ = true;
};
