/*
 * Parks two cars on the map and ties each to one kind of film. A tap collects a waiting reward
 * before anything else; otherwise the gem car starts a film or says why there is none, and the
 * ticket car opens the shop. What is seen follows from FilmRewards, from whose hospital is shown
 * and from the tutorial, and show applies all of it again whenever films or hospital change.
 */
#include "ui/films/film_signs.h"

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/films/film_rewards.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/vehicles/bay.h"
#include "app/views/heralds.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/interfaces/tutorial.h"

namespace {

constexpr EntryType film_car{.group = "film_car", .picture = "ads/film_car.png", .pulse = 1.02f},
    staff_car{.group = "staff_car",
              .picture = "video_staff/video_staff_entrance.png",
              .pulse = 1.02f,
              .function = NewFunction::ticket_shop};

// A waiting reward comes first, so that no new film starts before the last one is paid out.
void watchForGems() {
    constexpr int no_more_today = 630796, in_a_minute = 679840;
    auto& films = FilmRewards::getInstance();
    if (films.rewardWaits(Film::gems)) return films.toGainReward(Film::gems);
    if (films.offers(Film::gems)) return films.toShowAd(Film::gems);
    toast(films.hasHadEnough(Film::gems) ? no_more_today : in_a_minute);
}

void openShop() {
    auto& films = FilmRewards::getInstance();
    if (films.rewardWaits(Film::tickets)) return films.toGainReward(Film::tickets);
    openWindow(DialogId::film_shop);
}

}  // namespace

void FilmCars::begin() {
    gems_ = park(film_car, {1112, 314}, on_the_road::cinema, "ads/film_waits.png", "ads/gem_waits.png");
    tickets_ = park(staff_car, {1308, 216}, on_the_road::tickets, "video_staff/video_staff_active.png",
                    "adshop/ticket_waits.png");
    // Without a map park gives empty handles. Then nothing is listened for, and no car ever shows.
    if (!gems_.car || !tickets_.car) return;
    gems_.car->onTap(watchForGems);
    tickets_.car->onTap(openShop);
    films_ = FilmRewards::getInstance().changed.listen([this] { show(); });
    travels_ = app().hospital_changed.listen([this] { show(); });
    // The end of the tutorial is found by asking once a second. The question is only set up if the
    // tutorial runs at the start.
    if (interfaces::tutorialRuns()) coming_ = engine::scheduler().every(1, [this] { comeOnceOpen(); });
    show();
}

// Where nobody has been cured yet, nobody waits for customers: the road is free for who explains.
void FilmCars::comeOnceOpen() {
    if (interfaces::tutorialRuns() || !app().isMyCity) return;
    // Ended before the cars set off, so that they drive in only once.
    coming_.end();
    constexpr double seconds = 3;
    for (const Car* const one : {&gems_, &tickets_}) {
        if (one->car) one->car->run(intoItsBay(*one->car, one->car->position(), seconds));
    }
    show();
}

FilmCars::Car FilmCars::park(const EntryType& type, engine::Point place, int z, const char* film,
                             const char* reward) {
    engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map) return {};
    auto& car = map->add<EntryBuilding>(type);
    car.setPosition(place);
    car.setZ(z);
    // What hangs over its roof is seen before all of them, and before the hospital's name.
    const auto hang = [&](const char* picture) -> engine::Sprite& {
        // The signs move from the car into the map to get a height of their own there. Their place
        // is therefore reckoned from the map: over a car 100 high they hang 28 above its position.
        auto& sign = car.addSign(picture, {});
        sign.moveInto(*map, over_map::sign);
        sign.setPosition(place + engine::Point{0, car.size().height / 2 - 22});
        return sign;
    };
    return {car, hang(film), hang(reward)};
}

void FilmCars::show() {
    show(Film::gems, gems_);
    show(Film::tickets, tickets_);
}

// Nobody's reward is taken from another hospital.
void FilmCars::show(Film film, const Car& car) {
    if (!car.car) return;
    auto& films = FilmRewards::getInstance();
    const bool at_home = app().isMyCity;
    // The car also hides during the tutorial; the two signs below depend on the hospital and the
    // film alone.
    car.car->setVisible(at_home && !interfaces::tutorialRuns());
    auto& heralds = Heralds::getInstance();
    heralds.show(Herald::film, *car.film, at_home && films.offers(film));
    heralds.show(Herald::film_reward, *car.reward, at_home && films.rewardWaits(film));
}
