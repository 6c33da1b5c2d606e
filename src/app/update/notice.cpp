#include "app/update/notice.h"

#include "app/language.h"
#include "framework/json.h"
#include "shell/shell.h"

namespace {

// Devices that speak English in countries where few players do.
constexpr std::string_view languages_of_countries[][2] = {
    {"ID", "ind"},
    {"TR", "tk"},
    {"JP", "jp"},
    {"KR", "kr"},
};

// Each text has one for every language, and the English one for those that lack it. Chinese ones are often
// written once, in the older characters.
std::string textIn(const Value& texts, const std::string& language) {
    if (texts[language].exists()) return texts[language].text();
    if (language == "cn" && texts["tr"].exists()) return texts["tr"].text();
    return texts["en"].text();
}

}  // namespace

std::optional<UpdateNotice> UpdateNotice::read(std::string_view json, const std::string& language) {
    const Value document = parseJson(json);
    const bool is_whole = document["title"].exists() && document["content"].exists() &&
                          document["update_title"].exists() && document["update_content"].exists();
    if (!is_whole || document["update_state"].text() != "1") return std::nullopt;
    return UpdateNotice{textIn(document["update_title"], language),
                        textIn(document["update_content"], language)};
}

std::string noticeLanguage(Shell& shell) {
    const std::string language(languageOfDevice(shell.language()));
    if (language == "en") {
        const std::string country = shell.getCountryCode().value_or("");
        for (const auto& [code, spoken] : languages_of_countries) {
            if (code == country) return std::string(spoken);
        }
    }
    return language.empty() ? "en" : language;
}
