#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/rooms/countdown_panel.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The builders: each works on one room at a time, from the start of its countdown to the end. How many there
// are, the server says; they are numbered from 1.
class Builders : public SessionModule<Builders> {
 public:
    struct BuilderSlot {
        std::string obj_id;  // the room; empty while idle
        CountdownKind status = CountdownKind::build;

        bool idle() const { return obj_id.empty(); }
    };

    // Asks how many there are.
    void begin();
    int getWorkerNum() const { return static_cast<int>(worker_list_.size()); }
    int getIdleNum() const;
    // Every change of the two numbers: the counter beside the map shows them.
    engine::Signal<> updateNum;

    // The last idle one goes to work on a room, if nobody does yet; false when all are busy.
    bool begin(const std::string& room_id, CountdownKind status);
    // Whoever works on the room is idle again.
    void release(const std::string& room_id);
    void releaseAll();

    // The countdown that costs the fewest gems to end: it is offered when a builder is needed.
    struct Skip {
        std::string room_id;
        CountdownKind status = CountdownKind::build;
        int price = 0;
    };
    std::optional<Skip> getBusyRoom() const;

    // Pays gems for one more.
    void buyBuilder();

 private:
    void onWorker(const Value& message);
    void onAddWorker(const Value& message);

    std::vector<BuilderSlot> worker_list_ = std::vector<BuilderSlot>(1);
    engine::Registration listening_;
};
