/*
 * Turns requests for windows into ShowWindow events, so callers need only a number. The layout
 * editor is the exception and is reached through its service.
 */
#include "app/views/windows.h"

#include "data/rooms.h"
#include "net/client_events.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"

void openWindow(int dialog, std::any extra1, std::any extra2) {
    ClientEvents::getInstance().post(ShowWindow{dialog, true, std::move(extra1), std::move(extra2)});
}

void closeWindow(int dialog) {
    ClientEvents::getInstance().post(ShowWindow{dialog, false});
}

void closeWindows() {
    // Given in place of a window's number.
    constexpr int on_show = -1;
    closeWindow(on_show);
}

void openBuildMenu(int room_type) {
    const auto* const room = RoomTypeRow::get(room_type);
    // A room type without a row opens the menu with 1.
    openWindow(DialogId::build_menu, room ? room->tp : 1, room_type);
}

void askPlayer(MessageBoxRequest question) {
    openWindow(DialogId::question, std::move(question));
}

void openEditor() {
    // Nothing happens without an editor, or while its status is set.
    if (auto* const editor = Services::get<interfaces::Editor>(); editor && !editor->status())
        editor->onOpen();
}
