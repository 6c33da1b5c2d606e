#pragma once

#include <cstdint>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_pages.h"

// Letters from others: the newest is open at first.
class UnionLettersPage final : public DialogScreen {
 public:
    UnionLettersPage(engine::Panel& page, UnionPages& pages);

 private:
    void showMessageList();
    void selectMsg(std::int64_t letter);

    engine::Panel& page_;
    UnionPages& pages_;
    std::int64_t open_ = 0;
    engine::Registration changed_;
};
