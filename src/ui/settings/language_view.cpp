/*
 * Makes one button for each entry of `languages` and switches the game to the one that is tapped.
 * Each row bears the language's code as its name, and refreshLanguage() finds it by that name, so
 * the rows have to stand before the first refresh.
 */
#include "ui/settings/language_view.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/language.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr int title = 600507;

}  // namespace

LanguageView::LanguageView(engine::Panel& window) : window_(window) {
    auto& grid = widget<engine::Panel>(window, "languages");
    for (const LanguageName& language : languages) {
        auto& row =
            static_cast<Button&>(grid.adopt(engine::makeFromLayout("ui/ui/language.layout", "language")));
        row.setName(std::string(language.code));
        widget<Label>(row, "name").setText(getlang(language.name));
        // The row keeps a reference into `languages`, not a copy: the table has to outlive the
        // window.
        row.onClick([this, &language] { languageCut(language.code); });
    }
    window.arrange();
    refreshLanguage();
    widget<Button>(window, "back").onClick([] { openWindow(DialogId::settings); });
}

void LanguageView::languageCut(std::string_view code) {
    setLanguage(code, true);
    refreshLanguage();
}

// The chosen one can't be chosen again.
void LanguageView::refreshLanguage() {
    // Set here and not in the constructor, so that the title follows each change of language.
    widget<Label>(window_, "title").setText(getlang(title));
    for (const LanguageName& language : languages) {
        widget<Button>(window_, std::string(language.code)).setEnabled(language.code != getSystemLanguage());
    }
}
