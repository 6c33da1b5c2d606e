#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "data/dormitories.h"
#include "engine/geometry.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "hospital/hospital.h"

// The three dormitories: how many rooms each has, and who sleeps there. Staff walks to bed, or is dropped on
// the building; what the sleep was worth, the server says.
class DormMgr : public SessionModule<DormMgr> {
 public:
    struct DormBedRecord {
        std::string role_id;
        std::int64_t since = 0;  // by the server's clock

        std::int64_t seconds() const;
    };
    struct DormRecord {
        int len = 0;  // rooms; 0 while it is closed
        std::map<int, DormBedRecord> members;
    };

    // The hospital's people are on the map: asks who of them sleeps.
    void begin();

    // --- From 1 to 3.

    const DormRecord& getDormData(int dormitory) const;
    bool isOpen(int dormitory) const { return getDormData(dormitory).len > 0; }
    // Until the server has said which are open, also after a visit and the layout editor, none seems to be.
    bool isKnown() const { return is_known_; }
    static int nameOf(int dormitory);
    // The dormitory whose building stands at this point of the map, or 0.
    static int isPosInDorm(engine::Point on_map);

    // --- What the player does. Each says by itself why something can't be.

    void unlock(int dormitory);
    void addRoom(int dormitory);
    // To the first free bed there is, on foot.
    void sendToBed(const std::string& member_id);
    // Dropped on the building.
    void dragRole(const std::string& member_id, int dormitory);
    void endReset(const std::string& member_id);

    // Another room, or somebody else in its beds.
    engine::Signal<int> changed;

 private:
    void ask();
    DormRecord& record(int dormitory) { return dorms_[static_cast<std::size_t>(dormitory) - 1]; }
    // The lowest free bed, or 0.
    int getSpace(int dormitory) const;
    void hear(const std::vector<hospital::Happening>& happenings);
    void hear(const hospital::InBed& news);
    void settle(hospital::Hospital& hospital);

    void onDormInfo(const Value& answer);
    void onUnlockDorm(const Value& answer);
    void onUnlockDormRoom(const Value& answer);
    void onUpdateDormInfo(const Value& answer);

    std::array<DormRecord, dormitories> dorms_;
    bool is_known_ = false;
    // Since the server was last asked.
    bool has_changed_ = false;
    std::vector<engine::Registration> listening_;
    engine::Registration settling_;
};
