/*
 * Shows the pictures a player can send, and draws a sent one in a chat line. Choosing a category
 * rebuilds the pages from the EmojiRow table, and a tap on a cell takes the popup away and hands
 * the picture's id to the callback given at construction. showEmoji works apart from the popup: it
 * finds the row for an id, puts its picture in the given place and, if the movements table knows
 * its file name, lets it move without end.
 */
#include "ui/chat/emoji_pages.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "data/lang.h"
#include "data/words.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/chat/beside_chat.h"
#include "ui/windows/popup.h"

using engine::Action;
using engine::Button;
using engine::Label;
using engine::PageView;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// By their category in the table.
constexpr int stickers = 2, kinds = 2;
constexpr int columns = 7;
// Two full rows of the seven columns.
constexpr std::size_t on_a_page = 14;

// --- How they move: one way each, again and again.

Action wave() {
    // Each of these sequences is repeated forever, so any shift or scaling has to cancel out
    // within one round, or the picture would wander off or change size. Turning to fixed angles,
    // as here, can't add up.
    return sequence(engine::rotateTo(0.16, -16), engine::rotateTo(0.16, 16), engine::rotateTo(0.16, -16),
                    engine::rotateTo(0.16, 16), engine::rotateTo(0.12, 0), engine::wait(0.7));
}
Action beat() {
    // Growing by 1.18 and then by 1 / 1.18 leads back to the first size.
    return sequence(engine::scaleBy(0.18, 1.18f), engine::scaleBy(0.18, 1 / 1.18f), engine::wait(0.5));
}
Action hop() {
    return sequence(engine::moveBy(0.18, {0, 14}).eased(engine::Ease::out),
                    engine::moveBy(0.18, {0, -14}).eased(engine::Ease::in), engine::wait(0.12));
}
Action run() {
    const auto step = [](float way) {
        return sequence(engine::moveBy(0.12, {way, 7}), engine::moveBy(0.12, {way, -7}));
    };
    // Each step covers its way twice, once going up and once coming down: three of -8 lead 48 to
    // the left, two of 12 lead 48 back.
    return sequence(step(-8), step(-8), step(-8), engine::wait(0.4), step(12), step(12));
}
Action shake() {
    return sequence(engine::moveBy(0.07, {-7, 0}), engine::moveBy(0.14, {14, 0}),
                    engine::moveBy(0.14, {-14, 0}), engine::moveBy(0.07, {7, 0}), engine::wait(0.5));
}
Action sway() {
    return sequence(engine::rotateTo(0.9, -10).eased(engine::Ease::sineInOut),
                    engine::rotateTo(0.9, 10).eased(engine::Ease::sineInOut));
}
Action spin() {
    return sequence(engine::rotateBy(0.9, 360).eased(engine::Ease::inOut), engine::wait(0.6));
}
Action flyOff() {
    // It leaves to the upper right, jumps unseen by (-92, -60) to the opposite side and flies in
    // again: 46 - 92 + 46 and 30 - 60 + 30 are both 0.
    return sequence(engine::moveBy(0.7, {46, 30}).eased(engine::Ease::in), engine::fadeOut(0.15),
                    engine::moveBy(0, {-92, -60}), engine::fadeIn(0.15),
                    engine::moveBy(0.7, {46, 30}).eased(engine::Ease::out), engine::wait(0.5));
}

struct Movement {
    std::string_view picture;
    // A function rather than a finished action, so that every picture shown gets one of its own.
    Action (*moves)();
};
constexpr Movement movements[] = {
    {"go.png", run},      {"hi.png", wave},        {"hmmm.png", sway},     {"busy.png", shake},
    {"hide.png", beat},   {"no.png", shake},       {"trust.png", wave},    {"confused.png", spin},
    {"angry.png", shake}, {"claphands.png", beat}, {"laugh.png", hop},     {"rich.png", beat},
    {"sleepy.png", sway}, {"surprised.png", hop},  {"good.png", hop},      {"loveyou.png", beat},
    {"yes.png", beat},    {"cool.png", sway},      {"byebye.png", flyOff}, {"ok.png", wave},
    {"yeah.png", wave},
};

}  // namespace

EmojiPages::EmojiPages(Panel& chat, std::function<void(int)> picked)
    : box_(showBesideChat(chat, "pictures", {.vertical = engine::Spot::Edge::low})),
      picked_(std::move(picked)),
      kinds_(box_, "kind", kinds, [this](int category) { show(category); }) {
    // Captures the box and not the object, because the box owns the listener that calls it after
    // each change of the screen's size.
    const auto fit_screen = [&box = box_] {
        auto& paper = widget<Panel>(box, "paper");
        paper.setSize({widthAlongEdge(), paper.size().height});
        box.setScale(scaleAlongEdge());
        box.arrange();
    };
    fit_screen();
    box_.own(engine::engine().resized.listen(fit_screen));
    addDots(box_, widget<PageView>(box_, "pages"));
    show(stickers);
    // Comes last, when the first pages are in and the box has been arranged. The cast throws if
    // the parent isn't a Panel.
    dynamic_cast<Panel&>(*box_.parent()).arrange();
}

void EmojiPages::show(int category) {
    kinds_.show(category);
    auto& pages = widget<PageView>(box_, "pages");
    pages.content().removeChildren();
    std::vector<const EmojiRow*> all;
    for (const EmojiRow& emoji : EmojiRow::all()) {
        if (emoji.category == category) all.push_back(&emoji);
    }
    // The last page takes what is left: 21 pictures make pages of 14 and 7, and 40 make 14, 14 and
    // 12. The span only borrows from the vector, so addPage must be done with it before this
    // method returns.
    for (std::size_t first = 0; first < all.size(); first += on_a_page)
        addPage(std::span(all).subspan(first, std::min(on_a_page, all.size() - first)));
    pages.showPage(0, 0);
    box_.arrange();
}

void EmojiPages::addPage(std::span<const EmojiRow* const> emoji) {
    auto page = engine::make<Panel>();
    auto& grid =
        page->add<Panel>(Panel::Arrangement{.kind = Panel::Kind::grid, .gap = 4, .columns = columns});
    for (const EmojiRow* const one : emoji) {
        auto cell = engine::makeFromLayout("ui/ui/layer_chat.layout", "emoji");
        widget<Sprite>(*cell, "picture").setImage("emoji/" + std::string(one->png_name));
        // A row with 0 for its name gets an empty label instead of a lookup.
        widget<Label>(*cell, "name").setText(one->emoji_name ? getlang(one->emoji_name) : "");
        dynamic_cast<Button&>(*cell).onClick([this, id = one->id] {
            box_.parent()->remove();
            picked_(id);
        });
        grid.adopt(std::move(cell));
    }
    widget<PageView>(box_, "pages").addPage(std::move(page));
}

// An id that the table doesn't know leaves the place empty. Stickers are drawn from gif_name, the
// others from png_name, but movements are looked up by png_name for both.
void showEmoji(Panel& place, int emoji) {
    const auto* const row = EmojiRow::get(emoji);
    if (!row) return;
    const bool is_sticker = row->category == stickers;
    auto& picture = place.add<Sprite>("emoji/" + std::string(is_sticker ? row->gif_name : row->png_name));
    picture.setRoom(place.size());
    // It moves, wherever its line is put meanwhile.
    place.setSpot(picture, {.free = true});
    picture.setPosition({place.size().width / 2, place.size().height / 2});
    const auto found = std::ranges::find(movements, row->png_name, &Movement::picture);
    if (found != std::end(movements)) picture.run(repeatForever(found->moves()));
}
