// Nothing that comes from others ends a game: somebody tells the server whatever a request can hold, and then
// an ordinary player comes by, joins the same union and listens to the chat.
#include <string>
#include <variant>
#include <vector>

#include "app/config/dialog_id.h"
#include "app/people/live_hospital.h"
#include "app/unions/union_mgr.h"
#include "app/views/windows.h"
#include "app/visits/visit_mgr.h"
#include "hospital_game.h"
#include "server/liar.h"
#include "server/rooms.h"
#include "server/staff.h"
#include "server/union.h"
#include "ui/windows/set_out.h"

namespace {

using server::Count;

class HostileOwner : public HospitalGame {
 protected:
    HostileOwner() : HospitalGame(45) {
        ben_.logIn("the long id of Ben");
        ben_.give({{Count::money, 1'000'000'000}, {Count::gems, 1'000'000}});
    }

    server::Player ben() { return server_.player(ben_.player); }

    void tell(std::string_view request, const Value& fields) {
        const auto handle = handlerOf(request).handle;
        server::Player player = ben();
        std::get<void (*)(server::Player&, const Value&)>(handle)(player, fields);
    }
    // What would only make the hospital smaller isn't hostile.
    void lie(int times) {
        static constexpr std::string_view dull[] = {"reset_game", "quit_union",   "dismiss_union",
                                                    "memberfire", "build_remove", "device_delete"};
        for (int time = 0; time < times; ++time) {
            if (time % 100 == 0) liar_.look({ben(), player()});
            const auto [request, fields] = liar_.next();
            if (!std::ranges::count(dull, request)) tell(request, fields);
        }
    }

    void visit() {
        setOut(ben_.player, "Ben's");
        ASSERT_TRUE(until([] { return LiveHospital::getInstance().isStaffThere(); }));
        play(3);
        ASSERT_FALSE(VisitMgr::getInstance().isOnTheWay());
    }

    TestGame ben_{server_};
    Liar liar_{1};
};

TEST_F(HostileOwner, HasVisitorsWhoComeHomeAgain) {
    // Somebody in each room there is, whatever it is for: so an older server has let them.
    const auto rooms = server::roomsOf(ben());
    std::size_t next = 0;
    for (const server::Member& member : server::staffOf(ben()))
        ben().database.run("UPDATE member SET room = ? WHERE id = ?", rooms[next++ % rooms.size()].id,
                           member.id);
    visit();
    lie(2000);
    visit();
}

TEST_F(HostileOwner, LeadsAUnionThatOthersCanJoin) {
    const Value info = {{"name", "Larks"}, {"des", ""}, {"type", 1},    {"level_limit", 1},
                        {"lang", 1},       {"icon", 3}, {"icon_bg", 4}, {"icon_color", 2}};
    tell("create_union", {{"info", serialize(info)}});
    server::enter(player(), server::unionOf(ben())->id);
    for (const int window : {DialogId::unions, DialogId::union_quests, DialogId::chat, DialogId::player,
                             DialogId::rankings, DialogId::mail}) {
        lie(200);
        openWindow(window, window == DialogId::player ? std::any(ben_.player) : std::any());
        lie(200);
        play(1);
        closeWindow(window);
    }
}

}  // namespace
