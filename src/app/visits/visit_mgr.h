#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/map/map_mgr.h"
#include "app/visits/visited_patients.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The way to another player's hospital and back: it takes one hospital off the map and brings the other one.
// Who shows something of the own hospital hears of it by app().hospital_changed.
//
// It also knows what visitors think of the own hospital, and how many others the player can still like today.
class VisitMgr : public SessionModule<VisitMgr> {
 public:
    struct LikeData {
        int like = 0, like_num = 0;
    };

    VisitMgr();

    // --- The way. Whoever offers it makes sure first that the own hospital can be left alone.

    void visitOtherPlayer(const std::string& player_id, const std::string& name);
    void goBackCity();
    // The hospital that comes on show isn't there yet.
    bool isOnTheWay() const { return static_cast<bool>(looking_); }
    // The player has set out, or has arrived.
    engine::Signal<> moved;
    // What is known of the hospital that the player visits; nothing about the own one.
    struct Numbers {
        int level = 0;
        int prestige = 0;
        std::int64_t experience = 0;
        int likes = 0;
        std::optional<int> head = {};
    };
    engine::Signal<const std::optional<Numbers>&> numbers_told;

    // --- Likes

    const LikeData& getLikeData() const { return likes_; }
    // Of the hospital on show. The player is told how it went.
    void sayGood() const;

 private:
    // To playerOnShow().
    void travel();
    void lookOut();

    void onPersonLike(const Value& answer);
    void onSetPersonLike(const Value& answer);
    void onPersonInfo(const Value& answer);

    LikeData likes_;
    VisitedPatients patients_;
    // Of the own hospital, before the player left it.
    std::optional<MapMgr::View> seen_at_home_;
    engine::Registration listening_, calling_, looking_, patience_, new_day_;
};
