#pragma once

#include <string_view>

// What somebody feels, in its own words: a card that unfolds over the hospital and rests for two seconds. One
// at a time: while it is there, another one isn't shown.
void showTipCard(std::string_view words);
