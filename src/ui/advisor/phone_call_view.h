#pragma once

#include <string>

struct PhoneCall;

// What somebody on the phone wants, what it costs and what it brings, and the player's two answers. It closes
// when the call has ended meanwhile.
void showDecision(int event);

// Who calls.
std::string portraitOf(const PhoneCall& event);
