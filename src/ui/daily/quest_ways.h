#pragma once

// Upgrades and studies are what main quests ask for, too.
inline constexpr int upgrade_quest = 13, study_quest = 14;

// Leads the player to where a kind of daily quest (its quest_type) is done, and says how.
void leadToQuest(int quest_type);
