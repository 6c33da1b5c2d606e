/*
 * Shows three kinds of short notice: a toast, a bubble or plate that answers a tap, and a banner.
 * begin() has to come first, because the add methods return without parent_, and its touch
 * listener notes the finger and the node below it for addAboveTap() and askOnTapped(). Each notice
 * is a layout loaded under parent_ and remembered by a handle, through which its successor, a
 * touch or cleanNow() can remove it early. Toasts are placed by keepClear(), which goes on looking
 * for controls they would hide, while banners wait until the hospital can be seen and then find
 * their own place.
 */
#include "app/views/toast_tips.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/views/attention.h"
#include "app/views/free_place.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/tap.h"

using namespace engine;

namespace {

constexpr int aboveTheWaitOverlay = 200;
// Room left of and right of the words in a bubble, how far above the finger its tip stands, and
// the height up to which a tapped node counts as a button.
constexpr float beside_words = 22, finger_room = 30, largest_button = 90;
constexpr Point outsideTheTop{0, 50};
// While it runs, a touch leaves the notice where it is.
constexpr int being_read = 1;

const char* picture(ToastTips::Banner kind) {
    using enum ToastTips::Banner;
    switch (kind) {
        case fire:
            return "specialpatient/specialnotion_fire.png";
        case napping:
            return "specialpatient/specialnotion_napping.png";
        case dung:
            return "specialpatient/specialnotion_shit.png";
        case death:
            return "specialpatient/specialnotion_death.png";
        case force:
            return "specialpatient/specialnotion_force.png";
        case inspector:
            return "specialpatient/specialnotion_inspector.png";
        case thief:
            return "specialpatient/specialnotion_thief.png";
        case earthquake:
            return "specialpatient/specialnotion_earthquake.png";
        case possessed:
            return "specialpatient/specialnotion_possessed.png";
        case curse:
            return "specialpatient/specialnotion_curse.png";
        case fart:
            return "specialpatient/specialnotion_fart.png";
        case rabbit:
            return "specialpatient/specialnotion_bunny.png";
        case blood:
            break;
    }
    // Blood ends here, and so would a number that has no case, so there is a picture for whatever
    // comes in.
    return "specialpatient/specialnotion_blood.png";
}

// In seconds, for whoever reads it for the first time: letters are as wide as they take long.
double timeToRead(std::string_view text, const TextStyle& style) {
    // Words that are 480 points wide on a single line take 3 seconds. The label is made only to be
    // measured.
    constexpr float points_a_second = 160;
    return static_cast<double>(make<Label>(std::string(text), style)->size().width / points_a_second);
}

// In a box no wider than the words are, and with another line where they are longer than it.
void writeNarrowly(Label& label, std::string_view text) {
    // The width has to be read before the box is cleared for measuring. With a box of 300, words
    // of 200 stay without a box, and words of 450 get one of 300 and break into lines.
    const float widest = label.box().width;
    label.setBox({});
    label.setText(text);
    if (label.size().width > widest) label.setBox({widest, 0});
}

// The outermost panel around it: a window, or the buttons around something on the map.
Node* windowOf(Node* node) {
    Node* window = nullptr;
    for (; node; node = node->parent()) {
        // Climbing on after a match lets a panel further out replace one further in. Without any
        // panel the result is null.
        if (dynamic_cast<Panel*>(node)) window = node;
    }
    return window;
}

// The window is held by a handle because it may be gone before the words are; a reference would
// then dangle. For a node outside any panel nothing is tied, and the words go by other means.
void goWithWindowOf(Node* tapped, Node& words) {
    Node* const window = windowOf(tapped);
    if (!window) return;
    words.everyFrame([&words, window = Handle<>(*window)](double) {
        if (!window || !window->shown()) words.remove();
    });
}

}  // namespace

void ToastTips::begin(Node& parent) {
    // Kept in a handle, so after the parent has gone the add methods show nothing.
    parent_ = parent;
    touches_ = stage().touchBegan.listen([this](const Touch& touch) {
        if (bubble_) bubble_->remove();
        // addItem() runs a bare wait of 2 seconds under this tag. A touch within that time spares
        // the toast, a later one takes it away.
        if (toast_ && !toast_->running(being_read)) toast_->remove();
        finger_ = touch.position;
        Node* const node = stage().touchable(touch.position);
        // Emptied when the finger hits nothing, or else a later question would stand at the node
        // of an earlier tap.
        touched_ = node ? Handle<>(*node) : Handle<>();
    });
}

void ToastTips::keepBelow(Node& board) {
    board_ = board;
}

float ToastTips::ceiling() const {
    const float top = stage().size().height;
    // On a screen 640 high, a board whose lower edge is at 560 gives 560. A board that has slid
    // out above the screen doesn't raise the limit beyond 640.
    return board_ && board_->shown() ? std::min(board_->toScreen({}).y, top) : top;
}

Point ToastTips::middle() const {
    const Size screen = stage().size();
    // With a screen 1000 wide and a sheet that ends at 300, the middle is at 650. A sheet that has
    // slid out to the left ends below zero and counts as zero.
    const float left =
        sheet_ && sheet_->shown() ? std::max(0.f, sheet_->toScreen({sheet_->size().width, 0}).x) : 0;
    return {(left + screen.width) / 2, screen.height / 2};
}

void ToastTips::keepClear(Node& plate, Size size, Point wished) {
    const Point to_middle{size.width / 2, size.height / 2};
    // What was on the screen last time, and the corner chosen then, live in the closure from one
    // look to the next. An empty corner means that no place has been chosen yet.
    auto stand = [this, &plate, size, to_middle, wished, known = std::vector<Matter>(),
                  corner = std::optional<Point>()]() mutable {
        std::vector<Matter> matters = controlsOnScreen(&plate);
        if (buttons_ && buttons_->shown()) addControls(*buttons_, matters);
        // Nothing has changed since the last look, so the place is still as good as it was.
        if (corner && matters == known) return;
        known = std::move(matters);
        // It moves for what one taps only.
        const auto isHidden = [&](const Matter& matter) {
            return matter.weight > 1 &&
                   overlap(matter.place, {corner->x, corner->y, size.width, size.height});
        };
        // The corner is tested first, since isHidden reads it. Things of weight 1 or less don't
        // make the plate move, but they count when a new place is chosen.
        if (corner && std::ranges::none_of(known, isHidden)) return;
        Rect room = roomOverMap();
        room.height = std::min(room.height, ceiling() - room.y);
        const float aside = sheet_ && sheet_->shown() ? sheet_->toScreen({sheet_->size().width, 0}).x : 0;
        if (aside > room.x) {
            // The width must shrink before x moves, as it is worked out from the old x: a room
            // from 0 to 1000 beside a sheet ending at 300 becomes x 300 and width 700.
            room.width -= aside - room.x;
            room.x = aside;
        }
        // Places are sought by the lower left corner, while the plate is positioned by its middle;
        // hence half the size is taken off here and put back below.
        corner = leastHiding(wished - to_middle, size, {room}, known);
        plate.setPosition(*corner + to_middle);
    };
    // The first look happens before the closure is moved away, so the plate has its place at once
    // and the timer's copy already knows the corner.
    stand();
    constexpr double looks_every = 0.1;
    plate.every(looks_every, std::move(stand));
}

void ToastTips::addItem(std::string_view text, std::optional<Point> position) {
    // Tested before the old toast is touched: an empty text leaves that one standing.
    if (text.empty() || !parent_) return;
    if (toast_) toast_->remove();
    Panel& plate = loadLayout(*parent_, "ui/toast.layout", aboveTheWaitOverlay);
    toast_ = plate;
    auto& label = widget<Label>(plate, "words");
    writeNarrowly(label, text);
    // The size depends on the words just written, so this comes before keepClear() is given it.
    plate.arrange();
    keepClear(plate, plate.size(), position.value_or(middle()));
    plate.setOpacityPassedOn(true);

    plate.setScale(0.5f);
    // A long one stays until it is read, unless the player has done with it.
    constexpr double at_least = 2;
    plate.run(wait(at_least), being_read);
    // Runs beside the tagged wait above. Words 480 wide rest for 3 seconds and the toast is gone
    // after 3.45; words 100 wide would need 0.6 and rest for the least time, 2 seconds.
    plate.run(sequence(scaleTo(0.15, 1), wait(std::max(at_least, timeToRead(text, label.style()))),
                       fadeOut(0.3), removeNode()));
}

void ToastTips::addAboveTap(std::string_view text) {
    if (text.empty() || !parent_) return;
    cleanNow();
    Panel& bubble = loadLayout(*parent_, "ui/tap_again.layout", aboveTheWaitOverlay);
    auto& words = widget<Label>(bubble, "words");
    words.setText(std::string(text));
    // Words 100 wide make a bubble of 144. The height stays as the layout has it.
    bubble.setSize({words.size().width + 2 * beside_words, bubble.size().height});
    bubble.arrange();
    bubble_ = bubble;

    // Above a button; something larger would put it too far from the finger.
    Point tip = finger_ + Point{0, finger_room};
    // For a small enough node the tip is the middle of its upper edge, wherever on it the finger
    // was.
    if (touched_ && touched_->size().height <= largest_button)
        tip = touched_->toScreen({touched_->size().width / 2, touched_->size().height});
    const Size screen = stage().size(), half{bubble.size().width / 2, bubble.size().height / 2};
    // Near an edge the bubble shifts and shows another tail. At half width 72 and tip 40, the
    // middle goes to 40 + 46 = 86, so the bubble begins at 14 and its tail, 26 further on, is at
    // 40 again.
    const bool to_the_right = tip.x < half.width;
    const bool to_the_left = tip.x > screen.width - half.width;
    bubble.find("in_the_middle")->setVisible(!to_the_right && !to_the_left);
    bubble.find("to_the_right")->setVisible(to_the_right);
    bubble.find("to_the_left")->setVisible(to_the_left);
    constexpr float tail = 26;  // from the end of the bubble
    const float aside = half.width - tail;
    const float x = to_the_right ? tip.x + aside : to_the_left ? tip.x - aside : tip.x;
    // A tip closer to the edge than the tail can reach is cut off here, so that the bubble stays
    // on the screen. At the top it is pushed down in the same way.
    bubble.setPosition({std::clamp(x, half.width, screen.width - half.width),
                        std::min(tip.y + half.height, screen.height - half.height)});
    goWithWindowOf(touched_.get(), bubble);
    bubble.setOpacityPassedOn(true);
    bubble.setScale(0.5f);
    bubble.run(scaleTo(0.15, 1));
}

void ToastTips::askOnTapped(std::string_view text) {
    constexpr float narrowest = 120, beside = 12;
    auto* const button = dynamic_cast<Button*>(touched_.get());
    // A tap on something else, on a narrow button or on a node that has gone since is answered
    // with a bubble instead.
    if (!button || button->size().width < narrowest || !parent_) return addAboveTap(text);
    cleanNow();
    Panel& plate = loadLayout(*parent_, "ui/sure.layout", aboveTheWaitOverlay);
    bubble_ = plate;
    plate.setSize(button->size());
    auto& words = widget<Label>(plate, "words");
    words.setWidestLine(plate.size().width - 2 * beside);
    words.setText(text);
    plate.arrange();
    // Keeps the plate on the button while that moves or is scaled. For a button 200 wide shown at
    // half size, the middle is 50 from the right edge on the screen, and 50 * 2 / 200 gives the
    // scale 0.5. Once the button has gone, the plate stays as it was last.
    const auto lie = [&plate, button = Handle<>(*button)](double) {
        if (!button) return;
        const Size size = button->size();
        const Point middle = button->toScreen({size.width / 2, size.height / 2});
        plate.setScale((button->toScreen({size.width, size.height / 2}).x - middle.x) * 2 / size.width);
        plate.setPosition(middle);
    };
    // Laid in place now, not only with the next frame.
    lie(0);
    plate.everyFrame(lie);
    goWithWindowOf(button, plate);
    plate.setOpacityPassedOn(true);
    plate.setOpacity(0);
    plate.run(fadeIn(0.1));
}

void ToastTips::cleanNow() {
    // Either may be empty. The banner isn't among them, as it isn't an answer to a tap.
    for (Node* const notice : {toast_.get(), bubble_.get()}) {
        if (notice) notice->remove();
    }
}

void ToastTips::addBanner(std::string_view text, Banner kind, std::function<void()> lead) {
    if (text.empty() || !parent_) return;
    if (banner_) banner_->remove();
    Panel& plate = loadLayout(*parent_, "ui/banner.layout", aboveTheWaitOverlay);
    plate.setOpacityPassedOn(true);
    // It is about the own hospital, and leads to a place there.
    plate.own(app().hospital_changed.listen([&plate] { plate.remove(); }));
    banner_ = plate;
    widget<Sprite>(plate, "icon").setImage(picture(kind));
    plate.find("glass")->setVisible(lead != nullptr);
    writeNarrowly(widget<Label>(plate, "words"), text);
    plate.arrange();
    const Size screen = stage().size(), size = plate.size();
    const Point start = Point{screen.width / 2, screen.height} + outsideTheTop;
    plate.setPosition(start);
    if (lead) {
        // The button covers the whole plate, so a tap anywhere on it leads there.
        auto& reach = plate.add<Button>();
        reach.setSize(size);
        reach.setPosition({size.width / 2, size.height / 2});
        reach.onClick(std::move(lead));
    } else {
        // Whoever has read it taps it away, and not what lies behind.
        onTap(plate, [&plate] { plate.remove(); });
    }

    // It waits outside while a window is open, and doesn't lie over one that opens later, where a tap isn't
    // for it. After a while it is no news any more.
    plate.everyFrame([this, &plate, start, waited = 0.0, told = false](double seconds) mutable {
        // The closure has two phases. Until told, it adds up the seconds and gives up after more
        // than 20; from then on it only shows or hides the plate, while the sequence started below
        // brings it to its end.
        constexpr double stays_news = 20;
        auto& attention = Attention::getInstance();
        if (told) return plate.setVisible(attention.seesHospital());
        told = attention.seesHospital();
        if (!told) {
            if ((waited += seconds) > stays_news) plate.remove();
            return;
        }
        attention.interrupt(plate);
        // It has arrived after 0.28 s and rests; then it leaves upwards while it fades.
        const Size screen = stage().size(), size = plate.size();
        // The size is read anew, as the screen may have changed during the wait. The first choice
        // is centred, with its upper edge a gap below the ceiling: a plate 400 wide on a screen of
        // 1000 begins at 300.
        const Point to_middle{size.width / 2, size.height / 2},
            upper_edge{(screen.width - size.width) / 2, ceiling() - beside_others - size.height};
        // Between the numbers there, or else right below them.
        const Point place =
            to_middle + freePlace(upper_edge, size,
                                  {beside_others, beside_others, screen.width - 2 * beside_others,
                                   ceiling() - 2 * beside_others},
                                  takenOverMap(&plate));
        // Straight down, and back up: beside it, coins fly to where they are counted.
        const Point outside{place.x, start.y};
        plate.setPosition(outside);
        // 0.28 seconds in, 3.22 at rest and 0.5 out make 4 seconds. The fade is over before the
        // movement, and the node goes after both.
        plate.run(sequence(moveTo(0.28, place).eased(Ease::backOut), wait(1.22 + 2),
                           together(fadeOut(0.3), moveTo(0.5, outside + outsideTheTop)), removeNode()));
    });
}

void toast(int text) {
    toast(getlang(text));
}

void toast(std::string_view text) {
    ToastTips::getInstance().addItem(text);
}
