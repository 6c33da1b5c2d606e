/*
 * Draws the number of patients still to come on the board of the house at the gate, and redraws it
 * whenever PatientQuota announces a change. The old digits are thrown away and built anew each
 * time, while the picture and the glitter depend only on whether any are left.
 */
#include "app/progress/quota_sign.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/map/objects_loader.h"
#include "app/progress/patient_quota.h"
#include "app/records/patient_limit.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite_frames.h"

using engine::Point;
using engine::Sprite;

namespace {

// The middle of the board, from the upper left of the picture, and where the next digit stands: the board
// looks to the lower left.
constexpr Point board{35, -48}, next_digit{8.5f, -4.25f};
constexpr Point chimney{46, -14};
constexpr const char* digits = "digits";
constexpr const char* glitter = "glitter";

}  // namespace

void QuotaSign::begin() {
    EntryBuilding* const house = ObjectsLoader::getInstance().building("patient_quantity");
    // Without the house there is nothing to draw on, so no listener is set up either.
    if (!house) return;
    house_ = *house;
    engine::spriteFrames().load("limit/number");
    listening_ = PatientQuota::getInstance().changed.listen([this] { show(); });
    show();
}

void QuotaSign::show() {
    if (!house_) return;
    const int left = std::max(0, app().record<PatientLimit>().left);
    house_->setImage(left ? "limit/patients_quantity_normal.png" : "limit/patients_quantity_empty.png");
    const Point corner{0, house_->size().height};
    // The name finds the digits of the last call; if they stayed, the new ones would lie over
    // them.
    if (engine::Node* const old = house_->find(digits)) old->remove();
    auto& number = house_->add<engine::Node>();
    number.setName(digits);
    number.setPosition(corner + board);
    const std::string text = std::to_string(left);
    // Centres the number on the board: three digits stand at -1, 0 and 1 steps, two at -0.5 and
    // 0.5.
    const float middle = static_cast<float>(text.size() - 1) / 2;
    for (std::size_t i = 0; i < text.size(); ++i)
        number.add<Sprite>("#quota_number_000" + text.substr(i, 1))
            .setPosition(next_digit * (static_cast<float>(i) - middle));

    engine::Node* const stars = house_->find(glitter);
    if (!left && stars) stars->remove();
    // Glitter that already runs is left alone, so a changed number doesn't start it again or add a
    // second one.
    if (!left || stars) return;
    auto& shining = addLoop(*house_, "limit/patients_quantity", 1.0 / 12);
    shining.setName(glitter);
    shining.setPosition(corner + chimney);
}
