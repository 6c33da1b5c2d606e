#include "ui/features.h"

void features::registerAll(DialogManager& dialogs) {
#define REGISTER(name) name(dialogs);
    UI_FEATURES(REGISTER)
#undef REGISTER
}
