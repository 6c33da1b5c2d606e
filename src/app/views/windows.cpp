#include "app/views/windows.h"

#include "net/events.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"
#include "net/message_handler.h"

void openWindow(int dialog, std::any extra1, std::any extra2) {
    MessageHandler::getInstance().sendMsg(
        g_c_2_c_show_dialog{dialog, true, std::move(extra1), std::move(extra2)});
}

void closeWindow(int dialog) {
    MessageHandler::getInstance().sendMsg(g_c_2_c_show_dialog{dialog, false});
}

void openWindowWhenFree(int dialog, std::any extra1) {
    MessageHandler::getInstance().sendMsg(
        g_c_2_c_show_dialog{.dialog = dialog, .open = true, .extra1 = std::move(extra1), .has_time = true});
}

void askPlayer(MessageBoxRequest question) {
    openWindow(DialogId::MESSAGEBOX, std::move(question));
}

void openEditor() {
    if (auto* const editor = EventDelegate::get<interfaces::Editor>(); editor && !editor->status())
        editor->OnOpen();
}
