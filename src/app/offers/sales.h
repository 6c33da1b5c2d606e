#pragma once

#include <cstdint>
#include <vector>

#include "data/offers.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The pages of the window of offers.
enum class SalesTab { by_itself, first, limited, value, specials, cards, crystals };

// What is on offer for gems, and the card that the player holds.
class Sales : public SessionModule<Sales> {
 public:
    // Asks what there is; what is new marks the button.
    void begin();
    // The answer opens the window there.
    void open(SalesTab tab = SalesTab::by_itself);
    // Where the window begins this time.
    SalesTab takeTab();

    struct Offer {
        const OfferRow* row = nullptr;
        bool waits = true;
        std::int64_t ends = 0;  // 0 for what has no end
    };
    const std::vector<Offer>& offers() const { return offers_; }
    long long price(const OfferRow& offer) const;
    void buy(const OfferRow& offer);
    // Limited offers that the player hasn't looked at.
    bool hasNews() const { return has_news_; }
    // Whether the button says so: until the player opens the window.
    engine::Signal<bool> marked;

    // The days that it still runs, and when the next gift can be taken, by the server's time.
    struct Card {
        GiftCard card = GiftCard::none;
        int days = 0;
        std::int64_t next_gift = 0;  // 0 when there is none any more
    };
    const Card& card() const { return card_; }
    bool giftWaits() const;
    void takeGift();

    // Any of this.
    engine::Signal<> changed;

 private:
    void onPackage(const Value& message);
    void onMonthlyPurchase(const Value& message);
    void onDailyReward(const Value& answer);
    void takeCard(const Value& message);
    void askForCard() const;

    SalesTab tab_ = SalesTab::by_itself;
    std::vector<Offer> offers_;
    bool has_news_ = false;
    const OfferRow* wanted_ = nullptr;
    // What the player was promised: the experience in it may raise the level before the answer is there.
    std::vector<OfferedGood> goods_;
    Card card_;
    engine::Registration listening_, new_day_;
};
