#pragma once

// Leads the player to where a kind of daily quest (its quest_type) is done, and says how.
void leadToQuest(int quest_type);
