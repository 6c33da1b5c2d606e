#pragma once

#include <cstdint>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct EmployeeRow;

// Who began to work in the hospital, and who stopped, the oldest first.
class StaffHistory : public SessionModule<StaffHistory> {
 public:
    StaffHistory();
    // Asks the server anew, unless it has just answered.
    void refresh();

    struct Entry {
        const EmployeeRow* who = nullptr;
        int event = 0;  // a text
        int star = 0;
        std::int64_t time = 0;
    };
    const std::vector<Entry>& entries() const { return entries_; }
    // The server has answered.
    engine::Signal<> changed;

 private:
    void onMemberCount(const Value& answer);

    std::vector<Entry> entries_;
    std::int64_t asked_at_ = 0;
    engine::Registration listening_;
};
