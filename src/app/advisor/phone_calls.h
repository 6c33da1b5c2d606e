#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "app/advisor/on_the_way.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "hospital/hospital.h"

// Somebody on the hospital's phone, who waits for the player to decide.
struct PhoneCall {
    // The numbers travel.
    enum Kind {
        no_room = 917,
        no_research = 918,
        raise = 924,
        emergency = 1000,
        bill = 1001,
        praise = 1002,
        likes = 1003,
        special_patient = 1004
    };

    int id = 0;  // never given twice
    Kind kind = no_room;
    std::vector<hospital::Id> who;  // the patients who wait for it, or the member of staff
    std::string member;             // whom the server knows by this
    int room_type = 0, disease = 0;
    int model = 0;  // the kind of patient who calls
    int words = 0;  // of thanks
    std::map<int, int> affixes;
    int liked = 0, money = 0;  // so many like the hospital, and what that is worth
    std::string sid;           // by which the server knows it; most calls live only as long as their reason
    int seconds = 0;           // since it came
};

// Who is in the hospital and can't go on without a decision: one call for each missing room, for each disease
// without its research, and for each member of staff who is fed up.
std::vector<PhoneCall> callsIn(const hospital::Hospital& hospital, const OnTheWay& on_the_way = {});

// The phone. It looks around once a second, so a call ends by itself when its reason is gone. A decision
// names its call by the id; one about a call that has ended does nothing.
class PhoneCalls final : public SessionModule<PhoneCalls> {
 public:
    void begin();

    const std::vector<PhoneCall>& events() const { return events_; }
    const PhoneCall* find(int id) const;
    // The call about a patient who can't go on, or 0.
    int callOf(hospital::Id patient) const;
    // Patients with traits who were cured today, are here or ask to come: a day has only so many.
    int specialPatients() const;
    // Those who said thank you today, or are on the phone to do so.
    int praises() const;
    // Somebody calls, or has hung up.
    engine::Signal<> changed;
    engine::Signal<> rings;
    // The player answers a call: what somebody wants comes on the screen.
    engine::Signal<int> answering;

    // The player sees to it: the call ends, and comes back if nothing has changed after some minutes.
    void promise(int id);
    void sendAway(int id);
    // False when there isn't enough money: the call goes on.
    bool raise(int id);
    void dismiss(int id);
    // A grateful patient gives coins or experience.
    void takeThanks(int id, int item);
    void answerPatient(int id, bool accepted);
    void answerEmergency(int id, bool accepted);
    // What visitors think of the hospital has brought something.
    void thankForLikes(int likes);
    void takeLikes(int id);

    // The daily bill waits to be read: one call, however many have come.
    void readBill(int id);

    // Somebody calls, whom the hospital doesn't know of.
    void add(PhoneCall event);

 private:
    void addBill();
    void onPhoneList(const Value& answer);
    void onPhoneUpdate(const Value& answer);
    void onPraiseCount(const Value& answer);
    void onSpecialPatientCount(const Value& answer);
    static void askForToday();
    void beginDay();
    void endPraise();
    void hear(const hospital::Happening& happening);
    int thanksFor(int disease);
    void addStored(const std::string& sid, const Value& stored);
    void addPatient(const std::string& sid, const Value& details);
    std::vector<PhoneCall> callers(const hospital::Hospital& hospital) const;
    void look();
    bool letGo(std::vector<PhoneCall>& wanted);
    void remove(int id);

    // What a call is about: two with the same topic are one.
    using Topic = std::pair<int, std::string>;
    static Topic topicOf(const PhoneCall& event);

    std::vector<PhoneCall> events_;
    int last_id_ = 0, second_ = 0, rests_until_ = 0;
    // Today's, as the server counts them.
    int thanked_ = 0, cured_with_traits_ = 0;
    std::map<Topic, int> quiet_until_;
    std::map<int, int> said_last_;  // words of thanks, and by which call
    std::vector<engine::Registration> listening_;
};
