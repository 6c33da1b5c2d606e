/*
 * Fills a tile with a thing's picture, its cell and its number, and keeps these in proportion when
 * the tile grows. makeGoods creates one from the layout and hands it to showGoods; enlargeGoods
 * resizes one that exists. Both showGoods and enlargeGoods call fitIcon, which goes by the tile's
 * present width, so a tile can be filled again after it was enlarged. shortNumber writes the
 * amounts that don't fit the corner.
 */
#include "app/views/goods.h"

#include <algorithm>
#include <charconv>
#include <string_view>
#include <utility>

#include "app/config/grade.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"

using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// How wide an `item` of the kit is.
constexpr float usual_width = 76;

Panel& tileOf(engine::Node& goods) {
    // The cast isn't checked: in the layout, the parent of `icon` has to be a panel.
    return static_cast<Panel&>(*widget<Sprite>(goods, "icon").parent());
}

// Drawn at the size that its tile has.
void fitIcon(engine::Node& goods) {
    Panel& tile = tileOf(goods);
    auto& icon = widget<Sprite>(goods, "icon");
    if (!icon.image()) return;
    // Reads the label, so its text has to be set before this is called. In a tile 152 wide a
    // picture is drawn at twice its size, or at 1.44 times with a long number below, and moved up
    // by 22 to make room for that.
    const bool is_long = !widget<Label>(goods, "amount").text().empty();
    const float times = tile.size().width / usual_width, size = times * (is_long ? 0.72f : 1);
    const engine::Size drawn = icon.image()->size();
    icon.setRoom({drawn.width * size, drawn.height * size});
    tile.setSpot(icon, {.offset = {0, times * (is_long ? 11 : 3)}});
}

}  // namespace

std::string cellOf(int item) {
    const auto* const piece = GearRow::get(item);
    return piece ? gradeOf(piece->grade).cell : "kit/cell.png";
}

std::string wordsAboutGoods(int item, int text, int hospital_level) {
    // 0 stands for a thing that teaches nothing, whose text is used as it is.
    const int taught = bookExperience(item, hospital_level);
    return taught ? fillText(text, taught) : std::string(getlang(text));
}

engine::NodePtr makeGoods(int item, std::int64_t count) {
    auto goods = engine::makeFromLayout("kit.layout", "item");
    showGoods(*goods, item, count);
    return goods;
}

void showGoods(engine::Node& goods, int item, std::int64_t count) {
    auto& cell = widget<Sprite>(goods, "cell");
    // Taken before the image changes and set again afterwards, so that a cell keeps its size
    // whatever the new picture measures.
    const engine::Size size = cell.size();
    cell.setImage(cellOf(item));
    cell.setSize(size);
    widget<Sprite>(goods, "icon").setImage("img/" + iconOf(item));
    // A long number has the lower edge for itself, as all have of what comes by the hundred.
    constexpr std::int64_t fits_the_corner = 999;
    // 999 of something stands in the corner, 1000 along the lower edge; money and experience stand
    // there even when there are few. The other label is emptied, as the tile may have shown
    // something else before.
    const bool is_long = count > fits_the_corner || item == money_item || item == experience_item;
    widget<Label>(goods, "count").setText(count && !is_long ? std::to_string(count) : "");
    widget<Label>(goods, "amount").setText(is_long ? shortNumber(count) : "");
    fitIcon(goods);
    static_cast<Panel&>(goods).arrange();
}

void enlargeGoods(engine::Node& goods, float times) {
    using Edge = engine::Spot::Edge;
    Panel& tile = tileOf(goods);
    const engine::Size size{tile.size().width * times, tile.size().height * times};
    tile.setSize(size);
    widget<Sprite>(goods, "cell").setSize(size);
    fitIcon(goods);
    // Offsets go by the whole growth since the usual width, while the text below grows by `times`
    // from its present size. Doubling a usual tile twice gives 4 here and 2 there.
    const float all = size.width / usual_width;
    for (const auto& [name, spot] :
         {std::pair{"count", engine::Spot{Edge::high, Edge::low, {-6 * all, 4 * all}}},
          {"amount", engine::Spot{Edge::middle, Edge::low, {0, 9 * all}}}}) {
        auto& label = widget<Label>(goods, name);
        engine::TextStyle style = label.style();
        style.size *= times;
        style.outline *= times;
        label.setStyle(std::move(style));
        label.setWidestLine(size.width - 12 * all);
        tile.setSpot(label, spot);
    }
    tile.arrange();
}

std::string shortNumber(std::int64_t number, int decimals) {
    constexpr int a_billion = 606483, a_million = 606482;
    constexpr std::int64_t million = 1'000'000;
    if (number < million) return formatNumber(number);
    // The larger unit is tried first; a number too small for it goes on to the next.
    for (const auto& [sample, size] : {std::pair{a_billion, 1000 * million}, {a_million, million}}) {
        const std::string_view text = getlang(sample);
        const std::size_t unit = text.find_first_not_of("0123456789");
        std::int64_t units = 0;
        std::from_chars(text.data(), text.data() + std::min(unit, text.size()), units);
        // Counts tenths or hundredths of a unit. With a sample of 1M, 1250000 gives 12 tenths and
        // so 1.2M; with 100万 it gives 1250 tenths and so 125万. A sample that doesn't begin with a
        // number gives 0 and is passed over.
        const std::int64_t one = decimals > 1 ? 100 : 10,
                           parts = units > 0 ? number / (size / one / units) : 0;
        if (parts < one) continue;
        std::string amount = formatNumber(parts / one);
        // From 100 units on the fraction is left out.
        if (parts % one && parts < 100 * one) {
            // Adding `one` keeps the leading zero: 5 hundredths become 105 and then .05, while 50
            // become .50 and, without the last zero, .5.
            std::string fraction = std::to_string(one + parts % one).replace(0, 1, ".");
            fraction.erase(fraction.find_last_not_of('0') + 1);
            amount += asDecimal(std::move(fraction));
        }
        return amount + std::string(text.substr(unit));
    }
    // Reached when neither sample could be used; the number is then written in full.
    return formatNumber(number);
}
