/*
 * Hands one dialog manager to the functions of eight features, one after another.
 */
#include "ui/features.h"

void features::registerAll(DialogManager& dialogs) {
    account(dialogs);
    builders(dialogs);
    grounds(dialogs);
    help(dialogs);
    rooms(dialogs);
    settings(dialogs);
    shell(dialogs);
    wallpapers(dialogs);
}
