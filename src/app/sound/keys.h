#pragma once

#include <cstddef>
#include <map>
#include <string>

// The keys that the music wanders through. What has notes and is heard with it, is heard in the same one.
class Keys {
 public:
    Keys();

    // In half tones above C, from -6 to 5.
    int at(const std::string& music, double seconds) const;

 private:
    std::map<std::string, std::map<double, int>> keys_;
};

// Half tones within the octave around a note: from -6 to 5.
int nearby(int half_tones);

// A fanfare is recorded twice, in C and in F, so that it never has to be moved far.
struct Tuned {
    std::size_t take = 0;
    float pitch = 1;
};
Tuned tunedTo(int key);
