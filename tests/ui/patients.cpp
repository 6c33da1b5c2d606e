/*
 * Tests the windows about patients without a hospital behind them. People answers for
 * PatientActions from two plain fields, one patient and one line, and the fixture registers it as
 * the service that the windows ask. A test changes these fields and lets the windows catch up
 * through play, or it presses a button and reads what People has noted. Tables, texts, the scene
 * and the windows are set up by the fixture's constructor.
 */
#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/game.h"
#include "app/hospital_info.h"
#include "app/people/person_drawings.h"
#include "app/records/own_union.h"
#include "app/views/patient_views.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/table.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/server_messages.h"
#include "ui/all_windows.h"
#include "ui/patients/patient_cards.h"
#include "ui/windows/dialog_manager.h"

namespace {

// Ten who wait for a room, "1" at the head.
class People : public PatientActions {
 public:
    People() {
        // Each id is the place at the start, so the tests can read from an id where it stood.
        for (int i = 1; i <= 10; ++i) line.waiting.push_back({std::to_string(i), 300000});
    }
    // Knows the one in here and nobody else. An empty answer is how a window learns that its
    // patient has gone.
    std::optional<PatientInfo> patient(const std::string& id) override {
        return id == here.first ? std::optional(here.second) : std::nullopt;
    }
    std::map<int, RoomLack> lacking(int) override { return {}; }
    std::optional<RoomLine> lineOf(const std::string& id) override {
        // Returns a copy of the line, and nothing for an id that no longer waits in it.
        const bool waits = std::ranges::count(line.waiting, id, &RoomLine::Waiting::patient_id) > 0;
        return waits ? std::optional(line) : std::nullopt;
    }
    void sendOut(const std::string& id) override {
        // With its id emptied, patient("a") finds nothing any more.
        if (id == here.first) here.first = "";
    }
    void transfer(const std::string&) override { ++transferred; }
    void sendToIcu(const std::string&) override {}
    void follow(const std::string&, bool follows) override { here.second.followed = follows; }
    // Place counts from 1, so place 1 is the begin of the line. The two are exchanged and nobody
    // else moves: "6" sent to 1 leaves "1" in the sixth place. The id must be waiting, for the
    // iterator is used as it is found.
    void resetPatientOrder(const std::string& id, int place) override {
        const auto at = std::ranges::find(line.waiting, id, &RoomLine::Waiting::patient_id);
        std::iter_swap(at, line.waiting.begin() + place - 1);
    }

    std::pair<std::string, PatientInfo> here{"a",
                                             {.kind = 307800,
                                              .disease = 207008,
                                              .mood = 20,
                                              .cured = 10,
                                              .cure = 3920,
                                              .step = 3,
                                              .treated_in = {100, 103},
                                              .transferable = true}};
    RoomLine line{.room_type = 100, .waiting = {}};
    int transferred = 0;
};

class Patients : public GameTest {
 protected:
    Patients() {
        loadTables(std::filesystem::path(GAME_RESOURCES) / "data");
        loadTexts(std::filesystem::path(GAME_RESOURCES) / "data/lang");
        selectLanguage("en");
        app().cur_scene = engine::stage().scene();
        UILayers::getInstance().initLayer(engine::stage().scene());
        HospitalInfo::getInstance().begin();
        // A message such as the server sends, handed over directly. It comes after begin, which
        // makes the hospital's information ready for it.
        ServerMessages::getInstance().dispatch("home_main_info", {{"rt", serialize({{"hl", 10}})}});
        DialogManager::getInstance().begin(allWindows());
    }
    // The half second gives the window time to be built and filled before a test looks into it.
    void open(int dialog, std::any extra) {
        openWindow(dialog, std::move(extra));
        play(0.5);
    }
    static bool isOpen(int dialog) { return DialogManager::getInstance().isOpen(dialog); }
    static engine::Node* find(const char* name) { return engine::stage().scene().find(name); }
    static engine::Button& button(const char* name) {
        return engine::widget<engine::Button>(engine::stage().scene(), name);
    }
    static std::string text(const char* name) {
        return engine::widget<engine::Label>(engine::stage().scene(), name).text();
    }

    People people_;
    // Declared after people_ and so destroyed before it: the service is withdrawn while the object
    // it leads to still lives.
    engine::Registration registration_ = Services::registerInterface<PatientActions>(people_);
};

TEST_F(Patients, TheWindowFollowsItsPatientAndGoesWithIt) {
    open(DialogId::patient, std::string("a"));
    ASSERT_TRUE(isOpen(DialogId::patient));
    EXPECT_EQ(text("name"), "Volcano Tummy");
    // One sign for each step that has a mark, "x" where it is visible; children without one are
    // passed over. Two rooms treated out of six steps give "xx----", and the third one added below
    // gives "xxx---".
    const auto done = [] {
        std::string marks;
        for (auto* step : find("way")->children()) {
            if (const auto* mark = step->find("done")) marks += mark->visible() ? "x" : "-";
        }
        return marks;
    };
    EXPECT_EQ(done(), "xx----");
    people_.here.second.step = 5;
    people_.here.second.treated_in.push_back(105);
    play(0.5);
    EXPECT_EQ(done(), "xxx---");

    EXPECT_FALSE(button("icu").enabled());
    EXPECT_FALSE(find("transfer")->shown()) << "there is no union to go to";
    setOwnUnion(OwnUnion{});
    people_.here.second.rides = true;
    play(0.5);
    press(button("transfer"));
    EXPECT_FALSE(find("choices")) << "nobody is sent anywhere from the balance car";
    people_.here.second.rides = false;
    play(0.5);
    press(button("transfer"));
    ASSERT_TRUE(find("choices"));
    // The last child of the question is the button that agrees. The cast is unchecked, so whatever
    // is added behind it would break this.
    press(*static_cast<engine::Button*>(find("choices")->children().back()));
    EXPECT_EQ(people_.transferred, 1);
    play(0.5);
    press(button("send_out"));
    // For another one, or the same anew, the first tap is a first one again.
    open(DialogId::patient, std::string("a"));
    // Only a first tap if opening has forgotten the one before. Had it been remembered, this tap
    // would send the patient out, and the window would be closed two lines below.
    press(button("send_out"));
    play(0.5);
    EXPECT_TRUE(isOpen(DialogId::patient));
    press(button("send_out"));
    play(0.5);
    EXPECT_FALSE(isOpen(DialogId::patient));
    open(DialogId::patient, std::string("a"));
    EXPECT_FALSE(isOpen(DialogId::patient)) << "it has gone";
}

// Many look alike but for the face: on its way through the rooms one sees the same as on the portrait.
TEST_F(Patients, TheWayIsWalkedByThePatientItself) {
    people_.here.second.kind = 300000;
    for (const int face : {0, 2}) {
        people_.here.second.face = face;
        open(DialogId::patient, std::string("a"));
        const auto steps = PersonDrawings(300000, face).frames(Move::run, false);
        // Pictures are loaded in their own time, and the comparison needs the first frame to be
        // there.
        ASSERT_TRUE(until([&] { return steps.there(); }));
        play(0.5);
        // The way has children of several types; the cast gives null for those that are no
        // sprites.
        EXPECT_TRUE(std::ranges::any_of(find("way")->children(), [&](engine::Node* part) {
            const auto* const figure = dynamic_cast<engine::Sprite*>(part);
            return figure && figure->image() == steps.at(0);
        })) << face;
    }
}

TEST_F(Patients, ALineIsShownAroundTheChosenOne) {
    auto& cards = PatientPopups::getInstance();
    // Writes the heads as one string, with a star behind the chosen one, so that order, number and
    // choice are compared at once.
    const auto places = [] {
        std::string shown;
        for (auto* head : find("heads")->children()) {
            shown += engine::widget<engine::Label>(*head, "order").text();
            shown += engine::widget<engine::Sprite>(*head, "chosen").visible() ? "* " : " ";
        }
        return shown;
    };
    // Five are shown with the chosen one in the middle. At an end the five are pushed inwards: for
    // "10" of 10 it is 6 to 10, not 8 to 12. A shorter line is shown whole.
    const std::tuple<std::size_t, const char*, const char*> cases[] = {{10, "6", "4 5 6* 7 8 "},
                                                                       {10, "10", "6 7 8 9 10* "},
                                                                       {10, "1", "1* 2 3 4 5 "},
                                                                       {3, "2", "1 2* 3 "},
                                                                       {1, "1", "1* "}};
    const RoomLine all = people_.line;
    for (const auto& [length, patient, shown] : cases) {
        // Made whole again in each round, since the one before may have cut it.
        people_.line = all;
        people_.line.waiting.resize(length);
        cards.showLine(patient);
        EXPECT_EQ(places(), shown);
        EXPECT_EQ(button("first").enabled(), std::string(patient) != "1");
        // Somebody has to stand behind: "2" of 3 can go back, "10" of 10 can't.
        EXPECT_EQ(button("back").enabled(), std::stoul(patient) < length);
        play(0.1);
    }

    people_.line = all;
    cards.showLine("6");
    press(button("first"));
    EXPECT_EQ(people_.line.waiting[0].patient_id, "6");
    EXPECT_EQ(people_.line.waiting[5].patient_id, "1") << "they change places";
    EXPECT_EQ(places(), "1* 2 3 4 5 ");
    // Two are called into the room while the player looks at the line.
    cards.showLine("5");
    // The line is now 3 4 5 and so on, so "5" stands third and one step forward is place 2.
    // Reckoned from the fifth place it had when shown, it would land on place 4.
    people_.line.waiting.erase(people_.line.waiting.begin(), people_.line.waiting.begin() + 2);
    press(button("forward"));
    EXPECT_EQ(people_.line.waiting[1].patient_id, "5") << "it goes forward from where it is";
    people_.line = all;
    cards.showLine("1");
    // And then the one that was chosen.
    people_.line.waiting.erase(people_.line.waiting.begin());
    // The chosen one has left, so the tap changes nothing: "2" stays at the head and the popup
    // goes.
    press(button("back"));
    play(0.1);
    EXPECT_FALSE(find("heads"));
    EXPECT_EQ(people_.line.waiting[0].patient_id, "2");
}

TEST_F(Patients, WhoLeavesTellsWhy) {
    using enum LeaveReason;
    // Nothing is shown as less than a second, so 0 becomes "1 s". 3725 is 3600 + 2 * 60 + 5, and
    // parts that are zero are left out, as 60 shows.
    const std::tuple<LeaveReason, int, std::string, std::string> cases[] = {
        {none, 0, "Cured!", "1 s"},
        {litter, 3725, "Left in a bad mood", "1 h 2 min 5 s"},
        {failed_cure, 60, "The treatment failed", "1 min"}};
    for (const auto& [why, seconds, says, time] : cases) {
        open(DialogId::leaving_patients, LeavingPatient{300000, 300000, 200000, why, 450, seconds});
        // A cure is told in the title, any other end in the line with the reason.
        EXPECT_EQ(text(why == none ? "title" : "reason"), says);
        EXPECT_EQ(text("time"), time);
        EXPECT_EQ(find("earned")->visible(), why == none);
    }
    // And what was lacking.
    open(DialogId::leaving_patients,
         LeavingPatient{
             .kind = 300000, .disease = 200000, .why = no_room, .room_type = 102, .lack = RoomLack::both});
    EXPECT_EQ(text("advice"), "No X-Ray yet. Research first, then build!");
}

TEST_F(Patients, TheHandbookOpensWithTheLevel) {
    // Its card stands on the second page.
    open(DialogId::handbook, 207008);
    EXPECT_EQ(text("difficulty"), "Difficulty: 2400");
    EXPECT_GT(engine::widget<engine::PageView>(engine::stage().scene(), "pages").page(), 0);
    // Closed first, so that the handbook opens anew and not on the disease just looked up.
    closeWindow(DialogId::handbook);
    play(0.5);

    open(DialogId::handbook, {});
    const auto cards = find("cards")->children();
    ASSERT_EQ(cards.size(), 24u);
    // The last of the first 24 belongs to a later level than the 10 of the fixture, so tapping it
    // opens nothing; the first one opens.
    press(*static_cast<engine::Button*>(cards.back()));
    EXPECT_FALSE(find("difficulty")) << "that disease comes later";
    press(*static_cast<engine::Button*>(cards.front()));
    EXPECT_TRUE(find("difficulty"));
}

}  // namespace
