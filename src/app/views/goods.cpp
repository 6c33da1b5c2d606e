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

using engine::Sprite;
using engine::widget;

std::string cellOf(int item) {
    const auto* const piece = GearRow::get(item);
    return piece ? gradeOf(piece->grade).cell : "kit/cell.png";
}

std::string wordsAboutGoods(int item, int text, int hospital_level) {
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
    const engine::Size size = cell.size();
    cell.setImage(cellOf(item));
    cell.setSize(size);
    auto& icon = widget<Sprite>(goods, "icon");
    icon.setImage("img/" + iconOf(item));
    // A long number has the lower edge for itself, as all have of what comes by the hundred.
    constexpr std::int64_t fits_the_corner = 999;
    const bool is_long = count > fits_the_corner || item == money_item || item == experience_item;
    widget<engine::Label>(goods, "count").setText(count && !is_long ? std::to_string(count) : "");
    widget<engine::Label>(goods, "amount").setText(is_long ? shortNumber(count) : "");
    icon.setScale(is_long ? 0.72f : 1);
    auto& panel = dynamic_cast<engine::Panel&>(goods);
    panel.setSpot(icon, {.offset = {0, is_long ? 11.f : 3.f}});
    panel.arrange();
}

std::string shortNumber(std::int64_t number) {
    constexpr int a_billion = 606483, a_million = 606482;
    constexpr std::int64_t million = 1'000'000;
    if (number < million) return formatNumber(number);
    for (const auto& [sample, size] : {std::pair{a_billion, 1000 * million}, {a_million, million}}) {
        const std::string_view text = getlang(sample);
        const std::size_t unit = text.find_first_not_of("0123456789");
        std::int64_t units = 0;
        std::from_chars(text.data(), text.data() + std::min(unit, text.size()), units);
        const std::int64_t tenths = units > 0 ? number / (size / 10 / units) : 0;
        if (tenths < 10) continue;
        std::string amount = formatNumber(tenths / 10);
        if (tenths % 10 && tenths < 1000) amount += asDecimal("." + std::to_string(tenths % 10));
        return amount + std::string(text.substr(unit));
    }
    return formatNumber(number);
}
