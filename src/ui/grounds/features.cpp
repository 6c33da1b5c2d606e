/*
 * Registers the windows for locked land and for the expansion store, each under its own DialogId.
 */
#include "ui/features.h"

#include "app/config/game_config.h"
#include "ui/grounds/expansion_view.h"
#include "ui/grounds/unlock_land_dialog.h"
#include "ui/shell/dialog_manager.h"

void features::grounds(DialogManager& dialogs) {
    dialogs.add(DialogId::UNLOCK_LAND, screen<UnlockLand>());
    dialogs.add(DialogId::EXPANSION, screen<ExpansionView>());
}
