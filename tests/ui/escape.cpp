// Whatever opens, Escape closes what lies in front, and nothing else.
#include <algorithm>
#include <any>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/people/live_hospital.h"
#include "app/progress/research.h"
#include "app/staff/staff_roster.h"
#include "app/unions/union_mgr.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "app/visits/visit_mgr.h"
#include "data/lang.h"
#include "data/staff.h"
#include "engine/keyboard.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "server/staff.h"
#include "server/union.h"
#include "ui/all_windows.h"
#include "ui/contests/stage_map.h"
#include "ui/rooms/change_wallpaper.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/set_out.h"

namespace {

using engine::Button;
using engine::Handle;
using engine::Node;
using engine::Panel;

// As a keyboard does it.
void pressEscape() {
    // An open keyboard takes the key for itself and no window hears of it. The back key of the
    // game comes last, only when there was no window in front to close.
    if (engine::keyboard().isOpen()) return engine::keyboard().pressed(engine::Keyboard::Key::escape);
    if (!engine::closeFrontWindow()) engine::engine().backKey();
}

template <class Visit>
void forAllShown(Node& node, const Visit& visit) {
    // A hidden node takes its whole branch with it, whatever its children say of themselves. A
    // parent is visited before its children, so the first match is the outermost one.
    if (!node.visible()) return;
    visit(node);
    for (Node* const child : node.children()) forAllShown(*child, visit);
}

// What takes touches without being a button: a window, a box, a bubble, or the veil of one.
bool isBox(const Node& node) {
    return node.touchEnabled() && dynamic_cast<const Panel*>(&node) && !dynamic_cast<const Button*>(&node);
}

// From the outermost to its own name.
std::string pathOf(const Node& node) {
    // Names made only of digits, and empty ones, are left out. So "/list/12/buy" and
    // "/list/13/buy" both become "/list/buy", and the buttons of a long list count as one.
    const std::string above = node.parent() ? pathOf(*node.parent()) : "";
    // One of many.
    if (node.name().find_first_not_of("0123456789") == std::string::npos) return above;
    return above + "/" + node.name();
}

// Ben plays as well, and both belong to his union.
class Escape : public HospitalGame {
 protected:
    Escape() : HospitalGame(30) {
        ben_.logIn("the long id of Ben");
        ben_.give({{server::Count::level, 40}, {server::Count::money, 1'000'000}});
        server::addMember(server_.player(ben_.player), *EmployeeRow::get(11000));
        give({{server::Count::money, 1'000'000}, {server::Count::gems, 10'000}});
    }
    // It has pressed every language.
    ~Escape() override { selectLanguage("en"); }
    void SetUp() override {
        if (late_ > 0) GTEST_SKIP() << "late answers take time";
        const Value info = {{"name", "Larks"}, {"des", ""}, {"type", 1},    {"level_limit", 1},
                            {"lang", 1},       {"icon", 3}, {"icon_bg", 4}, {"icon_color", 2}};
        ben_.ask("create_union", {{"info", serialize(info)}}, "create_union_resp");
        auto& unions = UnionMgr::getInstance();
        // The id is taken from the server, as Ben's game and not the player's has founded the
        // union.
        const std::string id = std::to_string(server::unionOf(server_.player(ben_.player))->id);
        unions.look(id);
        ASSERT_TRUE(until([&] { return unions.getOtherUnion().summary.union_id == id; }));
        awaitAnswers();
        // join takes no id: it goes by the union looked at last, so that answer must be there
        // before.
        unions.join();
        ASSERT_TRUE(until([&] { return unions.getUnionInfo().exists(); }));
        play(5);
    }

    void settle() {
        // The answers come first, then half a second for what they open or close.
        awaitServer();
        play(0.5);
    }
    void visit() {
        setOut(ben_.player, "Ben's");
        // Staff in the hospital is the sign that the other place has been loaded; only then is it
        // worth asking where the game is.
        ASSERT_TRUE(until([] { return LiveHospital::getInstance().isStaffThere(); }));
        play(3);
        ASSERT_TRUE(isWhereItWas(true));
    }
    void comeHome() {
        VisitMgr::getInstance().goBackCity();
        ASSERT_TRUE(until([] { return LiveHospital::getInstance().isStaffThere(); }));
        play(3);
        ASSERT_TRUE(isWhereItWas(false));
    }
    static bool isWhereItWas(bool visiting) {
        // True if the game is where the caller says and not between two places. At home isMyCity
        // is true and visiting false, so they differ; on a visit it is the other way round.
        return app().isMyCity != visiting && !VisitMgr::getInstance().isOnTheWay();
    }

    std::any about(int dialog) const {
        // The windows about somebody or something get the first that exists, so the roster and the
        // research lines must not be empty. The others get an empty any.
        if (dialog == DialogId::member) return StaffRoster::getInstance().getMembers().begin()->first;
        if (dialog == DialogId::player) return ben_.player;
        if (dialog == DialogId::research_step || dialog == DialogId::research_info)
            return Research::getInstance().getLines().begin()->first;
        return {};
    }
    static Panel* shown(const WindowRow& row) {
        // Null stands both for a window that isn't open and for one whose layout isn't found as a
        // panel.
        return DialogManager::getInstance().isOpen(row.id)
                   ? dynamic_cast<Panel*>(find(("ui/ui/" + std::string(row.layout)).c_str()))
                   : nullptr;
    }
    // Alone.
    Panel* open(const WindowRow& row) {
        auto& windows = DialogManager::getInstance();
        // Clears the screen in two steps: first as a player would, then by force for windows and
        // cards that don't close that way. Both loops stop after twenty tries, so something that
        // keeps coming back can't hold up the test.
        closeWindow(DialogId::out_of_money);
        for (int tries = 0; tries < 20 && engine::closeFrontWindow(); ++tries) play(0.25);
        for (int tries = 0; tries < 20 && (windows.isAnyOpen() || windows.card()); ++tries) {
            windows.hideDialog();
            if (Node* const card = windows.card()) card->remove();
            play(0.25);
        }
        // The server hears only so much of a game at a time.
        server_.pass(3);
        openWindow(row.id, about(row.id));
        settle();
        return shown(row);
    }

    // One of each name, as far as a finger reaches them.
    static std::map<std::string, Button*> buttonsOf(Panel& window) {
        std::map<std::string, Button*> all;
        forAllShown(window, [&all](Node& node) {
            auto* const button = dynamic_cast<Button*>(&node);
            // Of several buttons with the same path, emplace keeps the first. The pointers hold
            // only until something is tapped, which is why the loop in tryButtons collects them
            // anew each time.
            if (button && button->enabled() && isReached(*button)) all.emplace(pathOf(node), button);
        });
        return all;
    }

    // Taps everything in the window. What opens over it goes with Escape, and the window stays.
    void tryButtons(const WindowRow& row, bool visiting) {
        // Remembers paths and not buttons, as a window opened again has new nodes.
        std::set<std::string> tried;
        // Goes on in the same window while it is shown and opens it again if the last tap closed
        // it. The loop ends when every path it finds has been tried.
        while (Panel* const window = shown(row) ? shown(row) : open(row)) {
            const auto buttons = buttonsOf(*window);
            const auto next = std::ranges::find_if(
                buttons, [&tried](const auto& one) { return !tried.contains(one.first); });
            if (next == buttons.end()) return;
            // Noted before the tap: a button that closes the window or reloads the game would
            // otherwise be next again, without end.
            tried.insert(next->first);
            // The plain addresses tell later what is new, and the handles tell whether what stood
            // there still stands.
            std::set<const Node*> before;
            std::vector<Handle<>> stood;
            forAllShown(engine::stage().scene(), [&](Node& node) {
                if (!isBox(node) && !dynamic_cast<Button*>(&node)) return;
                before.insert(&node);
                stood.emplace_back(node);
            });
            const Handle<> own = *window;
            tap(*next->second);
            settle();
            // A change of language loads the whole game anew. That ends at home, so a visit has to
            // be made again before the next button.
            if (application().reloading()) {
                loadAnew();
                if (visiting) visit();
                continue;
            }
            if (!isWhereItWas(visiting)) {
                // The button has led elsewhere. The journey must be over before the way back
                // begins, or the two would get mixed up.
                ASSERT_TRUE(until([] { return LiveHospital::getInstance().isStaffThere(); }));
                play(5);
                if (visiting) {
                    visit();
                } else {
                    comeHome();
                }
                continue;
            }
            // Another page, or another window.
            const auto is_there = [](const Handle<>& one) { return one && one->shown(); };
            // If anything is gone, the tap has turned a page or replaced the window, and Escape
            // has nothing on top to close. Past this point all the old nodes are still alive, so a
            // new one can't have the address of an old one.
            if (!own || !std::ranges::all_of(stood, is_there)) continue;
            Handle<> opened;
            forAllShown(engine::stage().scene(), [&](Node& node) {
                // A present may come meanwhile: that is no window.
                const bool is_news = pathOf(node).find("hud.layout") != std::string::npos;
                // Takes the first new box that a finger reaches; one that is covered isn't in
                // front.
                if (!opened && isBox(node) && !is_news && !before.contains(&node) && isReached(node))
                    opened = node;
            });
            if (!opened) continue;
            // Put together before Escape is pressed, as the opened node may be gone when the
            // message is needed.
            const std::string what = next->first + " opens " + pathOf(*opened) + "/" +
                                     (opened->childCount() ? opened->children().back()->name() : "");
            pressEscape();
            settle();
            // One Escape has to close the new box and leave the window below, the place and the
            // question about leaving the game alone.
            EXPECT_FALSE(is_there(opened)) << what;
            EXPECT_TRUE(own && own->shown()) << what;
            EXPECT_TRUE(isWhereItWas(visiting)) << what;
            EXPECT_FALSE(app().isShowExitApp) << what;
        }
    }

    void tryWindows(bool visiting) {
        // They are about somebody or something that isn't there; one asks for one of its buttons.
        const std::set<int> others = {DialogId::patient,     DialogId::gifts,       DialogId::study,
                                      DialogId::study_over,  DialogId::dormitory,   DialogId::mail,
                                      DialogId::summer_over, DialogId::out_of_money};
        for (const WindowRow& row : allWindows()) {
            if (others.contains(row.id)) continue;
            ASSERT_TRUE(open(row)) << row.layout;
            pressEscape();
            settle();
            EXPECT_FALSE(shown(row)) << row.layout;
            ASSERT_TRUE(isWhereItWas(visiting)) << row.layout;
            EXPECT_FALSE(app().isShowExitApp) << row.layout;
            // Escape has just closed the window, so tryButtons begins by opening it again.
            tryButtons(row, visiting);
            // A failed ASSERT in tryButtons leaves only that function; without this the remaining
            // windows would be tried from an unknown state.
            if (HasFatalFailure()) return;
        }
    }

    // A second game on the same server. It is made after the base class, whose server_ it needs.
    TestGame ben_{server_};
};

TEST_F(Escape, ClosesWhatIsInFrontAtHome) {
    tryWindows(false);
}

// Cards that are no windows, and a question over a window.
TEST_F(Escape, ClosesCardsAndQuestions) {
    const auto& windows = DialogManager::getInstance();
    const std::function<void()> cards[] = {
        [] { StageMap::getInstance().open(); },
        [] { ChangeWallpaper::getInstance().begin("", 0); },
    };
    for (const auto& show : cards) {
        show();
        settle();
        // Cards are kept apart from the windows, so isOpen wouldn't tell of them.
        ASSERT_TRUE(windows.card());
        pressEscape();
        settle();
        EXPECT_FALSE(windows.card());
        EXPECT_FALSE(app().isShowExitApp);
    }
    openWindow(DialogId::bag);
    settle();
    // The question lies over the bag. A single Escape may take only the question, and the bag has
    // to be open afterwards.
    askPlayer(MessageBoxRequest::gemShortage(1));
    settle();
    ASSERT_TRUE(windows.isOpen(DialogId::question));
    pressEscape();
    settle();
    EXPECT_FALSE(windows.isOpen(DialogId::question));
    EXPECT_TRUE(windows.isOpen(DialogId::bag));
}

TEST_F(Escape, ClosesWhatIsInFrontOnAVisit) {
    visit();
    tryWindows(true);
}

}  // namespace
