#include "ui/features.h"

void features::registerAll(DialogManager& dialogs) {
    account(dialogs);
    builders(dialogs);
    shell(dialogs);
    wallpapers(dialogs);
}
