/*
 * Shows one patient and lets the player send, follow or move them. asked() picks the patient and
 * draws everything once; after that refresh() runs on a timer, fetches the patient again and
 * passes it to showState(), which rebuilds the way through the rooms only if something on it has
 * changed. id_ says whom the window is about, and shown_ holds the state last drawn, which the
 * buttons also read. The window closes when the patient leaves or can't be found any more.
 */
#include "ui/patients/patient_info_view.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/controls/confirm_box.h"
#include "app/controls/tips_control.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/people/person_drawings.h"
#include "app/progress/main_quests.h"
#include "app/records/own_union.h"
#include "app/views/attention.h"
#include "app/views/ink.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/care_rules.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/interfaces.h"
#include "ui/patients/disease_facts.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/keys.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/patient_ui.layout";
constexpr int patient_called = 608016, rides_the_car = 630953;
constexpr int traits_together = 609799;
constexpr double looks_again = 0.25, speaks_for = 5;

PatientActions* actions() {
    return Services::get<PatientActions>();
}

// True only if the room type exists and the hospital's level has reached its unlock level.
bool mayBuild(int room_type) {
    const auto* const room = RoomTypeRow::get(room_type);
    return room && HospitalInfo::getInstance().getLevel() >= room->unlock_lv;
}

// The answer to a tap on the refused key. With an ICU it depends on whether the patient is in a
// room just now; without one, the missing room is the answer.
std::string whyNotToIcu(const PatientInfo& patient) {
    constexpr int is_in_room = 676943, not_now = 676940;
    if (patient.has_icu) return std::string(getlang(patient.in_room ? is_in_room : not_now));
    return lackText(care_room, RoomLack::room);
}

// The patient itself, small.
void addFigure(Panel& way, const PatientInfo& patient, engine::Point feet) {
    const engine::Frames steps = PersonDrawings(patient.kind, patient.face).frames(Move::run, false);
    // A patient without drawings simply gets no figure.
    if (!steps) return;
    // In the middle of a step, for as long as the window is open.
    constexpr double stands = 1e9;
    auto& figure = way.add<Sprite>();
    figure.run(animate(steps, stands));
    // Taken out of the row's own arrangement, since the position is set by hand from the place of
    // the room.
    way.setSpot(figure, {.free = true});
    figure.setFlipped(true);
    figure.setAnchor({0.5f, 0});
    figure.setPosition(feet);
    figure.setZ(1);
}

void addName(Panel& way, int room_type, const std::map<int, RoomLack>& lacking, engine::Point place,
             float width) {
    const auto* const row = RoomTypeRow::get(room_type);
    if (!row) return;
    auto& name = static_cast<Label&>(way.adopt(engine::makeFromLayout(layout, "name")));
    way.setSpot(name, {.free = true});
    name.setText(getlang(row->name));
    // Three units are left free on either side, so that neighbouring names don't touch.
    name.setWidestLine(width - 6);
    if (lacking.contains(room_type)) name.setColor(ink::lack);
    name.setPosition(place);
}

}  // namespace

PatientInfoView::PatientInfoView(Panel& window) : window_(window) {
    bindButtons();
    // The patient's state is polled; only the departure below is listened for.
    window.every(looks_again, [this] { refresh(); });
    // About somebody who goes there is nothing more to say.
    leaving_ = OnShow::getInstance().happened.listen([this](const auto& happenings) {
        for (const hospital::Happening& one : happenings) {
            const auto* const left = std::get_if<hospital::Left>(&one);
            // A happening names a person by a handle of its own, which textOf() turns into the
            // kind of id kept here.
            if (left && OnShow::getInstance().textOf(left->who) == id_) closeWindow(DialogId::patient);
        }
    });
}

void PatientInfoView::bindButtons() {
    // The service is looked up at each tap and not when binding, so a tap without it does nothing.
    const auto on = [this](const char* name, std::function<void(PatientActions&)> action) {
        widget<Button>(window_, name).onClick([action = std::move(action)] {
            if (auto* const people = actions()) action(*people);
        });
    };
    // Whoever rides the balance car can't be sent anywhere.
    const auto onFoot = [this, on](const char* name, std::function<void(PatientActions&)> action) {
        // Checks shown_ at the time of the tap, so the answer fits the patient then on display.
        on(name, [this, action = std::move(action)](PatientActions& people) {
            if (shown_.rides) return toast(rides_the_car);
            action(people);
        });
    };
    on("queue", [this](auto&) {
        if (auto* cards = Services::get<PatientCards>()) cards->showLine(id_);
    });
    onFoot("transfer", [this](PatientActions&) { askToTransfer(); });
    onFoot("icu", [this](PatientActions& people) { people.sendToIcu(id_); });
    constexpr int stays = 676944;
    // The keys for transfer and ICU stay visible when they can't be used, and a tap on them then
    // tells why.
    widget<Button>(window_, "transfer").onRefused([] { toast(stays); });
    widget<Button>(window_, "icu").onRefused([this] { toast(whyNotToIcu(shown_)); });
    onFoot("send_out", [this](PatientActions& people) {
        // The window goes with the patient, who may not be able to.
        if (send_out_.on()) people.sendOut(id_);
    });
    on("follow", [this](PatientActions& people) {
        people.follow(id_, true);
        // Swaps the two follow keys at once instead of with the next turn of the timer.
        refresh();
    });
    on("following", [this](PatientActions& people) {
        people.follow(id_, false);
        refresh();
    });
    widget<Button>(window_, "handbook").onClick([this] { openWindow(DialogId::handbook, shown_.disease); });
    for (const auto& [name, help] : {std::pair{"help_state", TipsControl::Help::patient_mood},
                                     std::pair{"help_cure", TipsControl::Help::chance_of_a_cure}}) {
        auto& button = widget<Button>(window_, name);
        button.onClick([&button, help] { TipsControl::getInstance().explain(help, button); });
    }
}

// Whom it is about stays the same, whoever the window shows by then.
void PatientInfoView::askToTransfer() {
    constexpr int give_away = 609624, yes = 603521, no = 603522;
    // Takes a copy of the id, because id_ may name another patient or be empty by the time the
    // player answers.
    const auto transfer = [id = id_] {
        if (auto* const people = actions()) people->transfer(id);
    };
    // Then the player reads what is in the way.
    if (!ownUnion() || goesOn(Busy::tournament)) return transfer();
    ConfirmBox::show(window_, {.text = std::string(getlang(give_away)),
                               .picture = portraitOf(shown_.kind, false, shown_.face),
                               .choices = {{std::string(getlang(no)), {}, ConfirmBox::white},
                                           {std::string(getlang(yes)), transfer}},
                               .closes = false});
}

// --- Whom it shows

void PatientInfoView::asked(const std::any& extra1, const std::any&) {
    const auto* const id = std::any_cast<std::string>(&extra1);
    // A wrong argument, a missing service and an unknown patient all end the same way: the window
    // closes and id_ keeps its value.
    const auto patient = id && actions() ? actions()->patient(*id) : std::nullopt;
    if (!patient) return closeWindow(DialogId::patient);
    id_ = *id;
    // Nobody is told of whom they have met.
    Attention::getInstance().drop(News::disease, patient->disease);
    // The window is used again for the next patient, so an armed second tap, an open explanation
    // and a speech bubble of the previous one have to go first.
    send_out_.forget();
    explanation_.close();
    if (speech_) speech_->remove();
    showWho(*patient);
    showTraits(*patient);
    showState(*patient);
    // Only a patient without traits speaks.
    if (patient->traits.empty()) speak(patient->disease);
}

// The player sees what that was for.
void PatientInfoView::closing() {
    // kind is 0 until a patient has been shown, so a window that closed without finding one
    // doesn't count for the quest.
    if (shown_.kind) MainQuests::getInstance().lookedAtPatient();
}

void PatientInfoView::refresh() {
    // An empty id means nobody is shown, and the timer has nothing to do. Without the service the
    // last state stays on display.
    if (id_.empty() || !actions()) return;
    if (const auto patient = actions()->patient(id_)) return showState(*patient);
    // Cleared first, so that later turns of the timer don't ask for the window to be closed again.
    id_.clear();
    closeWindow(DialogId::patient);
}

void PatientInfoView::showWho(const PatientInfo& patient) {
    widget<Sprite>(window_, "portrait").setImage(portraitOf(patient.kind, false, patient.face));
    const auto* const disease = DiseaseRow::get(patient.disease);
    if (disease) widget<Label>(window_, "name").setText(fillText(patient_called, getlang(disease->name)));
    window_.arrange();
}

// All that changes while the window is open.
void PatientInfoView::showState(const PatientInfo& patient) {
    // Must be worked out before shown_ is overwritten, or nothing would ever differ. It names just
    // what the way is drawn from: mood, warmth or the cure may change at each turn without the
    // rooms being torn down and built anew.
    const bool moved = patient.step != shown_.step || patient.disease != shown_.disease ||
                       patient.kind != shown_.kind || patient.face != shown_.face ||
                       patient.treated_in != shown_.treated_in || patient.lacking != shown_.lacking;
    shown_ = patient;
    for (const auto& [name, value] :
         {std::pair{"mood", patient.mood}, {"warmth", patient.warmth}, {"thirst", patient.thirst}}) {
        // The :: before the call below picks the free function, since the method of the same name
        // hides it inside this class.
        auto& meter = widget<Panel>(window_, name);
        ::showState(meter, value);
        widget<Label>(meter, "words").setText(formatNumber(value));
    }

    auto& cure = widget<Panel>(window_, "cure");
    showCure(cure, patient.cured, patient.cure);
    auto& reduced = widget<Sprite>(cure, "reduced");
    // 0 hides the sign, 2 gives the stronger picture, and other values above 0 give the plain one.
    reduced.setVisible(patient.cure_reduced > 0);
    reduced.setImage(patient.cure_reduced == 2 ? "effect/super_bingmodeduct.png" : "effect/bingmodeduct.png");
    cure.arrange();

    // What this hospital can't do yet says nothing to anybody.
    for (const auto& [name, exists, works] :
         {std::tuple{"queue", patient.queues, true},
          {"transfer", ownUnion().has_value(), patient.transferable},
          {"icu", patient.has_icu || mayBuild(care_room), patient.may_go_to_icu},
          {"follow", !patient.followed, true},
          {"following", patient.followed, true}}) {
        // The second value decides whether the key is there, the third whether it works. "follow"
        // and "following" have opposite conditions, so exactly one of them shows.
        auto& key = widget<Button>(window_, name);
        key.setVisible(exists);
        enableKey(key, works);
    }
    // Arranged after all keys are set, as the hidden ones change the row.
    widget<Panel>(window_, "keys").arrange();
    // Comes after shown_ is updated and the cure is drawn, because the way may hide the cure
    // panel.
    if (moved) showWay(patient);
}

// --- The rooms on its way: the patient stands before the present one

void PatientInfoView::showWay(const PatientInfo& patient) {
    auto& way = widget<Panel>(window_, "way");
    // All rooms are made anew, so nothing may hold on to a room's button across this call.
    way.removeChildren();
    const auto* const disease = DiseaseRow::get(patient.disease);
    if (!disease) return;
    const auto steps = stepsOf(*disease);
    constexpr float widest = 132, largest = 118, wide_enough = 0.86f, road = 74;
    constexpr std::size_t with_names = 3;
    // The steps share the width but stand at most 132 apart, and the row is centred. With a width
    // of 640 and 8 steps, between is 80 and the first x is (640 - 7 * 80) / 2 = 40, the last 600.
    const float between = std::min(widest, way.size().width / static_cast<float>(steps.size()));
    float x = (way.size().width - between * static_cast<float>(steps.size() - 1)) / 2;
    for (const CureStep& step : steps) {
        auto& room = static_cast<Button&>(way.adopt(engine::makeFromLayout(layout, "step")));
        way.setSpot(room, {.free = true});
        // Rooms shrink only when they get crowded: a distance of 120 gives 1.18, cut to 1, while
        // 80 gives 80 / 0.86 / 118, about 0.79.
        const float size = std::min(1.f, between / wide_enough / largest);
        room.setScale(size);
        room.setPosition({x, road + 8});
        showRoom(room, step.room_type, patient.lacking);
        widget<Sprite>(room, "sign").setImage("img/build_" + std::to_string(step.room_type) + ".png");
        // The text is made now and kept by the button. That suffices, because a change in what is
        // lacking rebuilds the whole way.
        room.onClick([this, &room, about = aboutRoom(step.room_type, patient.lacking)] {
            explanation_.toggle(window_, room, about);
        });
        // After the treatment it stays there until it is out of the door.
        const bool now = std::min(patient.step, treatment_step) == step.place;
        const bool treated =
            std::ranges::find(patient.treated_in, step.room_type) != patient.treated_in.end();
        // A room is ticked off only if the patient was treated there, has come at least that far
        // and isn't standing before it now.
        widget<Sprite>(room, "done").setVisible(treated && patient.step >= step.place && !now);
        // The feet go to the left of the room: with 120 between rooms, 52 left of its middle.
        if (now) addFigure(way, patient, {x - between / 2 + 8, road - 46});
        // With more than three rooms there is no space for names, and a tap on the room explains
        // it instead.
        if (steps.size() <= with_names) addName(way, step.room_type, patient.lacking, {x, 14}, between);
        x += between;
    }
    way.arrange();
    // Called after the rooms are drawn, with the same steps, so that both speak of the same way.
    showRemedy(patient, steps);
}

// While a room or the research is missing, the way there stands in place of the cure's progress.
void PatientInfoView::showRemedy(const PatientInfo& patient, const std::vector<CureStep>& steps) {
    constexpr int research = 503032;
    // The first obstacle in the order of the steps is the one told. Later ones appear once it is
    // gone and the way is drawn again.
    const auto missing = std::ranges::find_if(
        steps, [&](const CureStep& step) { return patient.lacking.contains(step.room_type); });
    const bool stops = missing != steps.end();
    // Exactly one of the two is visible, the cure or the row about the obstacle.
    window_.find("cure")->setVisible(!stops);
    auto& row = widget<Panel>(window_, "stops");
    row.setVisible(stops);
    if (!stops) return;
    // The entry surely exists, because the search above accepted this step only for being in
    // lacking. Both values are copied, so the button below doesn't depend on the patient's data.
    const auto [type, lack] = *patient.lacking.find(missing->room_type);
    widget<Label>(row, "why").setText(lackText(type, lack));
    auto& remedy = widget<Button>(row, "remedy");
    const bool wants_research = lacksResearch(lack);
    remedy.setText(wants_research ? getlang(research) : wayToRoom(type));
    // Replaces the action of the previous obstacle, since the button itself stays while the window
    // lives.
    remedy.onClick([type = type, wants_research] {
        if (wants_research) return openWindow(DialogId::research);
        leadToRoom(type);
    });
    row.arrange();
}

// --- What makes it harder to treat

void PatientInfoView::showTraits(const PatientInfo& patient) {
    auto& row = widget<Panel>(window_, "traits");
    row.removeChildren();
    // Makes one button of the row. Its meaning is stored with it and opens in the same
    // explanation_ the rooms use, so one text is open at a time.
    const auto add = [&](const std::string& picture, int level, std::string meaning) {
        auto& trait = static_cast<Button&>(row.adopt(engine::makeFromLayout(layout, "trait")));
        widget<Sprite>(trait, "icon").setImage(picture);
        widget<Label>(trait, "level").setText(std::to_string(level));
        trait.onClick(
            [this, &trait, meaning = std::move(meaning)] { explanation_.toggle(window_, trait, meaning); });
    };
    int together = 0;
    // The levels are added up, so 2 and 3 give a star with 5. It comes before the single traits,
    // and only if the patient's traits count together; with no traits the sum is 0 and there is no
    // star.
    for (const auto& [trait, level] : patient.traits) together += level;
    if (together && patient.sums_traits)
        add("kit/icon_star.png", together, std::string(getlang(traits_together)));
    for (const auto& [trait, level] : patient.traits)
        add("affix/affix_" + std::to_string(trait) + ".png", level, meaningOf(trait, level));
    window_.arrange();
}

// One of five things that go with the disease, for a moment.
void PatientInfoView::speak(int disease) {
    const auto* const row = DiseaseRow::get(disease);
    if (!row) return;
    // The upper bound is the last index, hence the size less one.
    const int which = engine::random().between(0, static_cast<int>(row->message.size()) - 1);
    Panel& bubble = addBubble(window_, std::string(getlang(row->message[static_cast<std::size_t>(which)])));
    bubble.setAnchor({0, 0});
    bubble.setPosition({70, window_.size().height - 4});
    // Lets the text inside fade along with the bubble.
    bubble.setOpacityPassedOn(true);
    bubble.setScale(0.6f);
    bubble.setOpacity(0);
    // Starts small and invisible, grows while it fades in, stays for speaks_for, then fades out
    // and removes itself.
    bubble.run(sequence(together(engine::fadeIn(0.3), engine::scaleTo(0.5, 1).eased(engine::Ease::backOut)),
                        engine::wait(speaks_for), engine::fadeOut(0.5), engine::removeNode()));
    // Kept so that asked() can take away a bubble that is still speaking when another patient is
    // shown.
    speech_ = bubble;
}
