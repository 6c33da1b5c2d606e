/*
 * Moves the inspector through his visit, one step of the hospital at a time. lookRound and addRole
 * only announce him; live then brings him in, sends him from room to room by turns of goOn and
 * visitRoom, and has him look around at intervals, while hear adds what happens in between. The
 * blame and the looks go into one Inspection in findData, which cleanRole hands to the verdict
 * window. walks_in_, room_ and until_ tell which part of the visit he is in. What must outlast a
 * reload is kept in the record; left_ lasts only as long as this object.
 */
#include "app/visitors/inspector.h"

#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/hospital_time.h"
#include "app/life/on_show.h"
#include "app/map/expansion_mgr.h"
#include "app/map/map_mgr.h"
#include "app/records/house_rules.h"
#include "app/views/attention.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "app/visitors/inspection.h"
#include "data/expansions.h"
#include "data/lang.h"
#include "data/map/walkways.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/widgets/form.h"
#include "hospital/visitors.h"
#include "hospital/ways.h"

using hospital::Hospital;
using hospital::Id;
using hospital::seconds;

namespace {

// has_come and first_remark are numbers of texts for getlang. The remarks must have consecutive
// numbers, here 632561 to 632564, since speak adds a random offset to the first.
constexpr int model = 800, has_come = 607008, first_remark = 632561, remarks = 4;
constexpr double minutes_between = 10;
constexpr float above_edge = 124;
constexpr hospital::Step walks = hospital::milliseconds(400), stays = seconds(180), looks_every = seconds(30),
                         visits = seconds(3), nods = hospital::milliseconds(1600);
constexpr int last_words = 5;  // in seconds

// What is remembered of an inspection until the next one, and through a reload.
struct findData {
    static constexpr Reset reset = Reset::game;

    // Stays true while he is interrupted and has no Visitor; live takes that combination as the
    // sign to call comeBack.
    bool is_here = false;
    std::optional<Tile> pos;
    // Raised by comesThisTime whenever nobody comes.
    int percent = first_percent;
    Inspection inspection;

    // Land by land, some rooms each; how many there are yet, 0 before the first one.
    Land current_land = Land::home;
    // Drawn by nextRoom when it is 0, then counted down with each room that it picks.
    int rooms_left = 0;
    // The texts of rooms already picked. cleanRole leaves them alone, so an inspector whose time
    // ran out hands his unfinished round to the next one.
    std::vector<std::string> rooms;
};

findData& memory() {
    return app().record<findData>();
}

// In these nobody is treated.
bool isInspected(const hospital::Room& room) {
    return room.isAvailable() && room.type != rest_room && room.type != toilet_room &&
           room.type != rescuer_room && room.type != study_room;
}

}  // namespace

Inspector::Inspector() {
    hearing_ = OnShow::getInstance().happened.listen([this](const auto& happenings) { hear(happenings); });
    answering_ = answerFor(Busy::inspector, isHere);
}

void Inspector::show() {
    // A timer that runs already is left alone, so show may be called again and again without
    // putting off the next chance.
    if (!appearing_ && !isHere())
        appearing_ = engine::scheduler().every(minutes_between * 60, [this] { lookRound(); });
}

bool Inspector::isHere() {
    return memory().is_here;
}

void Inspector::lookRound() {
    constexpr int nobody = -1;
    if (!OnShow::getInstance().own() || goesOn(Busy::stage) ||
        app().record<HouseRules>().speed_buffer == nobody ||
        ExpansionMgr::getInstance().inspectorVisits() >= inspectors_a_day)
        return;
    // Only announces him: he appears in the next step in which live runs.
    if (comesThisTime(memory().percent)) addRole();
}

// Who leaves for another hospital has been inspected; a reload only interrupts.
void Inspector::leave() {
    // Gone from his own hospital, he closes the visit with a verdict. Otherwise is_here stays set,
    // and comeBack can go on with the visit.
    if (!app().isMyCity && isHere()) return cleanRole();
    inspector_.reset();
    room_ = {};
}

void Inspector::live(Hospital& hospital) {
    // Taken back at once, whether he can come or not: an announcement made while he is here is
    // dropped and brings no second visit later.
    const bool is_expected = std::exchange(is_expected_, false);
    // On another device he may have been here meanwhile, and has paid.
    if (!inspector_ && isHere() && ExpansionMgr::getInstance().inspectorVisits() >= inspectors_a_day)
        memory() = {};
    // Has to follow the reset above, which makes isHere false and so keeps him from being brought
    // back.
    if (!inspector_ && isHere()) comeBack(hospital);
    if (!inspector_ && is_expected) comeIn(hospital);
    if (!inspector_) return;
    if (inspector_->takeTap()) speak();
    if (inspector_->walk(hospital)) {
        if (std::exchange(walks_in_, false)) {
            // His time starts when he has arrived, not when he appears. Arriving at step N, he
            // stays until N + 180 seconds and first looks around at N + 30 seconds.
            until_ = hospital.now + stays;
            looks_at_ = hospital.now + looks_every;
        } else if (room_) {
            visitRoom(hospital);
        }
    }
    memory().pos = inspector_->tile();
    // Noted in each step, since an interruption gives no warning. While he still walks in, until_
    // is never, and left_ keeps the full time that comeIn gave it.
    if (until_ != hospital::never) left_ = until_ - hospital.now;
    // His report belongs to the day on which he came: else the next one would have no inspection.
    if (HospitalTime::secondsToNextDay() <= last_words) return cleanRole();
    if (hospital.now >= until_) {
        // The player hears his verdict when they have time for it.
        if (!Attention::getInstance().isWaiting(News::verdict)) {
            // This branch is reached in step after step until cleanRole has run, so isWaiting
            // keeps the news from being queued twice. He may be gone by the time it is told, hence
            // the check inside.
            Attention::getInstance().tell(News::verdict, [this] {
                if (inspector_) cleanRole();
                return nullptr;
            });
        }
        return;
    }
    if (hospital.now >= looks_at_) lookAround(hospital);
    // An empty room_ means that he has no goal. While he makes a note or inspects a room he is
    // busy, and the next goal waits until that is over.
    if (!walks_in_ && !room_ && !inspector_->isBusy(hospital) && hospital.now % seconds(2) == 0)
        goOn(hospital);
}

void Inspector::comeIn(Hospital& hospital) {
    // One visit ends the timer; it starts again only through show.
    appearing_.end();
    const auto lane = static_cast<std::size_t>(hospital.chance.between(0, 3));
    const TilePath& way = hospital.walkways.fromSpawn(Spawn::d, Land::home)[lane];
    if (way.empty()) return;
    inspector_ = std::make_unique<Visitor>(model, way.front(), walks);
    // He already stands on the first tile of the way, so he follows it from the second on.
    inspector_->follow(hospital, {way.begin() + 1, way.end()});
    walks_in_ = true;
    // Neither the end nor a look around may fall due while he is still walking in.
    until_ = looks_at_ = hospital::never;
    left_ = stays;
    memory().is_here = true;
    ToastTips::getInstance().addBanner(getlang(has_come), ToastTips::Banner::inspector, [this] {
        if (inspector_) inspector_->focus();
    });
}

// After a reload he only ends his round.
void Inspector::comeBack(Hospital& hospital) {
    inspector_ = std::make_unique<Visitor>(model, backAgain(hospital, memory().pos), walks);
    walks_in_ = false;
    until_ = looks_at_ = hospital::never;
    // left_ is known only if this object has seen him before. After a reload it isn't, and both
    // times stay at never: he finishes his rooms without looking around.
    if (left_ == hospital::never) return;
    until_ = hospital.now + left_;
    looks_at_ = hospital.now + looks_every;
}

void Inspector::goOn(Hospital& hospital) {
    room_ = nextRoom(hospital);
    const hospital::Room* const room = hospital.rooms.find(room_);
    if (!room) {
        // The round is over before the time is: the next step finds until_ reached and announces
        // the verdict.
        until_ = hospital.now;
        return;
    }
    // What he can't reach he leaves out.
    if (!inspector_->goTo(hospital, room->enter, Visitor::Stops::beside)) room_ = {};
}

// One that he hasn't seen yet; nobody when his round is over.
Id Inspector::nextRoom(Hospital& hospital) {
    // A reference into the record, so the progress below is kept at once. A room counts as seen
    // when it is picked, even if he can't reach it; goOn therefore doesn't get the same one again
    // two seconds later.
    findData& round = memory();
    for (; round.current_land <= every_land.back();
         round.current_land = Land{static_cast<int>(round.current_land) + 1}, round.rooms_left = 0) {
        std::vector<Id> rooms;
        for (const hospital::Room& room : hospital.rooms) {
            if (isInspected(room) && room.land == round.current_land &&
                !std::ranges::count(round.rooms, OnShow::getInstance().rooms.textOf(room.id)))
                rooms.push_back(room.id);
        }
        // A land may have fewer rooms than were drawn for it. With 5 drawn and 3 there, the fourth
        // call finds none, and the loop moves on with rooms_left back at 0.
        if (rooms.empty()) continue;
        if (!round.rooms_left) round.rooms_left = hospital.chance.between(4, 7);
        const Id next = hospital.chance.oneOf(rooms);
        round.rooms.push_back(OnShow::getInstance().rooms.textOf(next));
        // The land has had its share. After the last land this goes past every_land, so the next
        // call skips the loop and clears the round.
        if (--round.rooms_left == 0) round.current_land = Land{static_cast<int>(round.current_land) + 1};
        return next;
    }
    round.current_land = Land::home;
    round.rooms_left = 0;
    round.rooms.clear();
    return {};
}

void Inspector::visitRoom(Hospital& hospital) {
    // Emptying room_ lets goOn choose the next goal once he is done here. The room may have gone
    // while he was on his way, so it is looked up again.
    const hospital::Room* const room = hospital.rooms.find(std::exchange(room_, {}));
    if (!room) return;
    const bool has_staff = !room->memberIds.empty();
    if (!has_staff) memory().inspection.blame(Criterion::staff_on_duty);
    inspector_->act(Move::op, hospital.now + visits);
    inspector_->play(has_staff ? hospital::Shown::pleased : hospital::Shown::displeased);
}

void Inspector::lookAround(const Hospital& hospital) {
    // Counted from the time that was due, not from now, which keeps the looks 30 seconds apart. In
    // a full stay they fall at 30, 60, 90, 120 and 150 seconds; at 180 live returns before it gets
    // here.
    looks_at_ += looks_every;
    const int before = memory().inspection.score;
    memory().inspection.lookAround(hospital);
    react(hospital, before);
}

// What happens meanwhile doesn't escape him.
void Inspector::hear(const std::vector<hospital::Happening>& happenings) {
    if (!inspector_ || OnShow::getInstance().hospital()->now >= until_) return;
    Inspection& inspection = memory().inspection;
    // Taken before the loop, so that several happenings at once lead to one reaction.
    const int before = inspection.score;
    for (const hospital::Happening& one : happenings) {
        if (const auto* const left = std::get_if<hospital::Left>(&one)) {
            if (left->ending == hospital::dead && !left->saved) inspection.blame(Criterion::deaths);
            if (left->ending == hospital::untreated || left->ending == hospital::sent_away)
                inspection.blame(Criterion::departures);
        } else if (std::holds_alternative<hospital::StaffLeft>(one)) {
            inspection.blame(Criterion::dismissals);
        }
    }
    // While he walks in, happenings count for the score, but a note would hold him up at the door.
    if (!walks_in_) react(*OnShow::getInstance().hospital(), before);
}

// He stops and makes a note.
void Inspector::react(const Hospital& hospital, int before) {
    const int score = memory().inspection.score;
    // If the score ends where it began, he shows nothing. From 80 to 75 he is displeased, and
    // stands still for 1.6 seconds because Visitor::walk starts no step while he is busy.
    if (score == before) return;
    inspector_->act(Move::op, hospital.now + nods);
    inspector_->play(score > before ? hospital::Shown::pleased : hospital::Shown::displeased);
}

// One of his remarks, until the player taps somewhere else or he has gone.
void Inspector::speak() {
    if (words_) words_->remove();
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    engine::Panel& words = engine::loadLayout(*layer, "ui/ui/inspector_says.layout", below_windows::news);
    words_ = words;
    engine::widget<engine::Label>(words, "words")
        .setText(getlang(first_remark + engine::random().between(0, remarks - 1)));
    words.arrange();
    const auto stand = [&words] {
        words.setPosition({engine::stage().size().width / 2, above_edge + words.size().height / 2});
    };
    stand();
    // stand refers to the panel, so the panel owns the listener and neither outlasts the other.
    words.own(engine::engine().resized.listen(stand));
    closeOnTouch(words);
    listening_ = MapMgr::getInstance().tapped.listen([this] {
        if (words_) words_->remove();
    });
    words.everyFrame([this, &words](double) {
        if (!inspector_) words.remove();
    });
}

void Inspector::cleanRole() {
    inspector_.reset();
    room_ = {};
    // Cleared along with inspector_, or live would bring him back in the next step.
    memory().is_here = false;
    // The exchange leaves a fresh Inspection behind, so the next visit starts from first_score
    // again.
    openWindow(DialogId::verdict, std::exchange(memory().inspection, {}));
}
