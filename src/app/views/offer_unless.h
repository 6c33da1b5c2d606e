#pragma once

namespace engine {
class Button;
}

// A button that could only fail is grey, and whoever tries it all the same reads why: a text, or 0 where
// nothing is in the way.
void offerUnless(engine::Button& button, int why_not);
