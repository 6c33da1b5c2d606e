#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/rooms/countdown_panel.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

class Room;

// The builders: each works on one room at a time, from the start of its countdown to the end. How many there
// are, the server says.
class Builders : public SessionModule<Builders> {
 public:
    // Asks how many there are.
    void begin();
    int getWorkerNum() const { return number_; }
    int getIdleNum() const;
    // Every change of the two numbers: the counter beside the map shows them.
    engine::Signal<> updateNum;

    // An idle one goes to work on a room, if nobody does yet; false when all are busy.
    bool upgrade(const std::string& room_id);
    // The server has somebody at work there. Where all count as busy, the answer that frees one is still to
    // come.
    void isAt(const std::string& room_id, CountdownKind status);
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
    // While none is idle: the room where the next one will be done, and else null.
    const Room* nextDone() const;

    // Pays gems for one more.
    void buyBuilder();

 private:
    struct Job {
        std::string room_id;
        CountdownKind status = CountdownKind::build;
    };

    void onWorker(const Value& message);
    void onAddWorker(const Value& message);

    int number_ = 1;
    std::vector<Job> jobs_;
    engine::Registration listening_;
};
