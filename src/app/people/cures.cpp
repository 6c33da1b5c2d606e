/*
 * Celebrates a cure on the map. show sets a node at the patient's feet that removes itself after a
 * while: it has a small heart or, if mayHaveStage agrees, a light, confetti and enlarged copies of
 * the patient and the healer. The large stage and its heart are kept in handles, so that pay can
 * write the amount on the heart when it comes for the same patient. Those nodes may be gone by
 * then, which is why the handles are tested first.
 */
#include "app/people/cures.h"

#include <algorithm>
#include <string>

#include "app/map/heights.h"
#include "app/map/map_view.h"
#include "app/people/role.h"
#include "app/things/money_pop.h"
#include "app/views/attention.h"
#include "app/views/confetti.h"
#include "data/patients.h"
#include "engine/action.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

namespace {

constexpr double grows = 0.14, lasts = 1.1, leaves = 0.15;
constexpr int light_z = 0, healer_z = 1, patient_z = 2, heart_z = 3, off_z = 4;
constexpr int leaving = 1;

// What was wrong jumps off the head, and is gone.
void throwOff(Node& sky, int model, Point head, float size) {
    if (!PatientRow::get(model)) return;
    constexpr double jumps = 0.3, falls = 0.3;
    auto& off = sky.add<Sprite>("joy/off_" + std::to_string(model) + ".png");
    off.setZ(off_z);
    off.setRoom({size, size});
    off.setPosition(head);
    // The scale that fits the picture into its room is the measure for the later ones, which would
    // otherwise depend on the size of the file.
    const float full = off.scaleX();
    // Runs beside the sequence and lasts as long as its two parts together, 0.6 seconds.
    off.run(rotateBy(jumps + falls, 300));
    off.run(sequence(
        together(moveBy(jumps, {1.3f * size, 0.8f * size}).eased(Ease::sineOut), scaleTo(jumps, 1.3f * full)),
        together(moveBy(falls, {0.8f * size, -1.2f * size}).eased(Ease::sineIn), scaleTo(falls, 0.4f * full),
                 fadeOut(falls)),
        removeNode()));
}

Node& addHeart(Node& sky, Point place, float size) {
    auto& heart = sky.add<Node>();
    heart.setZ(heart_z);
    heart.setOpacityPassedOn(true);
    heart.setPosition(place);
    // The fitted scale stays on the inner sprite, so the node around it can grow from 0.2 to 1
    // without disturbing it.
    heart.add<Sprite>("joy/heart.png").setRoom({size, size});
    heart.setScale(0.2f);
    heart.run(scaleTo(0.2, 1).eased(Ease::backOut));
    return heart;
}

// Nearer than it is, and moving as it does.
void addNearer(Node& stage, Role& role, int z, float larger) {
    auto& image = stage.add<Sprite>();
    image.setZ(z);
    // The role may leave the map before the stage does, hence the handle: the copy is then hidden.
    // The stage and the image can be held by reference, as the callback belongs to the image.
    const auto follow = [&stage, &image, role = Handle<Role>(role)](double) {
        if (!role) return image.setVisible(false);
        const Sprite& figure = role->figure();
        image.setImage(figure.image());
        image.setAnchor(figure.anchor());
        image.setFlipped(figure.flippedX());
        image.setPosition(stage.toLocal(role->toScreen(figure.position())));
    };
    // Once right away, so that the copy has its picture and place before the first frame.
    follow(0);
    image.everyFrame(follow);
    image.run(scaleTo(grows, larger).eased(Ease::backOut));
}

void leaveAfter(Node& stage, double seconds) {
    stage.run(sequence(wait(seconds), fadeOut(leaves), removeNode()), leaving);
}

}  // namespace

// The stage is a child of the map and would outlive this object. Small hearts are not kept, and go
// by themselves.
Cures::~Cures() {
    if (stage_) stage_->remove();
}

// Nobody looks for it at the edge of the screen, and the heart above it has its place below the counters.
bool Cures::mayHaveStage(const Role& patient) const {
    using enum Attention::Doing;
    const Size screen = engine::stage().size();
    const Point place = patient.toScreen(patient.top());
    // On a screen of 1000 by 500 the head must be between 120 and 880 across, and between 75 and
    // 360 in height.
    const bool is_in_view = place.x > 0.12f * screen.width && place.x < 0.88f * screen.width &&
                            place.y > 0.15f * screen.height && place.y < 0.72f * screen.height;
    const auto doing = Attention::getInstance().doing();
    return is_in_view && engine::clock().now() >= next_ && Attention::getInstance().seesHospital() &&
           doing != places && doing != chooses;
}

void Cures::show(Role& patient, Role* healer) {
    if (!map_) return;
    constexpr double rests = 2.5;
    constexpr float nearer = 1.45f, a_little = 1.3f;
    const bool is_large = mayHaveStage(patient);
    auto& stage = map_->add<Node>();
    stage.setZ(over_map::joy);
    stage.setOpacityPassedOn(true);
    stage.setPosition(map_->toLocal(patient.toScreen({patient.size().width / 2, 0})));
    stage.setScale(MapView(*map_).reading);
    const float head = patient.top().y;
    leaveAfter(stage, lasts);
    if (!is_large) {
        addHeart(stage, {0, head + 16}, 30);
        return throwOff(stage, patient.model(), {0, head - 14}, 26);
    }
    // Small hearts don't move this on. A stage lasts 1.25 seconds, and a payment at its very end
    // adds 0.95, so by these times the old one is gone before the handles take the next.
    next_ = engine::clock().now() + rests;
    auto& light = stage.add<Sprite>("joy/light.png");
    light.setZ(light_z);
    light.setPosition({-12, 46});
    light.setScale(0.3f);
    light.run(scaleTo(grows, 1).eased(Ease::backOut));
    if (healer) addNearer(stage, *healer, healer_z, a_little);
    addNearer(stage, patient, patient_z, nearer);
    // The copy is 1.45 times as large, so heights on the body grow with it: a head at 80 is at 116
    // here, and the heart at 146.
    throwOff(stage, patient.model(), {0, nearer * (head - 14)}, 54);
    heart_ = addHeart(stage, {0, nearer * head + 30}, 88);
    throwConfetti(stage, {0, nearer * head}, {100, 70});
    stage_ = stage;
    on_stage_ = patient.who();
}

bool Cures::pay(hospital::Id patient, int amount) {
    constexpr double is_read = 0.8;
    if (!stage_ || !heart_ || patient != on_stage_) return false;
    // A second payment for the same patient is refused, and the caller learns it from the result.
    on_stage_ = {};
    payHandful(*heart_, amount);
    leaveAfter(*stage_, is_read);
    return true;
}
