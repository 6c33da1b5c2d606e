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
    void bindStep(const char* name, int& value, int highest);
    void showChoices();
    void found();

    engine::Panel& page_;
    UnionRules rules_;
    UnionBadge badge_;
    // The same as numbers, which their arrows step through.
    int door_ = 1;
    engine::Registration changed_;
};
