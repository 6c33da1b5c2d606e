#pragma once

#include <map>
#include <memory>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_pages.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The unions' window: its tabs, and the page on show. Who belongs to a union finds it there; everybody else
// founds one, or looks for one.
class UnionsWindow final : public DialogScreen, private UnionPages {
 public:
    explicit UnionsWindow(engine::Panel& window);
    ~UnionsWindow() override;

    // With the id of a union, that one is shown; or else one of the pages, for who belongs to a union.
    void asked(const std::any& union_id, const std::any& page) override;

 private:
    struct OpenPage {
        engine::Handle<engine::Panel> root;
        std::unique_ptr<DialogScreen> screen;
    };

    void show(UnionPage page) override;
    engine::Panel& window() override { return window_; }
    // The first page of who belongs to a union, or of who doesn't.
    void begin();
    static void close(OpenPage& page);
    // Somebody has applied, or written.
    void showMarks();

    engine::Panel& window_;
    Tabs own_tabs_, other_tabs_;
    UnionPage page_{};
    // The one on show, and those that are only hidden.
    std::map<UnionPage, OpenPage> open_;
    engine::Registration moved_, looked_, changed_, letters_;
};
