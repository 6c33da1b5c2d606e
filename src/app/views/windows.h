#pragma once

#include <any>

#include "app/config/dialog_id.h"
#include "app/views/message_box_request.h"

// How everybody asks for a window, without knowing it: by its number. It opens or closes with the next client
// event.

// What the window needs to know goes with it: openWindow(DialogId::unlock_land, land).
void openWindow(int dialog, std::any extra1 = {}, std::any extra2 = {});
void closeWindow(int dialog);
// Whichever is open: something lies over the map now.
void closeWindows();

// The build menu, with the card of this room in sight.
void openBuildMenu(int room_type);

// The message box.
void askPlayer(MessageBoxRequest question);

// The layout editor, which is no window.
void openEditor();
