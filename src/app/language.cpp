/*
 * Translates between the game's language codes, those of the device and the place names of a
 * system, and puts a chosen language into effect. setLanguage() selects, stores if asked to, and
 * tells the open screens. languageAtStart() reads the stored code back or works one out from the
 * environment; it returns the code without selecting it.
 */
#include "app/language.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <iterator>

#include "app/app.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/font.h"
#include "engine/store.h"
#include "shell/shell.h"

namespace {

// Devices have their own names for languages; some look like one of ours and mean another.
constexpr std::string_view device_languages[][2] = {
    {"cn", "cn"}, {"en", "en"}, {"fr", "fr"}, {"gr", "gr"}, {"hu", "jp"}, {"ind", "ind"}, {"it", "it"},
    {"jp", "kr"}, {"kr", "ru"}, {"ru", "ne"}, {"sp", "sp"}, {"tk", "tk"}, {"tr", "tr"},
};

// What a system calls languages and places; the first that fits.
constexpr std::string_view languages_of_places[][2] = {
    {"en", "en"}, {"fr", "fr"},    {"de", "gr"},    {"es", "sp"},    {"it", "it"},      {"nl", "ne"},
    {"ru", "ru"}, {"zh_TW", "tr"}, {"zh_HK", "tr"}, {"zh_MO", "tr"}, {"zh_Hant", "tr"}, {"zh", "cn"},
    {"ja", "jp"}, {"ko", "kr"},    {"id", "ind"},   {"tr", "tk"},
};

// Which of its servers the push service is to use.
constexpr const char* push_server = "push1";

// Written by setLanguage() and read by languageAtStart(). Under another key, the choices that
// players have stored would not be found.
constexpr const char* stored_as = "lang_selected";

}  // namespace

// Equal letters needn't mean the same language: the device's "kr" is "ru" here, and its "jp" is
// "kr".
std::string_view languageOfDevice(std::string_view device_code) {
    for (const auto& [device, code] : device_languages) {
        if (device == device_code) return code;
    }
    return {};
}

// Each code stands in one row, so this undoes languageOfDevice(): "kr" gives "jp" again.
std::string_view deviceCodeOf(std::string_view language) {
    for (const auto& [device, code] : device_languages) {
        if (code == language) return device;
    }
    return {};
}

int nameOfLanguage(std::string_view code) {
    const auto* const found = std::ranges::find(languages, code, &LanguageName::code);
    return found == std::end(languages) ? 0 : found->name;
}

void setLanguage(std::string_view code, bool save) {
    if (code.empty()) code = languageOfDevice(shell().language());
    // The device's language isn't known either: the present one stays, and nothing is stored or
    // told.
    if (code.empty()) return;
    selectLanguage(code);
    engine::fonts().setLanguage(code);
    if (save) {
        engine::store().setText(stored_as, code);
        engine::store().flush();
    }
    // Comes after text and font are switched, since the screens set their texts again on this
    // signal.
    app().language_changed();
    if (shell().platform() == "ios") shell().setPushTagAndAlias(push_server, std::string(code));
}

std::string getSystemLanguage() {
    return std::string(selectedLanguage());
}

std::string_view languageOfPlace(std::string_view place) {
    for (const auto& [beginning, code] : languages_of_places) {
        // The order of the table matters: "zh_TW" has to be tried before "zh", or it would end as
        // "cn".
        if (!place.starts_with(beginning)) continue;
        // "kok" is no Korean.
        const std::string_view rest = place.substr(beginning.size());
        // "de_AT.UTF-8" goes on with "_", which is no letter, and gives "gr". The cast is needed
        // because isalpha() is undefined for negative characters.
        if (rest.empty() || !std::isalpha(static_cast<unsigned char>(rest.front()))) return code;
    }
    return {};
}

std::string languageAtStart() {
    const std::string code = engine::store().text(stored_as);
    const bool known = std::any_of(std::begin(languages), std::end(languages),
                                   [&](const auto& one) { return one.code == code; });
    // A stored code that isn't in the list is passed over, like a missing one.
    if (known) return code;
    // The first that is set counts.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* const place = std::getenv(name);
        // An empty variable counts as not set. The first other one decides, even if its language
        // is unknown: "pl_PL" gives "en", and "C" gives "cn".
        if (!place || !*place) continue;
        const std::string_view language = languageOfPlace(place);
        if (!language.empty()) return std::string(language);
        // "C" and "POSIX" are no languages.
        return std::islower(static_cast<unsigned char>(*place)) ? "en" : "cn";
    }
    return "cn";
}
