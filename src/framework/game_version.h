#pragma once

// Games and servers play together only with the same one, and what updates brought to an older one ends.
// Raise it when an older game can't play along any more, as with a higher price or a harder challenge, or
// when the packaged content has what those updates lack. Behind it stands what res/proto and the tables were
// when somebody last thought of that: a test asks after each change.
inline constexpr const char* game_version = "3.5";  // 8a580308
