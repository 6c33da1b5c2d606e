#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/hospital_record.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/first_listener.h"
#include "framework/session.h"
#include "framework/value.h"

// The player's hospital, as the game server keeps it: coins and gems change here only when a message says so.
// Everything is 0 until the first one came.
class HospitalInfo final : public SessionModule<HospitalInfo> {
 public:
    HospitalInfo();

    // --- While the game loads: listen, ask for the whole record, and wait until the level is known.

    void begin();
    void send();
    bool isLoadLevel() const { return highest_level_ != 0; }

    // --- What the player owns.

    // Anything that the record counts, by its name.
    std::int64_t held(HospitalKey value) const { return number(value); }
    std::int64_t getCoins() const { return number(HospitalKey::money); }
    std::int64_t getGems() const { return number(HospitalKey::gems); }
    std::int64_t getCrystals() const { return number(HospitalKey::crystals); }
    // Grade 1 to 5, and size 1 to 3.
    int getExpBookByType(int grade) const;
    int getSpeedUpBook(int size) const;
    int getSpinTickets() const { return count(HospitalKey::spin_tickets); }
    int getEmergencyTickets() const { return count(HospitalKey::emergency_tickets); }
    int getEmergencyRestarts() const { return count(HospitalKey::emergency_restarts); }
    int getStageTickets() const { return count(HospitalKey::stage_tickets); }
    int getBoxes(int kind) const;
    int getMoonCakes() const { return count(HospitalKey::moon_cakes); }
    std::array<int, 3> getUnionKey() const;
    // What the server has last said of it.
    bool hasPaid() const { return number(HospitalKey::payments) > 0; }
    std::int64_t getLastPayTime() const { return number(HospitalKey::last_payment); }
    bool canPaySalaries() const { return number(HospitalKey::salary_state) != 0; }
    int getSupportNum() const { return count(HospitalKey::supports_used); }
    const std::vector<int>& getPatientIds() const { return patient_ids_; }

    // --- What the hospital is.

    std::string getName() const { return name_; }
    int getLevel() const { return count(HospitalKey::level); }
    std::int64_t getExperienceVal() const { return number(HospitalKey::experience); }
    int getPrestige() const { return count(HospitalKey::prestige); }
    int getHonour() const { return count(HospitalKey::honour); }

    // --- What happened in it, for the statistics.

    int getCuredPatients() const { return count(HospitalKey::patients_cured); }
    int getDeadPatients() const { return count(HospitalKey::patients_died); }
    int getLeavePatient() const { return count(HospitalKey::patients_unserved); }
    int getExpelPatient() const { return count(HospitalKey::patients_sent_away); }
    std::int64_t getMoneyIn() const { return number(HospitalKey::income); }

    // --- From where a counter rolls: what it showed before the last message that changed it. The prestige
    // rolls from what it was at the last message of any kind.

    std::int64_t getPreviousCoins() const { return previous(HospitalKey::money); }
    std::int64_t getPreviousGems() const { return previous(HospitalKey::gems); }
    std::int64_t getPreviousCrystals() const { return previous(HospitalKey::crystals); }
    int getPreviousPrestige() const { return static_cast<int>(previous(HospitalKey::prestige)); }

    // --- What the game knows before the server does.

    void setPrestige(int prestige) {
        at(numbers_, HospitalKey::prestige) = prestige;
        on_gold_(HospitalKey::prestige);
    }

    // --- Who hears of a change, once all of a message is stored. Keep what you get back as a member: the
    // listener ends with it.

    // Every message that carries the value, changed or not: the value as it came, and the message's reason.
    using Observer = std::function<void(std::int64_t value, int event)>;
    engine::Registration listen(HospitalKey key, Observer observer);

    // The server has told the level: the highest of this session before it, or 0 for the first one, and now.
    engine::Signal<int, int> level_told;

    // One listener each; the first one stays.
    using Listener = std::function<void(HospitalKey changed)>;
    // Level, coins, gems, crystals, prestige, and that the salaries can't be paid: the counters.
    engine::Registration onGemsChanged(Listener listener) { return on_gold_.listen(std::move(listener)); }
    // What the statistics show.
    engine::Registration onInfoChanged(Listener listener) { return on_info_.listen(std::move(listener)); }
    engine::Registration getSupportNumberCallbackFunc(Listener listener) {
        return on_support_.listen(std::move(listener));
    }
    engine::Registration getUpdateHospitalNameFunc(Listener listener) {
        return on_name_.listen(std::move(listener));
    }

 private:
    // Who hears of a change; most values have nobody.
    struct Listeners;
    static const Listeners* listenersOf(HospitalKey key);

    void onMainInfo(const Value& message);
    void store(HospitalKey key, const Value& value);
    void tell(HospitalKey key, const Value& value, int event);
    void levelArrived();

    using Numbers = std::array<std::int64_t, static_cast<std::size_t>(HospitalKey::number_of_keys)>;
    static std::int64_t& at(Numbers& numbers, HospitalKey key) {
        return numbers[static_cast<std::size_t>(key)];
    }
    std::int64_t number(HospitalKey key) const { return numbers_[static_cast<std::size_t>(key)]; }
    int count(HospitalKey key) const { return static_cast<int>(number(key)); }
    std::int64_t previous(HospitalKey key) const { return previous_[static_cast<std::size_t>(key)]; }

    Numbers numbers_{};
    // Before the last message that carried them.
    Numbers previous_{};
    std::string name_ = " ";
    std::map<int, int> boxes_;
    std::vector<int> patient_ids_;
    // Of this game session; 0 until the first one came.
    int highest_level_ = 0;

    std::map<HospitalKey, engine::Signal<std::int64_t, int>> observers_;
    FirstListener<HospitalKey> on_gold_, on_info_, on_support_, on_name_;
    engine::Registration listening_;
};
