#include "app/people/role.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <span>
#include <utility>

#include "app/map/cutout.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/map/tile_mgr.h"
#include "app/people/role_action.h"
#include "app/people/star_up.h"
#include "app/sound/sound_manager.h"
#include "app/views/in_sight.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"

using engine::Point;

namespace {

constexpr engine::Size body{40, 62};
constexpr int shadow_z = -2, arrows_z = -1, body_z = 1, over_head_z = 2;
constexpr int blinking = 1, hopping = 2;
constexpr double frames_a_second = 12;
// Both legs, once: they reach as far as a tile is long.
constexpr float stride_length = 17.9f;
// Who is farther from its place than this has not walked there.
constexpr float too_far = 250;
// So far its place may go ahead of whoever leaps for joy; and so many seconds later it is there, too.
constexpr float patient_feet = 120, a_step = 18;
constexpr double hurries_after = 1.5;
constexpr double leap_seconds = 0.45;
constexpr float leap_height = 46;
// What is less than this is no walk.
constexpr float a_shuffle = 2;
// What a frame leaves free above the head of whoever lies.
constexpr float headroom = 18;
constexpr float head_height = 30;
constexpr float bubble_height = 42, hand_above = 44;
// A finger that is to take somebody need not hit so well.
constexpr float beside_body = 12;
constexpr double hand_frame_seconds = 0.1, streak_frame_seconds = 1.0 / 24;
constexpr engine::Color refused{255, 120, 120, 255};

// To green and back, once a second, in a few steps: what doesn't change isn't drawn again.
engine::Color tintAt(double now) {
    constexpr double steps = 6;
    const double green = std::round((1 - std::abs(2 * std::fmod(now, 1.0) - 1)) * steps) / steps;
    const auto part = [green](int full) { return static_cast<std::uint8_t>(255 - (255 - full) * green); };
    return {part(150), part(225), part(130), 255};
}

// To one side and back, in a few steps: what doesn't change isn't drawn again.
float swayAt(double now) {
    constexpr std::array<float, 6> degrees = {0, 1.6f, 2.2f, 0, -1.6f, -2.2f};
    return degrees[static_cast<std::size_t>(now * 4) % degrees.size()];
}

float length(Point way) {
    return std::hypot(way.x, way.y);
}

}  // namespace

Role::Role(hospital::Id who, int model, std::shared_ptr<PersonDrawings> looks, const PlayerTouches& touches)
    : who_(who),
      model_(model),
      looks_(std::move(looks)),
      touches_(touches),
      reach_(add<engine::Node>()),
      sp_(add<engine::Sprite>()),
      over_head_(add<OverHead>()),
      height_(body.height),
      drag_(*this, [this] { showFit(); }) {
    setSize(body);
    setAnchor({0.5f, 0});
    setOpacityPassedOn(true);
    setTouchEnabled(true);
    setSwallowsTouches(false);
    sp_.setZ(body_z);
    reach_.setSize(body);
    reach_.setAnchor({0.5f, 0});
    reach_.setPosition({body.width / 2, 0});
    over_head_.setZ(over_head_z);
}

Point Role::top() const {
    if (reach_.rotation() == 0) return reach_.position() + Point{0, height_};
    const float height = sp_.image() ? sp_.image()->size().height - looks_->groundHeight() - headroom : 0;
    // Whoever lies has it beside the feet.
    const float neck = std::max(height, body.height) - head_height;
    const float turned = reach_.rotation() * std::numbers::pi_v<float> / 180;
    return reach_.position() + Point{std::sin(turned) * neck, std::cos(turned) * neck + head_height};
}

// Where its body is seen: it may lie in a bed, or fly. The bubble over its head belongs to it.
bool Role::hit(Point local) const {
    const float around = isWanted() ? beside_body : 0;
    const engine::Rect reach{-around, -around, body.width + 2 * around, body.height + 2 * around};
    return hitsSign(local) || reach.contains(reach_.toLocal(toScreen(local)));
}

// The player is to put it somewhere, or was until a moment ago.
bool Role::isWanted() const {
    return arrows_ || engine::clock().now() < caught_until_;
}

bool Role::hitsSign(Point local) const {
    const float above = study_ ? study_->size().height : over_head_.sign() ? bubble_height : 0;
    const Point foot = (study_ ? study_->position() : over_head_.position()) - Point{body.width / 2, 0};
    return engine::Rect{foot.x, foot.y, body.width, above}.contains(local);
}

void Role::follow(const Pose& pose, const Standing& standing, float walked) {
    // It hangs in the air.
    if (held_) return play({.move = Move::cure}, 0);
    const Point before = seen_;
    // Legs have their limits, wings don't.
    const bool rejoices = engine::clock().now() < rejoices_until_ && length(behind_) < patient_feet;
    const float leapt = static_cast<float>((engine::clock().now() - leapt_at_) / leap_seconds);
    const bool leaps = leapt < 1;
    const Point aside =
        leaps ? leap(standing, leapt) : catchUp(standing, pose.shadow.empty() ? walked : too_far, rejoices);
    const bool is_elsewhere = parent() != standing.floor && length(aside) > a_step;
    if (is_elsewhere && engine::clock().now() < rejoices_until_ + hurries_after) {
        // Still seen among the furniture of the room that its feet have left.
        setPosition(position() + seen_ - before);
    } else {
        if (parent() != standing.floor) moveInto(*standing.floor, standing.z);
        // On the way there it passes others before or behind them.
        const bool on_map = standing.floor == MapMgr::getInstance().getMap();
        const int passes = on_map ? orderAt(standing.on_map.y + aside.y) - orderAt(standing.on_map.y) : 0;
        if (is_elsewhere && on_map && !leaps) {
            leap_ = aside;
            leapt_at_ = engine::clock().now();
        }
        setZ(arrows_ || leaps ? over_map::in_hand + leaps : standing.z + passes + pose.forward);
        setPosition(standing.position + aside + Point{0, leaps ? 4 * leap_height * leapt * (1 - leapt) : 0});
    }

    Pose shown = pose;
    const float way = is_new_ ? 0 : length(seen_ - before);
    if (rejoices) {
        shown = {.move = Move::joy, .facing = facing_, .healed = true};
    } else if (length(aside) > a_shuffle && !pose.hidden) {
        shown = {.move = Move::run, .facing = facingAlong(aside * -1), .healed = pose.healed};
    }
    is_new_ = false;
    stands_ = way < a_shuffle / 4;
    play(shown, way);
    tellSight();
}

// Also where furniture shows it.
void Role::tellSight() const {
    constexpr float face_height = 44;
    const float turned = reach_.rotation() * std::numbers::pi_v<float> / 180;
    const Point up{std::sin(turned), std::cos(turned)};
    const Point feet = seen_ + reach_.position() - Point{body.width / 2, 0};
    const Point middle = feet + up * (body.height / 2);
    auto& sight = InSight::getInstance();
    sight.add({middle.x - body.width / 2, middle.y - body.height / 2, body.width, body.height});
    if (stands_) sight.addFace(feet + up * face_height);
}

// Of the room in which it is.
bool Role::isBehindFurniture(Point local) const {
    if (!parent() || parent() == MapMgr::getInstance().getMap()) return false;
    const Point screen = toScreen(local);
    return std::ranges::any_of(parent()->children(), [&](const engine::Node* piece) {
        if (piece->z() <= z() || !piece->visible()) return false;
        const auto* const sprite = dynamic_cast<const engine::Sprite*>(piece);
        return sprite && sprite->image() && isDrawnAt(*sprite, sprite->toLocal(screen));
    });
}

void Role::holdUp(engine::Node& over, engine::Size size, bool below) {
    constexpr float above = 3, beside = 20, below_top = 20;
    const Point head = top();
    std::array<Point, 4> all = {{{},
                                 head + Point{0, above},
                                 head + Point{beside + size.width / 2, -below_top},
                                 head + Point{-beside - size.width / 2, -below_top}}};
    if (below) all.front() = belowFeet(size, above);
    const std::size_t first = below ? 0 : 1;
    if (stands_) {
        std::array<Point, 4> on_map = all;
        for (Point& place : on_map) place = place + seen_ - Point{body.width / 2, 0};
        held_up_ = InSight::getInstance().stand(held_up_, {-size.width / 2, 0, size.width, size.height},
                                                std::span(on_map).subspan(first));
    }
    // Whoever walks takes it along at its first place.
    over.setPosition(all[first + static_cast<std::size_t>(stands_ ? std::max(held_up_, 0) : 0)]);
}

// Whoever sits at a desk has it beside that.
Point Role::belowFeet(engine::Size size, float apart) const {
    const Point feet = reach_.position() - Point{0, apart + size.height};
    for (const float aside : {0.f, 18.f, -18.f}) {
        const Point end = feet + Point{aside - size.width / 2, size.height / 2};
        if (!isBehindFurniture(end) && !isBehindFurniture(end + Point{size.width, 0}))
            return feet + Point{aside, 0};
    }
    return feet;
}

// How far it stands from its place in this frame. Whoever stays lets its place go ahead.
Point Role::catchUp(const Standing& standing, float walked, bool stays) {
    if (!is_new_) {
        // A room may slide away with everybody in it.
        const Point jump = parent() == standing.floor ? standing.position - (position() - behind_)
                                                      : standing.on_map - (seen_ - behind_);
        if (stays || length(jump) > walked + 1) behind_ = behind_ - jump;
    }
    const float left = length(behind_);
    if (!stays) behind_ = left > too_far || left <= walked ? Point{} : behind_ * ((left - walked) / left);
    seen_ = standing.on_map + behind_;
    return behind_;
}

// Put out of its room, it doesn't walk through the walls.
Point Role::leap(const Standing& standing, float leapt) {
    behind_ = leap_ * (1 - leapt);
    seen_ = standing.on_map + behind_;
    return behind_;
}

void Role::castShadow(std::string_view picture) {
    if (picture.empty() == !shadow_) return;
    if (picture.empty()) return shadow_->remove();
    auto& shadow = add<engine::Sprite>(std::string(picture));
    shadow.setPosition({body.width / 2, 0});
    shadow.setZ(shadow_z);
    shadow_ = shadow;
}

// The wind of whoever runs away from the player is seen before it, else behind.
void Role::trail(const Pose& pose) {
    const bool away = looksAway(pose.facing);
    if (streak_ && (!pose.hurries || away != streak_away_)) streak_->remove();
    if (!pose.hurries) return;
    if (!streak_) {
        const char* const name = away ? "speed_up_b" : "speed_up_a";
        streak_ = add<engine::Sprite>();
        streak_away_ = away;
        streak_->setPosition({body.width / 2, body.height / 2});
        streak_->setZ(away ? over_head_z : shadow_z);
        streak_->run(engine::repeatForever(
            engine::animate(engine::Frames(std::string("effect/") + name, name), streak_frame_seconds)));
    }
    streak_->setFlipped(isMirrored(pose.facing));
}

void Role::play(const Pose& pose, float way) {
    castShadow(pose.shadow);
    trail(pose);
    sp_.setVisible(!pose.hidden);
    reach_.setRotation(pose.turned);
    reach_.setPosition(Point{body.width / 2, 0} + pose.shift);
    if (pose.hidden) return;
    facing_ = pose.facing;
    const bool away = looksAway(pose.facing);
    const engine::Frames& frames = pose.move == Move::treated ? looks_->treated(pose.room_type)
                                                              : looks_->frames(pose.move, away, pose.healed);
    if (!frames) return;
    // It goes on showing what it did until the new drawings have been read.
    if (!frames.there() && is_drawn_) return;
    is_drawn_ = frames.there();
    height_ = frames.top() - looks_->groundHeight();
    if (std::exchange(sound_, pose.sound) != pose.sound && pose.sound)
        SoundManager::getInstance().playInPassing(*pose.sound, toScreen({}));
    const int count = frames.count();
    double round = 0;
    if (pose.move == Move::run) {
        stride_ = std::fmod(stride_ + way / stride_length, 1.f);
        round = stride_;
    } else if (pose.done) {
        round = std::min<double>(*pose.done, 1 - 0.5 / count);
    } else {
        // Not all of them in step.
        round = std::fmod((engine::clock().now() * frames_a_second + who_.slot * 7) / count, 1.0);
    }
    const engine::ImagePtr& frame = frames.at(static_cast<int>(round * count));
    if (sp_.image() != frame) {
        sp_.setImage(frame);
        sp_.setAnchor({0.5f, looks_->groundHeight() / frame->size().height});
    }
    setOpacity(255 * (1 - pose.faded));
    sp_.setFlipped(isMirrored(pose.facing));
    sp_.setRotation(pose.turned + (pose.sways ? swayAt(engine::clock().now() + who_.slot) : 0));
    sp_.setTint(pose.affected ? tintAt(engine::clock().now()) : engine::Color{});
    sp_.setPosition(reach_.position());
}

void Role::feel(const HeadSigns& signs, hospital::Step now, std::optional<float> progress, float size) {
    const int sign = signs_.next(signs, now);
    // What asks for the player's help goes before what merely tells.
    const bool asks = isUrgent(sign);
    const bool covered =
        arrows_ || study_ || covered_by_ || (!asks && engine::clock().now() < covered_until_);
    over_head_.setScale(size);
    over_head_.show(covered ? 0 : sign, asks || covered_by_ ? std::nullopt : progress);
    const engine::Size shown = over_head_.shownSize();
    if (shown.width > 0) holdUp(over_head_, {size * shown.width, size * shown.height}, over_head_.hasBar());
}

void Role::learn(int room_type, int seconds_left) {
    if (!room_type) {
        if (study_) study_->remove();
        return;
    }
    if (!study_) {
        study_ = add<StudyMark>();
        study_->setZ(over_head_z);
    }
    study_->show(room_type, seconds_left);
    holdUp(*study_, study_->size());
}

void Role::carry(const Carried& carried) {
    if (!marks_) {
        if (carried == Carried{}) return;
        marks_ = add<CarriedMarks>();
        marks_->setPosition({body.width / 2, 0});
        marks_->setZ(body_z);
    }
    marks_->setVisible(sp_.visible());
    marks_->show(carried);
}

void Role::say(const std::string& picture) {
    if (says_ == picture) return;
    says_ = picture;
    if (said_) said_->remove();
    if (picture.empty()) return;
    // Above the bar, if there is one.
    constexpr float height = 40;
    constexpr Point beside{26, 16};
    said_ = add<engine::Sprite>(picture);
    const float scale = height / std::max(said_->size().height, 1.f);
    said_->setAnchor({0.5f, 0});
    said_->setPosition(top() + beside);
    said_->setZ(over_head_z);
    said_->setScale(scale / 2);
    said_->run(engine::scaleTo(0.5, scale).eased(engine::Ease::backOut));
}

void Role::ride(int car, hospital::Facing facing) {
    if (!car) {
        if (car_) car_->remove();
        return;
    }
    if (!car_) {
        car_ = add<RiddenCar>(car);
        car_->setPosition({body.width / 2, 0});
    }
    // Its handle is before the rider.
    car_->setZ(looksAway(facing) ? body_z - 1 : body_z);
    car_->turn(facing);
}

void Role::coverHead(double seconds) {
    covered_until_ = std::max(covered_until_, engine::clock().now() + seconds);
}

void Role::rejoice(double seconds) {
    rejoices_until_ = engine::clock().now() + seconds;
    coverHead(seconds);
}

void Role::playBlink() {
    using namespace engine;
    if (sp_.running(blinking)) return;
    sp_.run(repeat(3, together(sequence(fadeTo(0.5, 127), fadeTo(0.5, 255)),
                               sequence(scaleTo(0.5, 0.9f), scaleTo(0.5, 1)))),
            blinking);
}

// --- The player

void Role::waitInHand(bool waits) {
    waits = waits || lifted_;
    if (waits == static_cast<bool>(arrows_)) return;
    setSwallowsTouches(waits);
    setName(waits ? "in_hand" : "");
    if (!waits) {
        held_ = false;
        drag_.letGo();
        if (hand_) {
            constexpr double on_its_way = 8;
            caught_until_ = engine::clock().now() + on_its_way;
            hand_->remove();
        }
        return arrows_->remove();
    }
    engine::spriteFrames().load("status_icon/role_arrows");
    auto& arrows = add<engine::Sprite>();
    arrows.setPosition({body.width / 2, 0});
    arrows.setZ(arrows_z);
    arrows.run(engine::repeatForever(engine::animate(
        engine::thereAndBack(engine::framesOf("rolearrows_%04d", 1 / frames_a_second, 1, 9)))));
    auto& light = arrows.add<engine::Sprite>("status_icon/new_light.png");
    light.setPosition(Point{46, 27 + body.height / 2});
    light.setZ(-1);
    light.run(engine::repeatForever(engine::rotateBy(24, 360)));
    arrows_ = arrows;

    auto& hand = add<engine::Sprite>();
    hand.setRotation(180);
    hand.setPosition(Point{body.width / 2, body.height + hand_above});
    hand.setZ(over_head_z);
    hand.run(engine::repeatForever(
        engine::animate(engine::Frames("newbieguide/hand_up", "hand_up"), hand_frame_seconds)));
    hand_ = hand;
}

// Whoever walks, or shows its signs in turns, is tapped as it was when the finger came down.
bool Role::touched(const engine::Touch& touch) {
    if (touch.began())
        touched_sign_ = hitsSign(toLocal(touch.position)) ? std::optional(over_head_.seen()) : std::nullopt;
    if (touch.ended()) hideUpgradeStar(*this);
    feelFor(touch);
    if (arrows_) {
        dragged(touch);
    } else if (touch.ended() && touch.tap) {
        touched_sign_ ? tappedSign(*touched_sign_) : tapped();
    }
    return true;
}

void Role::tapped() {
    if (study_ && study_->isDone()) return tappedSign(0);
    if (!touches_.tapped) return;
    hop();
    touches_.tapped(who_);
}

void Role::hop() {
    SoundManager::getInstance().playSound(SoundId::person_tapped);
    sp_.run(sequence(engine::scaleTo(0.08, 1.1f), engine::scaleTo(0.1, 1)), hopping);
}

void Role::tappedSign(int shown) {
    if (study_) {
        if (!touches_.study) return;
        hop();
        return touches_.study(who_);
    }
    over_head_.bounce();
    // Their own cards tell why somebody leaves, what a patient waits for, and where there is a raise.
    constexpr int told_on_card[] = {
        0, sign::untreated, sign::furious, sign::waiting, sign::resigns, sign::staff_angry};
    if (std::ranges::count(told_on_card, shown)) return tapped();
    hop();
    if (shown != sign::phone) return explainSign(shown, model_);
    if (touches_.answered) touches_.answered(who_);
}

void Role::feelFor(const engine::Touch& touch) {
    constexpr double rest = 0.3;
    if (touch.began() && !arrows_ && touches_.lifted && !touched_sign_)
        resting_ = engine::scheduler().once(rest, [this, touch] { lift(touch); });
    if (touch.began() || (touch.moved() && touch.tap)) return;
    resting_.end();
    if (touch.moved() && !arrows_ && isWanted() && touches_.lifted) lift(touch);
}

void Role::lift(engine::Touch touch) {
    resting_.end();
    engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map || arrows_ || !touches_.lifted(who_)) return;
    const Point foot = map->toLocal(toScreen({body.width / 2, 0}));
    lifted_ = true;
    waitInHand(true);
    moveInto(*map, over_map::in_hand);
    setPosition(foot);
    engine::stage().takeOver(touch.finger, *this);
    // It hangs from where it was touched.
    touch.phase = engine::Touch::Phase::began;
    touch.position = touch.start;
    dragged(touch);
}

void Role::dragged(const engine::Touch& touch) {
    if (!touches_.put) return;
    if (touch.began()) {
        SoundManager::getInstance().playSound(SoundId::person_tapped);
        // It stood in the middle of a tile. What is held stands at the lower corner: else a mere tap would
        // move it on, as to the desk behind it.
        drag_.standOn(TileMgr::getInstance().positionToTile(position()));
    }
    // Whoever is only tapped is put down where they stand, and can still be caught.
    if (hand_ && (lifted_ || !touch.tap)) hand_->remove();
    held_ = !touch.ended() && !touch.cancelled();
    drag_.touched(touch);
    const bool lifted = held_ ? false : std::exchange(lifted_, false);
    if (!touch.ended()) return;
    // From here it walks to its place: back, if it was refused.
    seen_ = position();
    behind_ = {};
    arrows_->setTint({});
    if (lifted && touch.tap) return tapped();
    touches_.put(who_, drag_.tile());
}

void Role::showFit() {
    if (arrows_ && touches_.fits)
        arrows_->setTint(touches_.fits(who_, drag_.tile()) ? engine::Color{} : refused);
}

std::optional<Point> seenAt(const engine::Node& map, hospital::Id who) {
    for (const engine::Node* const node : map.children()) {
        const auto* const role = dynamic_cast<const Role*>(node);
        if (role && role->who() == who && !role->isHeld()) return role->position();
    }
    return std::nullopt;
}
