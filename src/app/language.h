#pragma once

#include <string>
#include <string_view>

// The language in which everything is shown, by its code; getSystemLanguage tells which one. Screens that are
// open already set their texts again when app().language_changed tells them. One font serves all languages.

// The languages that the player can choose from, and the text that names each.
struct LanguageName {
    std::string_view code;
    int name;
};
inline constexpr LanguageName languages[] = {
    {"en", 600509}, {"fr", 600511},  {"gr", 600512}, {"sp", 600510}, {"it", 600513},
    {"ne", 600515}, {"ru", 600514},  {"cn", 600508}, {"tr", 600524}, {"jp", 600525},
    {"kr", 600526}, {"ind", 600527}, {"tk", 600528},
};

int nameOfLanguage(std::string_view code);

// Without a code, it is the language of the device. `save` keeps the choice.
void setLanguage(std::string_view code, bool save);
std::string getSystemLanguage();
// The language that the player chose last; a new player's is that of the system, English where the game
// doesn't have it, and Chinese where the system names none.
std::string languageAtStart();

// The one that a system means by the name of a place, such as "de_AT.UTF-8"; empty when it names none of
// ours.
std::string_view languageOfPlace(std::string_view place);

// The code of the game for the one by which the device names its language; empty when it has none.
std::string_view languageOfDevice(std::string_view device_code);
// The other way round.
std::string_view deviceCodeOf(std::string_view language);
