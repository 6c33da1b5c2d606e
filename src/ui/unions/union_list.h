#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_pages.h"

// All unions, or those whose name holds some words. A tap on one shows it.
class UnionList final : public DialogScreen {
 public:
    UnionList(engine::Panel& page, UnionPages& pages);

 private:
    void showAll();

    engine::Panel& page_;
    engine::Registration listed_;
};
