#pragma once

#include "app/offers/sales.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The window of offers.
class OffersView : public DialogScreen {
 public:
    explicit OffersView(engine::Panel& window);

    // With a page, or where the player was led.
    void asked(const std::any& extra1, const std::any& extra2) override;

 private:
    void show(SalesTab tab);
    void showFirst();
    void showOffers(OfferGroup group);
    engine::NodePtr makeOffer(const Sales::Offer& offer, const char* look) const;
    void showCards();
    void tick();

    engine::Panel& window_;
    Tabs tabs_;
    SalesTab tab_ = SalesTab::first;
};
