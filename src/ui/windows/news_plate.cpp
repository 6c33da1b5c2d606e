#include "ui/windows/news_plate.h"

#include <optional>
#include <utility>

#include "app/placing/free_place.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"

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
    auto stand = [&plate, corner = std::optional<engine::Point>()]() mutable {
        constexpr int rising = 1;
        const float scale = plate.scaleX();
        const engine::Size size{plate.size().width * scale, plate.size().height * scale};
        const engine::Point middle{size.width * plate.anchor().x, size.height * plate.anchor().y};
        const engine::Point usual{(engine::stage().size().width - size.width) / 2, beside_others};
        const engine::Point free =
            freePlace(corner.value_or(usual), size, roomOverMap(), takenOverMap(&plate));
        if (corner == free) return;
        if (!corner) plate.setPosition({free.x + middle.x, middle.y - size.height});
        corner = free;
        plate.run(engine::moveTo(rises, free + middle).eased(engine::Ease::backOut), rising);
    };
    stand();
    constexpr double looks_every = 0.2;
    plate.every(looks_every, stand);
}

engine::Node* raisePlate(const std::string& layout, const std::function<void(engine::Panel& plate)>& fill,
                         std::function<void()> read_more, double seconds) {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return nullptr;
    SoundManager::getInstance().playSound(SoundId::medal);
    engine::Panel& plate = engine::loadLayout(*layer, layout, below_windows::news);
    fill(plate);
    plate.arrange();
    rise(plate);
    plate.setOpacityPassedOn(true);
    plate.setOpacity(0);
    const auto open = [&plate, read_more = std::move(read_more)] {
        const auto leads_on = read_more;
        plate.remove();
        leads_on();
    };
    auto& button = widget<engine::Button>(plate, "read_more");
    button.onClick(open);
    button.setTouchEnabled(false);
    plate.run(sequence(engine::wait(until_seen), engine::call([&button] { button.setTouchEnabled(true); })));
    plate.run(engine::fadeIn(fade));
    engine::spriteFrames().load("achievement/cjtx.plist");
    widget<engine::Sprite>(plate, "light")
        .run(sequence(engine::wait(rises), repeatForever(animate(engine::framesOf("cjtx_%04d", 1.0 / 24)))));
    goAfter(plate, seconds);
    return &plate;
}

engine::Node* tellOfNew(const std::string& picture, std::string_view title, std::string_view words,
                        std::function<void()> read_more) {
    return raisePlate(
        "ui/new_thing.layout",
        [&](engine::Panel& plate) {
            widget<engine::Sprite>(plate, "icon").setImage(picture);
            widget<engine::Label>(plate, "title").setText(std::string(title));
            auto& label = widget<engine::Label>(plate, "words");
            const engine::Size two_lines = label.box();
            label.setBox({});
            label.setText(words);
            if (label.size().width > two_lines.width) label.setBox(two_lines);
        },
        std::move(read_more), shown_with_arrow);
}
