#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// How many patients of each disease have come and gone, how many of them cured, and what it brought: the
// server's count, which goes on here with everybody who leaves.
class DiseaseRecord : public SessionModule<DiseaseRecord> {
 public:
    // Before the server is asked.
    void begin();
    // Asks the server anew, unless it has just answered.
    void refresh();

    void add(int disease, int patients, bool cured);
    // Of one disease, or of all for 0; the rate in hundredths of a percent.
    int cured(int disease = 0) const;
    int cureRate(int disease = 0) const;

    struct Count {
        int gone = 0, cured = 0, died = 0;
        std::int64_t money = 0;
    };
    const std::map<int, Count>& diseases() const { return diseases_; }
    // The server has answered.
    engine::Signal<> changed;

 private:
    void onDiseaseCount(const Value& answer);
    Count of(int disease) const;

    std::map<int, Count> diseases_;
    // Who has left since the server was asked: its answer doesn't know of them.
    std::optional<std::map<int, Count>> since_asked_;
    std::int64_t asked_at_ = 0;
    engine::Registration listening_;
};
