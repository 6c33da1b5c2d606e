#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "engine/registration.h"
#include "framework/session.h"
#include "hospital/hospital.h"

// Word gets round of what a hospital wants to cure. An illness grows rarer with each level, and a quest or a
// goal that asks for dozens would stand for weeks: now and then somebody has it who comes beside the ordinary
// patients. The first patient for a new kind of room comes at once, too: whoever has built it sees it at
// work.
class SoughtPatients : public SessionModule<SoughtPatients> {
 public:
    void begin();

    // The next one, if anybody is sought; and how many seconds lie between two.
    static bool send(hospital::Hospital& hospital);
    static constexpr int pause = 50;

 private:
    void look();
    void lookForNewRooms(const hospital::Hospital& hospital);
    void hear(const std::vector<hospital::Happening>& happenings);
    // Comes for a room in which nobody has been yet, if nobody is on the way there. 0 for nobody.
    int firstForNewRoom(const hospital::Hospital& hospital) const;
    void tryNewToilets(hospital::Hospital& hospital);

    // When the last one came.
    std::int64_t last_ = 0;
    // The types of rooms that have been seen here, and those of them that wait for their first patient.
    std::set<int> known_, new_;
    engine::Registration ticking_, hearing_;
};
