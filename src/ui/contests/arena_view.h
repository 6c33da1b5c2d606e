#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

struct TournamentRankEntry;

// The tournament's window: the doors, what each tier gets, and how the group stands.
class TournamentView final : public DialogScreen {
 public:
    explicit TournamentView(engine::Panel& window);

 private:
    void showViewByTag(int tab);
    void showAll();
    void showDoors();
    void showDoor(int door);
    void showScore();
    void showTiers();
    void showPlaces();
    void addPlace(const TournamentRankEntry& entry);
    void showZones();
    // What changes with every second.
    void showTimes();

    engine::Panel& window_;
    Tabs tabs_;
    engine::Registration changed_;
};
