#pragma once

#include <cstdint>
#include <map>

#include "app/records.h"

// The challenge stage that is being played; it goes on after a full reload.
struct stageData {
    static constexpr Reset reset = Reset::game;

    // Which one, or -1 for none; and which one the server was asked for.
    int cur_step = -1;
    int req_step = -1;
    bool isOn() const { return cur_step != -1; }
    // Seconds since it began.
    int pass_time = 0;

    std::int64_t money = 0;
    int patient_num = 0;
    int cure_patient_num = 0;
    int cureNum = 0;
    int cureRate = 0;
    int out = 0;
    int die = 0;
    // How many were cured of the disease that counts.
    int cure_p = 0;

    struct Disease {
        int pnum = 0;
        // The kind of the first patient who had it.
        int model = 0;
        int cure = 0;
    };
    std::map<int, Disease> dlst;
};
