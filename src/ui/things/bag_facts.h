#pragma once

#include <string>
#include <vector>

#include "app/things/belongings.h"

// What the bag says about a thing.
struct BagFacts {
    std::string name, description;
    // What equipment adds, at most three: the attribute's text, and by how much. For land cards, what takes
    // how many.
    struct Attribute {
        int text;
        std::string value;
        bool is_lacking = false;  // there are too few
    };
    std::vector<Attribute> attributes;
    bool fetches_gems = false;

    bool can_be_sold = false;
    // 0 when there is nothing to use it for here.
    int use_button = 0;
};
BagFacts factsOf(const BagItem& item);

struct LandRow;
// The next one that can be opened, or null when there is none left.
const LandRow* nextLand();
// 92 of 120.
std::string heldAndNeeded(int held, int needed);
