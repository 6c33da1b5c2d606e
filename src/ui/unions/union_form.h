#pragma once

#include "app/unions/union_records.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_pages.h"

// What a union is like: of a new one, which costs money, or of the own one.
class UnionForm final : public DialogScreen {
 public:
    UnionForm(engine::Panel& page, UnionPages& pages);

 private:
    // Two arrows step through the numbers from 1 to the highest, and on from the beginning. Held down, they
    // go on by themselves.
    void bindStep(const char* name, int& value, int highest);
    void showChoices();
    // The name, without spaces around it; nothing when it can't be one, and then the player knows why.
    std::string name() const;
    void found();
    void save();
    // The new name costs gems, so it has a button of its own.
    void showRenaming();

    engine::Panel& page_;
    // The own union as it was when the form opened.
    const UnionSummary before_;
    UnionRules rules_;
    UnionBadge badge_;
    // Whom the union takes, as the number that its arrows step through.
    int door_ = 1;
    engine::Registration repeating_, edited_, changed_;
};
