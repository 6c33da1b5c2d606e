#pragma once

class DialogManager;

// Every feature that has windows, in the order of the alphabet. Each defines a function of this name that
// registers them with DialogManager::add.
#define UI_FEATURES(feature) feature(shell)

namespace features {
#define DECLARE(name) void name(DialogManager& dialogs);
UI_FEATURES(DECLARE)
#undef DECLARE

void registerAll(DialogManager& dialogs);
}  // namespace features
