#pragma once

#include <cstdlib>
#include <utility>
#include <vector>

// What the caller has chosen: `PROGRAM [TRIES [LEVEL ...]]`, in hospitals of these levels. What is left out
// is as usual.
struct Levels {
    int tries;
    std::vector<int> all;

    Levels(int count, char** words, int usual_tries, std::vector<int> usual)
        : tries(count > 1 ? std::atoi(words[1]) : usual_tries) {
        for (int word = 2; word < count; ++word) all.push_back(std::atoi(words[word]));
        if (all.empty()) all = std::move(usual);
    }
};
