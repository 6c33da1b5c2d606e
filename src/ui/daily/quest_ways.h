#pragma once

// What a daily quest asks for: its quest_type. Goals and main quests lead there, too.
enum class DailyKind {
    films = 2,
    wheel = 3,
    emergencies = 4,
    visits = 5,
    challenges = 6,
    joining = 8,
    union_talk = 9,
    transfers = 11,
    better_rooms = 13,
    studies = 14,
    received = 15,
    cured = 16,
    earned = 17,
    tricky = 18,
    finished_studies = 19,
    perfect_emergencies = 20,
};

// Leads the player to where it is done, and says how.
void leadToQuest(DailyKind kind);
