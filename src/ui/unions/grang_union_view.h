#pragma once

#include <memory>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_pages.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The unions' window: its tabs, and the page on show. Who belongs to a union finds it there; everybody else
// founds one, or looks for one.
class GrangUnionView final : public DialogScreen, private UnionPages {
 public:
    explicit GrangUnionView(engine::Panel& window);
    ~GrangUnionView() override;

    // With the id of a union, that one is shown; or else one of the pages, for who belongs to a union.
    void asked(const std::any& union_id, const std::any& page) override;

 private:
    void show(UnionPage page) override;
    // The first page of who belongs to a union, or of who doesn't.
    void begin();

    engine::Panel& window_;
    Tabs own_tabs_, other_tabs_;
    UnionPage page_{};
    engine::Handle<engine::Panel> root_;
    std::unique_ptr<DialogScreen> screen_;
    engine::Registration moved_, looked_;
};
