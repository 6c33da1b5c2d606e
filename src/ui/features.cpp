#include "ui/features.h"

void features::registerAll(DialogManager& dialogs) {
    account(dialogs);
    builders(dialogs);
    grounds(dialogs);
    shell(dialogs);
    wallpapers(dialogs);
}
