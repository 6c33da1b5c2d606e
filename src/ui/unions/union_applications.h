#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_pages.h"

// Who would like to belong to the own union. All members see them; leader and deputies answer.
class UnionApplications final : public DialogScreen {
 public:
    UnionApplications(engine::Panel& page, UnionPages& pages);

 private:
    void showAll();

    engine::Panel& page_;
    engine::Registration changed_, asked_;
};
