#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/advisor/complaints.h"
#include "app/advisor/new_rooms.h"
#include "app/advisor/report_mark.h"
#include "app/progress/best_buys.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "net/interfaces/advisor.h"

// What the advisor has to tell the player. It looks around once a second and hears what happens; whoever
// shows its words takes them one by one, first what stops most cures: that it says again until it is solved.
// It never says the same thing twice within minutes, and less and less often to somebody who doesn't heed it,
// unless it has grown worse.
class Advisor final : public SessionModule<Advisor>, public interfaces::Advisor {
 public:
    Advisor();

    // Somebody else has something for it to say.
    void add2Message(int talk, int subject) override;
    void add(const TalkEvent& wish);

    // The next message, which then counts as said; nothing while there is none. Old ones are forgotten.
    std::optional<TalkEvent> getNextMsg();
    const NewRooms& newRooms() const { return new_rooms_; }
    // Somebody has seen to it meanwhile: it needs no words.
    bool isMended(const TalkEvent& message) const;

 private:
    struct Waiting {
        TalkEvent message;
        int since;
    };
    struct Said {
        int when = 0, pause = 0, many = 0;
    };

    void look();
    void count(const TalkEvent& message);
    void mind(TalkEvent remedy);
    void adviseToBuy();
    void tellOfTomorrow();
    bool isCureStopped() const;

    int second_ = 0;
    int next_wish_ = 3;
    bool has_told_of_tomorrow_ = false;
    std::vector<Waiting> news_;  // in the order of their weight
    std::map<int, int> counts_;  // of what is said only when it has happened a few times
    std::map<int, int> minded_;  // by those who stormed off since that was said
    std::map<AdviceTopic, Said> said_;
    NewRooms new_rooms_;
    std::map<AdviceTopic, int> lasting_;  // for how many seconds something has been so
    std::vector<engine::Registration> listening_;
};

// The purchase that its words name, if any.
std::optional<BestBuy> buyNamedBy(const TalkEvent& message);
// A message in the player's language; empty when what it is about doesn't exist.
std::string wordsOf(const TalkEvent& message);
// What it asked for is done, or no help any more: the board of reports leaves it out.
bool isSettled(const TalkEvent& message);
