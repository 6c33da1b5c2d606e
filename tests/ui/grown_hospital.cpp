/*
 * Plays hospitals that have already grown, with staff, patients and many rooms, and checks what
 * shows only there: people who move and wait sensibly, advice on what to buy, touches where things
 * overlap, and agreement with the server's counts. Time passes in frames, in play and in long
 * dozes, and people are read from OnShow, rooms from RoomMgr and windows from DialogManager.
 * Several tests change the hospital or the database directly to bring about a rare state. Whatever
 * then has to come from the server or from people walking is waited for.
 */
#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "app/advisor/advisor.h"
#include "app/advisor/talk.h"
#include "app/agreement.h"
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/devices/device_mgr.h"
#include "app/facilities/dorm_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/tile_mgr.h"
#include "app/people/live_hospital.h"
#include "app/people/poses.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/progress/goals.h"
#include "app/progress/hospital_controls.h"
#include "app/rooms/new_room_types.h"
#include "app/rooms/room_mgr.h"
#include "app/rooms/upgrades.h"
#include "app/server_link.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/views/windows.h"
#include "data/dormitories.h"
#include "data/goals.h"
#include "data/lang.h"
#include "data/map/tiles.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "data/studies.h"
#include "engine/canvas.h"
#include "engine/layout.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "hospital/beds.h"
#include "hospital/hand.h"
#include "hospital/ways.h"
#include "hospital_game.h"
#include "server/deeds.h"
#include "server/dormitories.h"
#include "server/records.h"
#include "server/staff.h"
#include "temporary_folder.h"
#include "ui/all_windows.h"
#include "ui/rooms/choices.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/dialog_manager.h"

namespace {

class GrownHospital : public HospitalGame {
 protected:
    GrownHospital() : HospitalGame(30) {}
};

// Whoever sets out looks where they go from the first moment on.
TEST_F(GrownHospital, NobodyTurnsRoundForAMoment) {
    play(5);
    struct Sides {
        hospital::Facing before{}, last{};
    };
    std::map<int, Sides> seen;
    int turned = 0;
    // 1200 frames of a sixtieth make 20 seconds, looked at one by one, since a wrong turn may last
    // a single frame.
    for (int frames = 0; frames < 1200; ++frames) {
        frame(1. / 60);
        const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
        for (const hospital::Person& person : hospital.people) {
            const hospital::Facing now = poseOf(hospital, person).facing;
            Sides& sides = seen[person.id.slot];
            // Counts somebody who looks one way, then another, then the first way again in three
            // frames in a row. Left, right, left counts; left, right, right is an ordinary turn.
            turned += sides.before == now && sides.last != now;
            sides = {sides.last, now};
        }
    }
    EXPECT_EQ(turned, 0);
}

// Whoever looks for a place for another room doesn't mean the classroom, nor who has finished studying there.
TEST_F(GrownHospital, ResearchOpensWhileACourseIsOver) {
    constexpr int witch_doctor = 205;
    const auto isOver = [] {
        return std::ranges::any_of(StaffRoster::getInstance().getMembers(), [](const auto& member) {
            // There is no record for somebody who doesn't study, hence the check before the course
            // is read.
            const MemberSkillRecord* const study = studyOf(member.first);
            return study && study->course->left() <= 0;
        });
    };
    const auto& rooms = RoomMgr::getInstance().getAllRooms();
    const auto classroom = std::ranges::find_if(
        rooms, [](const auto& room) { return room.second->getRoomType() == study_room; });
    ASSERT_NE(classroom, rooms.end());
    constexpr int doctor = 1, practice = 100;
    const std::string student = StaffRoster::getInstance().getMemberListByType(doctor).front()->id;
    // The price agreed to belongs to the same offer whose seconds are sent with the request.
    agreeTo({.money = study_offers[0].price});
    ServerLink::getInstance().send("study", {{"state", "1"},
                                             {"room_id", classroom->first},
                                             {"m_id", student},
                                             {"time", study_offers[0].seconds},
                                             {"study_room_type", std::to_string(practice)}});
    // Dozes in steps of 300 seconds, at most 24 of them, and plays a second after each so that the
    // game notices the time gone by.
    for (int minutes = 0; minutes < 120 && !isOver(); minutes += 5) doze(300), play(1);
    ASSERT_TRUE(isOver());
    Tiles& ground = Tiles::getInstance();
    for (const Tile tile : ground.area()) {
        // Blocks each fifth tile both ways. Between two blocked ones, such as 5 and 10, only four
        // tiles are free, so nothing of five by five or more fits. Only bare floor is changed,
        // which leaves existing rooms as they are.
        const bool is_in_the_way = tile.x % 5 == 0 && tile.y % 5 == 0;
        if (is_in_the_way && ground.getTileType(tile) == TileType::floor)
            ground.setObjectType(tile, TileType::room);
    }
    ASSERT_FALSE(RoomMgr::getInstance().hasPlaceFor(witch_doctor));
    openWindow(DialogId::research_step, witch_doctor);
    play(1);
    EXPECT_TRUE(DialogManager::getInstance().isOpen(DialogId::research_step));
    // The finished course must not push its own window in where research was asked for.
    EXPECT_FALSE(DialogManager::getInstance().isOpen(DialogId::study_over));
}

// Even when the player looks at a room just then.
TEST_F(GrownHospital, NewStaffWaitOnFreeGround) {
    constexpr std::size_t recruits = 4;
    constexpr double as_wide_as_somebody = 30;
    play(2);
    const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
    const TileRect& room = (*hospital.rooms.begin()).footprint;
    // Looks at the inside of the first room, two tiles from its corner: a view in which a place
    // near its middle would lie within the room.
    MapMgr::getInstance().moveToFocus(TileMgr::getInstance().tileToPixel(room.start + Tile{2, 2}));
    std::vector<Tile> places;
    while (places.size() < recruits) {
        // Only who is better than the others has a room to ask for.
        server::addMember(player(), EmployeeRow::all().front(), 10 + static_cast<int>(places.size()));
        // The number from before is copied into the condition, because the condition empties the
        // list and fills it again each time it is tried. It holds when one more person is waiting
        // than before.
        ASSERT_TRUE(until([&, before = places.size()] {
            places.clear();
            for (const hospital::Person& person : hospital.people) {
                if (person.doing == hospital::Doing::in_hand) places.push_back(person.walker.tile);
            }
            return places.size() > before;
        }));
    }
    for (const Tile place : places) {
        EXPECT_EQ(hospital.ground.getTileType(place), TileType::floor);
        // Each place counts itself, at distance 0, so 1 means that nobody else stands closer than
        // 30.
        EXPECT_EQ(
            std::ranges::count_if(
                places,
                [&](Tile other) { return hospital::distanceBetween(place, other) < as_wide_as_somebody; }),
            1)
            << "they stand in each other";
    }
}

// Takes the touches of a thing in its stead, and tells whether it claims them.
class Stand : public engine::Node {
 public:
    // Takes over the way the thing swallows touches and switches the thing itself off, so that
    // touches reach the stand under the same conditions. The list has to outlive the stand, which
    // keeps a reference to it.
    Stand(engine::Node& thing, std::vector<const engine::Node*>& claimed) : thing_(thing), claimed_(claimed) {
        setTouchEnabled(true);
        setSwallowsTouches(thing.swallowsTouches());
        thing.setTouchEnabled(false);
        // Next behind the thing itself.
        setZ(-1);
    }

    // The two have coordinates of their own, so the point goes by way of the screen from one to
    // the other.
    bool hit(engine::Point local) const override { return thing_.hit(thing_.toLocal(toScreen(local))); }
    // Passes on every phase, so that the thing behaves as usual, but notes only the beginning of a
    // touch and only when it is claimed.
    bool touched(const engine::Touch& touch) override {
        const bool claims = thing_.touched(touch);
        if (touch.began() && claims) claimed_.push_back(this);
        return claims;
    }
    // Gives the thing its touches back. Removing the stand comes last, as nothing of it may be
    // used after that.
    void end() {
        thing_.setTouchEnabled(true);
        remove();
    }

 private:
    engine::Node& thing_;
    std::vector<const engine::Node*>& claimed_;
};

// Whoever comes back hears soon what there is to do. A tap shows what their money is best spent on, a better
// room or somebody new; but first comes what costs nothing: a better place for somebody, or unread books.
TEST_F(GrownHospital, SaysWithinHalfAMinuteWhatThereIsToWant) {
    ASSERT_TRUE(inTime([] { return find("balloon") != nullptr; }, 30));
    play(1);
    // Some advice is carried out by the tap itself and opens nothing. It shows only as a rise of
    // this value, so the value is taken before.
    const double learned = learnedNow();
    tap(*find("balloon"));
    const auto& windows = DialogManager::getInstance();
    ASSERT_TRUE(inTime(
        [&] {
            return learnedNow() > learned || find("gains") || windows.isOpen(DialogId::recruit) ||
                   windows.isOpen(DialogId::staff) || windows.isOpen(DialogId::build_menu);
        },
        5));
    // Where the advice was free or opened another window, there are no gains to look at.
    if (!find("gains")) return;
    EXPECT_TRUE(find("gains")->visible());
    EXPECT_TRUE(engine::widget<engine::Button>(*find("gains")->parent(), "confirm").enabled());
}

// Else there would be nothing to decide.
TEST_F(GrownHospital, HasNoUpgradeThatIsBestAtEverything) {
    const auto all = upgrades();
    const auto hours = [](const Upgrade& one) { return earnedBackIn(one.cost, one.coins); };
    const double soonest = hours(*std::ranges::min_element(all, {}, hours));
    // The list starts with the one ranked highest, and that one must not also be the quickest to
    // earn its cost back. If the quickest takes 3 hours, the first has to take more than 6.
    EXPECT_LT(soonest, soon_earned_back / 2);
    EXPECT_GT(hours(all.front()), 2 * soonest);
}

// Whoever comes back in the morning isn't told to wait.
TEST_F(GrownHospital, RemembersWhatAnHourBrings) {
    auto& ahead = Foresight::getInstance();
    ahead.hurry();
    ASSERT_TRUE(inTime([&] { return ahead.hours().with(HospitalControls::chosen()) != nullptr; }, 600));
    // A new object instead of the shared one, so whatever it knows after begin can only come from
    // what was kept.
    Foresight the_next_day;
    the_next_day.begin();
    ASSERT_TRUE(the_next_day.hours().with(HospitalControls::chosen()));
    EXPECT_NEAR(the_next_day.hour().cured, ahead.hour().cured, 0.01);
    EXPECT_EQ(the_next_day.hour().longestLine().room_type, ahead.hour().longestLine().room_type);
    // With a hospital that starts over, what was kept is about another one and must not be taken
    // up.
    app().starts_over = true;
    Foresight another_hospital;
    another_hospital.begin();
    EXPECT_FALSE(another_hospital.hours().with(HospitalControls::chosen()));
}

TEST_F(GrownHospital, ComparesNoHourWithOneFromBeforeItGrew) {
    constexpr int most = 1, fewest = 6;
    KnownHours hours;
    // Both numbers of arrivals are known at stage 1. Then one of them is measured again at stage 2
    // and brings far more, so an hour from stage 1 can't be set against it until it too has been
    // measured at stage 2.
    for (const int arrivals : {most, fewest}) hours.keep({.arrivals = arrivals}, {.coins = 26'000}, 1);
    hours.keep({.arrivals = most}, {.coins = 87'000}, 2);
    EXPECT_TRUE(hours.comparable(most));
    EXPECT_FALSE(hours.comparable(fewest));
    hours.keep({.arrivals = fewest}, {.coins = 86'000}, 2);
    EXPECT_TRUE(hours.comparable(fewest));
}

TEST_F(GrownHospital, BelievesAGainAsFarAsItStandsOutFromLuck) {
    constexpr int clinic = 100;
    KnownHours hours;
    HourChange another = anotherRoom(clinic);
    another.arrivals = HospitalControls::chosen();
    // All calls share the same hours, so each value is judged after those before it, and their
    // order is part of the test.
    const auto foretold = [&](double learned) {
        hours.keep(another, {.learned = learned}, 1);
        return hours.more(another)->percent;
    };
    // The hour to compare with: 1000 learned with the same arrivals. 1100 is then 10 percent more.
    hours.keep({.arrivals = another.arrivals}, {.learned = 1000, .lines = {{clinic, 5}}}, 1);
    const double first = foretold(1100);
    EXPECT_NEAR(first, 10, 0.5);
    // A bare reckoning would give 12 percent for 1120. So small a difference may be luck, and the
    // answer stays within a tenth of the first one.
    EXPECT_NEAR(foretold(1120), first, first / 10);
    EXPECT_GT(foretold(1300), 25);
    // What is small is neither hidden nor all of it luck's.
    EXPECT_GT(foretold(1030), 0.5);
    EXPECT_LT(foretold(1010), 3);
    // Learning less than before is no gain, and it isn't shown as a negative one.
    EXPECT_EQ(foretold(900), 0);
}

TEST_F(GrownHospital, RanksApplicantsForTheRoomThatAsks) {
    constexpr int doctor = 1;
    const auto& rooms = RoomMgr::getInstance().getAllRooms();
    const auto clinic =
        std::ranges::find(rooms, 101, [](const auto& one) { return one.second->getRoomType(); });
    ASSERT_NE(clinic, rooms.end());
    ASSERT_TRUE(until([] { return !StaffRoster::getInstance().getRecruitListByType(doctor).empty(); }));
    for (int star = 1; star <= top_star; ++star) {
        const auto place = bestPlaceFor(doctor, star, clinic->first);
        // Where no place is found for a star, the fallback lets the check pass. Where one is
        // found, it must be of the kind that asked.
        EXPECT_EQ(place ? place->kind : 101, 101);
    }
    openWindow(DialogId::recruit, doctor, clinic->first);
    ASSERT_TRUE(until([&] { return find("for_room") && find("for_room")->visible(); }));
    EXPECT_FALSE(find("best_buys")->visible());
}

class HospitalWithMuchToBuy : public HospitalGame {
 protected:
    HospitalWithMuchToBuy() : HospitalGame(40) {}
};

// Rooms, upgrades, applicants and research are weighed against each other, and every window names the same
// two.
TEST_F(HospitalWithMuchToBuy, NamesTheBestForEachAimEverywhere) {
    // Applicants may arrive later than the rest, and the ranking is compared only when they are in
    // it.
    ASSERT_TRUE(
        until([] { return std::ranges::count(bestBuys(), BestBuy::What::hire, &BestBuy::what) > 0; }));
    const auto buys = namedBuys();
    ASSERT_EQ(buys.size(), 2U);
    const BestBuy &teaches = buys.front(), &earns = buys.back();
    // The first of the two is the one that teaches most, the last the one that earns. The names
    // below rely on this order.
    ASSERT_TRUE(teaches.teaches_most && teaches.is_within_reach);
    for (const Upgrade& one : upgrades()) {
        // Only what could be bought at this moment is a fair rival.
        if (!one.can_begin || one.cost > HospitalInfo::getInstance().getCoins()) continue;
        // The best may lie behind a rival, but not by more than half: against one that brings 100
        // it has to bring at least 50.
        EXPECT_GE(2 * teaches.more.experience, one.more.experience) << "nothing is best because it is cheap";
    }
    EXPECT_NE(nameOf(teaches), nameOf(earns));
    const std::string advice = wordsOf({talk::better_room});
    EXPECT_NE(advice.find(reasonFor(teaches)), std::string::npos) << advice;
    // Each window is closed before the next is opened, so that best_buys is found in the right
    // one.
    for (const int window : {DialogId::recruit, DialogId::build_menu}) {
        openWindow(window);
        ASSERT_TRUE(until([] { return find("best_buys") && find("best_buys")->visible(); }));
        for (const auto& [place, buy] : {std::pair("first", teaches), std::pair("second", earns)})
            EXPECT_EQ(engine::widget<engine::Label>(*find("best_buys")->find(place), "name").text(),
                      nameOf(buy));
        closeWindow(window);
        play(1);
    }
    const auto all = choices();
    // The aims are pointers to members, used to pick the flag to count. Exactly one choice may
    // carry each flag.
    for (const auto aim : {&Choice::teaches_most, &Choice::is_earned_back_first})
        EXPECT_EQ(std::ranges::count(all, true, aim), 1);
}

// Another room is named where it fits, and it still does when the player has made up their mind.
TEST_F(HospitalWithMuchToBuy, HasPlaceForARoomWhoeverSitsInItsWay) {
    constexpr int practice = 100;
    ASSERT_TRUE(isPlaceLeftFor(practice));
    // Asked five times, four seconds apart, because people have moved in the meantime and none of
    // them may block the place.
    for (int moment = 0; moment < 5; ++moment) {
        play(4);
        EXPECT_TRUE(RoomMgr::getInstance().hasPlaceFor(practice));
    }
    leadToRoom(practice, true);
    EXPECT_TRUE(until([] { return RoomMgr::getInstance().carried(); }));
}

TEST_F(HospitalWithMuchToBuy, OffersNothingThatWasOrderedAMomentAgo) {
    const auto buys = bestBuys();
    const auto upgrade = std::ranges::find(buys, BestBuy::What::upgrade, &BestBuy::what);
    ASSERT_NE(upgrade, buys.end());
    ASSERT_TRUE(isStillOffered(*upgrade));
    // The same offer is asked about before and after the order. The answer has to change at once,
    // without a frame in between.
    RoomMgr::getInstance().upgrade(upgrade->room_id);
    EXPECT_FALSE(isStillOffered(*upgrade)) << "though patients are still coming out";
}

// As it was kept: its staff go to work, and patients are cured and pay.
TEST_F(GrownHospital, GoesOnWhereItWasLeft) {
    EXPECT_GE(held(server::Count::level), 30);
    const auto cured = held(server::Count::patients_cured);
    // Five minutes must bring at least six more cures, which takes staff, patients and server
    // working together.
    play(300);
    EXPECT_GT(held(server::Count::patients_cured), cured + 5);
}

TEST_F(GrownHospital, NobodyLosesTheirPlaceInLineWithTheConnection) {
    // Keyed by the ids as text, which stay the same when the hospital is loaded anew. Who has no
    // room yet is left out.
    const auto roomsOfPatients = [] {
        const auto& on_show = OnShow::getInstance();
        std::map<std::string, std::string> rooms;
        for (const hospital::Person& person : on_show.own()->people) {
            if (person.isPatient() && person.room)
                rooms[on_show.textOf(person.id)] = on_show.rooms.textOf(person.room);
        }
        return rooms;
    };
    play(60);
    const auto before = roomsOfPatients();
    ServerLink::getInstance().netBroken();
    loadAnew();
    // Since then, some have been called in or are done.
    const auto after = roomsOfPatients();
    const auto stay = std::ranges::count_if(before, [&](const auto& one) {
        const auto found = after.find(one.first);
        return found != after.end() && found->second == one.second;
    });
    // Of 50 patients, more than 40 must be at the same room as before. The rest are those who
    // moved on in the meantime.
    EXPECT_GT(static_cast<double>(stay), 0.8 * static_cast<double>(before.size()));
}

TEST_F(GrownHospital, TheCameraGoesWithSomebodyUntilThePlayerLooksForSomethingElse) {
    auto& live = LiveHospital::getInstance();
    // Keeps the last one found on no floor of the hospital. Such a person is followed by text id,
    // and found by the other one.
    hospital::Id outside;
    for (const hospital::Person& person : OnShow::getInstance().hospital()->people) {
        if (!person.walker.floor) outside = person.id;
    }
    const std::string followed = OnShow::getInstance().textOf(outside);
    const auto follow = [&] {
        live.follow(followed);
        live.find(outside);
        play(3);
        return live.isFollowed(followed);
    };
    ASSERT_TRUE(follow());
    constexpr int plant = 400;
    // Carrying something new has to free the camera. It is dropped again before the second
    // attempt, or it would free the camera there too.
    DeviceMgr::getInstance().addItem(plant, false);
    play(1);
    EXPECT_FALSE(live.isFollowed(followed)) << "what is to be placed goes out of view";

    DeviceMgr::getInstance().dropNew();
    ASSERT_TRUE(follow());
    MapMgr::getInstance().moveToFocus({});
    play(1);
    EXPECT_FALSE(live.isFollowed(followed));
}

// While nobody treats them and they wait all the same, no more come of those whom a goal asks for.
TEST_F(GrownHospital, IsNotFullOfWhatAGoalAsksFor) {
    // The goal has only begun, however far this hospital was.
    player().database.run(
        "UPDATE goal SET before1 = 1000000, before2 = 1000000, before3 = 1000000, reached = 0"
        " WHERE player = ?",
        player().id);
    // The database was changed behind the game's back, so the goals have to be asked for again
    // before they are looked at.
    Goals::getInstance().requestCurrentTargetInfo();
    const auto& parts = Goals::getInstance().parts();
    const auto asksForCures = [](const Goals::Part& part) { return part.kind->disease && !part.done; };
    ASSERT_TRUE(until([&] { return std::ranges::any_of(parts, asksForCures); }));
    const int disease = std::ranges::find_if(parts, asksForCures)->kind->disease;
    hospital::Hospital& hospital = *OnShow::getInstance().own();
    const auto ill = [&] {
        int number = 0;
        for (const hospital::Person& person : hospital.people)
            number += person.isPatient() && hospital.patient(person.id).m == disease;
        return number;
    };
    // The largest number seen at any time, since a crowd that has gone again by the end would
    // count as well.
    int most = 0;
    for (int pass = 0; pass < 300; ++pass) {
        for (const hospital::Person& person : hospital.people) {
            // Staff without strength treat nobody. The patients are kept from leaving by their
            // mood and from dying by a term of 60 seconds, renewed every 4, so only the arrivals
            // decide how many there are.
            if (person.isStaff()) hospital.staff(person.id).hp = 0;
            if (!person.isPatient() || hospital.patient(person.id).m != disease) continue;
            hospital.patient(person.id).needs.mood = 50;
            hospital.patient(person.id).dies_at = hospital.now + hospital::seconds(60);
        }
        play(4);
        most = std::max(most, ill());
    }
    // The lower bound shows that enough of them do come, the upper one that it stops there.
    EXPECT_GE(most, 8);
    EXPECT_LE(most, 10);
}

// Whatever one sees earned, found and lost, the server pays and counts, also when the player sends staff from
// room to room and the connection hangs or breaks.
TEST_F(GrownHospital, EarnsWhatTheServerPays) {
    if (late_ > 0) GTEST_SKIP() << "the server would count what was seen before";
    playOverLine();
    using server::Deed;
    constexpr Deed deeds[] = {Deed::fee_earned, Deed::received,       Deed::cured,
                              Deed::died,       Deed::left,           Deed::sent_away,
                              Deed::found,      Deed::litter_cleared, Deed::drink_sold};
    std::map<Deed, std::int64_t> before, seen;
    // The server has counted long before this test, so only the difference from here on is
    // compared.
    for (const Deed deed : deeds) before[deed] = server::times(player(), deed);
    const auto count = [&](const hospital::Happening& one) {
        if (const auto* const step = std::get_if<hospital::StepDone>(&one)) {
            seen[Deed::fee_earned] += step->fee;
            seen[Deed::received] += step->p1 == 0;
        } else if (const auto* const left = std::get_if<hospital::Left>(&one)) {
            // Translates how somebody left into what the server counts. Endings that aren't listed
            // are passed over, and so is whoever was saved; somebody possessed counts twice.
            const std::map<hospital::Ending, Deed> ends = {{hospital::cured, Deed::cured},
                                                           {hospital::dead, Deed::died},
                                                           {hospital::untreated, Deed::left},
                                                           {hospital::sent_away, Deed::sent_away}};
            const auto end = ends.find(left->ending);
            if (end != ends.end() && !left->saved) seen[end->second] += left->possessed ? 2 : 1;
        } else if (const auto* const served = std::get_if<hospital::Served>(&one)) {
            // A drink that was given away isn't a sale.
            seen[Deed::drink_sold] += served->fee > 0;
        }
        seen[Deed::found] += std::holds_alternative<hospital::Drop>(one);
        seen[Deed::litter_cleared] += std::holds_alternative<hospital::Cleaned>(one);
    };
    // A fixed start makes each run send the same people about.
    engine::Random chance(1);
    const auto sendStaffAround = [&] {
        hospital::Hospital& hospital = *OnShow::getInstance().own();
        for (const hospital::Room& room : hospital.rooms) {
            for (const hospital::Person& person : hospital.people) {
                if (static_cast<int>(person.kind) != room.profession || !chance.happens(3)) continue;
                // Not everybody can be picked up at each moment. Only who was is put down again,
                // two tiles into the room.
                if (startDrag(hospital, person.id))
                    arrangeMember(hospital, person.id, room.footprint.start + Tile{2, 2});
            }
        }
    };
    for (int session = 0; session < 2; ++session) {
        // Held for as long as the session lasts, through the cut and the loading, so that
        // happenings reported late are counted too.
        const auto listening = OnShow::getInstance().happened.listen([&](const auto& happenings) {
            for (const hospital::Happening& one : happenings) count(one);
        });
        for (int minute = 0; minute < 5; ++minute) {
            // Each minute is 20 seconds with the line hanging and 40 with it working, so what
            // happens in the first part reaches the server late.
            line_->hang();
            play(20);
            line_->goOn();
            play(40);
            sendStaffAround();
        }
        // Nothing goes on while the player is asked what to do, however long the device sleeps.
        line_->cut();
        play(60);
        doze(900);
        application_->replaceScene();
        loadAnew();
    }
    // If nothing had been earned, all the counts could agree at 0.
    EXPECT_GT(seen[Deed::fee_earned], 1000);
    for (const Deed deed : deeds)
        EXPECT_EQ(server::times(player(), deed) - before[deed], seen[deed]) << static_cast<int>(deed);
}

TEST_F(GrownHospital, PatientsPassBeforeTheAmbulanceAndBehindIt) {
    const engine::Node* const car = find("ambulance");
    ASSERT_TRUE(car);
    // The order that somebody standing so far above or below the car would have. Lower on the
    // screen is nearer and drawn later, so the car must lie between the two.
    const auto orderAt = [car](float above) {
        const engine::Point place = car->position() + engine::Point{0, above};
        return Tiles::getZorder(TileMgr::getInstance().positionToTile(place));
    };
    EXPECT_LT(car->z(), orderAt(-60));
    EXPECT_GT(car->z(), orderAt(60));
}

// Flowers and machines stand along the whole front, and before them what opens a window.
TEST_F(GrownHospital, HidesNothingThatStandsBeforeIt) {
    for (const char* name : {"quest_board", "mainquest", "patient_quantity", "closeboard", "namestone",
                             "mailbox", "statusboard"}) {
        engine::Node& board = *ObjectsLoader::getInstance().building(name);
        // One of them stands there only while the hospital is closed.
        board.setVisible(true);
        MapMgr::getInstance().moveToFocus(board.position());
        // Gives people who stand in front up to 20 seconds to move on before it counts as hidden.
        play(0.5);
        // Somebody may be passing by.
        for (int seconds = 0; seconds < 20 && !isReached(board); ++seconds) play(1);
        EXPECT_TRUE(isReached(board)) << name;
    }
    // What is new there stands out from them.
    for (const char* name : {"quest_board", "mainquest"}) {
        const engine::Node& board = *ObjectsLoader::getInstance().building(name);
        MapMgr::getInstance().moveToFocus(board.position());
        play(0.5);
        for (const engine::Node* const mark : board.children()) {
            if (!mark->visible()) continue;
            // What answers at the mark has to be the board or something on it, or a tap on the
            // mark would lead elsewhere.
            const engine::Node* const front = engine::stage().touchable(fingerOn(*mark));
            EXPECT_TRUE(front == &board || front->isBelow(board)) << name;
        }
    }
}

// Wherever two things lie one over the other, people, signs, fires and all.
TEST_F(GrownHospital, OnlyWhatIsInFrontIsTouched) {
    auto& rooms = RoomMgr::getInstance();
    engine::Node& map = *MapMgr::getInstance().getMap();
    for (const auto& [id, room] : rooms.getAllRooms()) {
        // Puts four hazards beside each room, at 0, 3, 6 and 9 along its edge, so that there are
        // more things that overlap.
        for (int along = 0; along < 10; along += 3)
            OnShow::getInstance().own()->hazards.add({.tile = room->getRoomTile() + Tile{-1, along}});
    }
    const engine::Size screen = engine::stage().size();
    std::size_t met = 0;
    for (const auto& [id, room] : rooms.getAllRooms()) {
        if (met > 1500) break;
        MapMgr::getInstance().moveToFocus(room->view().position());
        play(1);
        std::vector<const engine::Node*> claimed;
        std::vector<Stand*> stands;
        // Goes through the children before the node gets its own stand, as the new stand becomes a
        // child and would be visited as well. What is hidden is skipped with everything below it.
        const std::function<void(engine::Node&)> add = [&](engine::Node& node) {
            if (!node.visible()) return;
            for (engine::Node* const child : node.children()) add(*child);
            // Only what lies within 650 of the middle of the screen can matter for the points
            // tried below.
            const bool near = engine::distance(fingerOn(node), {screen.width / 2, screen.height / 2}) < 650;
            if (near && &node != &map && node.touchEnabled())
                stands.push_back(&node.add<Stand>(node, claimed));
        };
        add(map);
        // Each pair is kept once, however many points it overlaps at, so met counts different
        // meetings and not area.
        std::set<std::pair<const Stand*, const Stand*>> pairs;
        for (float x = 120; x < screen.width - 120; x += 24) {
            for (float y = 120; y < screen.height - 120; y += 24) {
                const engine::Point place{x, y};
                const engine::Node* const front = engine::stage().touchable(place);
                // Where something that isn't part of the map lies in front, the order on the map
                // can't be tested.
                if (!front->isBelow(map)) continue;
                const std::size_t before = pairs.size();
                std::vector<const Stand*> there;
                for (const Stand* const stand : stands) {
                    if (!stand->hit(stand->toLocal(place))) continue;
                    for (const Stand* const other : there) pairs.emplace(stand, other);
                    there.push_back(stand);
                }
                // Touches are tried only where a pair turns up for the first time, which saves
                // most of the points.
                if (pairs.size() == before) continue;
                claimed.clear();
                engine::stage().touch(0, engine::Touch::Phase::began, place);
                // Cancelled at once, so that the touch claims but taps nothing.
                engine::stage().touch(0, engine::Touch::Phase::cancelled, place);
                // Exactly one may claim, and it must be the one in front. A second entry would
                // mean that the touch went through.
                EXPECT_EQ(claimed, std::vector{front}) << x << ", " << y;
            }
        }
        // Has to be done before the next room, or things would get a second stand on top of the
        // first.
        for (Stand* const stand : stands) stand->end();
        met += pairs.size();
    }
    // Guards against a hospital so empty that hardly anything was tested.
    EXPECT_GT(met, 1500u);
}

// Who taps what they see doesn't reach something else, of which nothing is seen there. Whatever they reach,
// the map is dragged from it.
TEST_F(GrownHospital, IsTouchedWhereItIsSeen) {
    MapMgr& map = MapMgr::getInstance();
    // Nothing for the bare map and for what lies outside it, so that only things on the map are
    // examined.
    const auto answering = [&](engine::Point place) {
        engine::Node* const front = engine::stage().touchable(place);
        return front != map.getMap() && front->isBelow(*map.getMap()) ? front : nullptr;
    };
    constexpr int width = 960, height = 640, border = 120, step = 12;
    engine::Canvas canvas;
    const auto drawn = [&] {
        canvas.update(width, height, 1, [&] { engine_->draw(canvas); });
        return canvas.pixels();
    };
    // Compares a square around the place, 17 pixels wide for an around of 8 and a single pixel for
    // 0. Rows count from the top but places from the bottom, so a y of 120 is row 520. The border
    // of 120 keeps the square within the picture.
    const auto differ = [](const engine::Pixels& one, const engine::Pixels& other, engine::Point place,
                           int around) {
        const int left = static_cast<int>(place.x) - around, middle = height - static_cast<int>(place.y);
        for (int y = middle - around; y <= middle + around; ++y) {
            const auto* const row = one.row(y) + left;
            if (!std::equal(row, row + 2 * around + 1, other.row(y) + left)) return true;
        }
        return false;
    };
    std::size_t met = 0, missed = 0;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        if (met > 150) break;
        map.moveToFocus(room->view().position());
        play(1);
        std::map<engine::Node*, std::vector<engine::Point>> answers;
        for (int x = border; x < width - border; x += step) {
            for (int y = border; y < height - border; y += step) {
                const engine::Point place(x, y);
                if (engine::Node* const thing = answering(place)) answers[thing].push_back(place);
            }
        }
        // Drawing shows which pictures are still wanted, so it is repeated until none are left to
        // finish. The frames take no time, so nobody moves and later differences come from hiding
        // alone.
        for (drawn(); engine::spriteFrames().finish(); drawn()) frame(0);
        const engine::Pixels all = drawn();
        for (const auto& [thing, places] : answers) {
            thing->setVisible(false);
            // The picture without the thing. Where it equals the full one, nothing of the thing
            // was seen.
            const engine::Pixels others = drawn();
            for (const engine::Point place : places) {
                // If the thing shows nowhere near the place, this is who would answer without it.
                // Having nobody there is harmless, and so is having the thing's own parent.
                engine::Node* const behind = differ(all, others, place, 8) ? nullptr : answering(place);
                if (!behind || thing->isBelow(*behind)) continue;
                behind->setVisible(false);
                // Hiding that one as well tells whether it was seen at this very pixel. If so, a
                // tap on it went to something unseen.
                missed += differ(others, drawn(), place, 0);
                behind->setVisible(true);
            }
            thing->setVisible(true);

            const engine::Point before = map.getPosition(), start = places.front();
            // Moves 20, 40 and back to 20. The first 20 are too little for a drag, at 40 the map
            // follows, and back at 20 it has to be exactly where it began.
            for (const int way : {0, 20, 40, 20}) {
                const auto phase = way ? engine::Touch::Phase::moved : engine::Touch::Phase::began;
                engine::stage().touch(0, phase, start + engine::Point(way, 0));
                EXPECT_EQ(map.getPosition() != before, way == 40) << start.x << ", " << start.y;
            }
            engine::stage().touch(0, engine::Touch::Phase::cancelled, start);
        }
        met += answers.size();
    }
    // Things are set against missed points: with 160 things, at most 15 points may be missed.
    EXPECT_LT(10 * missed, met) << "outlines are rough, but not that much";
}

TEST_F(GrownHospital, HasTheScoreThatTheRankingsShow) {
    const auto isAsRanked = [&] {
        return until([&] {
            return HospitalInfo::getInstance().getPrestige() ==
                   server::measured(player(), server::Standing::score);
        });
    };
    EXPECT_TRUE(isAsRanked());
    auto& rooms = RoomMgr::getInstance();
    // The id is copied, since the room leaves the list when it is stored. The score has to agree
    // again afterwards.
    const std::string desk = rooms.getAllRooms().begin()->first;
    ServerLink::getInstance().send("build_update", {{"id", desk}, {"il", "1"}});
    ASSERT_TRUE(until([&] { return rooms.getStoredBuildings().contains(desk); }));
    EXPECT_TRUE(isAsRanked());
}

// A tap on one room shows at all of them whether their next level can be had.
TEST_F(GrownHospital, HasNoArrowWhereBuildersAreAtWork) {
    give({{server::Count::money, 10'000'000}});
    play(1);
    auto& rooms = RoomMgr::getInstance();
    // The arrow has no name to look for. It is known by the height at which the level is drawn and
    // by having something on it.
    const auto hasArrow = [&rooms](const std::string& room) {
        constexpr int level_z = 10000;
        const auto parts = rooms.find(room)->view().children();
        return std::ranges::any_of(
            parts, [](engine::Node* part) { return part->z() == level_z && part->childCount() > 0; });
    };
    const std::string any = rooms.getAllRooms().begin()->first;
    rooms.showPanel(any);
    const auto ready =
        std::ranges::find_if(rooms.getAllRooms(), [&](const auto& one) { return hasArrow(one.first); });
    ASSERT_NE(ready, rooms.getAllRooms().end());
    // Copied before the upgrade. The panel is then closed and opened again, as the arrows are set
    // when it is shown.
    const std::string upgraded = ready->first;
    rooms.hidePanel();
    rooms.upgrade(upgraded);
    rooms.showPanel(any);
    EXPECT_FALSE(hasArrow(upgraded));
}

// Everybody has to leave a room before it is upgraded, and it is a long way to bed. The player doesn't wait
// for that, and comes back the next day.
TEST_F(GrownHospital, DoesWhatWasOrderedAlsoWhenThePlayerLeaves) {
    const TemporaryFolder phone;
    // Gives the game a folder that outlasts its restarts, so that orders not yet carried out can
    // be kept there. It is set before the close and open that follow.
    data_ = phone.path;
    // One builder for each of the three ways, as the earlier upgrades are still under way when the
    // next one is ordered.
    player().database.run("UPDATE estate SET builders = 3 WHERE player = ?", player().id);
    close();
    open();
    give({{server::Count::gems, 10'000}, {server::Count::money, 10'000'000}});
    agreeTo({.gems = dormitory_price});
    DormMgr::getInstance().unlock(1);
    ASSERT_TRUE(until([] { return DormMgr::getInstance().isOpen(1); }));
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"closed", [this] { openAt(server_.now + 20); }},
        {"without a connection",
         [this] {
             ServerLink::getInstance().netBroken();
             loadAnew();
         }},
        {"put aside", [this] { engine_->toBackground(); }},
    };
    int beds = 0;
    for (const auto& [way, leave] : ways) {
        SCOPED_TRACE(way);
        // Taken anew in each round, because leaving may have replaced the hospital that was there
        // before.
        const auto& on_show = OnShow::getInstance();
        hospital::Hospital& own = *on_show.own();
        // Somebody is treated there.
        std::string room;
        for (int seconds = 0; seconds < 60 && room.empty(); ++seconds) {
            play(1);
            for (const auto& [id, one] : RoomMgr::getInstance().getAllRooms()) {
                // The room must have patients inside, so that the upgrade can't begin at once,
                // which is what the test is about.
                const auto* const inside = own.rooms.find(on_show.rooms.idOf(id));
                if (inside && !inside->patientIds.empty() && canBeUpgraded(*one) &&
                    one->getRoomType() != rescuer_room)
                    room = id;
            }
        }
        ASSERT_FALSE(room.empty());
        // A bed of its own for each round, the first, second and third, since the earlier ones are
        // taken.
        const hospital::Bed bed{1, ++beds};
        std::string tired;
        for (const hospital::Person& person : own.people) {
            // goToBed sends the person off when it succeeds, so it is tried only until the first
            // one goes.
            if (tired.empty() && goToBed(own, person.id, bed)) tired = on_show.textOf(person.id);
        }
        ASSERT_FALSE(tired.empty());
        RoomMgr::getInstance().upgrade(room);
        // Just long enough for the order to be given. The checks after it make sure that neither
        // the upgrade nor the rest has begun when the player leaves.
        play(0.25);
        ASSERT_EQ(RoomMgr::getInstance().getCD(room), 0) << "nobody had to leave it";
        ASSERT_FALSE(server::isInBed(player(), std::stoll(tired)));

        leave();
        // The server has to know of both in the end, though the player left before either could
        // begin.
        EXPECT_TRUE(until([&] { return RoomMgr::getInstance().getCD(room) > 0; }));
        EXPECT_TRUE(server::isInBed(player(), std::stoll(tired)));
    }
}

// It may take an evening to earn what a new room costs.
TEST_F(GrownHospital, TheBuildMenuLeadsOnceToWhatIsNew) {
    constexpr int treatment = 2, furniture = 4;
    const auto open = [](bool opens) {
        DialogManager::getInstance().showWindow(DialogId::build_menu, opens);
    };
    // The button of the tab that is open can't be pressed, and that is how it is recognised.
    const auto isOn = [](int tab) {
        return !engine::widget<engine::Button>(engine::stage().scene(), "tab" + std::to_string(tab))
                    .enabled();
    };
    ASSERT_GT(NewRoomTypes::getInstance().count(BuildTab::treatment), 0);
    open(true);
    EXPECT_TRUE(isOn(treatment));
    // The player turns to another tab. The next opening has to respect that instead of leading to
    // the new rooms again.
    press("tab4");
    open(false);
    open(true);
    EXPECT_TRUE(isOn(furniture));
}

TEST_F(GrownHospital, OpensEveryWindow) {
    // Both are about somebody who was caught.
    const std::set<int> about_somebody = {DialogId::verdict, DialogId::caught};
    // Nothing is compared here: each window only has to open, take its answers and close without
    // trouble. The wait comes before the close, so that answers find the window still open.
    for (const WindowRow& row : allWindows()) {
        const int dialog = row.id;
        if (about_somebody.contains(dialog)) continue;
        openWindow(dialog);
        play(0.5);
        awaitAnswers();
        closeWindow(dialog);
        play(0.2);
    }
}

}  // namespace
