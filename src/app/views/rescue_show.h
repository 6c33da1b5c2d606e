#pragma once

// The machine fetches somebody who would be dead: for a moment everybody watches. While it is on, another one
// changes nothing.
void showRescue();
