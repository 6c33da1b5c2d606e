#pragma once

struct StageRow;

// A stage before it is played: what it asks, what it pays, and who was fastest. Its button starts it.
void showStageEntry(const StageRow& stage);
