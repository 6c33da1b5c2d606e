/*
 * Opens the popup for one call and fills it with what decisionAbout returns. showDecision finds
 * the call by its id, sets the picture, words, facts and warnings, and binds the two buttons to
 * the answers. The popup goes when an answer reports that it is decided, or when the list of calls
 * changes and this call is no longer in it. An answer may itself end the call, so both can happen
 * during one tap, and the button's handler is written for that.
 */
#include "ui/advisor/phone_call_view.h"

#include <algorithm>
#include <utility>

#include "app/advisor/phone_calls.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/prices/price_button.h"
#include "app/staff/staff_roster.h"
#include "app/views/goods.h"
#include "app/views/ink.h"
#include "app/views/patient_views.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "ui/advisor/decisions.h"
#include "ui/patients/disease_facts.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/figures.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int above_the_phone = 200;
constexpr int has_hung_up = 676701, morale = 670715, if_cured = 676550, all_saved = 690661,
              box_of_level = 609801;
constexpr const char* layout = "ui/ui/strategy_ui.layout";

// Having exactly the price is enough: 500 coins pay for 500.
bool hasCoins(long long price) {
    return HospitalInfo::getInstance().getCoins() >= price;
}

// Looks at what a touch in the middle of the screen would hit. The popup is in front if that is
// the veil or something within it; if nothing can be touched there, it isn't.
bool isInFront(const engine::Node& veil) {
    const engine::Size screen = engine::stage().size();
    const engine::Node* const front = engine::stage().touchable({screen.width / 2, screen.height / 2});
    return front && (front == &veil || front->isBelow(veil));
}

// The answer comes by value, so its function can be moved into the button's handler.
void bind(engine::Node& veil, Panel& box, const char* name, Answer answer) {
    auto& button = widget<Button>(box, name);
    // An answer without a function, such as the second one to a call about likes, has no button.
    button.setVisible(answer.decide != nullptr);
    widget<Label>(button, "words").setText(answer.text ? getlang(answer.text) : "");
    // A cost takes the place of a gain: a button shows one or the other. With neither, both the
    // picture and the number are left out.
    if (answer.cost) {
        showPrice(button, {.money = answer.cost});
    } else {
        auto& picture = widget<Sprite>(button, "paid_with");
        picture.setImage(answer.item == money_item ? "kit/icon_coin.png" : "kit/icon_star.png");
        picture.setVisible(answer.gain > 0);
        widget<Label>(button, "price").setText(answer.gain ? "+" + formatNumber(answer.gain) : "");
    }
    if (answer.is_final) {
        button.setImage("kit/button_red.png");
        auto& words = widget<Label>(button, "words");
        // Starts from the label's own style, so the font and size from the layout stay and only
        // the colours and the outline change.
        engine::TextStyle style = words.style();
        style.color = {255, 255, 255, 255};
        style.outline = 2;
        style.outlineColor = {141, 47, 61, 255};
        words.setStyle(style);
    }
    // Hidden before deciding, so that a call that ends through this answer doesn't find its popup
    // in front and report that the caller has hung up. The handle is a local: decide may remove
    // the veil, this button and its handler, and the handle still tells whether the popup is
    // there.
    button.onClick([&veil, decide = std::move(answer.decide)] {
        // The decision ends the call, and with it this popup.
        const engine::Handle<> popup = veil;
        popup->setVisible(false);
        const bool decided = decide();
        if (!popup) return;
        // Not decided yet, as after the first tap on a dismissal or a raise that didn't go
        // through: the popup returns with the same two answers.
        decided ? popup->remove() : popup->setVisible(true);
    });
}

void showTraits(Panel& box, const PhoneCall& event) {
    // Without traits the panel stays as the layout has it.
    if (event.affixes.empty()) return;
    auto& traits = widget<Panel>(box, "traits");
    traits.setVisible(true);
    for (const auto& [affix, level] : event.affixes) {
        auto trait = engine::makeFromLayout(layout, "trait");
        widget<Sprite>(*trait, "icon").setImage("affix/affix_" + std::to_string(affix) + ".png");
        widget<Label>(*trait, "level").setText(std::to_string(level));
        widget<Label>(*trait, "meaning").setText(meaningOf(affix, level));
        traits.adopt(std::move(trait));
    }
}

// Whoever comes needs rooms on the way to a cure.
void showWarning(Panel& box, const PhoneCall& event) {
    // The other calls don't bring patients to cure, so no obstacle is looked for. A model that
    // isn't known gives no warning either.
    if (event.kind != PhoneCall::special_patient && event.kind != PhoneCall::emergency) return;
    const auto* const patient = PatientRow::get(event.model);
    const std::string lack = patient ? obstacleToCure(patient->disease) : "";
    if (lack.empty()) return;
    box.find("warning")->setVisible(true);
    widget<Label>(box, "warning").setText(lack);
}

// Above what it costs and brings there is room for all that is said. With nothing to weigh, the only answer
// stands beside the picture.
void fitWords(Panel& box, const Decision& shown) {
    constexpr float above = 66, below = 200, picture_only = 276;
    // The box gets its low form only with no gain, no cost and no second answer, as for likes.
    // Thanks have no gain here either, but two answers, so their box keeps the size from the
    // layout.
    if (shown.gain.empty()) {
        if (!shown.cost && !shown.no.decide) box.setSize({box.size().width, picture_only});
        return;
    }
    auto& speech = widget<Panel>(box, "speech");
    // The speech has to be arranged first, or its height would still be the old one. At a height
    // of 180 the box needs 66 + 180 + 200 = 446; it grows to that but doesn't shrink below its own
    // height.
    speech.arrange();
    box.setSize({box.size().width, std::max(box.size().height, above + speech.size().height + below)});
}

void showMember(Panel& box, const PhoneCall& event) {
    // Only a raise is about a member of the staff. If they are no longer on the roster, the name,
    // star and skills aren't filled in.
    const auto* const member =
        event.kind == PhoneCall::raise ? StaffRoster::getInstance().find(event.member) : nullptr;
    if (!member) return;
    box.find("member")->setVisible(true);
    box.find("skills")->setVisible(true);
    showName(widget<Label>(box, "name"), *member);
    widget<Label>(box, "star").setText(std::to_string(member->star));
    showSkillSigns(box, *member);
}

void showFacts(Panel& box, const Decision& shown) {
    // A raise has its price on the button, so here it shows a gain without a cost.
    box.find("facts")->setVisible(shown.cost || !shown.gain.empty());
    box.find("cost")->setVisible(shown.cost != 0);
    auto& cost = widget<Label>(*box.find("cost"), "value");
    cost.setText(formatNumber(shown.cost));
    // Only the colour warns; the answer can still be pressed.
    if (!hasCoins(shown.cost)) cost.setColor(ink::too_dear);
    engine::Node& gain = *box.find("gain");
    widget<Label>(gain, "value").setText(shown.gain);
    engine::Node& experience = *box.find("experience");
    experience.setVisible(shown.experience > 0);
    widget<Label>(experience, "value").setText("+" + roughNumber(static_cast<double>(shown.experience)));
    engine::Node& present = *box.find("present");
    present.setVisible(shown.box > 0);
    widget<Label>(present, "value").setText(fillText(box_of_level, shown.box));
    // A gain per patient keeps the caption and picture of the layout. For the other kinds the
    // caption changes, and for morale the picture does too.
    if (shown.kind == Decision::Gain::if_cured) widget<Label>(gain, "caption").setText(getlang(if_cured));
    if (shown.kind == Decision::Gain::if_all_are) widget<Label>(gain, "caption").setText(getlang(all_saved));
    if (shown.kind != Decision::Gain::morale) return;
    widget<Sprite>(gain, "icon").setImage("kit/icon_mood.png");
    widget<Label>(gain, "caption").setText(getlang(morale));
}

// Whoever calls from a room's door can be seen there.
int faceOf(const PhoneCall& event) {
    const auto* const hospital = OnShow::getInstance().hospital();
    // Only the first of those who call is looked for. With no hospital on show, nobody named or
    // nobody found, the face is 0.
    const auto* const caller =
        hospital && !event.who.empty() ? hospital->people.find(event.who.front()) : nullptr;
    return caller ? caller->face : 0;
}

}  // namespace

std::string portraitOf(const PhoneCall& event) {
    // Bills, likes and raises are sorted out first, as their pictures don't depend on a patient's
    // model. The rest show the patient, in a different way for praise.
    if (event.kind == PhoneCall::bill) return "kit/icon_nurse.png";
    if (event.kind == PhoneCall::likes) return "kit/icon_heart.png";
    if (event.kind == PhoneCall::raise) {
        const auto* const member = StaffRoster::getInstance().find(event.member);
        return member ? portraitOf(*member) : "kit/icon_doctor.png";
    }
    return portraitOf(event.model, event.kind == PhoneCall::praise, faceOf(event));
}

void showDecision(int id) {
    // The pointer is used only while the popup is being built. What runs later keeps the id and
    // looks the call up again, as the call may be gone by then.
    const PhoneCall* const event = PhoneCalls::getInstance().find(id);
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!event || !layer) return;
    Panel& box = addPopup(*layer, layout, above_the_phone);
    // The box lies within a veil, and it is the veil that gets hidden and removed, taking the box
    // with it.
    engine::Node& veil = *box.parent();
    Decision shown = decisionAbout(*event);
    widget<Label>(box, "title").setText(getlang(shown.title));
    widget<Sprite>(box, "portrait").setImage(portraitOf(*event));
    const std::size_t callers = event->who.size();
    // One caller gets no number, three get "x3".
    widget<Label>(box, "count").setText(callers > 1 ? "x" + std::to_string(callers) : "");
    widget<Label>(box, "words").setText(shown.words);
    showMember(box, *event);
    showTraits(box, *event);
    showWarning(box, *event);
    // Has to come before the answers are bound: it checks whether there is a second answer, and
    // binding moves both out of the decision. The words must be in place too, as their height
    // counts.
    fitWords(box, shown);
    showFacts(box, shown);
    bind(veil, box, "yes", std::move(shown.yes));
    bind(veil, box, "no", std::move(shown.no));
    // The veil owns the listener, so it can't be called once the veil is gone. It hears of changes
    // to any call and does nothing while this one is still there.
    veil.own(PhoneCalls::getInstance().changed.listen([&veil, id] {
        if (PhoneCalls::getInstance().find(id)) return;
        // While the player was still reading it, and nothing that lies over it.
        if (isInFront(veil)) toast(has_hung_up);
        veil.remove();
    }));
    // Comes last, when texts, visible parts and the size of the box are all settled.
    box.arrange();
}
