/*
 * Takes the player away from the hospital in several ways and back, with a disturbance in between,
 * and checks that the nodes of two layouts stand where they stood. comeAndGo drives it all and the
 * tests differ only in the disturbance they hand it. The ways run one after another in the same
 * game, so whatever one of them leaves behind is carried into the next.
 */
#include <cmath>
#include <functional>
#include <map>
#include <string>

#include "app/app.h"
#include "app/contests/stage_mgr.h"
#include "app/contests/tournament_mgr.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "hospital_game.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"
#include "ui/windows/set_out.h"

namespace {

// Whatever the player comes back from, and whatever has happened there: the buttons and the counters around
// the hospital are where they were.
class WaysBack : public HospitalGame {
 protected:
    // 18 November 2023, 09:00 UTC, in seconds since 1970.
    static constexpr double saturday = 1'700'298'000;

    WaysBack() : HospitalGame(20, saturday) { ben_.logIn("the long id of Ben"); }

    // Each node by the way to it, but for what is there only while it has something to tell.
    using Places = std::map<std::string, std::string>;
    // An invisible or varying node ends the walk there, so its children are left out too. A node
    // without width gets no entry, but its children are still visited. Siblings of one name share
    // a key and their corners are strung together: "10,20 10,60 ". Rounding lets 99.6 and 100.2
    // both count as 100.
    static void add(const engine::Node& node, const std::string& above, Places& places) {
        const bool varies = dynamic_cast<const engine::Label*>(&node) || node.name() == "news" ||
                            node.name() == "events" || node.name() == "new";
        if (!node.visible() || varies) return;
        const std::string way = above + "/" + node.name();
        const engine::Point corner = node.toScreen({});
        const bool is_seen = node.size().width > 0;
        if (is_seen)
            places[way] +=
                std::to_string(std::lround(corner.x)) + "," + std::to_string(std::lround(corner.y)) + " ";
        for (const engine::Node* const child : node.children()) add(*child, way, places);
    }
    static Places places() {
        Places all;
        for (const char* const layout : {"ui/ui/hud.layout", "ui/ui/menu_functions_ui.layout"})
            add(*find(layout), "", all);
        return all;
    }

    // A failed ASSERT_TRUE returns from here only, and the caller goes on. The first child of
    // "choices" must be a Button, as the cast doesn't check it.
    void agree() {
        play(0.5);
        ASSERT_TRUE(find("choices"));
        press(static_cast<engine::Button&>(*find("choices")->children().front()));
        play(1);
    }
    void leave(const char* button) {
        readNews();
        press(button);
        agree();
    }
    void comeAndGo(const std::function<void()>& disturb) {
        const struct {
            const char* name;
            std::function<void()> come, go;
        } ways[] = {
            {"the layout editor",
             [&] {
                 // A room is packed so that the editor is left with something changed. There has
                 // to be at least one room, since begin() is read unchecked.
                 Services::get<interfaces::Editor>()->onOpen();
                 agree();
                 RoomMgr::getInstance().pack(RoomMgr::getInstance().getAllRooms().begin()->first);
             },
             [&] { leave("quit"); }},
            {"a visit", [&] { setOut(ben_.player, "Ben's"); },
             [&] {
                 // A lost connection ends it.
                 if (!app().isMyCity) press("back");
             }},
            {"a challenge", [] { StageMgr::getInstance().startStage(1); }, [&] { leave("leave"); }},
            {"a tournament", [] { TournamentMgr::getInstance().accept(1); }, [&] { leave("leave"); }},
            {"a new room", [] { RoomMgr::getInstance().createRoom(100); },
             [] { RoomMgr::getInstance().dropNew(); }},
        };
        play(3);
        readNews();
        // Taken once, before the first way, so small shifts that add up from way to way show as
        // well.
        const Places before = places();
        for (const auto& way : ways) {
            SCOPED_TRACE(way.name);
            way.come();
            play(1 + late_);
            disturb();
            play(1 + late_);
            way.go();
            play(2 + late_);
            const Places after = places();
            // Only what was there before is looked up: a node that is gone reads "nowhere", while
            // one that is new goes unnoticed.
            for (const auto& [name, place] : before)
                EXPECT_EQ(after.contains(name) ? after.at(name) : "nowhere", place) << name;
        }
    }

    TestGame ben_{server_};
};

TEST_F(WaysBack, LeadToTheSameScreenOverALostConnection) {
    comeAndGo([this] {
        ServerLink::getInstance().netBroken();
        loadAnew();
    });
}

TEST_F(WaysBack, LeadToTheSameScreenAfterItWasTurned) {
    comeAndGo([this] {
        // The order matters: places are compared after the last width, 960, with those taken
        // before any resizing.
        for (const float width : {1200.f, 960.f}) {
            engine::engine().resize({width, 640}, 1);
            play(1);
        }
    });
}

}  // namespace
