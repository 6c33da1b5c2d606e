#pragma once

// What main quests ask for, too, or lead to.
inline constexpr int upgrade_quest = 13, study_quest = 14, received_quest = 15;

// Leads the player to where a kind of daily quest (its quest_type) is done, and says how.
void leadToQuest(int quest_type);
