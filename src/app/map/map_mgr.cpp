#include "app/map/map_mgr.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "app/app.h"
#include "app/map/heights.h"
#include "app/map/stirring.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/free_place.h"
#include "app/views/toast_tips.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/ground.h"
#include "engine/image_cache.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "shell/shell.h"

using engine::Point;
using engine::Size;
using engine::stage;
using engine::Touch;

namespace {

constexpr int columns = 4, rows = 3, focus_move = 1, speed_move = 2;
constexpr double focus_seconds = 0.2, draws = 1.8;
constexpr float focus_speed = 800, wheel_step = 0.05f;
// What lies over the map along its edges: buttons at the sides, counters above, and below somebody speaks.
// A room has walls above its ground, and signs for its doors.
constexpr float beside = 120, counters = 60, walls = 90, below = 130;

// How long a map that was thrown goes on, at the speed that it had; it takes longer, as it slows down.
constexpr float runs_on = 0.2f;
// In points a second: who lets go of it more slowly wants it there, and whoever taps what moves faster than
// the next only stops it.
constexpr float thrown = 500, fastest = 100, slowest = 10;

// Fingers need larger things than a mouse does: whoever turns a wheel sees more of the map than a phone
// shows. What is large enough on a small screen is as large from farther away on a larger one.
float lowestByFingers() {
    const std::string platform = shell().platform();
    const bool has_mouse = platform == "windows" || platform == "steam";
    return has_mouse ? MapCamera::lowest
                     : std::clamp(0.8f / engine::images().scale(), MapCamera::lowest, 0.8f);
}

std::string pictureOf(int scene, int number) {
    return "map/map_" + std::to_string(scene) + (number < 10 ? "_0" : "_") + std::to_string(number) + ".png";
}

}  // namespace

engine::NodePtr MapMgr::begin() {
    const std::string file = "map/main.tmx";
    if (auto plan = engine::readTileMap(engine::files().read(file).value_or(""), file))
        plan_ = std::move(*plan);
    const Size size{static_cast<float>(plan_.width * plan_.tileWidth),
                    static_cast<float>(plan_.height * plan_.tileHeight)};

    auto map = engine::make<engine::Ground>();
    map->setSize(size);
    map_ = *map;
    camera_ = MapCamera(size);
    camera_.zoom = app().MapScale;
    screen_ = stage().size();
    // The first land lies to the lower left of the map's middle.
    camera_.position = {stage().size().width, stage().size().height};
    camera_.zoomTo(camera_.zoom, stage().size());
    follow();

    map->onTouch([this](const Touch& touch) { return touched(touch); });
    map->everyFrame([this, before = camera_.position](double seconds) mutable {
        const Point now = getPosition(), way = now - std::exchange(before, now);
        const auto passed = static_cast<float>(seconds);
        // What the finger has done just now counts, however long the frames are.
        if (fingers_.size() == 1 && dragging_ && passed > 0)
            speed_ = way * (1 / passed) + (speed_ - way * (1 / passed)) * std::exp(-40 * passed);
        glide(seconds);
        drawOn(seconds);
    });
    map->own(stage().touchBegan.listen([this](const Touch&) { drawing_.reset(); }));
    auto& glass = map->add<engine::Node>();
    glass.setAnchor({0, 0});
    glass.setSize(size);
    glass.setZ(over_map::buttons + 1);
    glass.setTouchEnabled(true);
    glass.setSwallowsTouches(false);
    glass.setVisible(false);
    glass_ = glass;
    map->own(engine::engine().wheel.listen([this](float steps, Point at) {
        if (!isBare(at)) return;
        is_chosen_ = true;
        zoomTo(camera_.zoom + steps * wheel_step);
    }));
    map->own(engine::engine().resized.listen([this] {
        const Size now = stage().size();
        rest();
        camera_.resizeScreen(std::exchange(screen_, now), now);
        follow();
    }));
    loading_ = engine::scheduler().everyFrame([this](double) { loadPicture(); });
    return map;
}

// --- The ground

void MapMgr::setMap(int scene) {
    if (scene == scene_) return;
    for (int number = 1; number <= columns * rows; ++number) engine::images().drop(pictureOf(scene_, number));
    scene_ = scene;
    pictures_ = 0;
    loading_ = engine::scheduler().everyFrame([this](double) { loadPicture(); });
}

// One a frame, so that the screen never stands still.
void MapMgr::loadPicture() {
    if (!map_ || pictures_ == columns * rows) return loading_.end();
    const int column = pictures_ % columns, row = pictures_ / columns;
    const std::string picture = pictureOf(scene_, ++pictures_);
    if (pictures_ <= static_cast<int>(ground_.size())) {
        ground_[static_cast<std::size_t>(pictures_ - 1)]->setImage(picture);
    } else {
        auto& ground = map_->add<engine::Sprite>(picture);
        ground.setAnchor({0, 0});
        ground.setPosition({map_->size().width / columns * static_cast<float>(column) - 2,
                            map_->size().height / rows * static_cast<float>(rows - 1 - row) - 3});
        ground_.emplace_back(ground);
        Stirring::getInstance().add(ground, Stirring::ground);
    }
    if (pictures_ == columns * rows) loading_.end();
}

// --- The camera

// No window lies there: its lists scroll by themselves.
bool MapMgr::isBare(Point screen) const {
    const engine::Node* const front = stage().touchable(screen);
    return front && (front == map_.get() || front->isBelow(*map_));
}

void MapMgr::follow() {
    app().MapScale = camera_.zoom;
    if (!map_) return;
    map_->stop(focus_move);
    map_->stop(speed_move);
    map_->setScale(camera_.zoom);
    map_->setPosition(camera_.position);
}

// One finger drags the map, two change its size. A finger that stays where it went down taps.
bool MapMgr::touched(const Touch& touch) {
    if (touch.began()) {
        if (fingers_.size() == 2) return false;
        fingers_[touch.finger] = touch.position;
        dragging_ = fingers_.size() > 1 || glass_->visible();
        speed_ = {};
        pinch_start_ = 0;
        return true;
    }
    if (touch.moved()) {
        // What was too small to be more than a tap doesn't count towards the drag either.
        if (touch.tap && !dragging_) return true;
        const Point way = touch.position - std::exchange(fingers_[touch.finger], touch.position);
        is_chosen_ = true;
        if (fingers_.size() == 2) {
            pinch();
        } else if (std::exchange(dragging_, true)) {
            camera_.position = getPosition();
            camera_.panBy(way, stage().size());
            follow();
            dragged();
        }
        return true;
    }
    fingers_.erase(touch.finger);
    pinch_start_ = 0;
    if (!fingers_.empty()) return true;
    if (std::hypot(speed_.x, speed_.y) < thrown) speed_ = {};
    released();
    if (!std::exchange(dragging_, false) && touch.ended()) {
        ripple(touch.position);
        tapped();
    }
    return true;
}

// Where nothing is, at least the floor feels the finger.
void MapMgr::ripple(Point finger) {
    constexpr double spreads = 0.3;
    SoundManager::getInstance().playSound(SoundId::ground, finger);
    if (Stirring::getInstance().touch(finger)) return;
    auto& ring = map_->add<engine::Sprite>("img/tapped.png");
    ring.setZ(on_the_ground::lies);
    ring.setPosition(map_->toLocal(finger));
    ring.setScale(0.35f);
    ring.run(
        sequence(together(engine::scaleTo(spreads, 1).eased(engine::Ease::sineOut), engine::fadeOut(spreads)),
                 engine::removeNode()));
}

// It slows down as if it had to come to rest in so short a time, also before its edge.
void MapMgr::glide(double seconds) {
    const auto passed = std::min(static_cast<float>(seconds), runs_on);
    if (fingers_.empty() && speed_ != Point{}) {
        const Point here = getPosition(), rests = camera_.covering(here + speed_ * runs_on, stage().size());
        camera_.position = here + (rests - here) * (passed / runs_on);
        follow();
        speed_ = (rests - camera_.position) * (1 / runs_on);
        if (std::hypot(speed_.x, speed_.y) < slowest) speed_ = {};
    }
    glass_->setVisible(fingers_.empty() && std::hypot(speed_.x, speed_.y) > fastest);
}

// The map goes on growing for as long as the fingers are farther apart than they were.
void MapMgr::pinch() {
    const float apart = std::max(engine::distance(fingers_.begin()->second, fingers_.rbegin()->second), 1.f);
    if (pinch_start_ == 0) {
        pinch_start_ = apart;
        return;
    }
    const float wanted = camera_.zoom * apart / pinch_start_;
    zoomTo(std::max(wanted, std::min(camera_.zoom, lowestByFingers())));
}

void MapMgr::rest() {
    speed_ = {};
    drawing_.reset();
}

// From what the player sees, not from where the map was going.
void MapMgr::zoomTo(float zoom) {
    rest();
    camera_.position = getPosition();
    camera_.zoomTo(zoom, stage().size());
    follow();
}

MapMgr::View MapMgr::viewOf(Point afar, engine::Rect places) const {
    // Nearer, a young hospital would look empty, and a line before it would have no room.
    constexpr float nearest = 1;
    const Size screen = stage().size();
    const float fits = std::min((screen.width - 2 * beside) / places.width,
                                (screen.height - 2 * counters) / places.height),
                lowest = lowestByFingers();
    const Point middle{places.x + places.width / 2, places.y + places.height / 2};
    // Under the buttons at the sides there may be a little of them.
    constexpr float nearly = 0.8f;
    return {fits < nearly * lowest ? afar : middle, std::clamp(fits, lowest, nearest)};
}

Point MapMgr::clearestView(Point home, const std::vector<Point>& places) const {
    // The entrance is worth more than a few tiles elsewhere.
    constexpr float step = 80, farthest = 480, way_worth = 100;
    const Size screen = stage().size();
    const engine::Rect room = roomOverMap();
    const std::vector<engine::Rect> buttons = takenOverMap();
    const float zoom = lowestByFingers();
    const auto isClear = [&](Point place) {
        return room.contains(place) &&
               std::ranges::none_of(buttons, [&](const auto& one) { return one.contains(place); });
    };
    Point best = home;
    float most = 0;
    for (float x = -farthest; x <= farthest; x += step) {
        for (float y = -farthest; y <= farthest; y += step) {
            const Point there = home + Point{x, y};
            const auto clear = static_cast<float>(std::ranges::count_if(places, [&](Point place) {
                return isClear((place - there) * zoom + Point{screen.width / 2, screen.height / 2});
            }));
            const float worth = clear - way_worth * std::hypot(x, y) / farthest;
            if (worth <= most) continue;
            most = worth;
            best = there;
        }
    }
    return best;
}

void MapMgr::drawTo(const View& wished) {
    if (stage().isTouched()) return;
    stay();
    MapCamera there = camera_;
    there.zoomTo(wished.zoom, stage().size());
    there.position = there.focusing(wished.middle, stage().size());
    drawing_ = {camera_, there};
}

void MapMgr::drawOn(double seconds) {
    if (!drawing_) return;
    auto& [from, to, passed] = *drawing_;
    passed += seconds;
    const float way = eased(engine::Ease::sineInOut, static_cast<float>(std::min(passed / draws, 1.0)));
    camera_.zoom = from.zoom + (to.zoom - from.zoom) * way;
    camera_.position = from.position + (to.position - from.position) * way;
    follow();
    if (passed >= draws) drawing_.reset();
}

void MapMgr::lookAgain(const View& view) {
    zoomTo(view.zoom);
    moveToFocus(view.middle);
}

Point MapMgr::middle() const {
    return camera_.centre(stage().size());
}

Point MapMgr::getMapPosByPosInScreenCenter(Point point) const {
    return camera_.focusing(point, stage().size());
}

void MapMgr::moveTo(Point position, double seconds, int move) {
    ++times_asked_;
    rest();
    camera_.position = position;
    if (!map_) return;
    map_->stop(focus_move);
    map_->stop(speed_move);
    // Short moves follow one another: each goes on at once.
    const engine::Ease ease = move == speed_move ? engine::Ease::sineInOut : engine::Ease::linear;
    map_->run(engine::moveTo(seconds, position).eased(ease), move);
}

void MapMgr::moveToFocus(Point point) {
    moveTo(getMapPosByPosInScreenCenter(point), focus_seconds, focus_move);
}

void MapMgr::glance(Point point, double seconds) {
    const Point before = middle();
    moveToFocus(point);
    comeBack(before, middle(), seconds);
}

void MapMgr::comeBack(Point seen_before, Point seen, double after) {
    constexpr double looks_again = 0.5;
    if (!map_) return;
    map_->run(sequence(engine::wait(after), engine::call([this, seen_before, seen] {
                           if (engine::distance(middle(), seen) > 1) return;
                           const bool has_time =
                               Attention::getInstance().mayHear() && engine::stage().isAtRest();
                           has_time ? void(moveToFocusOnSpeed(seen_before))
                                    : comeBack(seen_before, seen, looks_again);
                       })));
}

void MapMgr::bringIntoView(const engine::Node& thing) {
    ++times_asked_;
    const Size screen = stage().size();
    // Under the counters there may be the board of a contest.
    const float highest =
        std::min(screen.height - counters, ToastTips::getInstance().ceiling()) - walls * camera_.zoom;
    // Where it will be when the map has arrived.
    const Point ahead = camera_.position - getPosition(), low = thing.toScreen({}) + ahead,
                high = thing.toScreen({thing.size().width, thing.size().height}) + ahead;
    const Point middle = (low + high) * 0.5f, half = (high - low) * 0.5f;
    // What is larger than the free part comes to its middle.
    const auto within = [](float place, float half, float from, float to) {
        return 2 * half > to - from ? (from + to) / 2 : std::clamp(place, from + half, to - half);
    };
    const Point way = Point{within(middle.x, half.x, beside, screen.width - beside),
                            within(middle.y, half.y, below, highest)} -
                      middle;
    if (way == Point{}) return;
    moveTo(camera_.covering(camera_.position + way, screen), focus_seconds, focus_move);
}

double MapMgr::moveToFocusOnSpeed(Point point) {
    const Point position = getMapPosByPosInScreenCenter(point);
    const double seconds =
        std::max<double>(engine::distance(position, getPosition()) / focus_speed, focus_seconds);
    moveTo(position, seconds, speed_move);
    return seconds;
}

void MapMgr::stay() {
    ++times_asked_;
    rest();
    camera_.position = getPosition();
    follow();
}

bool MapMgr::getIsMoving() const {
    return map_ && map_->running(speed_move);
}

void MapMgr::autoFittingPos(engine::Node& dragged, MapCamera::Border border, std::function<void()> moved) {
    const Point before = camera_.position;
    const Point after =
        camera_.covering(before + camera_.shiftTowards(border, stage().size()), stage().size());
    moveTo(after, focus_seconds, focus_move);
    dragged.run(
        sequence(engine::moveBy(focus_seconds, (before - after) * (1 / camera_.zoom)), engine::call([moved] {
                     if (moved) moved();
                 })));
}
