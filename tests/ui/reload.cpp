#include "app/app.h"
#include "app/net_sock.h"
#include "app/records/stage_data.h"
#include "hospital_game.h"
#include "ui/settings/reset_game_view.h"

namespace {

using Reload = HospitalGame;

TEST_F(Reload, OnlyANewStartForgetsTheStageThatIsPlayed) {
    int& stage = app().record<stageData>().cur_step;
    stage = 3;
    ResetGameView::getInstance();
    net_sock::getInstance().send("reset_game");
    loadAnew();
    EXPECT_EQ(stage, -1);
    stage = 3;
    application_->replaceScene();
    loadAnew();
    EXPECT_EQ(stage, 3);
}

}  // namespace
