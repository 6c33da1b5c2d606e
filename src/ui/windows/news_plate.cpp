/*
 * Builds a plate of news, lets it glide in from outside the screen and takes it away after a while
 * or on a tap. tellOfNew supplies the texts and picture to raisePlate, which loads and measures
 * the plate before rise looks for its place. From then on a check every 0.2 seconds moves the
 * plate if a button comes to lie under it.
 */
#include "ui/windows/news_plate.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/free_place.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/tap.h"
#include "ui/windows/quiet_place.h"

using engine::widget;

namespace {

// A window that opens meanwhile covers it, not the other way round.
constexpr double fade = 0.1, rises = 0.3;
// With an arrow, it asks to be tapped.
constexpr double shown_with_arrow = 12;
// So long a tap was meant for what lies below, and goes there.
constexpr double until_seen = 0.5;

}  // namespace

void rise(engine::Panel& plate) {
    // The corner is where the plate stands or is heading, empty until it has a place. It lives
    // inside the lambda, from one look to the next.
    auto stand = [&plate, corner = std::optional<engine::Point>()]() mutable {
        // A plate that isn't shown forgets its corner, and so comes in from outside again when it
        // is next seen.
        if (!plate.shown()) return corner.reset();
        constexpr int rising = 1;
        const float scale = plate.scaleX();
        const engine::Size size{plate.size().width * scale, plate.size().height * scale};
        // Places are reckoned by the lower left corner, but a node is set by its anchor. This is
        // the way from one to the other: 200 and 50 for a plate of 400 by 100 anchored in its
        // middle.
        const engine::Point middle{size.width * plate.anchor().x, size.height * plate.anchor().y};
        const auto coversButton = [&, taken = takenOverMap(&plate)](engine::Point at) {
            return std::ranges::any_of(taken, [&](const engine::Rect& button) {
                return overlap(button, {at.x, at.y, size.width, size.height});
            });
        };
        // It stays as long as its place is free of buttons, even if a better one has turned up.
        if (corner && !coversButton(*corner)) return;
        const engine::Size screen = engine::stage().size();
        const float high = ToastTips::getInstance().ceiling() - beside_others - size.height;
        // Two strips just as high as the plate, one along the lower edge and one below the ceiling
        // of the toasts.
        std::vector<engine::Rect> edges{
            {beside_others, beside_others, screen.width - 2 * beside_others, size.height},
            {beside_others, high, screen.width - 2 * beside_others, size.height}};
        const engine::Point wished{(screen.width - size.width) / 2, beside_others};
        engine::Point place = quietPlace(plate, size, wished, edges);
        // Where the edge has no room between the buttons, it stands above them.
        if (coversButton(place)) {
            // The lower strip grows to half the screen, which lets the plate move up as well as
            // sideways.
            edges[0].height = screen.height / 2;
            place = quietPlace(plate, size, wished, edges);
        }
        // A plate that already stands stays put if the new place covers a button too; otherwise it
        // would wander from one bad place to the next.
        if (corner && coversButton(place)) return;
        if (!corner) {
            // It starts just beyond the nearer edge: a whole plate below 0 in the lower half, at
            // the full screen height in the upper.
            const float outside = place.y < screen.height / 2 ? -size.height : screen.height;
            plate.setPosition(engine::Point{place.x, outside} + middle);
        }
        corner = place;
        plate.run(engine::moveTo(rises, place + middle).eased(engine::Ease::backOut), rising);
    };
    // This must come before every(), which gets a copy of the lambda: the copy then knows the
    // corner. The other way round, the first timed look would bring the plate in a second time.
    stand();
    constexpr double looks_every = 0.2;
    plate.every(looks_every, stand);
}

engine::Node* raisePlate(const std::string& layout, const std::function<void(engine::Panel& plate)>& fill,
                         std::function<void()> read_more, double seconds) {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // Without the layer there is no plate, and callers get null.
    if (!layer) return nullptr;
    SoundManager::getInstance().playSound(SoundId::medal);
    engine::Panel& plate = engine::loadLayout(*layer, layout, below_windows::news);
    fill(plate);
    plate.arrange();
    // The card has its size only after fill and the first arrange. The plate takes that size over
    // and is arranged again, all before rise, which reckons with it.
    engine::Node& card = *plate.find("card");
    plate.setSize(card.size());
    plate.arrange();
    rise(plate);
    plate.setOpacityPassedOn(true);
    plate.setOpacity(0);
    auto& button = widget<engine::Button>(plate, "read_more");
    button.onClick([&plate, read_more = std::move(read_more)] {
        // Removing the plate may destroy this handler and what it captured, so a local copy is
        // what gets called.
        const auto leads_on = read_more;
        plate.remove();
        leads_on();
    });
    button.setTouchEnabled(false);
    plate.run(sequence(engine::wait(until_seen), engine::call([&plate, &card, &button] {
                           button.setTouchEnabled(true);
                           // Whoever reaches for something behind it has that free.
                           engine::onTap(card, [&plate] { plate.remove(); });
                       })));
    plate.run(engine::fadeIn(fade));
    widget<engine::Sprite>(plate, "light")
        .run(sequence(engine::wait(rises), engine::loop("achievement/cjtx", 1.0 / 24)));
    goAfter(plate, seconds);
    return &plate;
}

engine::Node* tellOfNew(const std::string& picture, std::string_view title, std::string_view words,
                        std::function<void()> read_more) {
    // raisePlate calls fill before it returns, so the lambda may hold the arguments by reference.
    return raisePlate(
        "ui/new_thing.layout",
        [&](engine::Panel& plate) {
            widget<engine::Sprite>(plate, "icon").setImage(picture);
            widget<engine::Label>(plate, "title").setText(std::string(title));
            auto& label = widget<engine::Label>(plate, "words");
            engine::Size box = label.box();
            // Without a box the words show their full width. If that fits the layout's box, they
            // stay without one.
            label.setBox({});
            label.setText(words);
            if (label.size().width <= box.width) return;
            // The plate has room for two lines, however long.
            constexpr float wider = 20;
            // Measured while the label is still one line high: at a height of 20 the limit is 50,
            // which lets two lines pass but not three. The box then widens by 20 until the words
            // keep within it.
            const float two_lines = 2.5f * label.size().height;
            for (label.setBox(box); label.size().height > two_lines; label.setBox(box)) box.width += wider;
        },
        std::move(read_more), shown_with_arrow);
}
