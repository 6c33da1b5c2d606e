#pragma once

#include <optional>
#include <string>
#include <string_view>

// What the game wants to know of the device, and does with the answers. An empty text means that the device
// doesn't say.

// Fills in the channel, the version and the build; done once, at the start.
void readBuild();

// The account that stands for this device: the one that logged in last, or what the platform knows.
std::string getDeviceID();
std::string getCountryCode();

// Screens with a notch keep their edges free.
bool hasNotch();
// What both edges keep free beside it, in points; 0 on all other screens.
float notchWidth();

// The maker of the phone, in small letters, where the shop of this login tells it: newer builds of one do.
std::optional<std::string> makerOfPhone(std::string_view login_channel);
