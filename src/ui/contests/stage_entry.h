#pragma once

struct vexa_table_stage;

// A stage before it is played: what it asks, what it pays, and who was fastest. Its button starts it.
void showStageEntry(const vexa_table_stage& stage);
