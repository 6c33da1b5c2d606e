/*
 * Brings the map close to the first treatment, lets the cured patient say thanks and puts the map
 * back afterwards. watch() sets a flag and notes the present view before it moves the map. The
 * listener from the constructor uses up the flag at the next step that cured somebody. leadBack()
 * needs the noted view and does nothing without it.
 */
#include "ui/progress/first_cure.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>
#include <variant>

#include "app/life/on_show.h"
#include "app/map/map_view.h"
#include "app/people/live_hospital.h"
#include "app/placing/hand.h"
#include "app/views/attention.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/workplaces.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "ui/windows/speech.h"

namespace {

constexpr float nearer = 1.6f;
// The heart has its moment before the words, and the new level comes after them.
constexpr double heart_seconds = 0.9, words_seconds = 2.6, glad_seconds = 2.8;
// Adds up to 6.3 seconds: 0.9 for the heart, 2.6 for the words and 2.8 for the new level.
constexpr double close_seconds = heart_seconds + words_seconds + 2.8;

}  // namespace

FirstCure::FirstCure() {
    cures_ = OnShow::getInstance().happened.listen([this](const auto& happenings) {
        for (const auto& one : happenings) {
            const auto* const step = std::get_if<hospital::StepDone>(&one);
            // The exchange comes last, so a step that cured nobody leaves the flag set, and a
            // second cure in the same batch finds it cleared.
            if (step && step->cured && std::exchange(is_awaited_, false)) thank(*step);
        }
    });
}

void FirstCure::watch() {
    is_awaited_ = true;
    const hospital::Hospital* const hospital = OnShow::getInstance().own();
    // A noted view means the map has been moved already; a second call must not overwrite it with
    // the close one.
    if (seen_before_ || !hospital || Attention::getInstance().doing() != Attention::Doing::learns) return;
    MapMgr& map = MapMgr::getInstance();
    for (const hospital::Room& room : hospital->rooms) {
        const bool treats = std::ranges::any_of(room.patientIds, [&](hospital::Id id) {
            const hospital::Person* const patient = hospital->people.find(id);
            return patient && patient->doing == hospital::Doing::in_care;
        });
        if (!treats || room.type != *std::rbegin(first_rooms) || map.isChosen()) continue;
        const TileRect& ground = room.footprint;
        const Tile middle = ground.start + Tile{ground.size.x / 2, ground.size.y / 2};
        seen_before_ = map.view();
        map.drawTo({middleOf(middle, map.getMap()->size().width), nearer});
        return;
    }
}

void FirstCure::thank(const hospital::StepDone& cure) {
    const auto* const disease = DiseaseRow::get(cure.m);
    if (!disease) return;
    LiveHospital::getInstance().celebrate(cure.who, glad_seconds);
    const auto is_heard = [](double age) { return age < heart_seconds + words_seconds; };
    engine::Node* const words =
        sayOver(cure.who, std::string(getlang(disease->thanks)), is_heard, heart_seconds);
    if (words) Attention::getInstance().interrupt(*words);
}

void FirstCure::leadBack() {
    if (!seen_before_) return;
    watching_ = engine::scheduler().once(close_seconds, [this] {
        MapMgr& map = MapMgr::getInstance();
        // Asked when the time is up, not when it starts: the player may have taken hold of the map
        // or of something to place meanwhile.
        if (!map.isChosen() && Hand::getInstance().isEmpty()) map.drawTo(*seen_before_);
    });
}
