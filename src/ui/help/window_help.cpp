/*
 * Gives a button a click handler that joins neighbouring language texts into one box over the
 * current scene.
 */
#include "ui/help/window_help.h"

#include <string>

#include "app/app.h"
#include "app/controls/confirm_box.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/widgets/button.h"

void explainWith(engine::Button& button, int first, int lines, int title) {
    button.onClick([first, lines, title] {
        // It may have said the same.
        ToastTips::getInstance().cleanNow();
        std::string text;
        for (int line = 0; line < lines; ++line) {
            if (line) text += "\n\n";
            text += getlang(first + line);
        }
        // The window may be filled anew while one reads.
        ConfirmBox::show(*app().cur_scene, {.title = std::string(title ? getlang(title) : ""),
                                            .text = std::move(text),
                                            .closes_anywhere = true});
    });
}
