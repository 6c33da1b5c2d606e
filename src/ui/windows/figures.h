#pragma once

#include <string>

// 3 of 8 are "37.50%", and nothing is "0%".
std::string shareOf(int part, int whole);
