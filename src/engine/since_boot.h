#pragma once

namespace engine {

// Goes on while the computer sleeps, whatever somebody does to its clock.
double secondsSinceBoot();

}  // namespace engine
