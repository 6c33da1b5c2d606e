#pragma once

#include <array>
#include <cstddef>
#include <vector>

namespace engine {

// The one room in which all effects are heard: what its walls give back for half a second, softer and darker
// each time, and to either ear in a way of its own.
class Walls {
 public:
    Walls();

    // What sounds now and how much of it gets to the walls; `count` samples, left and right in turn.
    void hear(const float* samples, std::size_t count, float share);
    // Adds what comes back.
    void answer(float* samples, std::size_t count, float volume);

 private:
    struct Line {
        std::vector<float> samples;
        std::size_t at = 0;
        float last = 0;
    };
    struct Ear {
        std::array<Line, 4> echoes;
        std::array<Line, 2> scattered;
        float low = 0;
    };
    static float back(Ear& ear, float sample);

    std::array<Ear, 2> ears_;
    std::vector<float> heard_;
    std::size_t rings_ = 0;  // samples until nothing is left
};

}  // namespace engine
