#pragma once

#include <string>

#include "app/progress/better_rooms.h"
#include "hospital/cure_chance.h"

// 3 of 8 are "37.50%", and nothing is "0%".
std::string shareOf(int part, int whole);

// Of what is only expected, nobody knows more than two digits: "120,000", "1.2M". A third one tells
// neighbours apart.
std::string roughNumber(double number, int digits = 2);

// The assistant, who has read it already: glad of a high cure rate, worried about a low one.
const char* readerOf(int cured, int visitors);

// "+3%", "+0.25%"
std::string changeText(double percent);
// "+14,200 XP an hour (+3%)"; empty for nothing.
std::string learnedText(const LearnedMore& more);
// So many more of those who come can be cured: "+6%", and from which level on, or nothing.
std::string treatedText(const hospital::TreatedMore& more);
// All that one more of something brings: more experience, fewer deaths, and how soon it pays.
std::string worthText(const HourBrought& brought, long long cost);
// How soon a price is: "Earned back in 4 h", or in other words.
std::string earnedBackText(double hours, int words = 699955);
