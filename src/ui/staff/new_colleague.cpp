/*
 * Celebrates a new member of staff. One listener on the roster's hired event drives it all: a
 * member whose kind has more than four stars gets a full card on a dark veil, the others a small
 * card that flies to the staff button, and after either the newcomer may say a few words in the
 * hospital. The small card removes itself when its flight ends, while the full one stays until the
 * player closes it.
 */
#include "ui/staff/new_colleague.h"

#include <algorithm>
#include <string>

#include "app/config/layers.h"
#include "app/life/on_show.h"
#include "app/sound/sound_manager.h"
#include "app/views/confetti.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"
#include "net/interfaces/tutorial.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/joy.h"
#include "ui/windows/speech.h"

using engine::Label;
using engine::widget;

namespace {

// From where they were hired to the others: over whatever is said along the lower edge.
void joinStaff(const RosterMember& member) {
    constexpr int staff_button = 203;
    constexpr double grows = 0.2, rests = 0.35, flies = 0.35, lands = 0.25;
    constexpr float above_words = 200;
    const auto& layers = UILayers::getInstance();
    engine::Node* const sky = layers.getLayer(tips_layer);
    engine::Node* const hud = layers.getLayer(window_layer);
    engine::Node* const button = hud ? hud->find(staff_button) : nullptr;
    // Checked before anything is made: without the layer or the button there is no flight, and the
    // hiring itself is not affected.
    if (!sky || !button) return;
    const engine::Size size = button->size();
    // The button sits in another layer, so its middle goes through screen coordinates into those
    // of the layer where the card flies.
    const engine::Point to = sky->toLocal(button->toScreen({size.width / 2, size.height / 2}));
    engine::Point from = sky->toLocal(RewardAnimate::getInstance().origin());
    // A start at a height of 150 is raised to 200, one at 340 stays.
    from.y = std::max(from.y, above_words);
    throwConfetti(*sky, from, {120, 120});
    engine::Panel& card = engine::loadLayout(*sky, "ui/hired_card.layout");
    widget<engine::Sprite>(card, "portrait").setImage(portraitOf(member));
    card.setPosition(from);
    card.setScale(0.7f);
    // One after another: 0.2 s to grow, 0.35 to rest, 0.35 to cross at the height of 200, 0.25 to
    // reach the button, 1.15 s in all. The crossing keeps its own height so that the card meets
    // the words only at the very end.
    card.run(sequence(engine::scaleTo(grows, 1).eased(engine::Ease::backOut), engine::wait(rests),
                      together(engine::moveTo(flies, {to.x, above_words}).eased(engine::Ease::sineIn),
                               engine::scaleTo(flies, 0.6f)),
                      together(engine::moveTo(lands, to), engine::scaleTo(lands, 0.3f)),
                      engine::removeNode()));
}

// Whoever cleans is at it already; the others ask for a room, until they have one, or take turns.
void greet(const RosterMember& member) {
    constexpr int which_room = 692100, at_work = 692101, takes_turns = 692105;
    constexpr double is_read = 5;
    const hospital::Hospital* const hospital = OnShow::getInstance().own();
    const hospital::Id who = OnShow::getInstance().idOf(member.id);
    // Looks the person up anew at each call, since they may have gone since the last one; then it
    // is false.
    const auto asks = [who] {
        const auto* const there = OnShow::getInstance().own();
        const hospital::Person* const person = there ? there->people.find(who) : nullptr;
        return person && person->doing == hospital::Doing::in_hand;
    };
    if (!hospital || !who) return;
    // The tutorial has said it.
    if (asks() && interfaces::tutorialRuns()) return;
    const bool cleans = member.kind->tp == static_cast<int>(hospital::Kind::cleaner);
    sayOver(who,
            std::string(getlang(asks()   ? which_room
                                : cleans ? at_work
                                         : takes_turns)),
            [asks, wants_room = asks()](double age) { return wants_room ? asks() : age < is_read; });
}

}  // namespace

NewColleague::NewColleague() {
    constexpr int best_in_the_lists = 4;
    hired_ = StaffRoster::getInstance().hired.listen([this](const RosterMember& member) {
        member.kind->star > best_in_the_lists ? show(member) : joinStaff(member);
        greet(member);
    });
}

void NewColleague::show(const RosterMember& member) {
    constexpr int works_here_now = 690303, above_windows = 21;
    constexpr float darkness = 165;
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    // Before the veil is added, so that the card opens over the bare hospital.
    closeWindows();
    auto& veil = layer->add<engine::Veil>(darkness);
    veil.setZ(above_windows);
    addJoy(veil);
    engine::Panel& card = engine::loadLayout(veil, "ui/new_colleague.layout");
    const std::string name(getlang(member.kind->name));
    widget<engine::Sprite>(card, "portrait").setImage(fullPortraitOf(member));
    widget<Label>(card, "name").setText(name);
    widget<Label>(card, "star").setText(std::to_string(member.star));
    widget<Label>(card, "words").setText(fillText(works_here_now, name));
    showFigures(card, member);
    widget<engine::Button>(card, "close").onClick([&veil] { veil.remove(); });
    veil.onEscape([&veil] { veil.remove(); });
    veil.arrange();
    card.setScale(0.5f);
    card.run(engine::scaleTo(0.3, 1).eased(engine::Ease::backOut));
    SoundManager::getInstance().playSound(SoundId::upgraded);
}
