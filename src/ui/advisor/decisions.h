#pragma once

#include <functional>
#include <string>

struct PhoneCall;

// One answer: what its button says, and how many coins it spends, or what it brings.
struct Answer {
    int text = 0;
    int cost = 0;
    int item = 0, gain = 0;
    bool is_final = false;  // takes away what doesn't come back
    // True when the decision is made.
    std::function<bool()> decide;
};

// What the popup shows of a call.
struct Decision {
    int title = 0;
    std::string words;
    long long cost = 0;
    std::string gain;
    long long experience = 0;  // on top of it
    int box = 0;               // the level of the one that a cure leaves
    enum class Gain { per_patient, if_cured, if_all_are, morale } kind = Gain::per_patient;
    Answer yes, no;
};

// What each kind of call is about, and what the answers do.
Decision decisionAbout(const PhoneCall& event);
