#include "ui/help/window_help.h"

#include <string>

#include "app/userControl/confirm_box.h"
#include "data/lang.h"
#include "engine/widgets/button.h"

void explainWith(engine::Button& button, int first, int lines, int title) {
    button.onClick([&button, first, lines, title] {
        std::string text;
        for (int line = 0; line < lines; ++line) {
            if (line) text += "\n\n";
            text += getlang(first + line);
        }
        ConfirmBox::show(button, {.title = std::string(title ? getlang(title) : ""),
                                  .text = std::move(text),
                                  .closes_anywhere = true});
    });
}
