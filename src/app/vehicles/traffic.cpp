#include "app/vehicles/traffic.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>
#include <utility>

#include "app/life/on_show.h"
#include "app/map/daylight.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/map/stirring.h"
#include "app/views/attention.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite_frames.h"

using engine::Point;

struct Traffic::Kind {
    std::string_view name;
    double length, pace;
    // Of all that come, in percent.
    int share;
    // Of a turn of the pedals.
    int frames = 0;
};

namespace {

constexpr double look_every = 1, look_around_every = 0.15;
constexpr int shortest_pause = 2, longest_pause = 9;
constexpr double road_ends = -14, road_begins = 112;
// As far out of sight they come and go: half of the longest, and a little more.
constexpr double out_of_sight = 6;

// Who is parked beside the road is before all who drive by from here on: they are long, and the order of
// tiles isn't enough.
struct Parked {
    double from;
    int z;
};
constexpr Parked parked[] = {
    {13, on_the_road::tickets}, {25, on_the_road::cinema}, {57, on_the_road::ambulance}};

// Whoever comes down the road swings out around them: one sees that there is air between the two.
double aroundParked(double y) {
    constexpr double to_middle = 6.3, beside = 3.5, turns = 5, aside = 1.1;
    double most = 0;
    for (const Parked& one : parked) {
        const double left = (beside + turns - std::abs(y - one.from - to_middle)) / turns;
        const double part = std::clamp(left, 0.0, 1.0);
        most = std::max(most, aside * part * part * (3 - 2 * part));
    }
    return most;
}

// Of all drawings, as in res/art/traffic.py.
constexpr Point middle{0.5f, 50.f / 160};

// The part of the road that is on the screen, from its low end to its high one.
std::pair<double, double> roadInView(const engine::Node& map) {
    constexpr double middle_x = 9;
    const MapView view(map);
    const double aside = map.size().width / 32 + middle_x;
    return {std::max({road_ends, aside - view.to.x / 16, view.from.y / 8 - middle_x}),
            std::min({road_begins, aside - view.from.x / 16, view.to.y / 8 - middle_x})};
}

bool isAlive(const hospital::Hospital& hospital) {
    if (!hospital.patientCount()) return false;
    for (const hospital::Person& person : hospital.people) {
        if (person.walker.moving) return true;
    }
    return false;
}

// Whether somebody walks there, or will before a car has passed.
bool isWalkedOn(const hospital::Hospital& hospital, int row) {
    constexpr std::ptrdiff_t soon = 9;
    const TileRect road{{6, row}, {6, Street::crossing_width}};
    for (const hospital::Person& person : hospital.people) {
        const hospital::Walker& walker = person.walker;
        if (walker.floor) continue;
        if (road.contains(walker.tile) || road.contains(walker.from)) return true;
        if (!walker.hasWay()) continue;
        const auto next = walker.way.begin() + static_cast<std::ptrdiff_t>(walker.next);
        const auto last = next + std::min(soon, walker.way.end() - next);
        if (std::any_of(next, last, [&](Tile tile) { return road.contains(tile); })) return true;
    }
    return false;
}

}  // namespace

// On the road before it, and at its back if one sees that.
void Traffic::addLights(engine::Node& picture, const Car& car) {
    constexpr Point middle_of_all{100, 50}, down_the_road{16, -8};
    constexpr float reach = 2.6f, rear_height = 13;
    const std::string lights = car.kind->frames ? "lit/cyclist" : "lit/car";
    const Point end = down_the_road * (static_cast<float>(car.length) / 2);
    const Point ahead = end + down_the_road * reach;
    Daylight& daylight = Daylight::getInstance();
    engine::Node& beams = daylight.shines(picture, lights + "_ahead.png",
                                          car.away ? middle_of_all - ahead : middle_of_all + ahead);
    beams.setFlipped(car.away, car.away);
    beams.setZ(-1);
    if (car.away)
        daylight.shines(picture, lights + "_behind.png", middle_of_all + end + Point{0, rear_height});
}

void Traffic::begin() {
    engine::spriteFrames().load("traffic/cyclist.plist");
    looking_ = engine::scheduler().every(look_every, [this] { look(); });
}

void Traffic::look() {
    const engine::Node* const map = MapMgr::getInstance().getMap();
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (map && !cars_.empty()) findAmbulance(*map);
    next_in_ -= look_every;
    if (next_in_ > 0 || !map || !hospital || cars_.size() >= Street::most) return;
    const auto [low, high] = roadInView(*map);
    if (low >= high || !Attention::getInstance().seesHospital() || !isAlive(*hospital)) return;
    setOff(low - out_of_sight, high + out_of_sight);
    next_in_ = chance_.between(shortest_pause, longest_pause);
}

// It comes with the level of the hospital.
void Traffic::findAmbulance(const engine::Node& map) {
    engine::Node* const found = ambulance_ ? nullptr : map.find("ambulance");
    if (!found) return;
    ambulance_ = *found;
    ambulance_was_ = found->position();
}

void Traffic::setOff(double low, double high) {
    static constexpr Kind kinds[] = {
        {"red", 4, 9, 18},       {"blue", 4, 8.4, 18}, {"cream", 4, 7.6, 14},     {"taxi", 4, 9, 14},
        {"parcels", 4.8, 8, 12}, {"bus", 8, 7, 10},    {"cyclist", 2.5, 5, 14, 6}};
    int chance = chance_.between(1, 100);
    const Kind* kind = kinds;
    while (chance > kind->share) chance -= kind++->share;
    Car car;
    car.kind = kind;
    car.length = kind->length;
    car.pace = car.speed = kind->pace;
    // Beside the parked ones there is no room for two that meet.
    car.away = cars_.empty() ? chance_.happens(50) : cars_.front().away;
    car.y = car.away ? low : high;
    constexpr double between_two = 14;
    if (std::ranges::any_of(cars_, [&](const Car& other) {
            return other.kind == kind || std::abs(other.y - car.y) < between_two;
        }))
        return;
    engine::Node& map = *MapMgr::getInstance().getMap();
    findAmbulance(map);
    auto& picture = map.add<engine::Sprite>();
    picture.setAnchor(middle);
    car.picture = picture;
    Daylight::getInstance().fallsOn(picture);
    addLights(picture, car);
    Stirring::getInstance().add(picture, "car");
    show(cars_.emplace_back(std::move(car)));
    if (!driving_) driving_ = engine::scheduler().everyFrame([this](double seconds) { drive(seconds); });
}

void Traffic::drive(double seconds) {
    looks_in_ -= seconds;
    if (looks_in_ <= 0) lookAround();
    std::vector<Driver*> drivers;
    for (Car& car : cars_) drivers.push_back(&car);
    street_.drive(drivers, seconds);
    const engine::Node* const map = MapMgr::getInstance().getMap();
    const auto [low, high] = map ? roadInView(*map) : std::pair(0.0, 0.0);
    std::erase_if(cars_, [&, low = low, high = high](Car& car) {
        const bool is_seen =
            low < high && (car.away ? car.y < high + out_of_sight : car.y > low - out_of_sight);
        if (!car.picture) return true;
        is_seen ? show(car) : car.picture->remove();
        return !is_seen;
    });
    if (cars_.empty()) driving_.end();
}

// Who walks in their way, and whether the ambulance is under way.
void Traffic::lookAround() {
    looks_in_ = look_around_every;
    const Point ambulance = ambulance_ ? ambulance_->position() : Point{};
    street_.stopped = ambulance != std::exchange(ambulance_was_, ambulance);
    street_.walked_on.clear();
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    for (const int row : Street::crossings) {
        if (hospital && isWalkedOn(*hospital, row)) street_.walked_on.push_back(row);
    }
}

void Traffic::show(Car& car) const {
    const double x = car.away ? Street::lane_up : Street::lane_down + aroundParked(car.y);
    const Point place = onMap(x, car.y, MapMgr::getInstance().getMap()->size().width);
    car.picture->setPosition(place);
    int z = orderAt(place.y);
    for (const Parked& one : parked) {
        if (car.y > one.from) z = std::min(z, one.z - 1);
    }
    constexpr double behind_the_name = 46;
    if (car.away && car.y < behind_the_name) z = std::max(z, on_the_road::name + 1);
    car.picture->setZ(z);

    // Whoever pedals does so only as fast as it drives.
    constexpr double frames_a_tile = 2.4;
    const int frames = car.kind->frames;
    const int frame =
        frames ? static_cast<int>(std::abs(car.y - road_begins) * frames_a_tile) % frames + 1 : 1;
    if (std::exchange(car.frame, frame) == frame) return;
    const std::string name = std::string(car.kind->name) + (car.away ? "_away" : "");
    car.picture->setImage(frames ? "#" + name + "_000" + std::to_string(frame) : "traffic/" + name + ".png");
}
