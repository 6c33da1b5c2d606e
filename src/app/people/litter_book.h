#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "framework/value.h"
#include "hospital/hospital.h"

// The litter on the floor as the server remembers it. Patients only ask for a piece: it lies there once the
// server has given it its id, and is gone once somebody has reported it.
class LitterBook {
 public:
    LitterBook();
    ~LitterBook() { clear(); }

    // Begins with what lies about in the own hospital.
    void open(hospital::Hospital& hospital);
    // The floor is clean, as far as this hospital shows it.
    void clear();

    // Somebody drops a piece, or has come for one.
    void hear(const hospital::Happening& happening);
    // All of it is gone at once.
    void sweep(std::optional<Land> land = {});

 private:
    void ask(const hospital::LitterWanted& wanted);
    void report(const hospital::Cleaned& cleaned);
    // It went without a broom.
    void takeAway(hospital::Id litter);
    void onCreateRubbish(const Value& message);
    void onRubbishList(const Value& message);
    void onClearOver(const Value& message);
    void onPetCleaned(const Value& message);
    void place(const Value& pieces);
    // To the server: these are no more.
    static void sayGone(std::vector<Value> pieces);
    void lose(const std::string& id);

    hospital::Hospital* hospital_ = nullptr;
    std::map<std::string, hospital::Id> ids_;
    engine::Registration listening_;
};
