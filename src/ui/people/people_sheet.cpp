#include "ui/people/people_sheet.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "app/config/game_config.h"
#include "app/devices/device_view.h"
#include "app/map/map_view.h"
#include "app/people/role_action.h"
#include "app/people/role_pictures.h"
#include "app/people/star_up.h"
#include "app/rooms/room_view.h"
#include "data/devices.h"
#include "data/map/doorways.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "hospital/devices.h"
#include "hospital/diseases.h"

using namespace engine;
using hospital::Doing;
using hospital::Facing;
using hospital::Id;
using hospital::Kind;
using hospital::Person;
using hospital::Shown;
using hospital::Spot;

namespace {

constexpr std::array patients = {300600, 300100, 301000, 301400, 302000, 303300,
                                 303600, 304100, 304900, 305500, 306400, 307800};
int patientNumber(std::size_t number) {
    return patients[number % patients.size()];
}

// A piece of ground with rooms and people, as large as the screen has room for it.
class Stand {
 public:
    Stand(Node& screen, Tile middle, float zoom) : map_(screen.add<Node>()), life_(ground_, walkways_, 1) {
        GameConfig::getInstance().begin();
        map_.setSize({96 * 32, 96 * 16});
        map_.setAnchor({0, 0});
        map_.setScale(zoom);
        const Size room = stage().size();
        map_.setPosition(Point{room.width / 2, room.height / 2} - middleOf(middle) * zoom);
        pictures_ = std::make_unique<RolePictures>(map_, [this](Id room) { return views_[room.slot]; });
    }

    hospital::Room& room(int type, Tile start, Side door) {
        const RoomTemplate& inside = *GameConfig::getInstance().getRoomTemplate(type);
        hospital::Room& made = life_.rooms.add({});
        made.type = servesAs(type);
        made.footprint = {start, inside.OfficeSize};
        made.door = door;
        const Doorway doorway = doorwayOf(type, made.footprint, door);
        made.enter = doorway.enter, made.inside = doorway.inside, made.outside = doorway.outside;
        made.tile = inside.tile;
        made.member_pos = inside.member_pos;
        made.room_pos = inside.room_pos;
        if (made.type == desk_room) made.room_pos = {{.idle = made.enter}};

        auto& view = static_cast<RoomView&>(map_.adopt(makeRoomView({.type = type, .door = door})));
        view.setPosition(middleOf(start) - Point{0, 8});
        view.setZ(Tiles::getZorder(start + Tile{0, inside.OfficeSize.y - 1}));
        views_[made.id.slot] = &view;
        return made;
    }

    Person& person(Kind kind, int model, Tile tile, Doing doing = Doing::free, Id floor = {}) {
        Person& made =
            life_.people.add({.kind = kind, .model = model, .doing = doing, .facing = Facing::down_x});
        made.walker = {.floor = floor, .from = tile, .tile = tile};
        // Nobody wants for anything.
        if (made.isPatient()) {
            life_.patient(made.id) = {.needs = {60, 60, 60}};
            if (const auto* const kind_of = PatientRow::get(model))
                life_.patient(made.id).m = kind_of->disease;
        } else {
            life_.staff(made.id) = {.hp = 100, .morale = 100};
        }
        return made;
    }

    // Round and round, through these corners.
    void walks(Person& person, const std::vector<Tile>& corners) {
        TilePath way;
        for (std::size_t i = 0; i < corners.size(); ++i) {
            Tile at = corners[i];
            const Tile to = corners[(i + 1) % corners.size()];
            while (at != to) {
                at = at + Tile{(to.x > at.x) - (to.x < at.x), (to.y > at.y) - (to.y < at.y)};
                way.push_back(at);
            }
        }
        person.walker.way = std::move(way);
    }

    void uses(const ObjectType& type, Tile start, int model) {
        auto& view = map_.add<DeviceView>(type, "");
        view.setPosition(middleOf(start) - Point{0, 8});
        view.setZ(Tiles::getZorder(start + Tile{0, type.size.y - 1}));
        const Id device = placeDevice(life_, type.id, {start, type.size});
        person(Kind::patient, model, start - Tile{1, 0}, Doing::at_device).target = device;
    }

    // Everybody on the places of a room, as during a treatment.
    void treat(hospital::Room& room, int doctor, std::size_t first_patient) {
        const Doing doing = room.type == rest_room    ? Doing::resting
                            : room.type == study_room ? Doing::studying
                                                      : Doing::working;
        for (std::size_t i = 0; i < room.member_pos.size(); ++i) {
            const auto& place = room.member_pos[i];
            Person& member = person(Kind::doctor, doctor, place.cure.value_or(place.idle), doing, room.id);
            member.room = room.id, member.spot = hospital::Spot::inside,
            member.place = static_cast<int>(i) + 1;
            if (doing == Doing::studying) life_.staff(member.id).studies = 100;
            views_[room.id.slot]->playCure(true, member.place);
        }
        for (std::size_t i = 0; i < room.room_pos.size(); ++i) {
            const auto& place = room.room_pos[i];
            Person& sick =
                person(Kind::patient, patientNumber(first_patient + i), place.cure.value_or(place.idle),
                       Doing::in_care, room.type == desk_room ? Id{} : room.id);
            sick.room = room.id, sick.spot = hospital::Spot::inside, sick.place = static_cast<int>(i) + 1;
            views_[room.id.slot]->playCure(true, sick.place);
        }
    }

    hospital::Hospital& life() { return life_; }
    Role* role(Id person) const { return pictures_->find(person); }

    void step(double seconds) {
        owed_ += seconds * 60;
        for (; owed_ >= 1; --owed_) {
            ++life_.now;
            for (Person& person : life_.people) {
                hospital::Walker& walker = person.walker;
                if (walker.way.empty() || (walker.moving && life_.now < walker.arrives)) continue;
                walker.from = walker.tile;
                walker.tile = walker.way[walker.next];
                walker.next = (walker.next + 1) % walker.way.size();
                walker.set_off = life_.now;
                walker.arrives = life_.now + 24;
                walker.moving = true;
                const Tile way = walker.tile - walker.from;
                person.facing = way.x > 0   ? Facing::up_x
                                : way.x < 0 ? Facing::down_x
                                : way.y > 0 ? Facing::up_y
                                            : Facing::down_y;
            }
        }
        pictures_->follow(life_);
    }

 private:
    Point middleOf(Tile tile) const { return ::middleOf(tile, map_.size().width); }

    Node& map_;
    Tiles ground_;
    Walkways walkways_;
    hospital::Hospital life_;
    std::map<std::uint32_t, RoomView*> views_;
    std::unique_ptr<RolePictures> pictures_;
    double owed_ = 0;
};

void show(Node& screen, std::shared_ptr<Stand> stand) {
    screen.everyFrame([stand](double seconds) { stand->step(seconds); });
}

}  // namespace

void people_sheet::aroundRooms(Node& screen) {
    const auto stand = std::make_shared<Stand>(screen, Tile{20, 20}, 1.f);
    hospital::Room& surgery = stand->room(100, {12, 20}, Side::front);
    hospital::Room& pharmacy = stand->room(200, {24, 12}, Side::left);
    stand->treat(surgery, 3001, 0);
    stand->treat(pharmacy, 3003, 1);
    for (int i = 0; i < 4; ++i) {
        Person& waiting = stand->person(Kind::patient, patientNumber(2 + static_cast<std::size_t>(i)),
                                        surgery.enter - Tile{1 + i, 0}, Doing::in_line);
        waiting.room = surgery.id, waiting.spot = hospital::Spot::line;
    }
    stand->person(Kind::cleaner, 5001, {18, 16}, Doing::cleaning);
    // Both ways around a room, so that everybody passes before and behind it.
    const std::vector<Tile> around = {{11, 19}, {22, 19}, {22, 30}, {11, 30}};
    const std::vector<Tile> back(around.rbegin(), around.rend());
    int model = 4001;
    for (int i = 0; i < 4; ++i) {
        stand->walks(stand->person(Kind::nurse, model++, around[static_cast<std::size_t>(i)]), [&] {
            std::vector<Tile> way = i % 2 ? back : around;
            std::ranges::rotate(way, std::ranges::find(way, around[static_cast<std::size_t>(i)]));
            return way;
        }());
    }
    // Some of those who have been treated are in a hurry.
    for (const auto& way : {std::vector<Tile>{{8, 16}, {8, 28}}, std::vector<Tile>{{14, 16}, {22, 16}}}) {
        Person& hurried = stand->person(Kind::patient, patientNumber(6), way.front());
        hurried.pace = 30;
        stand->walks(hurried, way);
    }
    show(screen, stand);
}

// Everything that somebody can show over its head, and all that lies on the floor.
void people_sheet::withSigns(Node& screen) {
    const auto stand = std::make_shared<Stand>(screen, Tile{30, 30}, 1.f);
    hospital::Hospital& life = stand->life();
    int number = 0;
    const auto place = [&number] {
        const int column = number % 8, row = number++ / 8;
        return Tile{2 + 3 * column + 7 * row, 22 - 3 * column + 7 * row};
    };
    const auto patient = [&](auto change) {
        Person& person =
            stand->person(Kind::patient, patientNumber(static_cast<std::size_t>(number)), place());
        hospital::Patient& record = life.patient(person.id);
        change(person, record);
    };
    const auto member = [&](auto change) {
        Person& person = stand->person(Kind::doctor, 3001 + number, place());
        hospital::Staff& record = life.staff(person.id);
        change(person, record);
    };
    using Patient = hospital::Patient;
    using Staff = hospital::Staff;
    patient([](Person&, Patient& record) { record.needs.mood = 5; });
    patient([](Person&, Patient& record) { record.needs.warmth = 5; });
    patient([](Person&, Patient& record) { record.needs.drink = 5; });
    patient([](Person&, Patient& record) { record.needs_toilet = true; });
    patient([](Person&, Patient& record) { record.dies_at = 600; });
    patient([](Person&, Patient& record) { record.event = hospital::Event::emergency; });
    patient([](Person&, Patient& record) { record.possessed = true; });
    patient([](Person& person, Patient&) { person.held = {hospital::Hold::asleep}; });
    patient([](Person& person, Patient&) { person.held = {hospital::Hold::slipped}; });
    patient([](Person& person, Patient&) { person.held = {hospital::Hold::scared}; });
    patient([](Person& person, Patient&) { person.held = {hospital::Hold::death}; });
    patient([](Person& person, Patient& record) { person.doing = Doing::leaving, record.cured = true; });
    patient([](Person& person, Patient&) { person.doing = Doing::leaving; });
    patient([](Person& person, Patient&) { person.doing = Doing::dying; });
    patient([](Person& person, Patient&) { person.doing = Doing::in_care, person.until = 300; });
    member([](Person&, Staff& record) { record.hp = 15; });
    member([](Person&, Staff& record) { record.hp = 5; });
    member([](Person&, Staff& record) { record.morale = 20; });
    member([](Person&, Staff& record) { record.no_work_until = 7200; });
    member([](Person& person, Staff&) { person.doing = Doing::in_hand; });
    member([](Person& person, Staff&) { person.held = {hospital::Hold::coffin, 1800}; });
    patient([](Person&, Patient& record) { record.affixes = {{1002, 1}}; });
    // What is soon to come.
    for (const auto& [disease, seconds] : {std::pair{hospital::sleeper, 28},
                                           {hospital::ghost, 17},
                                           {hospital::villain, 9},
                                           {hospital::windy, 4}})
        patient([&](Person&, Patient& record) {
            record.m = disease;
            record.special_at = hospital::seconds(seconds);
        });
    // A skill at work, one that rests, and one that is soon there.
    const auto skilled = [&](int model, auto change) {
        change(life.staff(stand->person(Kind::doctor, model, place()).id));
    };
    skilled(3021, [](Staff& record) { record.heal_until = 36000; });
    skilled(3033, [](Staff& record) { record.heal_until = 7200; });
    skilled(3042, [](Staff& record) { record.charged_at = 3600; });
    for (int t = 0; t < 10; ++t) life.litter.add({.t = t, .tile = place()});
    life.hazards.add({.kind = hospital::Hazard::Kind::fire, .tile = place()});
    place();
    life.hazards.add({.kind = hospital::Hazard::Kind::cloud, .tile = place()});
    show(screen, stand);
}

// On every seat, and at everything else that does people good.
void people_sheet::atDevices(Node& screen) {
    const auto stand = std::make_shared<Stand>(screen, Tile{24, 24}, 1.2f);
    int number = 0;
    for (const auto& type : DeviceRow::all()) {
        const ObjectType* const thing = GameConfig::deviceType(type.id);
        constexpr std::array kinds = {3, 4, 5, 6, 10};
        if (!thing || thing->img.empty() || !std::ranges::count(kinds, type.type_two)) continue;
        const int column = number % 7, row = number / 7;
        const Tile start{9 + 3 * column + 6 * row, 27 - 3 * column + 6 * row};
        stand->uses(*thing, start, patientNumber(static_cast<std::size_t>(number++)));
    }
    show(screen, stand);
}

// All effects, again and again.
void people_sheet::withEffects(Node& screen) {
    const auto stand = std::make_shared<Stand>(screen, Tile{28, 28}, 1.f);
    std::vector<std::pair<Id, Shown>> shown;
    constexpr std::array numbers = {1,   2,   4,   7,   8,   9,   10,  14,  15,  17,  19,  20,  21,  22,
                                    23,  24,  25,  26,  27,  30,  31,  34,  36,  37,  38,  39,  40,  41,
                                    42,  43,  46,  47,  48,  49,  50,  52,  53,  55,  56,  101, 102, 103,
                                    104, 105, 106, 107, 108, 109, 110, 111, 112, 113, 114, 115};
    for (const int number : numbers) {
        const int place = static_cast<int>(shown.size()), column = place % 11, row = place / 11;
        const Tile tile{6 + 2 * column + 5 * row, 26 - 2 * column + 5 * row};
        shown.emplace_back(
            stand->person(Kind::patient, patientNumber(static_cast<std::size_t>(place)), tile).id,
            Shown{number});
    }
    show(screen, stand);
    const auto play = [stand, shown] {
        for (const auto& [person, what] : shown) {
            constexpr int skill = 10001, trait = 1002, amount = 12;
            const int parameter = what == Shown::uses_skill    ? skill
                                  : what == Shown::feels_trait ? trait
                                                               : amount;
            if (Role* const role = stand->role(person)) addSpecialAc(*role, what, parameter);
        }
    };
    screen.once(0.2, play);
    screen.every(4, play);
}

void people_sheet::withHigherStars(Node& screen) {
    const auto stand = std::make_shared<Stand>(screen, Tile{20, 20}, 1.f);
    std::vector<std::pair<Id, int>> risen;
    for (const auto& [kind, star] : {std::pair{Kind::doctor, 5}, {Kind::nurse, 12}, {Kind::cleaner, 3}}) {
        const int place = 8 * static_cast<int>(risen.size());
        const auto model = std::array{3001, 4001, 5001}[risen.size()];
        risen.emplace_back(stand->person(kind, model, {12 + place, 28 - place}).id, star);
    }
    show(screen, stand);
    screen.once(0.2, [stand, risen] {
        for (const auto& [person, star] : risen) {
            if (Role* const role = stand->role(person))
                playUpgradeStar(*role, star - 1, star, stand->life().people.find(person)->kind);
        }
    });
}

void people_sheet::atWork(Node& screen) {
    constexpr std::size_t columns = 6;
    const auto stand = std::make_shared<Stand>(screen, Tile{52, 40}, 0.48f);
    std::size_t number = 0;
    for (const auto& type : RoomTypeRow::all()) {
        if (type.id < 99 || !GameConfig::getInstance().getRoomTemplate(type.id)) continue;
        const int column = static_cast<int>(number % columns), row = static_cast<int>(number / columns);
        stand->treat(stand->room(type.id, {14 + 11 * (column + row), 50 + 11 * (row - column)}, Side::front),
                     3001 + static_cast<int>(number % 10), number);
        ++number;
    }
    show(screen, stand);
}
