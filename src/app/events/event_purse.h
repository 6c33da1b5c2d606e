#pragma once

#include <map>
#include <vector>

#include "data/event_shops.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "hospital/slots.h"

// What the player has collected for the events of the year, and trades in their shops.
class EventPurse : public SessionModule<EventPurse> {
 public:
    void begin();

    Collected has(Season season) const;
    // Summer's points come with the run that earns them.
    void setSummerPoints(std::int64_t points);
    // Of a good with a limit, in this event.
    std::int64_t bought(const EventGood& good) const;
    int festivalPatientsToday() const { return festival_patients_; }

    // What would come of it now: what is missing, or why not.
    EventTrade offer(const EventGood& good) const;
    // Asks the server, which takes gems for what is missing.
    void take(const EventGood& good);

    // There is more or less of something.
    engine::Signal<> changed;
    // It is the player's now.
    engine::Signal<const EventGood&> taken;

 private:
    void onSummerBuyItem(const Value& answer);
    void onEgg(const Value& answer);
    void onUpdateEgg(const Value& message);
    void onBuyEgg(const Value& answer);
    void onMidAutumnDataUpdate(const Value& message);
    void onMidAutumnBuyItem(const Value& answer);
    void onUpdatePartyScore(const Value& message);
    void onBuyPartyItem(const Value& answer);
    void onMaterials(const Value& message);
    void onExchangeRewards(const Value& answer);

    void answered(Season season, const Value& number, int result);

    // Eggs, socks and summer's points: the hospital's record counts the rest.
    std::map<Season, Collected> held_;
    std::map<int, std::int64_t> cake_goods_;
    int festival_patients_ = 0;
    hospital::Id last_cured_;
    std::vector<engine::Registration> listening_;
};

// Why nothing came of a trade, as a notice.
void tellRefusal(const EventGood& good, EventTrade::Outcome why);
