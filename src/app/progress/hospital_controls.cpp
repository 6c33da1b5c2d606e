/*
 * Carries the player's settings between the server and the HouseRules record, and stops arrivals
 * while nobody is at the game. begin() asks for the settings; both answers pass through take(),
 * which brings them into range, derives the pace and the resting energy, and updates the closed
 * board. save() only sends, so the record changes when the server confirms. Apart from this, the
 * time of the last touch decides isAway(), and the listener on OnShow's asks then overrides the
 * flow.
 */
#include "app/progress/hospital_controls.h"

#include <algorithm>
#include <array>

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/map/objects_loader.h"
#include "app/records/house_rules.h"
#include "app/records/patient_limit.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/crowd.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "net/server_messages.h"

namespace {

constexpr int saved = 603232;

// Whoever has touched nothing for so many seconds is somewhere else.
constexpr double away_after = 1800;

constexpr double nobody = -1;
constexpr std::array<int, HospitalControls::choices> energies = {70, 60, 50, 40, 30, 20, 10};

// Brings any number into the table: 0 gives index 0, 4 gives 3 and 9 gives 6, so callers needn't
// check the range first.
std::size_t placeOf(int choice) {
    return static_cast<std::size_t>(std::clamp(choice, 1, HospitalControls::choices) - 1);
}

}  // namespace

int HospitalControls::restsBelow(int place) {
    return energies[placeOf(place)];
}

double HospitalControls::intervalAt(int place) {
    return paceOf(place);
}

int HospitalControls::chosen() {
    // Being closed is no pace to return to, so 7 yields the normal 4, as does anything below 1.
    const int choice = app().record<HouseRules>().speed_buffer_index;
    return choice < 1 || choice >= closed ? normal : choice;
}

void HospitalControls::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_control_buffer_resp", &HospitalControls::onControlBuffer},
                {"save_control_buffer_resp", &HospitalControls::onSaveControlBuffer}});
    changed_ = app().hospital_changed.listen([this] { showBoard(); });
    // A game that was left open doesn't play by itself, and the day keeps its patients. The next tap lets
    // them in.
    touched_at_ = engine::clock().now();
    touched_ =
        engine::stage().touchBegan.listen([this](const auto&) { touched_at_ = engine::clock().now(); });
    asked_ = OnShow::getInstance().asks.listen([this](hospital::Conditions& now) {
        if (now.own && isAway()) now.flow = nobody;
    });
    ServerLink::getInstance().send("get_control_buffer");
}

bool HospitalControls::isAway() const {
    return engine::clock().now() - touched_at_ > away_after;
}

bool HospitalControls::waitsForPlayer() const {
    // A negative speed_buffer means closed. In that case, or with no patients left, the player's
    // return would bring nobody.
    return isAway() && OnShow::getInstance().own() && app().record<HouseRules>().speed_buffer >= 0 &&
           app().record<PatientLimit>().left > 0;
}

void HospitalControls::save(int arrivals, int rest, bool everybody_stays) const {
    sendOnce("save_control_buffer", {{"speed", arrivals},
                                     {"hp", rest},
                                     {"state", everybody_stays ? HouseRules::stay : HouseRules::free_to_go}});
}

void HospitalControls::onControlBuffer(const Value& answer) {
    take(answer);
    auto& control = app().record<HouseRules>();
    // Loaded settings are no new choice, so the count starts afresh with them; a saved change goes
    // through choose() with its time.
    control.counted = {.chosen = control.speed_buffer};
}

void HospitalControls::onSaveControlBuffer(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    auto& control = app().record<HouseRules>();
    // Read before take() overwrites the state, so that ties_switched fires only for a real change.
    const bool stayed = control.everybodyStays();
    take(answer);
    control.counted.choose(control.speed_buffer, app().server_time);
    if (control.everybodyStays() != stayed) ties_switched(control.everybodyStays());
    toast(saved);
    closeWindow(DialogId::hospital_books);
}

void HospitalControls::take(const Value& settings) {
    // An incomplete answer changes nothing, rather than mixing old and new settings.
    if (!settings["speed"].exists() || !settings["hp"].exists() || !settings["state"].exists()) return;
    auto& control = app().record<HouseRules>();
    control.speed_buffer_index = static_cast<int>(placeOf(settings["speed"].whole())) + 1;
    // With 3 from the server, the index stays 3 and the energy below becomes 50.
    control.hp_buffer_index = static_cast<int>(placeOf(settings["hp"].whole())) + 1;
    control.speed_buffer = paceOf(control.speed_buffer_index);
    control.hp_buffer = energies[placeOf(control.hp_buffer_index)];
    control.state = settings["state"].whole();
    showBoard();
}

// Whoever looks at the gate sees that the hospital is closed.
void HospitalControls::showBoard() const {
    if (auto* const board = ObjectsLoader::getInstance().building("closeboard"))
        board->setVisible(app().isMyCity && app().record<HouseRules>().speed_buffer < 0);
}
