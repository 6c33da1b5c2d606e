#pragma once

#include <map>
#include <string>
#include <utility>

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
    // The applicants on show, and whether the player may answer them.
    std::pair<std::map<std::string, std::string>, bool> shown_;
    engine::Registration changed_, asked_;
};
