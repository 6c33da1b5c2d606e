#include "app/language.h"

#include <algorithm>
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

// Which of its servers the push service is to use.
constexpr const char* push_server = "push1";

constexpr const char* stored_as = "lang_selected";

}  // namespace

std::string_view languageOfDevice(std::string_view device_code) {
    for (const auto& [device, code] : device_languages) {
        if (device == device_code) return code;
    }
    return {};
}

std::string_view deviceCodeOf(std::string_view language) {
    for (const auto& [device, code] : device_languages) {
        if (code == language) return device;
    }
    return {};
}

void SetLanguage(std::string_view code, bool save) {
    if (code.empty()) code = languageOfDevice(shell().language());
    if (code.empty()) return;
    selectLanguage(code);
    engine::fonts().setLanguage(code);
    if (save) {
        engine::store().setText(stored_as, code);
        engine::store().flush();
    }
    app().language_changed();
    if (shell().platform() == "ios") shell().setPushTagAndAlias(push_server, std::string(code));
}

std::string GetSystemLanguage() {
    return std::string(selectedLanguage());
}

std::string storedLanguage() {
    const std::string code = engine::store().text(stored_as);
    const bool known = std::any_of(std::begin(languages), std::end(languages),
                                   [&](const auto& one) { return one.code == code; });
    return known ? code : "cn";
}
