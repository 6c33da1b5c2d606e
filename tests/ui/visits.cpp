#include "app/visits/visit_control_mgr.h"

#include "app/app.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/devices/device_mgr.h"
#include "app/people/role_manger.h"
#include "app/progress/ranking.h"
#include "app/rooms/constructs_mgr.h"
#include "data/rooms.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "hospital_game.h"
#include "server/deeds.h"
#include "server/staff.h"
#include "ui/visits/set_out.h"

namespace {

// Ben plays as well, and has a room and a doctor.
class Visit : public HospitalGame {
 protected:
    Visit() {
        ben_.logIn("the long id of Ben");
        ben_.ask("build_create", {{"tp", 100}, {"x", 20}, {"y", 30}, {"dr", "f"}, {"z", 90}},
                 "build_create_resp");
        hire(ben_.player, 11000);
    }
    void hire(const std::string& player, int kind) {
        server::addMember(server_.player(player), *vexa_table_employee::get_data(kind));
    }

    void visit() {
        setOut(ben_.player, "Ben's");
        ASSERT_FALSE(app().isMyCity);
        arrive();
    }
    void comeHome() {
        engine::widget<engine::Button>(engine::stage().scene(), "back").click();
        arrive();
    }
    void arrive() {
        ASSERT_TRUE(until([] { return RoleManger::getInstance().isStaffThere(); }));
        play(2);
        ASSERT_FALSE(VisitControlMgr::getInstance().isOnTheWay());
    }

    static std::size_t rooms() { return ConstructsMgr::getInstance().GetAllOfficeObject().size(); }
    static std::size_t staff() { return ModelPlayerMemberInfo::getInstance().getMembers().size(); }

    TestGame ben_{server_};
};

TEST_F(Visit, ShowsTheOtherHospitalAndThenTheOwnOneAgain) {
    const auto own_rooms = rooms(), own_staff = staff();
    visit();
    EXPECT_EQ(rooms(), 1u);
    EXPECT_EQ(staff(), 1u);
    EXPECT_EQ(server::times(server_.player(app().player_id), server::Deed::visited), 1);

    const auto money = held(server::Count::money);
    play(60);
    EXPECT_EQ(held(server::Count::money), money) << "somebody is treated there for the visitor";
    comeHome();
    EXPECT_EQ(rooms(), own_rooms);
    EXPECT_EQ(staff(), own_staff);
}

}  // namespace
