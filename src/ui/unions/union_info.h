#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_pages.h"

// The own union: what it is like, and who belongs to it.
class OwnUnionPage final : public DialogScreen {
 public:
    OwnUnionPage(engine::Panel& page, UnionPages& pages);

 private:
    void showAll();
    void leave();

    engine::Panel& page_;
    engine::Registration changed_;
};

// Another one, which one may join.
class OtherUnionPage final : public DialogScreen {
 public:
    OtherUnionPage(engine::Panel& page, UnionPages& pages);
};
