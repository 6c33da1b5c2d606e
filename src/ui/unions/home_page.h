#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_pages.h"

// What members give to their union, and get for it: its next level, the player's own contribution, and the
// key boxes.
class UnionHomePage final : public DialogScreen {
 public:
    UnionHomePage(engine::Panel& page, UnionPages& pages);

    // Whoever asks for this page from elsewhere has earned a key: the boxes lie over it.
    void asked(const std::any&, const std::any&) override;

 private:
    void showAll();
    void showUnion();
    void showPerks();
    void showOwn();

    // Boxes lie over the whole window.
    engine::Panel &page_, &window_;
    std::vector<engine::Registration> listening_;
};
