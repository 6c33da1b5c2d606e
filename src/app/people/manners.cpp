/*
 * Works out what somebody who waits is doing from the hospital's clock, the person's number and
 * mood, and stores nothing between calls. Kind and mood choose a list of moves, and a turn that
 * grows with time picks one of them. Drinking and folded arms then get their own small motion.
 */
#include "app/people/manners.h"

#include <span>

#include "app/map/map_view.h"

namespace {

using hospital::seconds;

constexpr std::array calm = {Move::wait, Move::phone, Move::hips};
constexpr std::array restless = {Move::watch, Move::hips, Move::yawn, Move::phone};
constexpr std::array fed_up = {Move::folded, Move::squat, Move::watch, Move::yawn};
constexpr std::array staff = {Move::notes, Move::drink, Move::wait};
constexpr std::array cleaners = {Move::wait, Move::hips, Move::drink};

// By the same mood that is on a patient's card.
std::span<const Move> mannersOf(const hospital::Hospital& hospital, const hospital::Person& person) {
    constexpr int is_calm = 55, has_patience = 35;
    if (person.kind == hospital::Kind::cleaner) return cleaners;
    if (!person.isPatient()) return staff;
    const hospital::Patient& patient = hospital.patient(person.id);
    // Only the first move of the list, so its order matters: the cured just wait.
    if (patient.cured) return std::span(calm).first(1);
    return patient.needs.mood >= is_calm        ? std::span<const Move>(calm)
           : patient.needs.mood >= has_patience ? std::span<const Move>(restless)
                                                : std::span<const Move>(fed_up);
}

// Whoever has had enough stamps, twice and then again.
float stamping(hospital::Step now) {
    constexpr hospital::Step stamp = 14;
    constexpr float high = 5;
    // Each stamp is an arc of 14 steps: at step 7 the part is 0.5 and the height 4 * 5 * 0.25 = 5.
    // From step 28 the feet rest until the three seconds are over.
    const hospital::Step since = now % seconds(3);
    const float part = static_cast<float>(since % stamp) / stamp;
    return since < 2 * stamp ? 4 * high * part * (1 - part) : 0;
}

}  // namespace

Pose passingTime(const hospital::Hospital& hospital, const hospital::Person& person, hospital::Facing facing,
                 int number) {
    if (looksAway(facing)) return {Move::idle, facing};
    // Each changes at another moment.
    const hospital::Step since = hospital.now + number * seconds(4);
    const auto manners = mannersOf(hospital, person);
    // Neighbours' turns differ by 1 or 2: at step 0, numbers 1, 2 and 3 get 1, 2 and 4. Lists of
    // three or four different moves therefore never give both the same; a list of two could.
    const auto turn = static_cast<std::size_t>(since / seconds(12) + number);
    Pose pose{manners[turn % manners.size()], facing};
    // It keeps the cup in its hand, and takes a sip now and then.
    if (pose.move == Move::drink) pose.done = since % seconds(5) < seconds(1) ? 0.9f : 0;
    if (pose.move == Move::folded) pose.shift.y = stamping(since);
    return pose;
}
