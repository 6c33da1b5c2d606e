#include "app/views/goods.h"

#include "app/config/grade.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"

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
    widget<Sprite>(goods, "icon").setImage("img/" + iconOf(item));
    widget<engine::Label>(goods, "count").setText(count ? formatNumber(count) : "");
}
