#include "app/views/rescue_show.h"

#include <algorithm>

#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/frames.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

namespace {

constexpr const char* name = "rescue";
constexpr int over_windows = 10000, its_words = 606304;
constexpr float darkness = 127.5f, above_middle = 100, below_middle = 20;
constexpr double frame_seconds = 1.0 / 12, fades = 0.3;

}  // namespace

void showRescue() {
    Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer || std::ranges::count(layer->children(), name, &Node::name)) return;
    const Size screen = stage().size();
    const Point middle{screen.width / 2, screen.height / 2};
    auto& show = layer->add<Node>();
    show.setName(name);
    show.setZ(over_windows);
    show.setOpacityPassedOn(true);

    auto& dark = show.add<ColorLayer>(Color{0, 0, 0, 255}, screen);
    dark.setOpacity(0);
    dark.run(fadeTo(fades, darkness));

    const Frames comes("savior_machine/deliver_play_a", "deliver_play_a"),
        beats("savior_machine/deliver_play_b", "deliver_play_b");
    auto& machine = show.add<Sprite>();
    machine.setImage(comes.at(0));
    machine.setPosition(middle + Point{0, above_middle});
    machine.setScale(0.2f);
    machine.setOpacity(0);
    machine.run(sequence(together(scaleTo(fades, 1).eased(Ease::backOut), fadeIn(fades)), wait(1),
                         animate(comes, frame_seconds), repeat(3, animate(beats, frame_seconds)),
                         call([&show] { show.run(sequence(fadeOut(fades), removeNode())); })));

    auto& words = show.add<Label>(std::string(getlang(its_words)),
                                  TextStyle{.size = 24, .color = {255, 255, 255, 255}, .outline = 2});
    words.setPosition(middle - Point{0, below_middle});
    words.setOpacity(0);
    words.run(fadeIn(1));
}
