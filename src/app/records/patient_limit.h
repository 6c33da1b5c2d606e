#pragma once

#include <cstdint>

// How many patients may still come today.
struct PatientLimit {
    int max = 0;
    // -1 while the server hasn't said.
    int left = -1;
    int extra_patients = 0;
    // How often more have been bought today.
    int purchases = 0;
    // The row of the queue table that holds now.
    int id = 0;
    // Seconds until the next day begins.
    int seconds_to_next_day = 0;

    // The day so far: cured, died, sent away, left without help, and earned.
    int cured = 0;
    int died = 0;
    int sent_away = 0;
    int unhelped = 0;
    std::int64_t money = 0;
    // What an average cure taught, today and yesterday; 0 without any.
    std::int64_t learned = 0, learned_yesterday = 0;
};
