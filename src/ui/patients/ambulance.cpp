/*
 * Keeps a tappable ambulance on the map from a certain hospital level on. begin() subscribes to
 * level-ups and to changes of hospital, then parks the car if the level allows it. driveIn() goes
 * through park() as well, so both ways share its checks, and car_ keeps a second car from being
 * made.
 */
#include "ui/patients/ambulance.h"

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/hospital_info.h"
#include "app/map/entry_building.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/progress/level_up.h"
#include "app/sound/sound_manager.h"
#include "app/vehicles/bay.h"
#include "app/views/windows.h"
#include "data/occasion_levels.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite_frames.h"

using engine::Point;

namespace {

constexpr Point parking{606, 567};
constexpr double drive_seconds = 5;
constexpr const char* standing = "#ambulance_0001";
constexpr EntryType type{
    .group = "ambulance", .picture = standing, .pulse = 1.02f, .function = NewFunction::emergencies};

void openEmergencies() {
    if (!isBusy({Busy::emergency, Busy::stage, Busy::tournament, Busy::summer}))
        openWindow(DialogId::emergency);
}

}  // namespace

void Ambulance::begin() {
    listening_ = LevelUps::getInstance().reached.listen([this](int before, int level) {
        // True only for the step that crosses the limit. With a limit of 6, going from 5 to 7
        // brings the car in, and going from 6 to 7 doesn't.
        if (before < emergencies_from_level && emergencies_from_level <= level) driveIn();
    });
    changed_ = app().hospital_changed.listen([this] {
        if (car_) car_->setVisible(app().isMyCity);
    });
    park();
}

void Ambulance::park() {
    engine::Node* const map = MapMgr::getInstance().getMap();
    if (car_ || !map || HospitalInfo::getInstance().getLevel() < emergencies_from_level) return;
    // The sheet comes first, because the building's picture is a frame from it.
    engine::spriteFrames().load("images/ambulance.plist");
    auto& car = map->add<EntryBuilding>(type);
    car_ = car;
    car.setZ(on_the_road::ambulance);
    car.setPosition(parking);
    car.onTap(openEmergencies);
}

void Ambulance::driveIn() {
    park();
    // park() may have left no car, with no map for instance.
    if (!car_) return;
    SoundManager::getInstance().playSound(SoundId::car);
    constexpr int flashes = 8;
    car_->run(
        sequence(together(intoItsBay(*car_, parking, drive_seconds),
                          repeat(flashes, animate(engine::framesOf("ambulance_%04d", drive_seconds / 64)))),
                 engine::call([car = car_.get()] { car->setImage(standing); })));
}
