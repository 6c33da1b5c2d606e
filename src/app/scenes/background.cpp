/*
 * Puts together an animated picture behind other screens and keeps it fitted to the window. Four
 * quarters make the background, and moving sprites are placed on it by their coordinates in the
 * picture. Scale and position are worked out at once and again whenever the window is resized; the
 * scale has to come first.
 */
#include "app/scenes/background.h"

#include <algorithm>
#include <string>

#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

void coverScreen(Node& picture, float width) {
    // A stage 1920 wide shows a picture of 1440 at 4/3; a narrower stage leaves the scale at 1 and
    // cuts the sides.
    const auto fit = [&picture, width] { picture.setScale(std::max(1.0f, stage().size().width / width)); };
    fit();
    // The picture owns the listener, because the handler refers to it and must not outlive it.
    picture.own(engine::engine().resized.listen(fit));
}

namespace {

// Points of the picture, from its upper left corner.
constexpr Size whole{1440, 640};
Sprite& put(Node& picture, const std::string& name, Point place, float size = 1) {
    auto& sprite = picture.add<Sprite>(name);
    // Children count from the middle of the picture with y upwards: (720, 100) becomes (0, 220).
    sprite.setPosition({place.x - whole.width / 2, whole.height / 2 - place.y});
    sprite.setScale(size);
    return sprite;
}

Action inTurn(Sprite& sprite, const std::string& name, int pictures, double seconds) {
    return repeatForever(sequence(wait(seconds), call([&sprite, name, pictures, shown = 1]() mutable {
                                      // The sprite starts with picture 1, so the first change
                                      // shows 2; with 8 pictures, 8 % 8 + 1 leads back to 1. The
                                      // counter lives in the action.
                                      shown = shown % pictures + 1;
                                      sprite.setImage(name + std::to_string(shown) + ".png");
                                  })));
}

// Clouds drift, the flag flies, a nurse runs, a patient floats on a string, and a doctor waves.
void enliven(Node& picture) {
    constexpr struct {
        Point place;
        float size;
        double seconds;
    } clouds[] = {{{350, 98}, 1.3f, 17}, {{1168, 201}, 1, 13}, {{180, 198}, 0.9f, 21}};
    constexpr float way = 46;
    // Each cloud goes out and back by the same way, so it never wanders off; the differing times
    // keep them out of step.
    for (const auto& one : clouds) {
        put(picture, "login/cloud.png", one.place, one.size)
            .run(repeatForever(sequence(moveBy(one.seconds, {way, 0}).eased(Ease::sineInOut),
                                        moveBy(one.seconds, {-way, 0}).eased(Ease::sineInOut))));
    }
    auto& flag = put(picture, "login/flag_1.png", {760, 210});
    flag.run(inTurn(flag, "login/flag_", 8, 0.11));
    auto& nurse = put(picture, "login/nurse_1.png", {382, 537});
    nurse.run(inTurn(nurse, "login/nurse_", 6, 0.09));
    auto& doctor = put(picture, "login/doctor_1.png", {550, 552});
    doctor.run(inTurn(doctor, "login/doctor_", 2, 0.35));
    // It sways around the hand that has the string.
    auto& aloft = put(picture, "login/aloft.png", {1051, 542});
    // Position and rotation both refer to the anchor, so moving it to the hand makes that the
    // fixed point.
    aloft.setAnchor({60 / 130.0f, 4 / 350.0f});
    aloft.run(repeatForever(
        sequence(rotateTo(2.6, 4).eased(Ease::sineInOut), rotateTo(2.6, -4).eased(Ease::sineInOut))));
}

}  // namespace

Node& addMorning(Node& scene) {
    auto& picture = scene.add<Node>();
    float width = 0;
    for (int i = 0; i < 4; ++i) {
        auto& quarter = picture.add<Sprite>("loginserver/login_server_bg_" + std::to_string(i + 1) + ".png");
        // The quarters meet at the picture's origin: upper left, upper right, lower left, lower
        // right.
        quarter.setAnchor({i % 2 == 0 ? 1.0f : 0.0f, i < 2 ? 0.0f : 1.0f});
        width = quarter.size().width * 2;
    }
    coverScreen(picture, width);
    enliven(picture);
    // The longer one stands below what lies along the upper edge.
    readsChinese() ? put(picture, "login/title.png", {720, 100})
                   : put(picture, "login/title_abroad.png", {720, 128});
    // From the upper edge down: the name stands there.
    const auto hang = [&picture] {
        const Size screen = stage().size();
        // With a stage 640 high and a scale of 1.5 the middle lies at 160, and half the picture,
        // 480, reaches up to 640.
        picture.setPosition({screen.width / 2, screen.height * (1 - picture.scaleY() / 2)});
    };
    // hang reads the scale that coverScreen sets, so both this call and the listener come after
    // it.
    hang();
    picture.own(engine::engine().resized.listen(hang));
    scene.setTouchEnabled(true);
    return picture;
}
