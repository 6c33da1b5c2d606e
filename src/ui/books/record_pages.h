#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The second page of the books: what the hospital has treated, and how well.
class DiseasesPage final : public DialogScreen {
 public:
    explicit DiseasesPage(engine::Panel& page);
    void asked(const std::any&, const std::any&) override;

 private:
    void showDiseases();

    engine::Panel& page_;
    engine::Registration changed_;
};

// The third one: who came to work here, and who left.
class StaffPage final : public DialogScreen {
 public:
    explicit StaffPage(engine::Panel& page);
    void asked(const std::any&, const std::any&) override;

 private:
    void showEvents();

    engine::Panel& page_;
    engine::Registration changed_;
};
