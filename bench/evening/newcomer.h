#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "data/event_shops.h"
#include "data/leave_reason.h"
#include "data/map/tile.h"
#include "data/seasons.h"
#include "engine/registration.h"
#include "evening/hands.h"

class Room;
enum class DeviceKind;
enum class QuestGoal;
struct Price;
struct DeviceRow;

// What became of the patients, for each ten levels of the hospital.
struct Diary {
    struct Chapter {
        int cured = 0;
        std::map<LeaveReason, int> left;

        int lost() const;
    };
    std::map<int, Chapter> chapters;

    // What each hospital level was like, in seconds of play.
    struct Level {
        double seconds = 0;
        long long fees = 0;
        int deeds = 0;                // purchases, claims, lessons: whatever the player did
        double without_place = 0;     // for a room that could be paid
        double with_empty_board = 0;  // no daily quest
        double longest_locked = 0;    // while the main quest asks for what a later level opens
        double longest_with_nothing_new = 0;
        int firsts = 0;  // rooms, room levels, research, devices and stars never had before
        // Outside of contests, which bring patients of their own: what part of the doctors and nurses had no
        // post, what part of the others had nothing to do there, and for how long that were more than two of
        // ten.
        double ordinary = 0, spare = 0, idle = 0, often_idle = 0;
        // How full the house was, what part of the cleaners had nothing to do, and the coins in the purse:
        // each times the seconds. Also the stars of the staff, and how many waited for each type of room.
        double patients = 0, idle_cleaners = 0, purse = 0, stars = 0;
        std::map<int, double> waiting;
    };
    std::map<int, Level> levels;
    std::set<std::string> known;
    double nothing_new_for = 0, locked_for = 0;

    // A quest or a goal, and for how long it has been the same, without a step forward.
    struct Task {
        std::string name;
        long long progress = 0;
        double stood = 0, stood_still = 0;
        std::string saves_for;  // at its end
        // How those went home whose illness it asks for, and with `none` who were cured.
        std::map<LeaveReason, int> sent_home;
        std::map<std::string, double> parts;  // of a goal, and for how long each was open
    };
    Task quest, goal;
    std::map<std::string, Task> longest;
    void follow(Task& task, const std::string& name, long long progress, double seconds,
                const std::string& saves_for);

    // By challenge: how often it was played, and won.
    struct Challenge {
        int played = 0, won = 0;
    };
    std::map<int, Challenge> challenges;

    // Emergencies in which everybody was cured, out of all; and why those of them left who weren't.
    int emergencies = 0, perfect = 0;
    std::map<LeaveReason, int> lost_in_emergencies;

    // Quests done for the union, and what they scored.
    int union_quests = 0, union_points = 0;

    // Patients with traits who called, how they went home, and the boxes that they left.
    int tricky_offered = 0, tricky_cured = 0, tricky_lost = 0, boxes = 0;

    // Shares of neighbours' donation boxes, and the coins in them.
    int shares = 0;
    long long shared = 0;

    // How many goods of the year's events, by season and GoodsKind.
    std::map<std::pair<Season, GoodsKind>, int> finds;

    // Tries behind the tournament's doors, and their points.
    int doors = 0, door_points = 0;

    // Quests of the season pass, and of the day's board.
    int pass_quests = 0, daily_quests = 0;

    int cured() const;
    int lost() const;
};

// What kind of player it is.
struct Habits {
    // Takes all that is offered beside the hospital. Who doesn't does of it only what a quest asks for.
    bool takes_offers = true;
    // Of the union's quests, only what half an hour is enough for.
    bool hurries = false;
    // What management is about, and this player is too lazy for from level 10 on: "staff" are neither trained
    // nor dressed nor replaced, an "upgrade" is only for quests, no "second" room of a kind is built, and the
    // "board" of reports isn't read. Whoever leaves out the "goal" doesn't stop buying to save for one.
    std::string leaves_out = {};
    // Builds, hires, researches and upgrades only what a quest asks for, or what patients can't do without.
    bool saves = false;
    // Among them a share of the neighbours' donation boxes.
    bool goes_out = true;
};

// Whatever a button says: who plays by itself reads none.
void agreeToAnything();

// Somebody who plays sensibly: builds what is new, hires for it, researches, upgrades, claims what was
// earned, and saves for the next thing when the money is short. It does what the windows do when they are
// tapped, so the game and its server are the real ones.
class Newcomer {
 public:
    // For one evening, which ends at this time of the engine's clock.
    Newcomer(Diary& diary, double bedtime, Habits habits = {});

    // Once a frame; it thinks once a second.
    void play();

    // What it would buy next, and cannot pay yet.
    const std::string& savesFor() const { return saves_for_; }
    // The longest time, in seconds, without anything to do.
    double longestWait() const;

 private:
    void touchScreen();
    void think();
    bool act();
    bool spend();
    bool skips(const char* what) const;
    void watch();
    void writeDiary(double seconds);
    void writeAboutHouse(Diary::Level& now, double seconds) const;
    void notice(const std::string& novelty);
    bool answerBoard();
    bool claim();
    bool followQuest();
    bool doForQuest(int goal, int target);
    bool followPass();
    bool useBooster();
    bool collect();
    bool settleBill();
    bool answerCalls();
    bool help();
    bool takeOnEmergency();
    bool challenge();
    bool hasDoorsLeft() const;
    bool fight();
    // The union: newcomer_union.cpp.
    bool foundUnion();
    bool doUnionQuest();
    bool meetUnion();
    bool repair();
    bool expand();

    // Whether it does what quests with this goal ask for.
    bool takesPartIn(QuestGoal goal) const;
    bool waitsFor(QuestGoal goal) const;
    // What is offered beside the hospital: newcomer_offers.cpp.
    bool takeOffers();
    bool takePresents();
    bool takePassLevels();
    bool openGifts();
    bool watchFilm();
    bool tradeFinds();
    bool unpack();
    bool spendGems();
    bool visitTown();
    bool goOn();
    bool isOut();

    // The staff: newcomer_staff.cpp.
    bool hire();
    bool replace();
    bool replaceBy(int applicant);
    bool dress();
    bool polish();
    bool study();
    bool teach();
    bool employ(int kind);

    bool research(bool only_asked = false);
    bool isAskedToLearn(int room, int reached) const;
    bool savesForGoal() const;
    bool saveForGoal();

    // The house: newcomer_house.cpp.
    bool chooseDoor();
    bool build(bool only_missing);
    double waitingAt(int room_type);
    Room* spareRoom(bool missed);
    bool isWorthPlaceOfAnother(int room_type);
    bool makePlaceFor(int room_type);
    bool pullDown();
    bool upgrade();
    bool buyBest();
    bool takeOnBuilder();
    bool furnish();
    bool decorate();
    bool furnishForQuest();
    bool buyNovelty();
    bool buyDevice(DeviceKind kind, std::optional<Tile> near = {});
    bool buyDevice(const DeviceRow& type, Tile place);
    std::optional<Tile> findPlaceFor(DeviceKind kind, Tile size, Tile near);

    bool place(int room_type);

    bool canPay(const Price& price, const std::string& what);

    // The evening is almost over: what takes long is begun now, and done by tomorrow.
    bool isLate() const;

    Diary& diary_;
    Hands hands_;
    double bedtime_;
    Habits habits_;
    bool took_absence_ = false;
    double next_touch_ = 0, next_thought_ = 0, busy_until_ = 0, idle_since_, longest_wait_ = 0,
           next_emergency_ = 0;
    double next_course_ = 0, next_challenge_, next_film_ = 0;
    // Whose donation boxes are still to be visited, the next one last; nothing before the player sets out.
    std::optional<std::vector<std::string>> tour_;
    bool took_share_ = false, asked_for_leaders_ = false;
    double wrote_at_;
    bool lacks_place_ = false;
    double knows_house_at_;  // when it has seen for long enough which rooms are busy
    std::string saves_for_;
    std::string wish_;     // what the game named when the player last looked, and the purse couldn't pay
    std::string removed_;  // the room that is pulled down
    int place_for_ = 0;    // and the type that comes there
    // By kind of device and its size, until when.
    std::map<std::pair<DeviceKind, int>, double> no_place_for_;
    // What was taken away for something new, and where that will stand.
    std::optional<std::pair<std::string, Tile>> cleared_;
    double furnished_until_ = 0, compares_at_ = 0;
    std::int64_t saved_ = 0, had_ = 0;       // of the money, for that; and all of it, a moment ago
    std::map<int, double> lines_;            // how many wait for each type of room
    std::map<int, double> busy_;             // and how many of its rooms are busy
    std::map<int, double> deserted_;         // rooms with a line and nobody at work, by who should be there
    std::map<LeaveReason, double> board_;    // why patients left lately
    double litter_ = 0, idle_cleaners_ = 0;  // lately
    engine::Registration happenings_, emergency_ended_, challenge_ended_, door_ended_, share_came_;
};
