/*
 * Draws a course as a picture with a clock above it, and as a hopping badge once no time is left.
 * Each call to show sets both anew from the room type and the seconds.
 */
#include "app/people/study_mark.h"

#include <algorithm>
#include <string>

#include "data/utils.h"
#include "engine/action.h"

using namespace engine;

namespace {

constexpr Size whole{64, 62};
constexpr float icon_size = 38, badge_size = 44, clock_height = 16;

}  // namespace

StudyMark::StudyMark()
    : picture_(add<Sprite>()), clock_(add<Label>("", TextStyle{.size = 13, .outline = 2})) {
    setSize(whole);
    setAnchor({0.5f, 0});
    picture_.setAnchor({0.5f, 0});
    clock_.setPosition({whole.width / 2, clock_height / 2});
}

void StudyMark::show(int room_type, int seconds_left) {
    // Repeated values cost nothing. seconds_ starts at -1, so a first call with 0 still gets
    // through.
    if (room_type_ == room_type && seconds_ == seconds_left) return;
    room_type_ = room_type;
    seconds_ = seconds_left;
    done_ = seconds_left <= 0;
    clock_.setVisible(!done_);
    clock_.setText(clockText(seconds_left));
    picture_.setImage(done_ ? "img/study_complete.png"
                            : "cdbar/cdicon_" + std::to_string(room_type) + ".png");
    picture_.setPosition({whole.width / 2, done_ ? 4 : clock_height});
    const float size = std::max(picture_.size().width, picture_.size().height);
    // Fits the longer side: an icon of 76 by 50 is scaled by 38 / 76 = 0.5. The lower bound of 1
    // prevents a division by zero.
    picture_.setScale((done_ ? badge_size : icon_size) / std::max(size, 1.f));
    constexpr int hopping = 1;
    if (done_ && !picture_.running(hopping)) {
        picture_.run(repeatForever(sequence(moveBy(0.3, {0, 5}), moveBy(0.3, {0, -5}), wait(0.9))), hopping);
    }
}
