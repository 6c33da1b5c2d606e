#pragma once

class DialogManager;

// The features that have windows, in the order of the alphabet. Each registers them with DialogManager::add,
// in a function of its own, which features.cpp calls.
namespace features {

void account(DialogManager& dialogs);
void builders(DialogManager& dialogs);
void grounds(DialogManager& dialogs);
void help(DialogManager& dialogs);
void rooms(DialogManager& dialogs);
void settings(DialogManager& dialogs);
void shell(DialogManager& dialogs);
void wallpapers(DialogManager& dialogs);

void registerAll(DialogManager& dialogs);

}  // namespace features
