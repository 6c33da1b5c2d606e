/*
 * Gives a visitor a body that walks by the hospital's steps and a picture that is drawn by frames.
 * Its owner sets a way with follow, goTo, approach or stroll and calls walk in each step, which
 * moves the body and reports the arrival. act and actOnce make it busy, and walk starts no new
 * tile until that is over. show only reads this state and turns it into place, pose and order of
 * drawing. VisitorController calls its owners at the right time, and comesThisTime decides on
 * chance visits.
 */
#include "app/visitors/visitor.h"

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "app/life/on_show.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/people/role_action.h"
#include "app/sound/sound_manager.h"
#include "data/map/tiles.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "hospital/giving_way.h"
#include "hospital/visitors.h"
#include "hospital/ways.h"

using hospital::Hold;
using hospital::Hospital;
using hospital::Id;
using hospital::Step;

namespace {

constexpr int number_z = 2;
constexpr float number_height = 54;
// In points for each step of time: nobody is faster.
constexpr float fastest = 2;

float part(Step passed, Step whole) {
    // The share that has passed: 400 of 1600 gives 0.25. Before the start it stays at 0, after the
    // end at 1.
    return std::clamp(static_cast<float>(passed) / static_cast<float>(whole), 0.f, 1.f);
}

}  // namespace

Visitor::Visitor(int model, Tile tile, Step a_tile) : body_{.model = model}, a_tile_(a_tile) {
    hospital::putDown(body_, {}, tile);
    // The tap waits for the hospital: what it leads to may end the visit.
    touches_.tapped = [this](hospital::Id) { tapped_ = true; };
    // Without a map there is no picture, but the visitor still walks; what draws it has to check
    // picture_.
    if (engine::Node* const map = MapMgr::getInstance().getMap()) {
        picture_ = map->add<Role>(hospital::Id{}, model, std::make_shared<PersonDrawings>(model), touches_);
        picture_->setName("visitor");
    }
    showing_ = engine::scheduler().everyFrame([this](double) { show(); });
}

Visitor::~Visitor() {
    // Both nodes hang in the map and would stay there. The touch handler of reach_ also refers to
    // this object.
    if (picture_) picture_->remove();
    if (reach_) reach_->remove();
}

// True just in the step in which the last tile of the way is reached. A step already begun is
// finished even when the visitor becomes busy; only the next one waits.
bool Visitor::walk(const Hospital& hospital) {
    giveWay(hospital);
    hospital::Walker& walker = body_.walker;
    bool arrived = false;
    if (walker.moving && hospital.now >= walker.arrives) {
        walker.moving = false;
        arrived = !walker.hasWay();
    }
    // In the same step as the arrival on a tile, so there is no pause between two tiles.
    if (walker.hasWay() && !walker.moving && !isBusy(hospital)) takeStep(body_, hospital.now, a_tile_);
    return arrived;
}

void Visitor::follow(Hospital& hospital, TilePath way) {
    setOut(hospital, body_, std::move(way));
}

bool Visitor::goTo(Hospital& hospital, Tile tile, Stops stops) {
    giveWay(hospital);
    auto way = wayTo(hospital, body_.walker.tile, getWalkableTile(hospital, tile).value_or(tile));
    if (!way) return false;
    // Without its last tile the way ends next to the goal. An empty way has nothing to drop, and
    // pop_back on it would be undefined.
    if (stops == Stops::beside && !way->empty()) way->pop_back();
    follow(hospital, std::move(*way));
    return true;
}

Id Visitor::approach(Hospital& hospital, const std::vector<Id>& people, std::size_t most_steps, Hold why) {
    std::vector<Tile> tiles;
    // tiles keeps the order of people, so nearest->which fits both. The people must be in the
    // hospital: the result of find is used unchecked.
    for (const Id one : people) tiles.push_back(hospital.people.find(one)->walker.tile);
    auto nearest = nearestOf(hospital, tile(), tiles, most_steps);
    // The hold comes before setting out: if it fails, nobody is approached. On success the caller
    // has to release it with the same Hold, as Thief does in steal and flee.
    if (!nearest || !hold(hospital, people[nearest->which], why)) return {};
    if (!nearest->path.empty()) nearest->path.pop_back();
    follow(hospital, std::move(nearest->path));
    return people[nearest->which];
}

void Visitor::stroll(Hospital& hospital) {
    giveWay(hospital);
    if (auto way = strollFar(hospital, body_.walker.tile)) follow(hospital, std::move(*way));
}

// Something may have been put where it stands or is going.
void Visitor::giveWay(const Hospital& hospital) {
    const int taken = hospital.ground.timesTaken();
    // Compares a counter, so the way is looked at again only when ground has been taken since the
    // last call.
    if (std::exchange(ground_taken_, taken) != taken) hospital::giveWay(hospital, body_);
}

void Visitor::stop() {
    hospital::stop(body_);
}

void Visitor::act(Move move, Step until) {
    move_ = move;
    busy_until_ = until;
    // One should see it.
    if (body_.facing == hospital::Facing::up_x) body_.facing = hospital::Facing::down_y;
    if (body_.facing == hospital::Facing::up_y) body_.facing = hospital::Facing::down_x;
    once_since_.reset();
}

void Visitor::actOnce(const Hospital& hospital, Move move, Step lasts) {
    act(move, hospital.now + lasts);
    // After act, which clears it. With it set, show passes on how much of the move is done.
    once_since_ = hospital.now;
}

void Visitor::fade(Step from, Step lasts) {
    fades_from_ = from;
    fades_for_ = lasts;
}

bool Visitor::takeTap() {
    // Reading the tap uses it up, so one tap has one effect.
    return std::exchange(tapped_, false);
}

void Visitor::comeFirst() {
    if (!picture_ || reach_) return;
    // From here on the node above takes the taps, and the picture must not react to them as well.
    picture_->setTouchEnabled(false);
    auto& reach = picture_->parent()->add<engine::Node>();
    reach.setSize(picture_->size());
    reach.setAnchor(picture_->anchor());
    reach.setZ(over_map::in_hand);
    reach.setSwallowsTouches(false);
    reach.onTouch([this](const engine::Touch& touch) {
        if (!touch.ended() || !touch.tap) return true;
        SoundManager::getInstance().playSound(SoundId::person_tapped);
        return tapped_ = true;
    });
    reach_ = reach;
}

// --- What one sees of it

void Visitor::show() {
    const Hospital* const hospital = OnShow::getInstance().hospital();
    if (!picture_) return;
    // The layout editor has sent everybody home.
    picture_->setVisible(hospital != nullptr);
    // reach_ is a node of its own beside the picture, so it has to be hidden and moved along with
    // it.
    if (reach_) reach_->setVisible(hospital != nullptr);
    if (!hospital) return;
    const hospital::Walker& walker = body_.walker;
    engine::Node& map = *picture_->parent();
    const engine::Point place = placeOf(walker, hospital->now, map.size().width);
    // For the order of drawing it belongs to the tile it is nearer to: at 0.4 of a step still the
    // old one, from 0.5 on the new one.
    const Tile near = walker.progress(hospital->now) < 0.5 ? walker.from : walker.tile;
    const bool acts = isBusy(*hospital);
    Pose pose{.move = acts ? move_ : isWalking() ? Move::run : Move::idle, .facing = body_.facing};
    if (acts && once_since_) pose.done = part(hospital->now - *once_since_, busy_until_ - *once_since_);
    if (fades_from_) pose.faded = part(hospital->now - *fades_from_, fades_for_);
    // The farthest it can have come since the last frame: 10 steps of time allow 20 points.
    const float walked = fastest * static_cast<float>(hospital->now - std::exchange(shown_, hospital->now));
    picture_->follow(pose, {&map, place, Tiles::getZorder(near), place}, walked);
    if (reach_) reach_->setPosition(picture_->position());
}

void Visitor::play(hospital::Shown shown) {
    if (picture_) addSpecialAc(*picture_, shown);
}

void Visitor::showNumber(std::optional<int> number) {
    if (!picture_) return;
    // The label is made with the first call and then reused; without a number it is only hidden.
    if (!number_) {
        number_ = picture_->add<engine::Label>("", engine::TextStyle{.size = 17, .outline = 2.5f});
        number_->setPosition({picture_->size().width / 2, number_height});
        number_->setZ(number_z);
    }
    number_->setVisible(number.has_value());
    if (number) number_->setText(std::to_string(*number));
}

void Visitor::focus() const {
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (map) MapMgr::getInstance().moveToFocus(middleOf(body_.walker.tile, map->size().width));
}

// --- Who decides

VisitorController::VisitorController() {
    living_ = OnShow::getInstance().lived.listen([this](Hospital& hospital) {
        // The first step of a hospital: it has just opened.
        if (!hospital.conditions.own || hospital.now == 1) leave();
        if (hospital.conditions.own) live(hospital);
    });
}

bool comesThisTime(int& percent) {
    if (engine::random().happens(percent)) return true;
    // Each miss adds first_percent: after two misses from the start, the third try has three times
    // the first chance. Setting it back is up to the caller, as Thief does in goAway.
    percent += first_percent;
    return false;
}
