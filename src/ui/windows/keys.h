#pragma once

namespace engine {
class Button;
}

// One of a row of white keys, with a picture and perhaps words: pale while it can't be used.
void enableKey(engine::Button& key, bool enabled);
