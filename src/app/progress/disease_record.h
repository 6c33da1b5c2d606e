#pragma once

#include <map>

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

// How many patients of each disease have come and gone, and how many of them cured: the server's count, which
// goes on here with everybody who leaves.
class DiseaseRecord : public SessionModule<DiseaseRecord> {
 public:
    // Before the server is asked.
    void init();

    void add(int disease, bool cured);
    // Of one disease, or of all for 0; the rate in hundredths of a percent.
    int cured(int disease = 0) const;
    int cureRate(int disease = 0) const;

 private:
    struct Count {
        int gone = 0, cured = 0;
    };
    void get_disease_count_resp(const Value& answer);
    Count of(int disease) const;

    std::map<int, Count> diseases_;
    engine::Registration listening_;
};
