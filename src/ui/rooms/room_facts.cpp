/*
 * Draws a room with what its level has brought, and works out its figures for a list. showRoom()
 * fits either a whole room view or, for two kinds, a single drawing into its place. figuresOf()
 * compares the rows of two levels by way of RoomAttributeTable, and addFigure() turns each result
 * into a line of a column.
 */
#include "ui/rooms/room_facts.h"

#include <algorithm>
#include <string>

#include "app/rooms/view/room_plan.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"

using engine::Label;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int seconds = 606231, points = 606232, experience_a_minute = 609140;

// The pointer to a member lets one loop read any column of a level's row. The label and the unit
// are ids of texts; a unit of 0 means a bare number.
struct RoomAttribute {
    int RoomLevelRow::*value;
    int label;
    const char* icon;
    int unit = 0;
};
// The figures come out in the order of this table.
constexpr RoomAttribute RoomAttributeTable[] = {
    {&RoomLevelRow::work_cd, 606103, "img/work_clock.png", seconds},
    {&RoomLevelRow::money, 606104, "img/build_item_cashimg.png"},
    {&RoomLevelRow::exp, 697878, "img/exp_3832.png"},
    {&RoomLevelRow::ability, 606106, "kit/icon_cross.png"},
    {&RoomLevelRow::mood_staff, 606109, "img/patient_mood_icon_img.png", points},
    {&RoomLevelRow::energy_staff, 606108, "img/employee_energy_img.png", points},
    {&RoomLevelRow::exp1, 609139, "study/ability_gain_icon.png", experience_a_minute},
    {&RoomLevelRow::patient_mood, 630713, "img/icu_mood.png"},
    {&RoomLevelRow::patient_die, 630712, "img/icu_neardeath.png"},
    {&RoomLevelRow::patient_warm, 630714, "img/icu_temp.png"},
    {&RoomLevelRow::patient_water, 630715, "img/icu_water.png"},
};

const std::string layout = "ui/ui/room_attribute.layout";

std::string withUnit(const RoomAttribute& attribute, int value) {
    return attribute.unit ? fillText(attribute.unit, formatNumber(value)) : formatNumber(value);
}

}  // namespace

std::string badgeOf(int level) {
    return "img/room_level_" + std::to_string(level) + ".png";
}

void showRoom(engine::Panel& place, const RoomLook& look, std::optional<int> level_before) {
    const auto& plans = RoomPlans::getInstance();
    const bool is_desk = isReception(look.type);
    // Without a level before, the level is compared with itself.
    const auto news = plans.news(is_desk, level_before.value_or(look.level), look.level);
    // So small a thing as a desk has a larger drawing.
    if (is_desk || look.type == rescuer_room) {
        auto& picture = place.add<Sprite>("img/room_" + std::to_string(look.type) + ".png");
        place.setSpot(picture, {.free = true});
        // The drawing gets what the margins leave: a place of 300 by 200 gives it 230 by 156.
        picture.setRoom({place.size().width - 70, place.size().height - 44});
        picture.setPosition({place.size().width / 2, place.size().height / 2});
        // This kind shows its drawing alone, without finery or news.
        if (look.type == rescuer_room) return;
        // The finery of the level goes on first and the news after it, each as a child of the
        // picture, so that they move and scale with it.
        for (const auto& pieces : {plans.finery(RoomFinery::on_desk, look.level), news}) {
            for (const auto& piece : pieces)
                picture.add<Sprite>("img/" + piece.name + ".png").setAnchor({0, 0});
        }
        return;
    }
    auto made = makeRoomView(look);
    if (!made) return;
    engine::Node& room = place.adopt(std::move(made));
    place.setSpot(room, {.free = true});
    // The size of the room does not count its walls, so their height is added before it is fitted.
    constexpr float walls = 84;
    const engine::Size space = place.size();
    const float high = room.size().height + walls;
    // The tighter direction decides. In a place of 424 by 324, a room of 500 by 216 is 300 high
    // with its walls: the width allows 0.8 and the height 1, so it gets 0.8. That makes it 240
    // high, and it starts at 42 from the bottom.
    const float scale = std::min((space.width - 24) / room.size().width, (space.height - 24) / high);
    room.setScale(scale);
    room.setPosition({space.width / 2, (space.height - high * scale) / 2});
    // The marks need a higher z than the parts of the room, or those would cover them.
    constexpr int over_all = 1000;
    auto& marks = room.add<RoomLayer>();
    marks.setZ(over_all);
    marks.show(news);
}

void addFigure(engine::Panel& column, const RoomFigure& figure, const char* pattern) {
    engine::Node& line = column.adopt(engine::makeFromLayout(layout, pattern));
    widget<Sprite>(line, "icon").setImage(figure.icon);
    widget<Label>(line, "label").setText(getlang(figure.label));
    widget<Label>(line, "value").setText(figure.now);
    // Without a next level both parts go. If the next level leaves the value as it is, `gain`
    // stays and only `change` goes.
    line.find("gain")->setVisible(!figure.next.empty());
    line.find("change")->setVisible(figure.change != 0);
    widget<Label>(line, "change").setText(figure.gain);
}

std::vector<RoomFigure> figuresOf(const RoomLevelRow& listed, const RoomLevelRow& now,
                                  const RoomLevelRow* next) {
    std::vector<RoomFigure> figures;
    for (const RoomAttribute& attribute : RoomAttributeTable) {
        // The level `listed` alone decides which figures appear. One that it has but `now` lacks
        // is therefore listed too, with 0 as its present value.
        if (listed.*attribute.value <= 0) continue;
        // From 40 now to 46 next, the change is 6, `next` says 46 and `gain` says +6, each with
        // its unit. Without a next level the change is 0 and `next` is empty, by which addFigure()
        // knows it.
        const int value = now.*attribute.value, change = next ? next->*attribute.value - value : 0;
        figures.push_back({.label = attribute.label,
                           .icon = attribute.icon,
                           .now = withUnit(attribute, value),
                           .next = next ? withUnit(attribute, value + change) : "",
                           .gain = (change > 0 ? "+" : "") + withUnit(attribute, change),
                           .change = change});
    }
    return figures;
}
