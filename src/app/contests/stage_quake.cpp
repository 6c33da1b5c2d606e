/*
 * Draws by chance whether a quake comes during the running stage, and then shuts one room until
 * the stage ends. second() draws, shake() rocks the map and schedules strike(), and strike() picks
 * the room, notes it in the stage record and puts a ruin in its place. That list of lost rooms is
 * what counts: ruinAgain() shuts the rooms and sets up the ruins from it, and end() empties it.
 * The handles in ruins_ only tell which ruins stand on the map right now.
 */
#include "app/contests/stage_quake.h"

#include <algorithm>
#include <array>
#include <utility>

#include "app/app.h"
#include "app/contests/stage_memory.h"
#include "app/life/on_show.h"
#include "app/map/cutout.h"
#include "app/map/map_mgr.h"
#include "app/records/running_stage.h"
#include "app/rooms/room_mgr.h"
#include "app/sound/sound_manager.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/widgets/tap.h"
#include "hospital/rooms.h"

using engine::Sprite;

namespace {

constexpr int quaking_stage = 10, between = 120, shakes = 40, first_chance = 35;
// Nobody digs: it ends with the stage.
constexpr int a_whole_stage = 3600;

// In percent. It grows with every quake that hasn't come, also from one stage to the next.
struct QuakeChance {
    // Failed draws raise it from 35 to 70 to 105, so the third draw at the latest brings a quake.
    // end() leaves it alone.
    int percent = first_chance;
};

// It strikes where patients are received or treated.
constexpr std::array spared = {rest_room, toilet_room, rescuer_room, study_room, care_room};

// What stands behind it answers beside its walls.
class Ruin final : public Sprite {
 public:
    using Sprite::Sprite;
    bool hit(engine::Point local) const override { return isDrawnAt(*this, local); }
};

// A reference into the stage record, so that push_back and exchange change the record itself.
std::vector<std::string>& lostRooms() {
    return app().record<RunningStage>().lost_rooms;
}

void shut(const std::string& room) {
    if (hospital::Hospital* const hospital = OnShow::getInstance().own())
        shutRoom(*hospital, OnShow::getInstance().rooms.idOf(room), hospital::Room::Shut::earthquake,
                 a_whole_stage);
}

}  // namespace

StageQuake::StageQuake() {
    listening_.push_back(OnShow::getInstance().opened.listen([this] { ruinAgain(); }));
}

void StageQuake::second() {
    const RunningStage& stage = app().record<RunningStage>();
    // Only multiples of 120 lead to a draw: 240 does, 241 leaves the chance as it was.
    if (stage.cur_step != quaking_stage || stage.pass_time % between != 0) return;
    int& chance = app().record<QuakeChance>().percent;
    if (engine::random().happens(chance)) {
        chance = first_chance;
        shake();
    } else {
        chance += first_chance;
    }
}

void StageQuake::shake() {
    constexpr int quake = 607013, shaking = 77;
    constexpr double there = 0.1;
    constexpr engine::Point way{4, -4};
    SoundManager::getInstance().playSound(SoundId::earthquake);
    ToastTips::getInstance().addBanner(getlang(quake), ToastTips::Banner::earthquake);
    // Each move is undone by the next, so the map ends where it began. Without a map nothing
    // shakes, but the strike still comes.
    if (engine::Node* const map = MapMgr::getInstance().getMap())
        map->run(engine::repeat(shakes, sequence(engine::moveBy(there, way),
                                                 engine::moveBy(there, engine::Point{} - way))),
                 shaking);
    // 40 shakes of two moves at 0.1 each make 8 seconds, so the room falls as the ground comes to
    // rest. The registration is kept so that end() can call it off.
    striking_ = engine::scheduler().once(shakes * 2 * there, [this] { strike(); });
}

void StageQuake::strike() {
    const hospital::Hospital* const hospital = OnShow::getInstance().own();
    if (!hospital) return;
    std::vector<std::string> standing;
    for (const hospital::Room& room : hospital->rooms) {
        if (room.isAvailable() && !std::ranges::count(spared, room.type))
            standing.push_back(OnShow::getInstance().rooms.textOf(room.id));
    }
    // There has to be something to choose from. With no room left to hit, the quake passes without
    // a loss.
    if (standing.empty()) return;
    const std::string& lost = engine::random().oneOf(standing);
    lostRooms().push_back(lost);
    // The loss is recorded before anything is shown, so it holds even if the room isn't found on
    // the map.
    remember(app().record<RunningStage>());
    shut(lost);
    if (const Room* const room = RoomMgr::getInstance().find(lost)) {
        show(*room);
        cover(*room);
    }
}

void StageQuake::ruinAgain() {
    for (const std::string& lost : lostRooms()) {
        shut(lost);
        const Room* const room = RoomMgr::getInstance().find(lost);
        // An empty handle means that no ruin stands there. Without this check a second one would
        // be put over the first.
        if (room && !ruins_[lost]) show(*room);
    }
}

void StageQuake::show(const Room& room) {
    constexpr int under_repair = 607014;
    RoomView& view = room.view();
    const int tiles = room.row().building_x;
    // The picture goes by the room's width: 4 tiles ask for earthquake_128.png.
    auto& ruin = view.parent()->add<Ruin>("ui/ui_building/article_service/earthquake_" +
                                          std::to_string(tiles * 32) + ".png");
    ruin.setAnchor({0.5f, 0});
    ruin.setPosition(view.position());
    ruin.setZ(view.z());
    ruin.setSwallowsTouches(false);
    engine::onTap(ruin, [] { toast(under_repair); });
    // Hidden, not removed: end() makes the same view visible again.
    view.setVisible(false);
    ruins_[room.getRoomId()] = ruin;
}

void StageQuake::cover(const Room& room) {
    const RoomView& view = room.view();
    auto& dust = view.parent()->add<Sprite>();
    dust.setPosition(view.position() + engine::Point{0, view.size().height / 2});
    constexpr int above_all = 14400;
    dust.setZ(above_all);
    dust.run(
        sequence(engine::animate(engine::Frames("ui/ui_building/article_service/build_smoke", "build_smoke"),
                                 1.0 / 12),
                 engine::removeNode()));
}

void StageQuake::end() {
    // The ground may still be shaking. Without this the strike would come after the stage and
    // leave a room shut.
    striking_.end();
    // The record's list is empty before the first room opens; the loop goes over the old one,
    // which lives until the loop is done.
    for (const std::string& lost : std::exchange(lostRooms(), {})) {
        if (hospital::Hospital* const hospital = OnShow::getInstance().own())
            openRoom(*hospital, OnShow::getInstance().rooms.idOf(lost));
        if (const Room* const room = RoomMgr::getInstance().find(lost)) room->view().setVisible(true);
        if (ruins_[lost]) ruins_[lost]->remove();
    }
}
