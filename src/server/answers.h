#pragma once

namespace server {

// Whether it was done, in the `ret` of most answers. What else stands there, its feature says.
inline constexpr const char *done = "1", *refused = "-1";

}  // namespace server
