#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/member_list.h"
#include "ui/unions/union_pages.h"

// The own union: what it is like, and who belongs to it.
class OwnUnionPage final : public DialogScreen {
 public:
    OwnUnionPage(engine::Panel& page, UnionPages& pages);

 private:
    void showAll();
    void leave();

    engine::Panel &page_, &window_;
    MemberList members_;
    engine::Registration changed_;
};

// The one that was looked at last, which the player may join.
class OtherUnionPage final : public DialogScreen {
 public:
    OtherUnionPage(engine::Panel& page, UnionPages& pages) : OtherUnionPage(page, pages.window()) {}
    OtherUnionPage(engine::Panel& page, engine::Panel& window,
                   MemberList::Points points = MemberList::Points::all);

 private:
    void showAll();

    engine::Panel& page_;
    MemberList members_;
    engine::Registration changed_;
};
