/*
 * Opens a popup for writing to one player and keeps what is typed in a record of the app, so that
 * it outlives the sheet. Each change of the text goes through one function that stores the draft
 * and sets the send key. The sheet closes when a letter is reported as sent, not on the tap.
 */
#include "ui/unions/letter_sheet.h"

#include "app/app.h"
#include "app/unions/union_letters.h"
#include "data/dirty_words.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::TextField;
using engine::widget;

namespace {

// Half-written: neither a lost connection nor what can't be sent takes it along.
struct Draft {
    static constexpr Reset reset = Reset::game;
    std::string player, words;
};

}  // namespace

void writeLetter(engine::Panel& window, const std::string& player, const std::string& name) {
    constexpr int to = 630667;
    engine::Panel& sheet = addPopup(window, "ui/ui/message_ui.layout");
    widget<engine::Label>(sheet, "title").setText(fillText(to, name));
    auto& words = widget<TextField>(sheet, "words");
    auto& send = widget<Button>(sheet, "send");
    words.setLastFilter([](const std::string& typed) { return filterDirtyWords(typed).text; });
    auto& draft = app().record<Draft>();
    if (draft.player != player) draft = {player, {}};
    words.setText(draft.words);
    const auto note = [&words, &send, &draft] {
        draft.words = words.text();
        // Spaces alone can't be sent: they give npos, while the first letter after two of them is
        // found at 2.
        send.setEnabled(draft.words.find_first_not_of(' ') != std::string::npos);
    };
    words.onEvent([note](TextField::Event) { note(); });
    // The kept draft was put in before anybody listened, so the key is matched to it here.
    note();
    send.onClick([&words, player] { UnionLetters::getInstance().write(player, words.text()); });
    sheet.own(UnionLetters::getInstance().sent.listen([&sheet, &draft] {
        draft = {};
        sheet.parent()->remove();
    }));
}
