/*
 * Holds the table of buildings and boards that lead to features, and makes a tappable sprite of a
 * row. A touch on the building or on a sign over it may first play a short pulse, then goes to one
 * place that turns it down during editing, reports the function as found and picks the answer: the
 * sign's own, the player's or the visitor's. Features replace the latter two at run time. A sprite
 * keeps a reference to its row, so the row has to outlive it.
 */
#include "app/map/entry_building.h"

#include <algorithm>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/map/cutout.h"
#include "app/map/daylight.h"
#include "app/map/heights.h"
#include "app/map/objects_loader.h"
#include "app/views/books_page.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/layout.h"
#include "net/events.h"

namespace {

constexpr int busy_editing = 630507;
// Growing and shrinking take this long each, so a building that pulses answers 0.2 seconds after
// the tap.
constexpr double pulse_seconds = 0.1;
// A second tap during the first one begins anew.
constexpr int pulsing = 1;

// The board beside the way in stands before all that is set up along the front of the hospital. Who comes in
// passes close before it.
constexpr int beside_the_way_in = 4360;

void openControls() {
    openWindow(DialogId::hospital_books, BooksPage::control);
}

using Seen = EntryType::Seen;
// A row with a text for too early also needs its function, since the level to reach is looked up
// by it. A row with a pulse of 1 answers without delay, and one that leaves the pulse out grows by
// a tenth.
constexpr EntryType types[] = {
    // --- In front of the hospital
    {.group = "quest_board",
     .picture = "images/quest_board.png",
     .shadow = "shadow/quest_board.png",
     .z = beside_the_way_in,
     .dialog = DialogId::daily_quests,
     .too_early = 601150,
     .seen = Seen::from_its_level,
     .function = NewFunction::daily_quests},
    {.group = "closeboard",
     .picture = "img/closed_board.png",
     .anchor = {0.75f, 0.5f},
     .shadow = "shadow/closeboard.png",
     .pulse = 1,
     .while_editing = true,
     .seen = Seen::by_feature,
     .open = openControls},
    {.group = "mainquest",
     .picture = "img/goals_inactivated.png",
     .anchor = {1, 0},
     .dialog = DialogId::goal,
     .too_early = 603270,
     .function = NewFunction::goals},
    {.group = "statusboard",
     .picture = "status_board/scene_statusboard.png",
     .anchor = {1, 0},
     .pulse = 1,
     .dialog = DialogId::status_board},
    {.group = "namestone",
     .picture = "img/hospital_card.png",
     .anchor = {0, 1},
     .z = on_the_road::name,
     .pulse = 1,
     .dialog = DialogId::hospital_name},
    {.group = "patient_quantity",
     .picture = "limit/patients_quantity_normal.png",
     .anchor = {0.5f, 0},
     .dialog = DialogId::patient_limit},
    {.group = "mailbox",
     .picture = "mailbox/mailbox_empty.png",
     .anchor = {0, 0.5f},
     .z = on_the_road::mailbox,
     .pulse = 1.02f,
     .while_editing = true,
     .dialog = DialogId::mail,
     .visitors_dialog = DialogId::mail},

    // --- Between the lands
    {.group = "research",
     .name = 609007,
     .picture = "images/research_building.png",
     .tapped = {0, 0.19f, 1, 0.58f},
     .dialog = DialogId::research,
     .visitors_dialog = DialogId::visited_research,
     .function = NewFunction::research},
    {.group = "ranking",
     .name = 609011,
     .picture = "img/ranking.png",
     .dialog = DialogId::rankings,
     .visitors_dialog = DialogId::rankings},
    {.group = "gb_house",
     .name = 609012,
     .picture = "img/lucky_slots.png",
     .dialog = DialogId::lucky_wheel,
     .too_early = 603269,
     .function = NewFunction::lucky_wheel},
    {.group = "DonatedCase",
     .name = 603302,
     .picture = "donateandexp/donationbox_model_1.png",
     .dialog = DialogId::donation_box,
     .function = NewFunction::donation_box},
    {.group = "ExpCabinet",
     .name = 603307,
     .picture = "donateandexp/archives_main.png",
     .dialog = DialogId::experience_cabinet,
     .function = NewFunction::experience_cabinet},
    {.group = "helicopter",
     .name = 609015,
     .picture = "images/plane/helicopter_normal.png",
     .anchor = {0.5f, 0},
     .seen = Seen::from_its_level,
     .function = NewFunction::stages},
    {.group = "expchange",
     .name = 630462,
     .picture = "expchange/expchange_scene.png",
     .pulse = 1.02f,
     .dialog = DialogId::trade_experience,
     .too_early = 630467,
     .function = NewFunction::experience_exchange},

    // --- Around the hospital
    {.group = "monthcard",
     .picture = "card/gift_box_finish.png",
     .anchor = {0.5f, 0},
     .shadow = "shadow/monthcard.png",
     .dialog = DialogId::offers,
     .seen = Seen::by_feature},
    {.group = "eliteshop",
     .name = 609017,
     .picture = "img/eliteshop_scene.png",
     .shadow = "shadow/eliteshop.png",
     .dialog = DialogId::officer,
     .seen = Seen::from_its_level,
     .function = NewFunction::officers},
    {.group = "expansionshop",
     .name = 609018,
     .picture = "expansion_store/expansionshop.png",
     .anchor = {0.5f, 0.3f},
     .pulse = 1.02f,
     .dialog = DialogId::expansions},
    {.group = "union_building",
     .name = 609440,
     .picture = "task/union_building.png",
     .z = 6,
     .tapped = {0.2f, 0.2f, 0.6f, 0.6f},
     .pulse = 1.02f,
     .dialog = DialogId::unions,
     .too_early = 609419,
     .function = NewFunction::unions},
    {.group = "task_building",
     .name = 609372,
     .picture = "task/task_building.png",
     .z = 1,
     .pulse = 1.02f,
     .dialog = DialogId::union_quests,
     .function = NewFunction::union_race},
    {.group = "christmas",
     .name = 601549,
     .picture = "summer/2022_summer_entry.png",
     .anchor = {0.5f, 0.4f},
     .pulse = 1.02f,
     .dialog = DialogId::summer,
     .seen = Seen::by_feature},
    {.group = "jjc_spawn",
     .name = 609820,
     .picture = "jjc/jjcrukou_start.png",
     .door = "jjc/jjcrukou_start_door.png",
     .door_place = {0, -30},
     .z = 4,
     .tapped = {0.2f, 0.2f, 0.6f, 0.6f},
     .pulse = 1.02f,
     .dialog = DialogId::tournament,
     .too_early = 630093,
     .function = NewFunction::tournament},
    {.group = "dailylogin",
     .name = 630220,
     .picture = "dailylogin/dailylogin_entrance.png",
     .anchor = {0.5f, 0.2f},
     .pulse = 1.02f,
     .dialog = DialogId::daily_login},
    {.group = "building",
     .name = 630490,
     .picture = "bulding/building_room.png",
     .z = over_map::parked,
     .pulse = 1,
     .open = openEditor},
    {.group = "parkinglot",
     .name = 631268,
     .picture = "vehicles/parkinglot_entry.png",
     .pulse = 1.02f,
     .dialog = DialogId::car_park},
    {.group = "superpass",
     .name = 681103,
     .picture = "superpass/super_entry.png",
     .shadow = "shadow/superpass.png",
     .pulse = 1.02f,
     .dialog = DialogId::season_pass,
     .seen = Seen::from_its_level,
     .function = NewFunction::season_pass},
    {.group = "sushe_point",
     .name = 631944,
     .picture = "rest_space/restspace_lock.png",
     .offset = {-30, 100},
     .pulse = 1.01f,
     .dialog = DialogId::dormitory},
};

void open(const EntryType& type, int dialog) {
    // Without such a text the level isn't asked at all, and the window opens whatever it is.
    if (type.too_early && HospitalInfo::getInstance().getLevel() < levelOf(type.function))
        return toast(type.too_early);
    // What a row opens by itself goes before its window, whose number then doesn't matter.
    if (type.open) return type.open();
    openWindow(dialog);
}

}  // namespace

// The rows live as long as the program, so buildings may hold references to them.
std::span<const EntryType> entryTypes() {
    return types;
}

bool isOpenHere(const EntryType& type) {
    return type.group != "gb_house" || app().channel != "china";
}

// Both answers capture the row by reference and read it when they are called. The picture has to
// come first, as shadow, door and windows are placed by the size that it gives.
EntryBuilding::EntryBuilding(const EntryType& type)
    : type_(type), open_([&type] { open(type, type.dialog); }) {
    setImage(std::string(type.picture));
    // When the scene changes, the same name is looked up again, which may give another picture.
    scenes_ = ObjectsLoader::getInstance().scene_changed.listen([this] { setImage(picture_); });
    // Without a window for visitors this answer stays empty, and a tap in another player's
    // hospital opens nothing until a feature sets one.
    if (type.visitors_dialog) visitors_open_ = [&type] { open(type, type.visitors_dialog); };
    setName(std::string(type.group));
    setAnchor(type.anchor);
    // What depends on a feature starts hidden, and the feature has to show it. What is seen from
    // its level starts visible here like the rest.
    setVisible(type.seen != Seen::by_feature);
    if (!type.shadow.empty()) {
        auto& shadow = add<Sprite>(std::string(type.shadow));
        shadow.setPosition({size().width / 2, size().height / 2});
        // Below the picture of the building, whose child it is.
        shadow.setZ(-1);
    }
    if (!type.door.empty()) {
        auto& door = add<Sprite>(std::string(type.door));
        door.setName("door");
        // Counted from the anchor, as that is the point of the picture that stands on the tile.
        // With an anchor in the middle, a picture of 200 by 160 and a place of 0, -30, the door
        // stands at 100, 50.
        door.setPosition(engine::Point{size().width * type.anchor.x, size().height * type.anchor.y} +
                         type.door_place);
    }
    // What has windows is a house in the evening, and all else a sign that one reads.
    const std::string windows = "lit/" + std::string(type.group) + ".png";
    // The file alone decides: a building with lit windows takes the colour of the sky and gets the
    // windows as a light over its whole picture. Without the file it wears no sky, and stays as
    // readable by night as by day.
    if (engine::files().exists(windows)) {
        Daylight::getInstance().fallsOn(*this);
        Daylight::getInstance().shines(*this, windows, {size().width / 2, size().height / 2});
    }
    setTouchEnabled(true);
    setSwallowsTouches(false);
}

void EntryBuilding::setImage(const std::string& picture) {
    // Keeps the name as it was given, not the one for the scene, so that it can be translated anew
    // for the next scene. The listener hands in this very string, and assigning it to itself
    // changes nothing.
    picture_ = picture;
    Sprite::setImage(ObjectsLoader::getInstance().inScene(picture));
}

engine::Sprite& EntryBuilding::addSign(const char* picture, engine::Point tip, std::function<void()> opens) {
    constexpr float way = 7;
    auto& sign = add<Sprite>(picture);
    sign.setAnchor({0.5f, 0});
    sign.setPosition(tip);
    // It hops now and then: there may be many around a hospital.
    constexpr double rest = 5;
    // Two hops of 1.2 seconds and a rest of 5 make a round of 7.4 seconds. Each way up is matched
    // by an equal way down, so the sign doesn't drift from its tip however long it runs.
    sign.run(repeatForever(
        sequence(engine::repeat(2, sequence(engine::moveBy(0.6, {0, way}).eased(engine::Ease::sineInOut),
                                            engine::moveBy(0.6, {0, -way}).eased(engine::Ease::sineInOut))),
                 engine::wait(rest))));
    sign.setSwallowsTouches(false);
    // The touch goes through the building, which pulses in place of the sign. Without something of
    // its own to open, the empty function leads to the answer of the building.
    sign.onTouch(
        [this, opens = std::move(opens)](const engine::Touch& touch) { return touched(touch, opens); });
    // Hidden until the caller shows it; the building owns it.
    sign.setVisible(false);
    return sign;
}

void EntryBuilding::showName(bool shown) {
    constexpr float beside_words = 11;
    // The handle itself tells whether the name is up, so asking twice for the same neither adds a
    // second plate nor removes one that is gone.
    if (!type_.name || shown == static_cast<bool>(name_)) return;
    if (!shown) return name_->remove();
    engine::Panel& plate = engine::loadLayout(*this, "ui/roof_name.layout");
    auto& words = engine::widget<engine::Label>(plate, "words");
    words.setText(getlang(type_.name));
    // The text has to be set before this, as the plate follows its width: words 80 wide make a
    // plate of 102. Only then are its parts arranged.
    plate.setSize({words.size().width + 2 * beside_words, plate.size().height});
    plate.arrange();
    plate.setPosition({size().width / 2, size().height});
    name_ = plate;
    // With nothing taken the name gets its scale and is shown at first; a later round with the
    // other names may hide it.
    std::vector<engine::Rect> nothing;
    keepNameClear(nothing);
}

// The callers share one list, so the order of the calls decides: who comes first keeps its place,
// and a later name that would overlap it is hidden and takes none.
void EntryBuilding::keepNameClear(std::vector<engine::Rect>& taken) {
    if (!name_) return;
    // How long one unit of the building is on the screen. At 0.5 the name is scaled by 2 and keeps
    // its size there. At 0 there is nothing to divide by, and the old scale stays.
    const float zoom = toScreen({1, 0}).x - toScreen({}).x;
    if (zoom > 0) name_->setScale(1 / zoom);
    const engine::Size size = name_->size();
    // Read after scaling, which can move the corner. The size needs no factor, as the scale has
    // just made one unit of the name one unit of the screen.
    const engine::Point low = name_->toScreen({});
    const engine::Rect place{low.x, low.y, size.width, size.height};
    name_->setVisible(std::ranges::none_of(
        taken, [&](const engine::Rect& other) { return engine::overlap(place, other); }));
    if (name_->shown()) taken.push_back(place);
}

bool EntryBuilding::touched(const engine::Touch& touch) {
    // An empty function stands for the building's own answer.
    return touched(touch, {});
}

bool EntryBuilding::touched(const engine::Touch& touch, const std::function<void()>& opens) {
    // Drags and touches that are still going on are claimed too, but do nothing here.
    if (touch.ended() && touch.tap) {
        engine::engine().pressed();
        if (type_.pulse == 1) {
            tap(opens);
        } else {
            // The answer waits for the end of the pulse, so the function is copied into the call:
            // the reference may be gone by then. A second tap within the 0.2 seconds starts over,
            // and the building answers once.
            run(sequence(engine::scaleTo(pulse_seconds, type_.pulse), engine::scaleTo(pulse_seconds, 1),
                         engine::call([this, opens] { tap(opens); })),
                pulsing);
        }
    }
    return true;
}

void EntryBuilding::tap(const std::function<void()>& opens) {
    // Comes before the report below, so a tap that is turned down doesn't count as finding the
    // function.
    if (app().isModify && !type_.while_editing) return toast(busy_editing);
    ClientEvents::getInstance().post(FunctionFound{type_.function});
    // The feature may take the building over while it answers.
    if (const auto answer = opens ? opens : app().isMyCity ? open_ : visitors_open_) answer();
}

bool EntryBuilding::hit(engine::Point local) const {
    // The name floats above the picture, outside the bounds tested below, so it has to be asked
    // first.
    if (name_ && name_->visible() && name_->frame().contains(local)) return true;
    const engine::Size size = this->size();
    if (framed_) return engine::Rect{0, 0, size.width, size.height}.contains(local);
    const auto& [x, y, width, height] = type_.tapped;
    // The shares become points: 0, 0.19, 1, 0.58 on a picture of 200 by 100 leaves the full width
    // and the heights from 19 to 77. Within that, a tap must also meet something drawn.
    const engine::Rect tapped{x * size.width, y * size.height, width * size.width, height * size.height};
    return tapped.contains(local) && isDrawnAt(*this, local);
}
