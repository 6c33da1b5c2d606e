#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "data/devices.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The two buildings that fill by themselves: the donation box with coins, the cabinet with experience for the
// staff. The numbers are those of the wire.
enum class Safe { box = 1, cabinet };

// What is in them. The server counts it, and says so every minute and after each change; the game only shows
// it.
class Safes : public SessionModule<Safes> {
 public:
    struct Info {
        std::int64_t Filled = 0;
        int Level = 1;
    };
    // Somebody who has taken a share of the box.
    struct CollectionRecord {
        std::string pid, name;
        std::int64_t money = 0;
    };
    struct Distributed {
        std::string member_id;
        bool upgraded = false;  // the star has risen
    };

    void begin();
    void requestAllInfo();

    // The player looks at another hospital, whose box is on show then, or has come home.
    void visitOthers(bool visiting, const std::string& pid = {});

    const Info& info(Safe safe) const {
        return safe == Safe::box && isVisiting() ? visited_box_ : info_[place(safe)];
    }
    bool isVisiting() const { return !visited_.empty(); }
    const SafeLevelRow& row(Safe safe) const;
    // The next level; null at the top.
    const SafeLevelRow* next(Safe safe) const;
    // How much it holds, and gains in an hour.
    static int capacity(Safe safe, const SafeLevelRow& row);
    static int speed(Safe safe, const SafeLevelRow& row);
    // From 0 to 1.
    float share(Safe safe) const;

    // --- What the player does.

    void requestToCollectCoins();
    void requestToUpgradeLevel(Safe safe);
    void requestCollectionList();
    void requestDistributeExp(const std::string& member_id, std::int64_t amount);

    // --- What others listen to.

    engine::Signal<Safe> changed;
    // It has a higher level than before.
    engine::Signal<Safe> upgraded;
    engine::Signal<std::int64_t> collected;
    engine::Signal<const std::vector<CollectionRecord>&> recorded;
    engine::Signal<const Distributed&> distributed;

 private:
    static std::size_t place(Safe safe) { return static_cast<std::size_t>(safe) - 1; }
    void take(Safe safe, const Value& filled, const Value& level);

    void receivedAllInfoResp(const Value& answer);
    void receivedUpdateResp(const Value& answer);
    void receivedCollectResp(const Value& answer);
    void receivedCollectionListResp(const Value& answer);
    void onTargetFilled(const Value& answer);
    void receivedDistributeExp(const Value& answer);

    std::array<Info, 2> info_;
    std::string visited_;
    Info visited_box_;
    // The first level that the server tells is no news.
    std::array<bool, 2> known_{};
    engine::Registration listening_, travelling_;
};
