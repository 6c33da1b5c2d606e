#pragma once

namespace engine {
class Button;
}

// The "?" of a window explains it in a few lines: texts that follow each other in the table, from `first` on.
void explainWith(engine::Button& button, int first, int lines = 1, int title = 0);
