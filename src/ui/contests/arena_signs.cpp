#include "ui/contests/arena_signs.h"

#include <string>

#include "app/app.h"
#include "app/config/game_config.h"
#include "app/contests/competion_mgr.h"
#include "app/dataModel/hospital_info.h"
#include "app/map/objects_loader.h"
#include "app/userControl/confirm_boxes.h"
#include "app/userControl/count_down_node.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/tournament.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "ui/contests/arena_facts.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int below_windows = -1;
// Below what the player owns.
constexpr float below_top = 60;
constexpr double slide_seconds = 0.3;

const std::optional<CompetionQuestInfo>& round() {
    return CompetionMgr::getInstance().getQuestInfo();
}

void openArena() {
    constexpr int closed = 604026, too_early = 630093;
    if (!CompetionMgr::getInstance().getIsCompetionOpen()) return toast(closed);
    if (HospitalInfo::getInstance().GetLevel() < tournament::from_level) return toast(too_early);
    openWindow(DialogId::COMPETION);
}

// Once everybody has gone, there is nothing to lose.
void leave(Panel& board) {
    constexpr int sure = 630042, yes = 630043;
    const auto give_up = [] { CompetionMgr::getInstance().giveUp(); };
    if (!round() || round()->accept >= tournament::patients_behind) return give_up();
    ComfirmMiniControl::show(board, std::string(getlang(sure)), std::string(getlang(yes)), give_up, {},
                             ConfirmBox::blue);
}

}  // namespace

void ArenaSigns::init() {
    if (EntryBuilding* const building = ObjectsLoader::getInstance().building("jjc_spawn"))
        building->onTap(openArena);
    listening_.push_back(CompetionMgr::getInstance().changed.listen([this] {
        showBuilding();
        showBoard();
    }));
    showBuilding();
}

void ArenaSigns::showBuilding() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("jjc_spawn");
    if (!building) return;
    const auto& arena = CompetionMgr::getInstance();
    if (arena.getIsCompetionOpen())
        building->setImage(arena.getIsMatchBegin() ? "jjc/jjcrukou_start.png" : "jjc/jjcrukou_End.png");
    // Its patients come out of it.
    building->find("door")->setVisible(round().has_value());
}

// --- The score board

void ArenaSigns::showBoard() {
    if (!round()) {
        if (board_) board_->remove();
        if (tab_) tab_->remove();
        return;
    }
    if (!board_) makeBoard();
    if (board_) fillBoard();
}

void ArenaSigns::makeBoard() {
    engine::Node* const layer = UILayerInit::getInstance().GetUILayer(window_layer);
    if (!layer) return;
    Panel& board = loadLayout(*layer, "ui/ui/jjc_scoreboard_ui.json", below_windows);
    Panel& tab = loadLayout(*layer, "ui/ui/jjc_scoretab_ui.json", below_windows);
    board.setName("score_board");
    tab.setName("score_tab");
    board_ = board;
    ToastTips::getInstance().keepBelow(board);
    tab_ = tab;
    widget<Button>(board, "leave").onClick([&board] { leave(board); });
    board.onTouch([this](const engine::Touch& touch) {
        if (touch.ended()) fold(true);
        return true;
    });
    static_cast<Button&>(tab).onClick([this] { fold(false); });
    const auto place = [this] {
        stand(*board_, !folded_, 0);
        stand(*tab_, folded_, 0);
    };
    board.own(engine::engine().resized.listen(place));
    place();
    board.every(1, [this] { countDown(); });
}

void ArenaSigns::fold(bool folded) {
    folded_ = folded;
    stand(*board_, !folded, slide_seconds);
    stand(*tab_, folded, slide_seconds);
}

void ArenaSigns::stand(Panel& panel, bool seen, double seconds) const {
    constexpr int sliding = 1;
    const engine::Size screen = engine::stage().size();
    const float half = panel.size().height / 2;
    const engine::Point place{screen.width / 2, screen.height + (seen ? -below_top - half : half)};
    if (seconds > 0) {
        panel.run(engine::moveTo(seconds, place), sliding);
    } else {
        panel.setPosition(place);
    }
}

void ArenaSigns::fillBoard() {
    const CompetionQuestInfo& now = *round();
    widget<Label>(*board_, "door_name").setText(getlang(nameOfDoor(now.door)));
    widget<Label>(*board_, "gone")
        .setText(std::to_string(now.accept) + "/" + std::to_string(tournament::patients_behind));
    widget<Label>(*board_, "cured").setText(std::to_string(now.cure));
    widget<Label>(*board_, "rate").setText(cureRate(now.cure, now.accept));
    for (Panel* const panel : {&*board_, &*tab_})
        widget<Label>(*panel, "score").setText(std::to_string(now.score));
    countDown();
    board_->arrange();
    tab_->arrange();
}

void ArenaSigns::countDown() {
    if (!round() || !board_ || !tab_) return;
    const int left = round()->secondsLeft();
    widget<engine::Bar>(*board_, "left")
        .setPercent(100.f * static_cast<float>(left) /
                    static_cast<float>(tournament::behind(round()->door).seconds));
    for (Panel* const panel : {&*board_, &*tab_}) widget<Label>(*panel, "clock").setText(clockText(left));
}
