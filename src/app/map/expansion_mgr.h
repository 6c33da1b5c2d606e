#pragma once

#include <vector>

#include "data/expansions.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What the hospital on show has from the expansion store: its scenes and the one that it wears, its special
// visitors and its pet. The first call asks the server, which the loading waits for.
class ExpansionMgr : public SessionModule<ExpansionMgr> {
 public:
    ExpansionMgr();

    // Another hospital comes on show.
    void askFor(const std::string& player_id) const;

    // Those that aren't to be seen on the map.
    enum Expansion { inspector = 1004, thief = 1005, pet = 1006 };
    struct ExpansionRecord {
        // Ids of ExpansionRow.
        std::vector<int> lst;
        int current_scene = first_scene;
    };
    const ExpansionRecord& getData() const { return record_; }
    bool owns(int expansion) const;
    bool getIsLoadFinish() const { return loaded_; }
    // The hospital looks like this scene until it is taken back, whatever the player chooses meanwhile.
    void lend(int scene);
    void takeBack();

    // The server has told what the hospital on show has; one of those whom an expansion brings was bought.
    engine::Signal<> told;
    engine::Signal<int> bought;

    // How often they have come: they come only so many times.
    int inspectorVisits() const { return inspector_visits_; }
    int thiefVisits() const { return thief_visits_; }

 private:
    void onExpansion(const Value& answer);
    void onSwitchScene(const Value& answer);
    void onExpansionBuy(const Value& answer);
    void onExpansionTimes(const Value& answer);
    void onUpdateExpansionTimes(const Value& message);

    void wear(int scene) const;
    void coverScreen();
    void uncoverLater();

    ExpansionRecord record_;
    int lent_ = 0;
    bool loaded_ = false;
    // What the player has just bought or chosen is on show already: the record that follows changes nothing.
    bool apply_ = true;
    int inspector_visits_ = 0, thief_visits_ = 0;

    engine::Handle<> cover_;
    engine::Registration uncovering_, listening_, new_day_, seasons_;
};
