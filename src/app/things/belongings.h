#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "data/prices.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "net/interfaces/belongings.h"

// The kinds by which the bag sorts what is in it. The server knows them by the same numbers.
enum class PackType {
    equip = 1,
    car,
    other,
    experience_book,
    speed_up_book,
    christmas_box,
    box,
    car_box,
    revive_card
};

// What lies in one cell of the bag.
struct BagItem {
    std::string id;  // a piece of equipment has one of its own
    int model = 0;   // the item, or the kind of equipment
    int num = 0;
    PackType type = PackType::other;
    std::string db_id;  // how the server knows a box
};

// A booster that runs.
struct Booster {
    int id = 0;
    int cd = 0;             // how long it works, in seconds
    std::int64_t ends = 0;  // by the server's clock

    int left() const;
};

// The player's things: how many there are of each, and which boosters run.
//
//     if (Belongings::getInstance().owned(60011) > 0) ...
//     interval *= Belongings::getInstance().effectOf(454);
//
// Numbers and clocks are the server's. Equipment has a book of its own, the GearBag.
class Belongings final : public SessionModule<Belongings>, public interfaces::Belongings {
 public:
    // The hospital stands: asks for everything.
    void begin();
    // After a visit.
    void askForBoosters() const;

    // --- What there is.

    // How many the player has of anything that has an item id, gems and coins as well.
    std::int64_t owned(int item) const;
    // The same for what is kept in stock alone: boosters, handcuffs.
    int inStock(int item) const;
    // What the bag shows.
    enum class List { everything = 1, equipment, goods };
    std::vector<BagItem> inBag(List list) const;
    // Something of it may have changed. One message of the server may say so several times.
    engine::Signal<> changed;

    // --- Boosters: boosters.cpp.

    // Those that run, in the order in which they began.
    std::vector<Booster> running() const;
    // The one that runs, or null.
    const Booster* boosterOn(int rune) const;
    // Also while its stronger or weaker twin runs.
    bool isBoosterOn(int rune) const;
    // By how much it changes things now: a factor, 1 without it. The three that lift moods give points, 0
    // without them.
    double effectOf(int rune) const;
    // All of that, for the simulation: percent or points, by the booster.
    std::map<int, int> effects() const;
    // Takes one from the bag, or buys it. The player is told if that can't be; true when it was asked for.
    bool startBooster(int rune);
    // The same for those that act at once.
    bool useAtOnce(int rune);
    // A visit shows a hospital without them.
    void forgetBoosters();
    // The player has just started one, or the server has listed one that runs: `is_new` tells which.
    engine::Signal<const Booster&, bool /*is_new*/> started;
    // One acts on the whole hospital now.
    engine::Signal<int /*rune*/> used;

    // What the player pays for one that isn't in the bag.
    static Price priceOf(int rune);

    // --- Trade: trade.cpp. The player is told how it went.

    // What one of these fetches: coins, for handcuffs gems.
    static int sellValue(int model);
    void sell(const BagItem& item, int number);
    // All equipment in the bag that is worse than this grade.
    void sellBelow(int grade);
    // Coins for gems: a row of CoinPackRow.
    void buyMoney(int pack);
    // A box or a card.
    void open(const BagItem& item);

    // --- Equipment, for those who don't know the GearBag.

    int getGearBonus(const std::string& piece, int attribute) override;
    int getGearAttribute(const std::string& piece, int attribute) override;
    void setBagList(const Value& bag) override;

 private:
    void onItemStock(const Value& message);
    void onItemStockOnce(const Value& message);
    void onRuneList(const Value& message);
    void onRuneCreate(const Value& message);
    void watchRecord();
    void listenToTrade();
    void onSellBagItem(const Value& message);
    void onBatchSell(const Value& message);
    void onGoldConvertMoney(const Value& message);
    void onUseCarBox(const Value& message);
    void onUseBox(const Value& message);
    void onUseReviveCard(const Value& message);
    void onItemConsume(const Value& message);
    bool canPay(int rune) const;
    void add(int rune, std::int64_t ends, bool is_new);

    std::map<int, int> stock_;
    std::vector<Booster> boosters_;
    std::vector<engine::Registration> listening_;
};
