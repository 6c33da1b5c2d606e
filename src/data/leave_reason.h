// Why patients leave uncured, or die: what the report board tells of them.
#pragma once

// By its number in the leave log. Each has its advice.
enum class LeaveReason {
    none = 0,  // cured, or gone without a word
    litter = 1,
    plants,
    thirst,
    cold,
    waiting,
    failed_cure,
    sent_away,
    deadly_cure,
    no_time,  // its disease was faster
    fire,
    death,      // has come to fetch it
    emergency,  // was over before it was cured
    no_room,
    no_research,
    treatment,  // took too long
    irritation,
    no_staff,  // nobody was left who could work in the room that it needed
};

// The same in a few words, by their number in the leave log.
enum class LeaveCause { bad_mood = 1, failed_cure, sent_away, waited, fire, death, emergency };

constexpr LeaveCause causeOf(LeaveReason reason) {
    switch (reason) {
        case LeaveReason::litter:
        case LeaveReason::plants:
        case LeaveReason::thirst:
        case LeaveReason::cold:
        case LeaveReason::waiting:
        case LeaveReason::treatment:
        case LeaveReason::irritation:
        case LeaveReason::no_staff:
            return LeaveCause::bad_mood;
        case LeaveReason::sent_away:
            return LeaveCause::sent_away;
        case LeaveReason::no_time:
        case LeaveReason::no_room:
        case LeaveReason::no_research:
            return LeaveCause::waited;
        case LeaveReason::fire:
            return LeaveCause::fire;
        case LeaveReason::death:
            return LeaveCause::death;
        case LeaveReason::emergency:
            return LeaveCause::emergency;
        case LeaveReason::failed_cure:
        case LeaveReason::deadly_cure:
        case LeaveReason::none:
            break;
    }
    return LeaveCause::failed_cure;
}

constexpr bool isDeadly(LeaveReason reason) {
    return reason == LeaveReason::deadly_cure || reason == LeaveReason::no_time ||
           reason == LeaveReason::fire || reason == LeaveReason::death || reason == LeaveReason::emergency;
}
