#pragma once

#include <map>
#include <string>
#include <vector>

#include "data/items.h"
#include "data/staff_rules.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct RosterMember;

// A piece of staff equipment, in the bag or worn.
struct GearPiece {
    std::string id;
    const GearRow* model = nullptr;
    bool in_bag = true;
    // What it adds, each at its place: 1 to 3, of which some may still be closed. Work speed counts in
    // hundredths of a percent. The band, 1 to 6, tells how good the value is.
    struct Line {
        int attribute = 0, value = 0, place = 1, band = 1;
    };
    std::vector<Line> lines;
};

// All equipment of the hospital on show.
class GearBag : public SessionModule<GearBag> {
 public:
    // From now on it hears what the server says.
    void listen();

    // Something came, went, or is worn by somebody else.
    engine::Signal<> changed;

    // Null for one that isn't there, or no more.
    const GearPiece* find(const std::string& piece) const;
    // What lies in the bag and fits into a slot of this member, 1 to 3: the best first.
    std::vector<const GearPiece*> fitting(const RosterMember& member, int slot) const;
    // Whether it could wear something where it wears nothing.
    bool isMemberCanEquip(const RosterMember& member) const;

    // What lies in it.
    std::vector<const GearPiece*> pieces() const;
    // It was sold.
    void lose(const std::string& piece);

    // What a piece adds to an attribute, and the same as the staff window shows it.
    int getGearBonus(const std::string& piece, int attribute);
    int getGearAttribute(const std::string& piece, int attribute);
    // During a visit: what the other player's staff wear.
    void setBagList(const Value& bag);

 private:
    void onBagList(const Value& message);
    void onGearUpdate(const Value& message);

    std::map<std::string, GearPiece> pieces_;
    std::vector<engine::Registration> listening_;
};
