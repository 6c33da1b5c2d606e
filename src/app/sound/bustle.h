#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <vector>

#include "app/sound/sound_id.h"

// What a hospital sounds like by itself: doors, brooms, drinks, machines. In a large one far more of it
// happens than anybody wants to hear, so there is a breath after each sound, and a longer rest before the
// same one comes again.
class Bustle {
 public:
    // Whether a sound that could be heard now is. Seconds of the engine's clock, and how far from the middle
    // of the screen it is: 1 at the edge.
    bool takes(SoundId sound, double now, double away = 0);

 private:
    double breathes_until_ = 0;
    std::map<SoundId, double> rests_until_;
};

// What one hears all evening and has notes: now here, now there on the scale of the music, never out of tune.
// Keys says which one that is.
class Refrain {
 public:
    // How many times as high it is this time.
    float pitch(SoundId sound, int key);

 private:
    std::map<SoundId, std::size_t> sung_;
};

// Music of several pieces: no evening has the same order, and before one comes again, most of the others
// have been heard.
class Medley {
 public:
    explicit Medley(std::size_t pieces);
    std::size_t playing() const { return order_.back(); }
    // With a quiet one now and then, and seldom one with the tune of the house. The last piece may be new: it
    // comes soon.
    void goOn(std::size_t pieces);

 private:
    std::vector<std::size_t> order_;  // who was heard last is the last
};

// What the player is given at once rings like coins on a heap: each a step higher than the one before, and no
// louder.
class Heap {
 public:
    // How many times as high it rings now; nothing for what falls together with the one before.
    std::optional<float> pitch(double now);

 private:
    double last_ = -1000;
    std::size_t step_ = 0;
    float lowest_ = 1;
};
