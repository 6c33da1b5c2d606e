#pragma once

#include <array>
#include <memory>

#include "app/views/books_page.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The hospital's books, on four pages: how it does, its diseases, its staff, and how it is run.
class HospitalBooks final : public DialogScreen {
 public:
    explicit HospitalBooks(engine::Panel& window);
    ~HospitalBooks() override;

    // With a BooksPage, that one is shown.
    void asked(const std::any& page, const std::any&) override;

 private:
    void show(BooksPage page);

    struct Shown {
        engine::Handle<engine::Panel> root;
        std::unique_ptr<DialogScreen> screen;
    };
    engine::Panel& window_;
    Tabs tabs_;
    // Each is made when it is first looked at.
    std::array<Shown, 4> pages_;
};
