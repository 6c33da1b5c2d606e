/*
 * Plays the game by itself in place of a person. Each frame play() agrees to prices and lets the
 * hands tap; at most once a second, and not while a deed lasts, think() writes the diary, looks at
 * the house and lets act() do the first thing that can be done. The deeds form chains of calls
 * that return true once something was done, so their order is their priority. They share
 * saves_for_, the name of what coins are being kept for, and saved_, the coins kept. Listeners set
 * up in the constructor count cures, losses, contests and shares as they happen.
 */
#include "evening/newcomer.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/advisor/phone_calls.h"
#include "app/agreement.h"
#include "app/app.h"
#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/contests/emergency_outlook.h"
#include "app/contests/stage_mgr.h"
#include "app/contests/tournament_mgr.h"
#include "app/daily/daily_quests.h"
#include "app/daily/lucky_wheel.h"
#include "app/devices/device_mgr.h"
#include "app/events/season_pass.h"
#include "app/facilities/safes.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/tile_mgr.h"
#include "app/progress/better_rooms.h"
#include "app/progress/goals.h"
#include "app/progress/main_quests.h"
#include "app/progress/research.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/views/windows.h"
#include "data/care_rules.h"
#include "data/goals.h"
#include "data/items.h"
#include "data/new_functions.h"
#include "data/occasion_levels.h"
#include "data/patients.h"
#include "data/possessions.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "data/tournament.h"
#include "engine/clock.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "net/interfaces/tutorial.h"

namespace {

// How long a player looks, thinks and taps for one deed.
constexpr double deed = 4;

// From this hospital level on it spends its coins on research and on what the game names, and on nothing
// else.
constexpr int knows_what_pays = 20;

RoomMgr& rooms() {
    return RoomMgr::getInstance();
}

int level() {
    return HospitalInfo::getInstance().getLevel();
}

// Whether nothing but the next level helps.
bool isLocked(const MainQuestRow& quest) {
    // Anything the player could still work on at the present level counts as not locked, and so do
    // all the kinds of quest not named here.
    switch (QuestGoal{quest.tp}) {
        case QuestGoal::reach_level:
            return true;
        case QuestGoal::have_rooms:
            return RoomTypeRow::get(quest.target)->unlock_lv > level();
        case QuestGoal::cure_disease:
        case QuestGoal::cure_rate:
            return firstLevelWith(quest.target) > level();
        default:
            return false;
    }
}

// At a post to which nobody has come, nor is on the way.
bool isIdle(const hospital::Hospital& hospital, const hospital::Person& person) {
    // A person whose room can't be found is not idle, and neither is one with a patient in the
    // room or in its line.
    const hospital::Room* const room = hospital.rooms.find(person.room);
    if (person.doing != hospital::Doing::at_post || !room || !room->patientIds.empty() ||
        !room->patients_in_line.empty())
        return false;
    // A patient may already be on the way without being in the room's line, so everybody whose
    // target is this room is looked at too. Patients who are leaving don't count.
    for (const hospital::Person& other : hospital.people) {
        if (other.isPatient() && !other.isGoing() && other.target == room->id) return false;
    }
    return true;
}

// The last cards for a land, for gems, when there are enough for all that are missing.
bool buyCards(const std::array<int, 3>& held, const LandRow& land) {
    // The colours stand in the same order as held, land.num and land.item; all four have to be
    // changed together.
    constexpr std::array colours = {"b", "y", "p"};
    long long gems = 0;
    std::size_t missed = 0;
    for (std::size_t i = 0; i < held.size(); ++i) {
        if (held[i] >= land.num[i]) continue;
        gems += *gemsForCards(land.item[i], land.num[i] - held[i]);
        missed = i;
    }
    // The sum covers every missing colour, but one call buys a single colour, the last one
    // missing. With {2, 5, 1} held and {5, 5, 4} needed, both gaps of 3 must be affordable; then 3
    // of "p" are bought now and the "b" cards on a later call. The caller has to make sure first
    // that something is missing, or this would send a purchase of none.
    if (gems > HospitalInfo::getInstance().getGems()) return false;
    ServerLink::getInstance().send("gem_to_card",
                                   {{"card", colours[missed]}, {"num", land.num[missed] - held[missed]}});
    return true;
}

}  // namespace

int Diary::Chapter::lost() const {
    int all = 0;
    for (const auto& [why, number] : left) all += number;
    return all;
}

// Adds up the chapters, each of which holds ten hospital levels: the key is the level divided by
// 10.
int Diary::cured() const {
    int all = 0;
    for (const auto& [tens, chapter] : chapters) all += chapter.cured;
    return all;
}

int Diary::lost() const {
    int all = 0;
    for (const auto& [tens, chapter] : chapters) all += chapter.lost();
    return all;
}

// Keeps the running record of one task and, in longest, the latest state of every task by name.
// Call it once per stretch of time with the seconds since the last call, or the sums go wrong.
void Diary::follow(Task& task, const std::string& name, long long progress, double seconds,
                   const std::string& saves_for) {
    // Another name starts a fresh record, which also drops sent_home and parts. An empty name does
    // so on each call, so nothing adds up while there is no task.
    if (name.empty() || task.name != name) task = {.name = name, .progress = progress};
    task.stood += seconds;
    task.saves_for = saves_for;
    // Any change of progress sets this back to 0. If progress stays at 3 for 10 seconds and then
    // becomes 4, stood_still goes from 10 to 0, while the entry in longest keeps the 10.
    task.stood_still = progress == task.progress ? task.stood_still + seconds : 0;
    task.progress = progress;
    if (name.empty()) return;
    Task& most = longest[name];
    // All but stood_still is overwritten with the present state; that one keeps its highest value.
    most = {name,      progress,       task.stood, std::max(most.stood_still, task.stood_still),
            saves_for, task.sent_home, task.parts};
}

// Once the first evening is over.
bool Newcomer::skips(const char* what) const {
    // leaves_out is searched for the word as plain text, so a word that is contained in another
    // one there would match as well. Below level 10 nothing is left out.
    return level() >= 10 && habits_.leaves_out.find(what) != std::string::npos;
}

// The listeners hold this object's address, so it has to stay where it is while they are
// connected. had_ is filled from saved_, which must therefore be declared before it in the class.
Newcomer::Newcomer(Diary& diary, double bedtime, Habits habits)
    : diary_(diary),
      bedtime_(bedtime),
      habits_(std::move(habits)),
      idle_since_(engine::clock().now()),
      next_challenge_(engine::clock().now() + 120),
      wrote_at_(engine::clock().now()),
      knows_house_at_(engine::clock().now() + 900),
      saved_(HospitalInfo::getInstance().getCoins()),
      had_(saved_) {
    emergency_ended_ = Emergencies::getInstance().ended.listen([this] {
        // An emergency that is no longer present when it ends is counted, but not as a perfect
        // one.
        const auto& emergency = Emergencies::getInstance().present();
        ++diary_.emergencies;
        diary_.perfect += emergency && emergency->isPerfect();
    });
    challenge_ended_ = StageMgr::getInstance().ended.listen([this](const StageMgr::Result& result) {
        Diary::Challenge& challenge = diary_.challenges[result.stage.cur_step];
        ++challenge.played;
        challenge.won += result.how == StageEnds::How::won;
    });
    door_ended_ = TournamentMgr::getInstance().quest_ended.listen([this](const TournamentQuestRecord& door) {
        ++diary_.doors;
        diary_.door_points += door.score;
    });
    share_came_ = Safes::getInstance().collected.listen([this](std::int64_t coins) {
        // Shares taken while another city is on show, and empty ones, are not the hospital's
        // income.
        if (app().isMyCity || coins == 0) return;
        ++diary_.shares;
        diary_.shared += coins;
    });
    happenings_ = OnShow::getInstance().happened.listen([this](const auto& happenings) {
        // What happens in somebody else's city must not get into this diary.
        if (!app().isMyCity) return;
        for (const auto& happening : happenings) {
            if (const auto* const step = std::get_if<hospital::StepDone>(&happening))
                diary_.levels[level()].fees += step->fee;
            diary_.tricky_offered += std::holds_alternative<hospital::Offer>(happening);
            const auto* const left = std::get_if<hospital::Left>(&happening);
            // These two endings are neither a cure nor a loss, so they enter none of the counts
            // below.
            if (!left || left->ending == hospital::silently || left->ending == hospital::handed_over)
                continue;
            Diary::Chapter& chapter = diary_.chapters[level() / 10];
            const bool is_cured = left->ending == hospital::cured;
            ++(is_cured ? chapter.cured : chapter.left[left->why]);
            // Patients whose m is the quest's target are counted with the quest as well. Cures go
            // under LeaveReason::none, so one map holds both the cures and the reasons for losses.
            const auto* const quest = MainQuests::getInstance().quest();
            if (quest && quest->target == left->m)
                ++diary_.quest.sent_home[is_cured ? LeaveReason::none : left->why];
            if (!left->affixes.empty()) ++(is_cured ? diary_.tricky_cured : diary_.tricky_lost);
            if (is_cured) continue;
            // Each loss adds 1 here, and watch() lets it fade, so that answerBoard() goes by
            // recent complaints.
            ++board_[left->why];
            if (left->event == hospital::Event::emergency) ++diary_.lost_in_emergencies[left->why];
        }
    });
}

bool Newcomer::isLate() const {
    // Less than three minutes are left before bedtime.
    return bedtime_ - engine::clock().now() < 180;
}

double Newcomer::longestWait() const {
    // The wait that is still going on counts too. During a deed idle_since_ lies in the future, so
    // the difference is negative and the recorded wait wins.
    return std::max(longest_wait_, engine::clock().now() - idle_since_);
}

// Called every frame before anything else in play(), so that whatever is bought later in the frame
// finds a limit of a trillion for both sums.
void agreeToAnything() {
    constexpr std::int64_t any = 1'000'000'000'000;
    agreeTo({any, any});
}

// What it does needs no finger. Without one, the hospital would take it for somebody who is away.
void Newcomer::touchScreen() {
    // The touch is put at negative coordinates, beside the screen. It begins and ends at once, so
    // no finger stays down, and it is repeated every 600 seconds.
    constexpr engine::Point beside{-50, -50};
    if (engine::clock().now() < next_touch_) return;
    next_touch_ = engine::clock().now() + 600;
    engine::stage().touch(1, engine::Touch::Phase::began, beside);
    engine::stage().touch(1, engine::Touch::Phase::ended, beside);
}

// The first three steps run each frame, even during a deed: the hands keep their own pace and have
// to be called that often. Only the thinking is held back.
void Newcomer::play() {
    agreeToAnything();
    touchScreen();
    hands_.play();
    const double now = engine::clock().now();
    if (now < next_thought_ || now < busy_until_) return;
    next_thought_ = now + 1;
    think();
}

// One more thing that the player has never had before.
void Newcomer::notice(const std::string& novelty) {
    // insert() reports whether the text is new, so the same thing may be noticed on every look and
    // still counts once.
    if (!diary_.known.insert(novelty).second) return;
    ++diary_.levels[level()].firsts;
    diary_.nothing_new_for = 0;
}

// Adds values multiplied by the seconds they lasted. Divided by the level's seconds, each sum
// gives an average over time.
void Newcomer::writeAboutHouse(Diary::Level& now, double seconds) const {
    const hospital::Hospital* const life = OnShow::getInstance().hospital();
    // Without a hospital on show there is nobody to count, and this stretch adds nothing to these
    // sums.
    if (!life) return;
    double treating = 0, spare = 0, idle = 0, cleaners = 0, idle_cleaners = 0;
    for (const hospital::Person& person : life->people) {
        if (!person.isStaff()) continue;
        const bool cleans = person.kind == hospital::Kind::cleaner;
        ++(cleans ? cleaners : treating);
        (cleans ? idle_cleaners : spare) += person.doing == hospital::Doing::free;
        idle += isIdle(*life, person);
    }
    // These are the smoothed lengths from watch(), as of the previous look, since the diary is
    // written first.
    for (const auto& [type, number] : lines_) now.waiting[type] += seconds * number;
    now.patients += seconds * life->patientCount();
    constexpr std::array contests = {Busy::stage, Busy::emergency, Busy::tournament, Busy::summer};
    // During a contest the work is not the usual one, so spare and idle staff are measured outside
    // of them. ordinary holds the seconds for just these sums and has to be their divisor.
    if (std::ranges::none_of(contests, goesOn)) {
        // The idle are compared with those who are not free, at least 1 to avoid dividing by zero.
        // Of 10 people with 2 free and 2 idle, the share is 2 / 8 = 0.25, above 0.2, so these
        // seconds count as often idle.
        const double share = idle / std::max(1., treating - spare);
        now.ordinary += seconds;
        now.spare += seconds * spare / std::max(1., treating);
        now.idle += seconds * share;
        now.often_idle += share > 0.2 ? seconds : 0;
    }
    now.idle_cleaners += seconds * idle_cleaners / std::max(1., cleaners);
    now.purse += seconds * static_cast<double>(HospitalInfo::getInstance().getCoins());
    double stars = 0, members = 0;
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers()) {
        stars += member.star;
        ++members;
    }
    now.stars += seconds * stars / std::max(1., members);
}

// What a player feels: whether there is a place, something to do and something new.
void Newcomer::writeDiary(double seconds) {
    // Everything goes to the level reached now, even if it was reached during this stretch.
    Diary::Level& now = diary_.levels[level()];
    now.seconds += seconds;
    writeAboutHouse(now, seconds);
    // lacks_place_ and saves_for_ still hold what the previous look found. think() clears them
    // only after this call, so the time goes to the state in which it passed.
    now.without_place += lacks_place_ ? seconds : 0;
    const auto& board = DailyQuests::getInstance();
    const bool is_empty = !board.quest(1) && !board.quest(2) && !board.quest(3);
    if (level() >= levelOf(NewFunction::daily_quests) && is_empty) now.with_empty_board += seconds;
    for (const auto& [id, room] : rooms().getAllRooms()) {
        // A room that is not active yet isn't new to the player. Its level is part of the text, so
        // each upgrade counts as a novelty.
        if (room->getRoomStatus() == RoomStatus::active)
            notice("room " + std::to_string(room->getRoomType()) + " " +
                   std::to_string(room->getRoomLevel()));
    }
    for (const auto& line : Research::getInstance().lines())
        notice("research " + std::to_string(line.reached->id));
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices())
        notice("device " + std::to_string(device->getDeviceType()));
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers())
        notice("star " + std::to_string(member.kind->tp) + " " + std::to_string(member.star));
    // The number of lands serves as the name, so each further land is something new.
    notice("land " + std::to_string(TileMgr::getInstance().getUnlockedLands().size()));
    // Added after all the calls of notice(), which set it to 0: the stretch in which something new
    // came is then the first of the next wait.
    diary_.nothing_new_for += seconds;
    now.longest_with_nothing_new = std::max(now.longest_with_nothing_new, diary_.nothing_new_for);

    const auto& quests = MainQuests::getInstance();
    const bool is_locked = quests.quest() && !quests.isDone() && isLocked(*quests.quest());
    diary_.locked_for = is_locked ? diary_.locked_for + seconds : 0;
    now.longest_locked = std::max(now.longest_locked, diary_.locked_for);
    diary_.follow(diary_.quest, quests.quest() ? "quest " + std::to_string(quests.quest()->id) : "",
                  quests.tally().now, seconds, saves_for_);
    const auto& goals = Goals::getInstance();
    long long progress = 0;
    const bool has_goal = level() >= levelOf(NewFunction::goals) && goals.current();
    for (const auto& part : goals.parts()) {
        // Each part counts up to what it needs, so a surplus can't pass for progress. With 7 of 5
        // and 1 of 4 the sum is 6, and only the second part can still raise it.
        progress += std::min(part.now, part.needed);
        // Has to come before follow(), which copies the parts into the longest record.
        if (has_goal && !part.done) diary_.goal.parts[wordsOf(*goals.current(), part.place)] += seconds;
    }
    diary_.follow(diary_.goal, has_goal ? "goal " + std::to_string(goals.current()->id) : "", progress,
                  seconds, saves_for_);
}

void Newcomer::think() {
    const double now = engine::clock().now();
    if (isOut()) return;
    // exchange() hands out the time of the last entry and stores the present one in the same step,
    // so the stretches join without gaps or overlaps.
    writeDiary(now - std::exchange(wrote_at_, now));
    watch();
    // With something in the hand, that would put it back.
    const auto closesWindow = [] { return Hand::getInstance().isEmpty() && engine::closeFrontWindow(); };
    // Closing comes last, because the buttons that takeOnEmergency() looks for are in the scene
    // only while their window is open. None of these steps counts as a deed, so the wait goes on.
    if (pullDown() || takeOnEmergency() || chooseDoor() || closesWindow()) return;
    // The next one of the same kind is offered at once; somebody else decides first.
    auto& devices = DeviceMgr::getInstance();
    // A device that is being moved is left in the hand, since only a new one is to be dropped.
    if (devices.carried() && devices.carried()->getDeviceStatus() != DeviceStatus::moving) devices.dropNew();
    if (!Hand::getInstance().isEmpty()) return;
    // Cleared before act(), so that the first thing in its order that can't be paid gets the
    // savings, afresh on each look.
    saves_for_.clear();
    lacks_place_ = false;
    const std::int64_t money = HospitalInfo::getInstance().getCoins();
    // Three quarters of what came in since the last look are kept. With 1000 saved and the purse
    // up from 1000 to 2000, saved_ becomes 1750 and 250 remain for small things. If the purse
    // falls to 1700, so does saved_: it can't exceed what is there.
    saved_ = std::min(money, saved_ + std::max<std::int64_t>(0, money - had_) * 3 / 4);
    had_ = money;
    if (!act()) return;
    ++diary_.levels[level()].deeds;
    longest_wait_ = std::max(longest_wait_, now - idle_since_);
    // The next wait is measured from the end of the deed. A deed may have set a later busy_until_
    // itself, and that one stays.
    idle_since_ = now + deed;
    busy_until_ = std::max(busy_until_, idle_since_);
}

// The first thing that there is to do.
bool Newcomer::act() {
    // Until somebody is cured, the game offers nothing but the first rooms and whom they need.
    if (interfaces::tutorialRuns()) return hire() || build(true);
    // The order decides two things: what is done first, and what is saved for. Once canPay() has
    // refused something for lack of coins, everything further on in this chain that asks it gets
    // only what exceeds the savings.
    return settleBill() || claim() || followQuest() || research(true) || collect() || takeOffers() ||
           answerCalls() || fight() || challenge() || help() || repair() || doUnionQuest() || expand() ||
           takeOnBuilder() || (!skips("staff") && (dress() || teach())) || hire() || furnish() ||
           build(true) || spend() || unpack() || decorate() || foundUnion() || meetUnion() || followPass();
}

// What the hospital could do without: first what the game names.
bool Newcomer::spend() {
    // Whoever saves buys none of the things below, but still does what comes earlier in act().
    if (habits_.saves) return false;
    if (level() >= knows_what_pays) return research() || buyBest() || saveForGoal();
    // saveForGoal() never ends the chain. It only marks the savings, so the purchases after it can
    // spend no more than the rest.
    return saveForGoal() || buyBest() || (!skips("board") && answerBoard()) ||
           (!skips("second") && build(false)) || research() || (!skips("upgrade") && upgrade()) ||
           (!skips("staff") && replace());
}

// What one sees of the house: how long the lines have been lately, which rooms are busy, where people wait
// and nobody works, and how much lies about.
void Newcomer::watch() {
    if (!OnShow::getInstance().hospital()) return;
    std::map<int, int> waiting, busy, deserted;
    for (const hospital::Room& room : OnShow::getInstance().hospital()->rooms) {
        // A room that nobody works in while patients stand in line lacks staff of its profession.
        if (room.isAvailable() && room.memberIds.empty() && !room.patients_in_line.empty())
            ++deserted[room.profession];
        waiting[room.type] += static_cast<int>(room.patients_in_line.size() + room.staff_in_line.size());
        // Adds 0 or 1, which also creates an entry for a type whose rooms are all empty.
        busy[room.type] += !room.patientIds.empty();
    }
    for (const hospital::Person& person : OnShow::getInstance().hospital()->people) {
        if (person.doing != hospital::Doing::free) continue;
        // Professions and kinds of people share their numbers, so one free person takes the whole
        // profession off the list.
        if (person.isStaff()) deserted.erase(static_cast<int>(person.kind));  // is about to go there
        if (!person.isPatient()) continue;
        const hospital::Patient& patient = OnShow::getInstance().hospital()->patient(person.id);
        // Patients who are free stand in no line yet, so they count for the room that they need.
        const int type = hospital::neededRoom(patient);
        // Whoever waits for research needs no room.
        waiting[type] +=
            !isDiseaseLocked(type, patient.m, OnShow::getInstance().hospital()->conditions.researchOf(type));
    }
    // Each average moves by 1/300 of the difference per look, so it follows slowly. A steady line
    // of 6 loses 6 / 300 and gains 6 / 300 and stays at 6. All entries shrink first, and so a type
    // that is no longer seen fades towards 0. The span is counted in looks, and none are made
    // during a deed.
    constexpr double lately = 300;
    for (auto& [type, length] : lines_) length -= length / lately;
    for (const auto& [type, number] : waiting) lines_[type] += number / lately;
    for (auto& [type, number] : busy_) number -= number / lately;
    for (const auto& [type, number] : busy) busy_[type] += number / lately;
    for (auto& [kind, number] : deserted_) number -= number / lately;
    for (const auto& [kind, number] : deserted) deserted_[kind] += number / lately;
    // Complaints fade more slowly than lines: one is still worth about 0.37 after 1800 looks.
    for (auto& [why, number] : board_) number -= number / 1800;
    const auto lie_about = static_cast<double>(OnShow::getInstance().hospital()->litter.size());
    double idle_cleaners = 0;
    for (const hospital::Person& person : OnShow::getInstance().hospital()->people)
        idle_cleaners += person.kind == hospital::Kind::cleaner && person.doing == hospital::Doing::free;
    litter_ += (lie_about - litter_) / lately;
    idle_cleaners_ += (idle_cleaners - idle_cleaners_) / lately;
}

// Once nothing but coins is missing, most of what comes in is kept for the goal: the next one waits behind
// it.
bool Newcomer::savesForGoal() const {
    if (skips("goal")) return false;
    const auto& goals = Goals::getInstance();
    // A part that is not done and asks for anything but money rules saving out, since coins alone
    // wouldn't finish the goal.
    return goals.current() && !goals.isReached() &&
           std::ranges::all_of(goals.parts(), [](const Goals::Part& part) {
               return part.done || part.kind->measure == GoalMeasure::money;
           });
}

bool Newcomer::saveForGoal() {
    // Something that is already being saved for keeps its place. The false that follows lets the
    // caller's chain go on.
    if (savesForGoal() && saves_for_.empty()) saves_for_ = "a goal";
    return false;
}

// What the report board says most often comes before anything new: research, more rooms where the lines are
// long, or better ones.
bool Newcomer::answerBoard() {
    using enum LeaveReason;
    // Compared with sums that fade, so it takes rather more than four complaints if they are
    // spread over a longer time.
    constexpr int often = 4;
    if (board_[no_research] >= often && research()) return true;
    // Beyond six in a line they stroll about, and the house is full of them.
    const bool is_crowded = std::ranges::any_of(lines_, [this](const auto& line) {
        return line.first >= 100 && line.first < 300 && waitingAt(line.first) > 6;
    });
    if (is_crowded && !skips("second") && build(false)) return true;
    const double fell_short = board_[failed_cure] + board_[deadly_cure];
    double waited = 0;
    for (const LeaveReason why : {litter, plants, thirst, cold, waiting, fire}) waited += board_[why];
    // More rooms help only if waiting is the greater trouble. With 4.2 for waiting and 4.5 for
    // failed cures nothing is built here, and the last line upgrades or replaces staff instead.
    if (waited >= often && waited > fell_short && !skips("second") && build(false)) return true;
    const bool upgrades = !skips("upgrade");
    // Shortly before bedtime an upgrade needs no complaints.
    if (isLate() && upgrades && upgrade()) return true;
    return fell_short >= often && ((upgrades && upgrade()) || (!skips("staff") && replace()));
}

// What is wanted most is bought first. Small things get a quarter of what comes in meanwhile.
bool Newcomer::canPay(const Price& price, const std::string& what) {
    // Only answers; the caller has to pay. A refusal for lack of gems doesn't start any saving,
    // one for lack of coins does.
    const auto money = HospitalInfo::getInstance().getCoins();
    if (price.gems > 0 && price.gems > HospitalInfo::getInstance().getGems()) return false;
    // With savings going on, the price has to come from the rest. With 2000 coins and 1750 saved,
    // 200 can be paid but 300 can't, though the purse would cover it. What is being saved for
    // doesn't change.
    if (!saves_for_.empty()) return money - price.money >= saved_;
    if (price.money <= money) return true;
    saves_for_ = what + " for " + std::to_string(price.money);
    return false;
}

bool Newcomer::claim() {
    auto& quests = MainQuests::getInstance();
    // One reward per call, so a finished goal waits until a later look if the quest is done as
    // well.
    if (quests.quest() && quests.isDone()) {
        quests.claim();
        return true;
    }
    auto& goals = Goals::getInstance();
    if (level() >= levelOf(NewFunction::goals) && goals.current() && goals.isReached()) {
        goals.requestTargetReward();
        return true;
    }
    return false;
}

// What the quest asks for, where nothing else would lead there.
bool Newcomer::followQuest() {
    const auto& quests = MainQuests::getInstance();
    // Most often there is nothing special to do for a quest; the false then lets act() go on to
    // the ordinary deeds.
    return quests.quest() && !quests.isDone() && doForQuest(quests.quest()->tp, quests.quest()->target);
}

bool Newcomer::takesPartIn(QuestGoal goal) const {
    return habits_.takes_offers || waitsFor(goal);
}

// The quest or the goal does.
bool Newcomer::waitsFor(QuestGoal goal) const {
    const auto& quests = MainQuests::getInstance();
    const bool is_asked = quests.quest() && !quests.isDone() && QuestGoal{quests.quest()->tp} == goal;
    // The parts of a goal are matched for two kinds only: perfect emergencies for rescue, and
    // either measure of stars for win_stage. For any other kind the quest alone decides.
    return is_asked || std::ranges::any_of(Goals::getInstance().parts(), [&](const Goals::Part& part) {
               using enum GoalMeasure;
               const GoalMeasure measure = part.kind->measure;
               return !part.done && (goal == QuestGoal::rescue
                                         ? measure == perfect_emergencies
                                         : goal == QuestGoal::win_stage &&
                                               (measure == three_star_stages || measure == stage_stars));
           });
}

// Returns true once something was done for the quest. Kinds without a case here return false, as
// the ordinary deeds lead to them.
bool Newcomer::doForQuest(int goal, int target) {
    auto& wheel = LuckyWheel::getInstance();
    switch (QuestGoal{goal}) {
        case QuestGoal::use_rune:
            return Belongings::getInstance().useAtOnce(whirlwind);
        case QuestGoal::spin_wheel:
            // The price is in gems, so a refusal here doesn't make the player save coins.
            if (wheel.isBusy() || !canPay({0, wheel.price()}, "a spin")) return false;
            wheel.spin(false);
            return true;
        case QuestGoal::employ:
            return employ(target ? target : 3);
        case QuestGoal::polish:
            return polish() || dress();
        case QuestGoal::study:
            return study();
        case QuestGoal::look_at_patient:
            MainQuests::getInstance().lookedAtPatient();
            return true;
        case QuestGoal::visit:
            return visitTown();
        case QuestGoal::empty_box:
            Safes::getInstance().requestToCollectCoins();
            return true;
        case QuestGoal::read_book:
            return teach();
        case QuestGoal::buy_device:
            return furnishForQuest();
        case QuestGoal::upgrade_room: {
            // Whoever does it for quests alone begins no more than they ask for.
            const Tally tally = MainQuests::getInstance().tally();
            const auto begun = std::ranges::count_if(rooms().getAllRooms(), [](const auto& one) {
                return one.second->getRoomStatus() == RoomStatus::upgrading;
            });
            // With 3 needed, 1 done and 1 under way, 1 < 2 allows another upgrade; with 2 under
            // way it waits. Without this limit it would begin further ones before the first are
            // finished and counted.
            return (!skips("upgrade") || begun < tally.needed - tally.now) && upgrade();
        }
        default:
            return false;
    }
}

// One that lies in the bag.
bool Newcomer::useBooster() {
    auto& things = Belongings::getInstance();
    // any_of stops at the first booster that starts, so one call uses up one at most. One of a
    // kind that is already running is not spent.
    return std::ranges::any_of(RuneRow::all(), [&](const auto& rune) {
        return rune.time > 0 && things.inStock(rune.id) > 0 && !things.isBoosterOn(rune.id) &&
               things.startBooster(rune.id);
    });
}

// The season pass asks for things that one can live without.
bool Newcomer::followPass() {
    // Hidden and finished quests are passed over, and the search ends with the first quest for
    // which something could be done.
    return habits_.takes_offers &&
           std::ranges::any_of(SeasonPass::getInstance().quests(), [this](const PassQuest& quest) {
               if (quest.is_finished || quest.is_hidden) return false;
               switch (PassQuestKind{quest.kind->target_type}) {
                   case PassQuestKind::use_rune:
                       return useBooster();
                   case PassQuestKind::polish_gear:
                       return polish();
                   case PassQuestKind::study:
                       return study();
                   default:
                       return false;
               }
           });
}

// What each day brings by itself.
bool Newcomer::collect() {
    // One finished quest is handed in per call. The box is looked at only when there is none.
    auto& quests = DailyQuests::getInstance();
    const bool does_quests =
        level() >= levelOf(NewFunction::daily_quests) && takesPartIn(QuestGoal::finish_daily_quest);
    for (int place = 1; does_quests && place <= DailyQuests::places; ++place) {
        const DailyQuest* const quest = quests.quest(place);
        if (!quest || !quest->isDone()) continue;
        quests.handIn(place);
        ++diary_.daily_quests;
        return true;
    }
    auto& safes = Safes::getInstance();
    // Below half full the box is left alone, so that emptying it doesn't take up one look after
    // another.
    if (safes.share(Safe::box) < 0.5f) return false;
    safes.requestToCollectCoins();
    return true;
}

// Who can't pay the bill asks for help.
bool Newcomer::settleBill() {
    engine::Node* const way_out = engine::stage().scene().find("support");
    // If there is no such node, the cast of null gives null again, and the call ends below.
    auto* const support = dynamic_cast<engine::Button*>(way_out);
    if (!support || !support->shown()) return false;
    support->click();
    return true;
}

// Whoever is on the phone and wants something that is not a room or a research.
bool Newcomer::answerCalls() {
    // Ends after one answer, so the loop doesn't go on through a list that the answer may have
    // changed.
    auto& phone = PhoneCalls::getInstance();
    for (const PhoneCall& call : phone.events()) {
        switch (call.kind) {
            case PhoneCall::raise:
                // The whole purse counts here, savings included. A raise that is too dear is
                // passed over for the next call, and nothing is put aside for it.
                if (HospitalInfo::getInstance().getCoins() < raisePrice(level())) continue;
                phone.raise(call.id);
                return true;
            case PhoneCall::bill:
                phone.readBill(call.id);
                return true;
            case PhoneCall::praise:
                phone.takeThanks(call.id, 1);
                return true;
            case PhoneCall::likes:
                phone.takeLikes(call.id);
                return true;
            case PhoneCall::special_patient:
                phone.answerPatient(call.id, true);
                return true;
            default:
                continue;
        }
    }
    return false;
}

// What is broken or withered helps nobody.
bool Newcomer::repair() {
    auto& devices = DeviceMgr::getInstance();
    const auto worn = devices.wornDevices();
    // All worn devices are repaired together or none. If the sum is too high, the repairs become
    // what is saved for, unless something else already is.
    if (worn.empty() || !canPay({DeviceMgr::repairPrice(worn), 0}, "repairs")) return false;
    devices.repair(worn);
    return true;
}

// The next land, as soon as the cards are there.
bool Newcomer::expand() {
    const auto cards = [](HospitalKey colour) {
        return static_cast<int>(HospitalInfo::getInstance().held(colour));
    };
    // The order is that of land.num and of the colours in buyCards().
    const std::array held = {cards(HospitalKey::blue_cards), cards(HospitalKey::yellow_cards),
                             cards(HospitalKey::purple_cards)};
    for (const LandRow& land : LandRow::all()) {
        const bool is_open =
            std::ranges::count(TileMgr::getInstance().getUnlockedLands(), static_cast<Land>(land.id)) > 0;
        if (is_open || land.unlock_level > level()) continue;
        // True if each colour held is at least the number needed. Only then can the land be
        // opened; with cards missing, buyCards() gets a try, and a later look opens the land.
        if (std::ranges::equal(held, land.num, std::ranges::greater_equal{})) {
            ServerLink::getInstance().send("zone_unlock", {{"z_id", std::to_string(land.id)}});
            return true;
        }
        if (buyCards(held, land)) return true;
    }
    return false;
}

// Two emergencies an hour, as long as they cost nothing. Everybody else still comes: they bring more.
bool Newcomer::help() {
    auto& emergencies = Emergencies::getInstance();
    // A finished emergency is claimed first, before any of the conditions for a new one.
    if (emergencies.isOver()) {
        emergencies.claim();
        return true;
    }
    // While one goes on, the tournament's doors stay shut.
    if (goesOn(Busy::tournament) || goesOn(Busy::stage) || goesOn(Busy::summer) || hasDoorsLeft())
        return false;
    const double now = engine::clock().now();
    if (emergencies.present() || level() < emergencies_from_level || !takesPartIn(QuestGoal::rescue) ||
        now < next_emergency_ || isLate())
        return false;
    // Set before a batch is chosen, so the half hour also passes if none of them is taken.
    next_emergency_ = now + 1800;
    // This only opens the window. takeOnEmergency() chooses on a later look, before the window
    // would be closed.
    openWindow(DialogId::emergency);
    return true;
}

// The free tries of a day are for the next stage, or for the stars that an earlier one has left.
bool Newcomer::challenge() {
    auto& stages = StageMgr::getInstance();
    const double now = engine::clock().now();
    if (hasDoorsLeft()) return false;
    constexpr std::array others = {Busy::stage, Busy::emergency, Busy::tournament, Busy::union_quest,
                                   Busy::summer};
    const bool plays = takesPartIn(QuestGoal::win_stage) || takesPartIn(QuestGoal::collect_stars);
    if (level() < 9 || !plays || now < next_challenge_ || std::ranges::any_of(others, goesOn) ||
        stages.triesLeft() <= 0)
        return false;
    // The stage after the highest one comes first. If there is none, or the level is too low for
    // it, an earlier one is repeated.
    const auto* next = StageRow::get(stages.highest() + 1);
    if (!next || next->unlock > level()) {
        // Of those that have stars left, the one that was tried least.
        next = nullptr;
        // Stages with fewer than three stars compete by how often they were played; on a tie the
        // lowest stays. With stage 1 played twice and stage 3 once, stage 3 is next.
        for (int step = 1; step <= stages.highest(); ++step) {
            if (stages.starsOf(step) < 3 &&
                (!next || diary_.challenges[step].played < diary_.challenges[next->id].played))
                next = StageRow::get(step);
        }
    }
    // Whoever does it for a quest alone takes longer breaks.
    const double rests = habits_.takes_offers ? 900 : 1800;
    // The stage has to end before bedtime, so its first time must fit into what is left of the
    // evening.
    if (!next || next->unlock > level() || bedtime_ - now < next->time[0]) return false;
    // The break is counted from the start of the stage, not from its end.
    next_challenge_ = now + rests;
    stages.startStage(next->id);
    return true;
}

// The tournament's doors that nobody has opened yet come before anything else.
bool Newcomer::hasDoorsLeft() const {
    // While this is true, challenge() and help() hold back, so that the doors are not kept waiting
    // by a stage or an emergency.
    const auto& arena = TournamentMgr::getInstance();
    const int next = arena.getTournamentInfo().next_door;
    return habits_.takes_offers && level() >= tournament::from_level && arena.getIsMatchBegin() && next > 0 &&
           next <= static_cast<int>(tournament::doors.size());
}

// One after the other, with a pause between them.
bool Newcomer::fight() {
    constexpr std::array others = {Busy::stage, Busy::emergency, Busy::tournament, Busy::summer};
    constexpr double rests = 120;
    auto& arena = TournamentMgr::getInstance();
    const double now = engine::clock().now();
    // As long as a contest goes on, the next start moves to at least 120 seconds from now, which
    // leaves a pause after its end. challenge() uses the same time and is called later in act(),
    // so the pause holds for it too; max() keeps a longer break that it has set.
    if (std::ranges::any_of(others, goesOn)) {
        next_challenge_ = std::max(next_challenge_, now + rests);
        return false;
    }
    const int door = arena.getTournamentInfo().next_door;
    // hasDoorsLeft() has to be asked first: it makes sure that the door's number is in range
    // before behind() is called with it.
    if (!hasDoorsLeft() || now < next_challenge_ || bedtime_ - now < tournament::behind(door).seconds)
        return false;
    arena.accept(door);
    return true;
}

// Of the three batches the one that teaches most as things stand. Where somebody waits for one in which
// everybody is saved, that comes first.
bool Newcomer::takeOnEmergency() {
    // Works only while the cards with their buttons are on the screen. Otherwise each batch is
    // skipped before the forecast, which is the long part.
    engine::Button* best = nullptr;
    std::pair<bool, long long> best_worth;
    const auto* const own = OnShow::getInstance().own();
    const auto& batches = Emergencies::getInstance().batches();
    for (std::size_t place = 0; place < batches.size(); ++place) {
        const auto* const row = Emergencies::conditions(static_cast<int>(place) + 1);
        engine::Node* const card = engine::stage().scene().find("batch" + std::to_string(place + 1));
        auto* const accept = card ? dynamic_cast<engine::Button*>(card->find("accept")) : nullptr;
        const auto* const kind = PatientRow::get(batches[place].kind);
        if (!accept || !accept->shown() || !kind || !row || !own) continue;
        // The emergency is lived through in advance, minute by minute, from the state of the own
        // hospital, to learn how many would be cured.
        EmergencyOutlook outlook(*own, *row, kind->id, 1);
        while (!outlook.isOver()) outlook.live(hospital::seconds(60));
        const int cured = outlook.expected().cured;
        // Pairs compare their first value first. If a rescue is waited for, 10 of 10 cured for 50
        // experience beats 18 of 20 for 90; if not, both begin with false and the 90 wins.
        const std::pair worth{waitsFor(QuestGoal::rescue) && cured == row->num,
                              rewardOf({.h_id = row->id, .num = cured}).experience};
        // A batch in which nobody would be cured is never taken, and of equal ones the first
        // stays.
        if (!cured || (best && worth <= best_worth)) continue;
        best = accept;
        best_worth = worth;
    }
    if (!best) return false;
    best->click();
    return true;
}

// Whether the quest or the goal waits for the next step of this room's research.
bool Newcomer::isAskedToLearn(int room, int reached) const {
    // A disease counts if it is healed in this room and the step reached doesn't unlock it yet. An
    // unknown number names no disease and gives false.
    const auto waitsFor = [&](int id) {
        const auto* const disease = DiseaseRow::get(id);
        return disease && disease->heal == room && isDiseaseLocked(room, id, reached);
    };
    for (const Goals::Part& part : Goals::getInstance().parts())
        if (!part.done && waitsFor(part.kind->disease)) return true;
    const auto* const quest = MainQuests::getInstance().quest();
    if (!quest) return false;
    const QuestGoal goal{quest->tp};
    // For this kind the target is the room itself, while for the cures below it is a disease.
    if (goal == QuestGoal::reach_research) return quest->target == room;
    return (goal == QuestGoal::cure_disease || goal == QuestGoal::cure_rate) && waitsFor(quest->target);
}

// What the quest or the goal waits for, then what a room can't treat yet, then what it would do faster.
bool Newcomer::research(bool only_asked) {
    auto& techs = Research::getInstance();
    // Nothing new is begun while getLevel() gives a value.
    if (techs.getLevel()) return false;
    const ResearchRow* best = nullptr;
    std::pair<bool, bool> best_worth;
    for (const auto& line : techs.lines()) {
        if (line.state != Research::Line::State::open || !line.next) continue;
        const int room = line.reached->room_type;
        // Research for a room that the hospital doesn't have would help nobody yet.
        if (rooms().getRoomCountByType(room) == 0) continue;
        // What is asked for outweighs a new disease, and a new disease outweighs a step without
        // one. Among equals the first line stays.
        const std::pair worth{isAskedToLearn(room, line.reached->id), line.next->unlock_disease[0] != 0};
        if ((best && worth <= best_worth) || (only_asked && !worth.first)) continue;
        // The step reached is kept, not the next one, because its row holds the price of going on
        // and is what updateResearch() takes.
        best = line.reached;
        best_worth = worth;
    }
    // If the coins don't suffice, canPay() notes this research as what is saved for, so one that a
    // quest asks for holds back the purchases that act() tries after it.
    if (!best || !canPay({best->upgrade_money, 0}, "research " + std::to_string(best->id))) return false;
    techs.updateResearch(*best);
    return true;
}
