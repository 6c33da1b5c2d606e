/*
 * Sends a hospital its special guests, mostly by buying the matching expansion on a test server,
 * and checks what each does to litter, money, patients, windows and the view. The fixture finds a
 * guest as the map node named "visitor", so the tests work with one guest at a time and look it up
 * again after each wait, since it walks, runs or leaves. Outcomes are read from the living
 * hospital, the expansion manager and the open dialogs. Guests follow game time, which the tests
 * move on with play. The last test scores an inspection without a hospital.
 */
#include <algorithm>
#include <cmath>
#include <string>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/hospital_info.h"
#include "app/life/let_in.h"
#include "app/life/on_show.h"
#include "app/map/entry_building.h"
#include "app/map/expansion_mgr.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/tile_mgr.h"
#include "app/people/live_hospital.h"
#include "app/placing/hand.h"
#include "app/server_link.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "app/visitors/inspection.h"
#include "app/visitors/inspector.h"
#include "data/day.h"
#include "data/table.h"
#include "data/visitors.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "hospital/departures.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "server/staff.h"
#include "ui/windows/dialog_manager.h"

namespace {

constexpr int inspector = 1004, thief = 1005, pet = 1006;

class SpecialVisitors : public HospitalGame {
 protected:
    // The tutorial is finished before a test body begins, so the tests start in ordinary play.
    explicit SpecialVisitors(int level = 1, double date = 0) : HospitalGame(level, date) { finishTutorial(); }

    // Gems and agreement come before the request, which goes straight to the server link instead
    // of through a window. A failed ASSERT leaves just this helper and not the test, which is why
    // callers check for the visitor themselves.
    void buy(int expansion) {
        give({{server::Count::gems, 1000}});
        agreeTo({.gems = 10'000});
        ServerLink::getInstance().send("get_expansion_buy", {{"id", std::to_string(expansion)}});
        ASSERT_TRUE(until([&] { return ExpansionMgr::getInstance().owns(expansion); }));
        play(1);
    }
    static const hospital::Hospital& hospital() { return *OnShow::getInstance().hospital(); }
    // The only one on the map who isn't of the hospital.
    static engine::Node* visitor() { return MapMgr::getInstance().getMap()->find("visitor"); }
    // Needs a visitor on the map, for its node is used unchecked. The node is looked up again
    // after the map has moved, so the tap lands where the visitor stands by then; {20, 30} is a
    // point in its own coordinates.
    void tapVisitor() {
        // A patient may have brought a new disease.
        readNews();
        MapMgr::getInstance().moveToFocus(visitor()->position());
        play(0.25);
        tap(visitor()->toScreen({20, 30}));
        play(0.25);
    }
    // Looks before each second of play, so a condition that already holds costs no time. With 5
    // seconds it plays at most five times, then looks once more, so a condition met in the last
    // second still counts.
    bool waitFor(int seconds, const std::function<bool()>& reached) {
        for (; !reached() && seconds > 0; --seconds) play(1);
        return reached();
    }
};

TEST_F(SpecialVisitors, APetEatsTheLitter) {
    // The litter lies five tiles from the gate. The request takes map pixels, not tiles, hence the
    // conversion.
    const engine::Point place = TileMgr::getInstance().tileToPixel(hospital().gate + Tile{0, -5});
    ServerLink::getInstance().send(
        "create_rubbish",
        {{"r_t", serialize(Value::list({{{"t", 1}, {"x", place.x}, {"y", place.y}, {"z", 90}}}))}});
    ASSERT_TRUE(until([] { return hospital().litter.size() == 1; }));
    // The view starts from a fixed place, so that the check below doesn't hang on where the map
    // happened to lie.
    MapMgr::getInstance().moveToFocus({});
    buy(pet);
    ASSERT_TRUE(visitor());
    const engine::Size screen = engine::stage().size();
    EXPECT_TRUE((engine::Rect{0, 0, screen.width, screen.height}.contains(visitor()->toScreen({}))))
        << "the player sees it come";
    EXPECT_TRUE(waitFor(60, [] { return hospital().litter.empty(); }));

    MapMgr& map = MapMgr::getInstance();
    map.moveToFocus(visitor()->position());
    play(0.25);
    // Both values are taken before the first touch: the finger starts on the visitor itself, and
    // the map's position is the one to compare with. The finger travels 60 and the map must follow
    // by more than 10, so the exact distance doesn't matter.
    const engine::Point finger = visitor()->toScreen({20, 30}), before = map.getPosition();
    engine::stage().touch(0, engine::Touch::Phase::began, finger);
    for (const float aside : {30, 60})
        engine::stage().touch(0, engine::Touch::Phase::moved, finger + engine::Point{aside, 0});
    engine::stage().touch(0, engine::Touch::Phase::ended, finger + engine::Point{60, 0});
    EXPECT_GT(engine::distance(map.getPosition(), before), 10) << "the map is dragged from there, too";

    // The visitor and the eaten litter must both outlast a new start, so this shows what was kept
    // and not what the scene still held.
    close();
    open();
    EXPECT_TRUE(waitFor(5, [] { return visitor(); })) << "it stays";
    EXPECT_TRUE(hospital().litter.empty());
}

TEST_F(SpecialVisitors, LeaveInViewWhoIsToBePlaced) {
    MapMgr& map = MapMgr::getInstance();
    server::addMember(player(), EmployeeRow::all().front());
    // A reference, not a copy, so the wait below sees the new employee as soon as the hospital has
    // them.
    const auto& people = OnShow::getInstance().own()->people;
    ASSERT_TRUE(until([&] { return people.begin() != people.end(); }));
    play(1);
    const engine::Point seen = map.getPosition();
    buy(thief);
    ASSERT_TRUE(visitor());
    // Without somebody in hand, an unmoved map would prove nothing about the rule under test.
    ASSERT_EQ((*people.begin()).doing, hospital::Doing::in_hand);
    EXPECT_EQ(map.getPosition(), seen);
}

TEST_F(SpecialVisitors, AThiefIsCaughtWithTwoTaps) {
    for (int patients = 0; patients < 3; ++patients) letIn(300000, {});
    play(60);
    buy(thief);
    ASSERT_TRUE(visitor());
    play(60);
    // Read right before the taps, after two minutes of play, so that earlier income isn't taken
    // for what the catch brings.
    const auto money = held(server::Count::money);
    // Somebody stands before him.
    auto& patient = visitor()->add<engine::Node>();
    patient.setSize(visitor()->size());
    patient.setZ(10);
    bool patient_was_tapped = false;
    patient.onTouch([&](const engine::Touch&) { return patient_was_tapped = true; });
    tapVisitor();
    EXPECT_FALSE(patient_was_tapped);
    ASSERT_TRUE(visitor()) << "he runs";
    // He has moved since the first tap; the helper finds his place anew.
    tapVisitor();
    EXPECT_FALSE(visitor());
    ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::caught); }));
    EXPECT_TRUE(until([&] { return held(server::Count::money) > money; }));
    EXPECT_TRUE(until([] { return ExpansionMgr::getInstance().thiefVisits() == 1; }));
}

// Nobody else has spoken in this session yet.
class VisitorsToAGrownHospital : public SpecialVisitors {
 protected:
    // Level 30 is what sets this hospital apart from the fixture's usual level 1.
    VisitorsToAGrownHospital() : SpecialVisitors(30) {}
};

TEST_F(VisitorsToAGrownHospital, AreAnnouncedOnlyWhereNoWindowLies) {
    // Looks the banner up at each call, so one that was removed and one that is merely hidden both
    // count as not announced.
    const auto isAnnounced = [] {
        const engine::Node* const words =
            UILayers::getInstance().getLayer(tips_layer)->find("ui/banner.layout");
        return words && words->visible();
    };
    buy(inspector);
    ASSERT_TRUE(isAnnounced());
    openWindow(DialogId::staff);
    play(0.5);
    EXPECT_FALSE(isAnnounced()) << "it lies over the tabs";
}

TEST_F(VisitorsToAGrownHospital, AnInspectorWhoComesAtMidnightIsNotTheNextDaysOne) {
    // Takes off the time of day, then goes to a minute before the next midnight. With a day of
    // 86400 seconds, 90000 gives 90000 - 3600 + 86400 - 60 = 172740, and midnight is 172800.
    openAt(server_.now - std::fmod(server_.now, seconds_a_day) + seconds_a_day - 60);
    buy(inspector);
    ASSERT_TRUE(Inspector::isHere());
    EXPECT_TRUE(waitFor(400, [] { return !Inspector::isHere(); }));
    play(60);
    // He came before midnight and left after it, so the new day must still count no visit.
    EXPECT_EQ(ExpansionMgr::getInstance().inspectorVisits(), 0);
}

TEST_F(VisitorsToAGrownHospital, AnInspectorsReportClosesNoWindow) {
    buy(inspector);
    play(30);
    openWindow(DialogId::chat);
    // Long enough for him to finish his round, as the tests below wait up to 400 seconds for him
    // to go. His report must be held back while the chat is open.
    play(400);
    auto& windows = DialogManager::getInstance();
    EXPECT_TRUE(windows.isOpen(DialogId::chat));
    // The tap that closes it opens the next one.
    const auto& board = *ObjectsLoader::getInstance().building("patient_quantity");
    MapMgr::getInstance().moveToFocus(board.position());
    play(1);
    tap(board);
    play(1);
    EXPECT_TRUE(windows.isOpen(DialogId::patient_limit));
    // With the last window gone, nothing holds the report back any longer.
    windows.hideDialog();
    EXPECT_TRUE(inTime([&] { return windows.isOpen(DialogId::verdict); }));
}

TEST_F(SpecialVisitors, AnInspectorsWordsGoWithHim) {
    buy(inspector);
    tapVisitor();
    ASSERT_TRUE(find("ui/ui/inspector_says.layout"));
    EXPECT_TRUE(waitFor(400, [] { return !Inspector::isHere(); }));
    play(0.5);
    EXPECT_FALSE(find("ui/ui/inspector_says.layout"));
}

TEST_F(SpecialVisitors, AnInspectorLeavesAReport) {
    buy(inspector);
    ASSERT_TRUE(visitor());
    EXPECT_TRUE(Inspector::isHere());
    tapVisitor();
    // Fetched before the window opens, so that both nodes are there together and their z can be
    // compared.
    const engine::Node* const words = find("ui/ui/inspector_says.layout");
    ASSERT_TRUE(words);
    openWindow(DialogId::staff);
    play(1);
    const engine::Node* const window = find("ui/ui/employee_ui_1.layout");
    ASSERT_TRUE(window);
    EXPECT_LT(words->z(), window->z()) << "he talks over a window";
    DialogManager::getInstance().hideDialog();
    EXPECT_TRUE(waitFor(400, [] { return !Inspector::isHere(); }));
    ASSERT_TRUE(inTime([] { return DialogManager::getInstance().isOpen(DialogId::verdict); }));
    EXPECT_TRUE(until([] { return ExpansionMgr::getInstance().inspectorVisits() == 1; }));

    // The game stays open, and the next day is like the first.
    server_.pass(seconds_a_day);
    ServerLink::getInstance().send("heartbeat");
    // Goes on in steps of 10 seconds and stops as soon as he is there. The limit of two hours
    // makes 720 frames at most.
    for (int seconds = 0; seconds < 2 * 3600 && !Inspector::isHere(); seconds += 10) frame(10);
    EXPECT_TRUE(Inspector::isHere());
}

// His gems would never come.
TEST_F(SpecialVisitors, AnInspectorWhoHasReportedOnAnotherDeviceDoesntAgain) {
    buy(inspector);
    ASSERT_TRUE(Inspector::isHere());
    // A second client on the same server stands for the other device. Its report has to be
    // answered before this game loads anew, since the loading is what lets this one find the visit
    // done.
    TestGame other(server_);
    other.logIn();
    other.ask("expansion_visit_done", {{"type", "1"}}, "update_expansion_times_resp");
    application_->replaceScene();
    loadAnew();
    play(60);
    EXPECT_FALSE(Inspector::isHere());
    EXPECT_FALSE(DialogManager::getInstance().isOpen(DialogId::verdict));
}

TEST_F(SpecialVisitors, TheTenthDeathBringsAnother) {
    // Declared before the listener that writes to it, so it is destroyed after it.
    std::vector<LeaveReason> reasons;
    const engine::Registration listening = OnShow::getInstance().happened.listen([&](const auto& happenings) {
        for (const auto& one : happenings) {
            if (const auto* const left = std::get_if<hospital::Left>(&one)) reasons.push_back(left->why);
        }
    });
    // Lets the patients in first and then takes that many out. The first loop counts on a copy,
    // because the second still needs the number; there the test for a patient comes first, so
    // staff in the list don't use it up.
    const auto die = [&](int number) {
        for (int left = number; left > 0; --left) letIn(300000, {});
        for (const hospital::Person& person : hospital().people) {
            if (person.isPatient() && number-- > 0)
                getOutPatient(*OnShow::getInstance().own(), person.id, hospital::dead);
        }
        play(1);
    };
    die(9);
    EXPECT_FALSE(visitor());
    const auto band = [] { return engine::stage().scene().find("death") != nullptr; };
    EXPECT_TRUE(band());
    // The tenth death brings a visitor who takes somebody along, so living patients must be about
    // by then.
    for (int patients = 0; patients < 4; ++patients) letIn(300000, {});
    play(60);
    EXPECT_FALSE(band());
    die(1);
    EXPECT_TRUE(visitor());
    EXPECT_TRUE(waitFor(60, [&] { return reasons.back() == LeaveReason::death; }))
        << "it takes who strolls about";
    EXPECT_TRUE(waitFor(6, [] { return !visitor(); }));
    // Nine deaths, the tenth, and the one whom the visitor took make eleven; none of the other
    // patients may have left meanwhile.
    EXPECT_EQ(reasons.size(), 11u);

    // After the layout editor the hospital's time begins anew.
    auto& people = LiveHospital::getInstance();
    people.intoModifyMode(true);
    people.intoModifyMode(false);
    // The staff must be back before patients are let in again. Nine more deaths and a tenth then
    // have to bring the visitor once more.
    ASSERT_TRUE(until([&] { return people.isStaffThere(); }));
    die(9);
    for (int patients = 0; patients < 4; ++patients) letIn(300000, {});
    play(60);
    die(1);
    EXPECT_TRUE(waitFor(40, [&] { return reasons.back() == LeaveReason::death; }));
}

TEST_F(SpecialVisitors, ARabbitHopsAboutUntilSomebodyHasIt) {
    play(1);
    // The same rabbit is announced twice but may appear once: after a single catch no visitor may
    // be left.
    for (int times = 0; times < 2; ++times)
        ServerMessages::getInstance().dispatch("update_rabbit_resp", {{"id", "7"}});
    ASSERT_TRUE(visitor());
    play(3);
    tapVisitor();
    EXPECT_TRUE(until([] { return !visitor(); })) << "the server says that it has gone already";
    // Elsewhere the player was quicker: its egg leads to the shop.
    ServerMessages::getInstance().dispatch("caught_rabbit_resp",
                                           {{"id", "8"}, {"ret", "1"}, {"egg_type", "3"}});
    engine::Node* const popup = engine::stage().scene().find("egg");
    ASSERT_TRUE(popup);
    // The cast to a reference throws if the node is no button, so a changed layout fails here and
    // not in the press.
    press(dynamic_cast<engine::Button&>(*engine::stage().scene().find("shop")));
    EXPECT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::easter_shop); }));
}

TEST_F(SpecialVisitors, LeaveNoFigureInTheLayoutEditor) {
    play(1);
    ServerMessages::getInstance().dispatch("update_rabbit_resp", {{"id", "7"}});
    play(1);
    ASSERT_TRUE(visitor());
    // Seen to be visible first, so that the editor is what hides it. The node stays on the map and
    // merely stops being shown.
    EXPECT_TRUE(visitor()->visible());
    LiveHospital::getInstance().intoModifyMode(true);
    play(1);
    EXPECT_FALSE(visitor()->visible());
}

TEST(Inspection, ScoresWhatItSees) {
    loadTables(GAME_RESOURCES "/data");
    // The pairs lie on the edges: 100 still gets the best verdict and 99 the next, 60 and 59 part
    // two others. Scores above 100 and below zero must get a verdict too.
    const struct {
        int score, verdict;
    } verdicts[] = {{120, 1001}, {100, 1001}, {99, 1002}, {60, 1003}, {59, 1004}, {29, 1005}, {-7, 1005}};
    for (const auto& [score, verdict] : verdicts)
        EXPECT_EQ((Inspection{.score = score}.verdict().id), verdict) << score;

    Inspection inspection;
    inspection.blame(Criterion::deaths);
    inspection.blame(Criterion::departures);
    inspection.blame(Criterion::dismissals);
    inspection.blame(Criterion::staff_on_duty);
    // The four entries add up to -8, which takes the score from 80 to 72. The extra parentheses
    // keep the commas in the braces from splitting the macro's arguments.
    EXPECT_EQ(inspection.changes, (std::array{0, 0, 0, 0, -1, 0, -4, -2, -1}));
    EXPECT_EQ(inspection.score, 72);
}

}  // namespace
