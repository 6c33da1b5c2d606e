#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What the server said when it last told the time, in seconds since 1970.
struct ServerTimeList {
    std::int64_t now = 0;
    // The device's own date at that moment.
    std::int64_t client_time = 0;
};

// The clock of the game server, by which everything in the game counts, and the calendar that shows its date
// on the map. The time now is app().server_time: it comes with every heartbeat, and counts on in between.
class HospitalTime : public SessionModule<HospitalTime> {
 public:
    HospitalTime();

    // A heartbeat's time; -1 for none.
    void setServerTime(std::int64_t seconds);

    // Until the server's next day begins, and that it has: there are new presents, quests and a free spin.
    static int secondsToNextDay();
    engine::Signal<> day_began;

    // The simulation hands on the server's answer.
    void getTimeResp(const Value& answer);
    engine::Signal<> told;
    // Before any answer, its time is the device's when it was first asked for.
    const ServerTimeList& getServerTimeList();

    // The map has placed the calendar, as ui/ui_building/time_ui.layout describes it.
    void gainObject(engine::Node& board);
    // Fills it in: after every answer with the time.
    void initHospitalTimeUI();
    // Whether something is better for everybody at the moment: the calendar says so.
    void markActivity(bool runs);

 private:
    void moveTo(std::int64_t seconds);
    void showDate();
    void showIcon(bool activity);

    ServerTimeList times_;
    engine::Handle<> board_;
    bool has_activity_ = false;
    engine::Registration ticking_, returning_, new_day_;
};
