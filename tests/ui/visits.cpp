/*
 * Sends the player to other hospitals on one test server and back, and checks what is shown there,
 * what is held back until the return and what the own hospital keeps. A second client, logged in
 * by the fixture, owns the usual destination. Rooms, staff and the hospital on show switch with
 * each journey, so the same calls count the host's things during a visit and the own ones
 * afterwards, while the player's holdings stay their own. A journey counts as finished once arrive
 * has seen the staff and let the scene settle; the tests change or measure things around that.
 */
#include "app/visits/visit_mgr.h"

#include <algorithm>
#include <array>
#include <map>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/contests/emergencies.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/life/let_in.h"
#include "app/life/on_show.h"
#include "app/map/first_land.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/people/live_hospital.h"
#include "app/progress/ranking.h"
#include "app/progress/tutorial.h"
#include "app/records/own_union.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers_cover.h"
#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "app/views/waiting_veil.h"
#include "app/views/windows.h"
#include "app/visitors/inspector.h"
#include "building_game.h"
#include "data/rooms.h"
#include "data/unions.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "framework/serialize.h"
#include "hospital/hazards.h"
#include "hospital/rooms.h"
#include "net/server_messages.h"
#include "server/deeds.h"
#include "server/hospital.h"
#include "server/skills.h"
#include "server/staff.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/set_out.h"

namespace {

// Ben plays as well, and has a room and a doctor.
class Visit : public BuildingGame {
 protected:
    // The host needs an account before anything can be built or hired for it. The one room and the
    // one doctor made here are the numbers that the tests expect to see during a visit.
    Visit() {
        ben_.logIn("the long id of Ben");
        ben_.ask("build_create", {{"tp", 100}, {"x", 20}, {"y", 30}, {"dr", "f"}, {"z", 90}},
                 "build_create_resp");
        hire(ben_.player, 11000);
    }
    // Writes to the server's own records instead of sending a request, so it serves for the player
    // as well as for the host, and also while the player is elsewhere.
    void hire(const std::string& player, int kind) {
        server::addMember(server_.player(player), *EmployeeRow::get(kind));
    }

    // Setting out must switch away from the own city at once; only the arrival takes time. A
    // journey that is expected to fail therefore calls setOut itself.
    void visit() {
        setOut(ben_.player, "Ben's");
        ASSERT_FALSE(app().isMyCity);
        arrive();
    }
    // News is read before the button is pressed, so that none of it is still open for the press.
    void comeHome() {
        readNews();
        press("back");
        arrive();
    }
    // Ends a journey in either direction. The staff being there isn't the whole of it: two more
    // seconds pass before the journey itself must be over.
    void arrive() {
        ASSERT_TRUE(until([] { return LiveHospital::getInstance().isStaffThere(); }));
        play(2);
        ASSERT_FALSE(VisitMgr::getInstance().isOnTheWay());
    }

    // Counts the hospital that is on show, whoever owns it. To compare with home, take the number
    // before leaving.
    static std::size_t standing() { return rooms().getAllRooms().size(); }
    static std::size_t staff() { return StaffRoster::getInstance().getMembers().size(); }

    // Shares the fixture's server, which the base class has set up by the time members are made.
    // Being a member, it is ready before the constructor's body uses it.
    TestGame ben_{server_};
};

TEST_F(Visit, ShowsTheOtherHospitalAndThenTheOwnOneAgain) {
    const auto own_rooms = standing(), own_staff = staff();
    visit();
    EXPECT_EQ(standing(), 1u);
    EXPECT_EQ(staff(), 1u);
    EXPECT_EQ(server::times(player(), server::Deed::visited), 1);

    const auto money = held(server::Count::money);
    play(60);
    EXPECT_EQ(held(server::Count::money), money) << "somebody is treated there for the visitor";
    comeHome();
    EXPECT_EQ(standing(), own_rooms);
    EXPECT_EQ(staff(), own_staff);
}

TEST_F(Visit, TheStaffIsAsGoodAsItsOwnUnionMakesIt) {
    // Differs from the player's own union at level 3, so the bonus shows whose level was used.
    constexpr int union_level = 15;
    setOwnUnion(OwnUnion{.level = 3});
    visit();
    // Handed straight to the client as if the server had sent it. The inner table is serialized,
    // as the message carries it as text.
    ServerMessages::getInstance().dispatch("get_person_info_resp",
                                           {{"rs", serialize({{"level", 1}, {"union_level", union_level}})}});
    ASSERT_EQ(staff(), 1u);
    EXPECT_EQ(StaffRoster::getInstance().getMembers().begin()->second.abilities().union_bonus,
              UnionLevelRow::get(union_level)->perks[5]);
}

TEST_F(Visit, BeginsAtTheHospital) {
    auto& map = MapMgr::getInstance();
    constexpr engine::Point far_away{200, 200};
    // The view is taken far from the first land, so that finding it in the middle later is the
    // work of the visit.
    map.moveToFocus(far_away);
    play(1);
    visit();
    // All rooms come into the middle.
    play(3);
    const engine::Point seen = map.getMap()->toScreen(first_land);
    EXPECT_LT(distance(seen, {engine::stage().size().width / 2, engine::stage().size().height / 2}), 200);
    // The last patients at home have brought a level, and that an ambulance.
    give({{server::Count::level, 8}});
    play(2);
    EXPECT_EQ(map.getMap()->toScreen(first_land), seen);
}

TEST_F(Visit, AGraduateStillWantsToBeSeenAfterwards) {
    constexpr int doctor = 11000, general_practice = 100;
    give({{server::item(doctor), 1}});
    // The employee's id is needed below and exists only once the roster has received them.
    ASSERT_TRUE(until([] { return staff() > 0; }));
    const std::string graduate = StaffRoster::getInstance().getMembers().begin()->first;
    // The time in the row lies one second before the server's now, so the course needn't be played
    // through.
    player().database.run("INSERT INTO course VALUES (?, ?, 0, ?, 1, 1)", graduate, general_practice,
                          player().now - 1);
    server::tellSkill(player(), std::stoll(graduate), general_practice);
    const auto isToldOf = [] { return Attention::getInstance().isWaiting(News::function); };
    openWindow(DialogId::settings);
    play(3 + late_);
    // Has to hold before the next window and the visit, or their checks would say nothing about
    // news that is kept.
    ASSERT_TRUE(isToldOf());
    openWindow(DialogId::bag);
    EXPECT_TRUE(isToldOf()) << "another window has opened";
    visit();
    EXPECT_TRUE(isToldOf());
}

// They come, wait and are treated before the visitor's eyes. Nobody is paid for it, and nobody follows home.
TEST_F(Visit, AHospitalInFullSwingHasItsPatients) {
    // Set before the second host logs in, so that this new hospital begins with it.
    server_.running.world().first_level = 10;
    TestGame clara{server_};
    clara.logIn("the long id of Clara");
    setOut(clara.player, "Clara's");
    arrive();
    const auto money = held(server::Count::money), cured = held(server::Count::patients_cured);
    const auto patients = [] { return OnShow::getInstance().hospital()->patientCount(); };
    // More than two at the start and again after 90 seconds: the place is neither empty on arrival
    // nor drained while it is watched.
    EXPECT_GT(patients(), 2);
    play(90);
    EXPECT_GT(patients(), 2);
    EXPECT_EQ(held(server::Count::money), money);
    EXPECT_EQ(held(server::Count::patients_cured), cured);
    comeHome();
    // The own hospital had no patients, so anybody found here would have come along from the
    // visit.
    EXPECT_EQ(patients(), 0);
}

// Whoever is tired there is no business of the visitor, whose own drinks would do nothing.
TEST_F(Visit, ASignOverAHeadLeadsNowhere) {
    // The button is found in both cases; what differs is whether it is visible. Half a second
    // passes between finding and reading it, so the window has had time to settle.
    const auto leadsOn = [this] {
        constexpr int sleepy = 700;
        openWindow(DialogId::guide, sleepy);
        EXPECT_TRUE(until([] { return find("go") != nullptr; }));
        play(0.5);
        return find("go")->visible();
    };
    EXPECT_TRUE(leadsOn());
    visit();
    EXPECT_FALSE(leadsOn());
}

// Whoever led there, the chat say, may know an older name.
TEST_F(Visit, ShowsTheNameThatTheHospitalHasNow) {
    server_.running.world().database.run("UPDATE hospital SET name = 'Seaside' WHERE player = ?",
                                         std::stoll(ben_.player));
    visit();
    // The name stands in the same bar as the way back, so the bar is reached through that button.
    // The name given to setOut was another, so this one must come from the server.
    engine::Node& bar = *engine::stage().scene().find("back")->parent();
    EXPECT_EQ(engine::widget<engine::Label>(bar, "name").text(), "Seaside");
}

// Somebody has nodded off at home while the player was looking for whom to visit.
TEST_F(Visit, NewsFromHomeDontFollow) {
    // Counts whatever lies in the layer of tips, so a banner of another kind would be noticed,
    // too.
    const auto banners = [] { return UILayers::getInstance().getLayer(tips_layer)->children().size(); };
    openWindow(DialogId::rankings);
    play(1);
    OnShow::getInstance().own()->tell(hospital::Notice{hospital::Notice::asleep});
    play(1);
    // Makes sure that there was a banner to lose; otherwise an empty layer after the journey would
    // prove nothing.
    ASSERT_EQ(banners(), 1u);
    visit();
    EXPECT_EQ(banners(), 0u);
}

// Its window leads to the own hospital.
TEST_F(Visit, WhatHappensAtHomeIsToldThere) {
    const auto isTold = [] { return DialogManager::getInstance().isOpen(DialogId::patient_limit); };
    constexpr int last_step = 70029;
    Tutorial::getInstance().reach(last_step);
    openWindow(DialogId::rankings);
    play(1);
    // The callback opens the window itself, so an open window shows that the news had its turn. It
    // is told while the rankings are open and must wait through the whole visit.
    Attention::getInstance().tell(News::limit, [] {
        openWindow(DialogId::patient_limit);
        return nullptr;
    });
    play(1);
    visit();
    EXPECT_FALSE(isTold());
    comeHome();
    EXPECT_TRUE(inTime(isTold));
}

// A season pass that ends brings somebody at any hour.
TEST_F(Visit, ANewColleagueWaitsAtHome) {
    constexpr int doctor = 11000;
    const auto own_staff = staff();
    // Counts the people who walk about in the hospital on show, whereas staff counts the roster.
    // Both are checked in the end, since somebody could be listed without standing there.
    const auto people = [] {
        std::size_t employed = 0;
        for (const hospital::Person& person : OnShow::getInstance().hospital()->people)
            employed += person.isStaff();
        return employed;
    };
    visit();
    hire(app().player_id, doctor);
    play(1);
    // The new colleague belongs to the player, so the one person seen here is still the host's
    // doctor.
    EXPECT_EQ(people(), 1u);
    comeHome();
    EXPECT_EQ(staff(), own_staff + 1);
    EXPECT_EQ(people(), own_staff + 1);
}

TEST_F(Visit, BeginsInTheWindowThatItCloses) {
    openWindow(DialogId::player, ben_.player);
    // Looked up at each call, because the button may not exist yet when the waiting begins; it
    // must also be visible before it is pressed.
    const auto way = [] { return engine::stage().scene().find("visit"); };
    ASSERT_TRUE(until([&] { return way() && way()->visible(); }));
    press(*static_cast<engine::Button*>(way()));
    // The press has already set out, so just the arrival is left to wait for.
    arrive();
    EXPECT_EQ(standing(), 1u);
    EXPECT_EQ(staff(), 1u);
}

// What they have said may still stand in the chat.
TEST_F(Visit, ToSomebodyWhoHasGoneLeadsHome) {
    const auto own_rooms = standing();
    server_.running.world().database.run("DELETE FROM hospital WHERE player = ?", std::stoll(ben_.player));
    // The fixture's visit would insist on being away at once, but this journey has to end at home.
    setOut(ben_.player, "Ben's");
    EXPECT_TRUE(until([] { return app().isMyCity; })) << "the own hospital is shown as theirs";
    arrive();
    EXPECT_EQ(standing(), own_rooms);
    // The button that leads back must not be left over from the journey that failed.
    EXPECT_TRUE(engine::stage().scene().find("back") == nullptr);

    openWindow(DialogId::player, ben_.player);
    EXPECT_TRUE(until([] { return !DialogManager::getInstance().isOpen(DialogId::player); }));
}

// Whoever is impatient with what they have asked for doesn't mean to end the visit.
TEST_F(Visit, EndsWhereTheServerLeavesSomethingOut) {
    playOverLine();
    // Stands between server and client and lets the rest of the talk through. Text may arrive in
    // pieces, so the reader lives on in the lambda, which must be mutable for that, and gives out
    // whole packets. Each is decoded to learn its name, then framed anew; the one answer is
    // dropped, and so is what can't be decoded. An unfinished packet yields an empty string until
    // the rest arrives.
    line_->retell = [reader = FrameReader(Sender::server)](auto, const std::string& said) mutable {
        reader.add(said);
        std::string told;
        while (const auto packed = reader.next()) {
            const auto heard = TestServer::protocol().s2c.decode(*packed);
            if (heard && heard->message->name != "get_person_member_resp")
                told += ::frame(Sender::server, *packed).value();
        }
        return told;
    };
    setOut(ben_.player, "Ben's");
    play(50);
    EXPECT_TRUE(ServerLink::getInstance().connected());
    // Together 70 seconds: the client must still be patient after 50 and have given up by now.
    play(20);
    EXPECT_FALSE(ServerLink::getInstance().connected()) << "the player waits for ever";
}

TEST_F(Visit, GoesOnWhileTheBackKeyWaitsForAnAnswer) {
    visit();
    coverUntilAnswered();
    ASSERT_TRUE(WaitingVeil::getInstance().showing());
    // The same key is pressed twice. While the veil is up it may not start the journey home; once
    // the answers are in, it must.
    engine::engine().backKey();
    EXPECT_FALSE(VisitMgr::getInstance().isOnTheWay());
    awaitAnswers();
    engine::engine().backKey();
    EXPECT_TRUE(VisitMgr::getInstance().isOnTheWay());
}

// Ten times there and back: nothing of the other hospital stays, and nothing of the own one is lost.
TEST_F(Visit, LeavesTheOwnHospitalAsItWas) {
    hire(app().player_id, 11000);
    // Brings map nodes, rooms, staff and money into one array, so that a single comparison covers
    // them. The casts give the elements one type, which the deduced array needs.
    const auto all = [this] {
        return std::array{static_cast<std::int64_t>(MapMgr::getInstance().getMap()->children().size()),
                          static_cast<std::int64_t>(standing()), static_cast<std::int64_t>(staff()),
                          held(server::Count::money)};
    };
    // One journey is made before measuring, so that the later ones are compared with a hospital
    // that has itself been left and rebuilt.
    visit();
    comeHome();
    const auto before = all();
    for (int time = 0; time < 10; ++time) {
        visit();
        comeHome();
    }
    EXPECT_EQ(all(), before);

    // What is being built goes on.
    const std::string room = build(100, {20, 30}, Side::front);
    // Kept as a moment and not as a remaining time, which shrinks on the way. With 60 seconds left
    // at 1000 the end is 1060; at 1010 there must be 50 left. The tolerance allows for the
    // loading.
    const double end = server_.now + rooms().getCD(room);
    visit();
    comeHome();
    EXPECT_NEAR(server_.now + rooms().getCD(room), end, 2 + loading_);
}

// Nobody gets better, and no fire goes out, because the player looked away.
TEST_F(Visit, TroubleWaitsAtHome) {
    const std::string room = build(100, {20, 30}, Side::front);
    play(rooms().getCD(room) + 1);
    ASSERT_TRUE(until([&] { return status(room) == RoomStatus::active; }));
    hire(app().player_id, 11000);
    visit();
    // The new doctor was hired behind the client's back; one journey brings them into the own
    // hospital before the patient is let in.
    comeHome();
    letIn(300000, {});

    constexpr int low = 20;
    // The listener is called again and again as the hospital lives, but the trouble may come just
    // once. The exchange reads the flag and clears it in one go, so later calls return at once.
    bool happens = true;
    const auto trouble = OnShow::getInstance().lived.listen([&](hospital::Hospital& hospital) {
        if (!std::exchange(happens, false)) return;
        placeHazard(hospital, hospital::Hazard::Kind::fire, hospital.gate);
        for (const hospital::Room& room : hospital.rooms)
            shutRoom(hospital, room.id, hospital::Room::Shut::infected, 60);
        // Both branches name a number that can be written to, so the assignment lowers the
        // strength of staff and the mood of patients alike.
        for (const hospital::Person& person : hospital.people)
            (person.isStaff() ? hospital.staff(person.id).hp : hospital.patient(person.id).needs.mood) = low;
    });
    // Counts the rooms closed by the infection in the hospital on show, so it has to be called at
    // home to tell of the own ones.
    const auto shut = [&] {
        int rooms = 0;
        for (const hospital::Room& room : OnShow::getInstance().hospital()->rooms)
            rooms += room.shut == hospital::Room::Shut::infected;
        return rooms;
    };
    play(1);
    ASSERT_GT(shut(), 0);
    visit();
    // The fire is real but at home; the host's hospital must show none of it.
    EXPECT_TRUE(OnShow::getInstance().hospital()->hazards.empty());
    EXPECT_FALSE(engine::stage().scene().find("skip")) << "a visitor can pay for the own rooms there";
    comeHome();
    EXPECT_EQ(OnShow::getInstance().hospital()->hazards.size(), 1u);
    EXPECT_GT(shut(), 0);
    // The doctor and the one patient: nobody is lost or doubled by the journey.
    EXPECT_EQ(OnShow::getInstance().hospital()->people.size(), 2u);
    // Time goes on a little around the journey, so the values may drift from 20, but not by more
    // than 5.
    for (const hospital::Person& person : OnShow::getInstance().hospital()->people)
        EXPECT_NEAR(person.isStaff() ? OnShow::getInstance().hospital()->staff(person.id).hp
                                     : OnShow::getInstance().hospital()->patient(person.id).needs.mood,
                    low, 5);
    visit();
    // The rooms were shut for 60 seconds. This minute and the journeys outlast that, so on return
    // they must be open again and the fire out: time at home is made up for, not skipped.
    play(60);
    comeHome();
    EXPECT_TRUE(OnShow::getInstance().hospital()->hazards.empty());
    EXPECT_EQ(shut(), 0);
}

// A visit or the layout editor makes the hospital anew, but not the evening.
TEST_F(Visit, WhatWasMetFoundAndUsedStaysSo) {
    constexpr int met = 206000, card = 60001;
    // Good until the journey, which makes the hospital anew; the values are therefore read
    // afterwards through a reference fetched again.
    hospital::Hospital& evening = *OnShow::getInstance().own();
    evening.diseases_met.push_back(met);
    evening.cards_dropped[card] = 3;
    evening.death_protections = 2;
    evening.sent_home.push_back({300000, {.m = 200006}});
    visit();
    comeHome();
    const hospital::Hospital& home = *OnShow::getInstance().own();
    // Exactly once: the list may neither lose the entry nor gain it a second time when it is
    // carried over.
    EXPECT_EQ(std::ranges::count(home.diseases_met, met), 1);
    EXPECT_EQ(home.cards_dropped, (std::map<int, int>{{card, 3}}));
    EXPECT_EQ(home.death_protections, 2);
    EXPECT_EQ(home.sent_home.size(), 1u);
}

// From a visit one can go on to the next hospital.
// Whoever is hired there would come into the other hospital.
TEST_F(Visit, AShopWaitsAtHome) {
    visit();
    // The same message and button open the shop at home, so the visit is what has to stop it.
    ServerMessages::getInstance().dispatch("caught_rabbit_resp",
                                           {{"id", "8"}, {"ret", "1"}, {"egg_type", "3"}});
    press("shop");
    play(1);
    EXPECT_FALSE(DialogManager::getInstance().isOpen(DialogId::easter_shop));
}

TEST_F(Visit, LeadsOnToTheNext) {
    TestGame cleo(server_);
    cleo.logIn("the long id of Cleo");
    visit();
    setOut(cleo.player, "Cleo's");
    arrive();
    // This host has built nothing, while the first one has a room. Zero therefore shows that the
    // second hospital replaced the first.
    EXPECT_EQ(standing(), 0u);
    EXPECT_EQ(server::times(player(), server::Deed::visited), 2);
    // The connection is lost there: the next session begins at home.
    application_->replaceScene();
    loadAnew();
    EXPECT_TRUE(app().isMyCity);
    // The server must agree as well: the hospital it now takes to be on show is the player's own.
    EXPECT_EQ(player().onShow().id, std::stoll(app().player_id));
}

// An emergency doesn't wait, but what came of it is told at home.
TEST_F(Visit, AnEmergencyThatEndsMeanwhileIsToldAtHome) {
    give({{server::Count::level, 7}});
    // What is given is added to the level held, so 7 on top of 1 makes 8. The client has to hear
    // of it before the window is opened.
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() == 8; }));
    finishTutorial();
    openWindow(DialogId::emergency);
    ASSERT_TRUE(until([] { return engine::stage().scene().find("batch1") != nullptr; }));
    press(engine::widget<engine::Button>(*engine::stage().scene().find("batch1"), "accept"));
    ASSERT_TRUE(until([] { return Emergencies::getInstance().present().has_value(); }));
    visit();
    // The length is read before time moves on, while the emergency is still present. Two seconds
    // more make sure that it has ended during the visit.
    play(Emergencies::getInstance().present()->row().time + 2);
    EXPECT_FALSE(engine::stage().scene().find("prizes"));
    comeHome();
    EXPECT_TRUE(inTime([] { return engine::stage().scene().find("prizes") != nullptr; }));
}

TEST_F(Visit, NewRankingsLeaveTheReaderWhereTheyAre) {
    constexpr int many = 20;
    Value places;
    for (int place = 1; place <= many; ++place) places.set(place, {{"pid", "7"}, {"name", "Ben"}});
    const Value lists = {{"rs", serialize({{"score", {{"leardboard_socre", places}}}})}};
    // Sends the same list each time, so a change of place in the second round can come from the
    // redrawing alone.
    const auto tell = [&lists] { ServerMessages::getInstance().dispatch("get_leardboard_list_resp", lists); };
    tell();
    openWindow(DialogId::rankings);
    play(0.5);
    // Fetched once and used again after the second message, so the update must refill this list
    // and not replace it.
    auto& rows = engine::widget<engine::List>(engine::stage().scene(), "places");
    rows.scrollTo(rows.reach());
    tell();
    // The list must be longer than its window; otherwise both sides of the next check would be
    // zero and match by themselves.
    EXPECT_GT(rows.reach().y, 0);
    EXPECT_EQ(rows.scrolled().y, rows.reach().y);
}

TEST_F(Visit, BeginsAtTheBoardOfTheRankings) {
    give({{server::Count::level, 7}});
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() == 8; }));
    // Touches the board directly with a finished tap, so it doesn't matter where the map lies or
    // what covers the building.
    const auto opens = [this] {
        ObjectsLoader::getInstance().building("ranking")->touched(
            {.phase = engine::Touch::Phase::ended, .tap = true});
        play(1);
        return DialogManager::getInstance().isOpen(DialogId::rankings);
    };
    EXPECT_TRUE(opens());
    // Closed again, or the next call would find the window still open from this one.
    closeWindow(DialogId::rankings);
    // Brings the inspector in without a purchase. From here on the board must stay shut, and he is
    // still there when the visit begins below.
    Inspector::getInstance().addRole();
    play(1);
    EXPECT_FALSE(opens()) << "nobody leaves while the inspector looks around";

    // This journey doesn't go through the board, so it can start while he is about. Setting out
    // has to bring his report at once, unlike other news, which waits at home.
    visit();
    EXPECT_TRUE(DialogManager::getInstance().isOpen(DialogId::verdict))
        << "what he pays comes with his report, and the game may close before they are back";
}

}  // namespace
