/*
 * Turns the state of one person in the simulation into small pictures and numbers around their
 * figure. carriedBy reduces the person to a plain value, and show compares it with the last one
 * and builds all child nodes anew when something differs. As the countdowns come in whole seconds,
 * a running clock costs one rebuild a second and not one a frame. Badges climb beside the shoulder
 * by a counter that pin moves on, while every number goes to the same place beside the face.
 */
#include "app/people/carried_marks.h"

#include <algorithm>
#include <string>

#include "data/care_rules.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/frames.h"
#include "engine/sprite.h"
#include "hospital/diseases.h"

using namespace engine;

namespace {

constexpr double frame_seconds = 1.0 / 12;
constexpr float badge_height = 20, plan_height = 26;
// Beside the shoulder, one over the other.
constexpr Point first_badge{-19, 30}, beside_face{15, 48};

// The size of its frames.
Size turn(Sprite& sprite, const char* sheet, const char* stem) {
    const Frames frames(sheet, stem);
    sprite.run(repeatForever(animate(frames, frame_seconds)));
    return frames.size();
}

// A started second counts as a whole one.
int secondsUntil(const hospital::Hospital& hospital, hospital::Step end) {
    // A moment already past gives 59 / 60, which is 0, and never a negative number. With 1 or 60
    // steps left it is 1, with 61 it is 2.
    return static_cast<int>((std::max(end, hospital.now) - hospital.now + 59) / 60);
}

// Who is busy needs no clock.
int skillClock(const hospital::Hospital& hospital, const hospital::Person& member) {
    const hospital::Staff& staff = hospital.staff(member.id);
    // A heal_until of zero counts as unset. never is sorted out here, or it would be counted down
    // to like a real moment.
    const hospital::Step end = staff.heal_until                      ? staff.heal_until
                               : staff.charged_at != hospital::never ? staff.charged_at
                                                                     : 0;
    if (end <= hospital.now || member.doing == hospital::Doing::working) return 0;
    return secondsUntil(hospital, end);
}

// Who falls asleep, haunts somebody, lights a fire or leaves a cloud.
const char* planOf(int disease) {
    // Any other disease gets the last picture, so the caller must know beforehand that something
    // is planned. carriedBy asks special_at for that.
    switch (disease) {
        case hospital::sleeper:
            return "specialpatient/specialnotion_napping.png";
        case hospital::ghost:
            return "specialpatient/specialnotion_possessed.png";
        case hospital::villain:
            return "specialpatient/specialnotion_fire.png";
        default:
            return "specialpatient/specialnotion_fart.png";
    }
}

// Takes the next free place and counts it: with two badges there, the third sits at 30 + 2 * 20 =
// 70. A picture 80 high is scaled by 20 / 80 = 0.25, and the lower bound of 1 keeps an empty one
// from dividing by zero.
void pin(Sprite& sprite, float height, int& badges) {
    sprite.setPosition(first_badge + Point{0, badge_height * static_cast<float>(badges++)});
    sprite.setScale(badge_height / std::max(height, 1.f));
}

}  // namespace

Carried carriedBy(const hospital::Hospital& hospital, const hospital::Person& person) {
    if (person.isStaff()) {
        const hospital::Staff& staff = hospital.staff(person.id);
        return {.is_charged = staff.charged_at <= hospital.now, .seconds = skillClock(hospital, person)};
    }
    const hospital::Patient& patient = hospital.patient(person.id);
    // Being cured or dying ends the glow, the fever and the plan, but not the candy, the heart or
    // the star.
    const bool is_ill = !patient.cured && person.doing != hospital::Doing::dying;
    const bool plans = is_ill && patient.special_at != hospital::never && person.isAtLarge();
    return {.candy = patient.candy.has_value(),
            .heart = patient.is_cared,
            .star = patient.event == hospital::Event::summer,
            .glows = is_ill && patient.glow > 0,
            .fever = is_ill && patient.m == hospital::feverish ? patient.fever : -1,
            .plan = plans ? planOf(patient.m) : nullptr,
            .until_then = plans ? secondsUntil(hospital, patient.special_at) : 0};
}

void CarriedMarks::write(int number, Color color) {
    auto& label = add<Label>(std::to_string(number), TextStyle{.size = 17, .color = color, .outline = 2.5f});
    label.setAnchor({0, 0.5f});
    label.setPosition(beside_face);
}

void CarriedMarks::show(const Carried& carried) {
    // Building anew would start the animations from their first frame. The plan is compared as a
    // pointer, which works because planOf returns the same literal for the same disease.
    if (carried == shown_) return;
    shown_ = carried;
    removeChildren();
    if (carried.glows) turn(add<Sprite>(), "model/light_ball", "light_ball");
    if (carried.is_charged) turn(add<Sprite>(), "model/aura", "aura");
    int badges = 0;
    if (carried.heart) {
        auto& heart = add<Sprite>("officer/hugoflove.png");
        pin(heart, heart.size().height, badges);
    }
    const auto pinTurning = [&](const char* sheet, const char* stem) {
        auto& sprite = add<Sprite>();
        // turn runs first, as the sprite was made without a picture and its height is known from
        // the frames.
        pin(sprite, turn(sprite, sheet, stem).height, badges);
    };
    if (carried.candy) pinTurning("model/candy_gain", "candy_gain");
    if (carried.star) pinTurning("summer/summer_star", "summer_star");
    if (carried.fever >= 0) {
        // The redder, the less time is left.
        const auto cool = static_cast<std::uint8_t>(230 - 2 * carried.fever);
        write(carried.fever, {255, cool, cool, 255});
    }
    if (carried.seconds) write(carried.seconds, {});
    if (carried.plan) {
        constexpr Color calm{255, 214, 120, 255}, urgent{255, 90, 70, 255};
        constexpr int hurry = 10;
        auto& plan = add<Sprite>(std::string(carried.plan));
        plan.setScale(plan_height / std::max(plan.size().height, 1.f));
        plan.setPosition(beside_face + Point{plan_height / 2, plan_height});
        // 11 seconds are still calm, 10 are urgent.
        write(carried.until_then, carried.until_then > hurry ? calm : urgent);
    }
}
