/*
 * Shows the tournament in the hospital as an entry building and, while a quest is running, as a
 * score board with a tab. begin() hooks up the building and listens to the manager's changed
 * signal; each signal redraws the building and then the board. The board is made by the first
 * signal that finds a quest and removed by one that finds none. Between signals a timer on the
 * board refreshes only the time left. Nothing about the quest is stored here: the methods read it
 * anew through round().
 */
#include "ui/contests/arena_signs.h"

#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/contests/tournament_mgr.h"
#include "app/controls/confirm_boxes.h"
#include "app/hospital_info.h"
#include "app/map/objects_loader.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/tournament.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "ui/contests/arena_facts.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

const std::optional<TournamentQuestInfo>& round() {
    return TournamentMgr::getInstance().getQuestInfo();
}

// The closed tournament is reported before the low level, so a player who fails both tests reads
// only the first.
void openArena() {
    constexpr int closed = 604026, too_early = 630093;
    if (!TournamentMgr::getInstance().getIsTournamentOpen()) return toast(closed);
    if (HospitalInfo::getInstance().getLevel() < tournament::from_level) return toast(too_early);
    openWindow(DialogId::tournament);
}

// Once everybody has gone, there is nothing to lose.
void leave(Panel& board) {
    constexpr int sure = 630042, yes = 630043;
    const auto give_up = [] { TournamentMgr::getInstance().giveUp(); };
    // A quest that is already gone counts like one with everybody accepted, and the test for it
    // comes first because accept cannot be read without it.
    if (!round() || round()->accept >= tournament::patients_behind) return give_up();
    NoticeBox::show(board, std::string(getlang(sure)), std::string(getlang(yes)), give_up, {},
                    ConfirmBox::blue);
}

}  // namespace

void ArenaSigns::begin() {
    if (EntryBuilding* const building = ObjectsLoader::getInstance().building("jjc_spawn"))
        building->onTap(openArena);
    // The listener captures this, so its registration is kept in a member. begin() itself draws
    // only the building; the board waits for the first signal.
    listening_.push_back(TournamentMgr::getInstance().changed.listen([this] {
        showBuilding();
        showBoard();
    }));
    showBuilding();
}

void ArenaSigns::showBuilding() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("jjc_spawn");
    if (!building) return;
    const auto& arena = TournamentMgr::getInstance();
    // While the tournament is closed the building keeps the image it has.
    if (arena.getIsTournamentOpen())
        building->setImage(arena.getIsMatchBegin() ? "jjc/jjcrukou_start.png" : "jjc/jjcrukou_End.png");
    // Its patients come out of it.
    building->find("door")->setVisible(round().has_value());
}

// --- The score board

void ArenaSigns::showBoard() {
    if (!round()) return board_.remove();
    if (!board_) makeBoard();
    // Tested again because makeBoard() gives up when make() fails, and fillBoard() needs a board.
    if (board_) fillBoard();
}

void ArenaSigns::makeBoard() {
    if (!board_.make()) return;
    Panel& board = board_.board();
    widget<Button>(board, "leave").onClick([&board] { leave(board); });
    board.every(1, [this] { countDown(); });
}

void ArenaSigns::fillBoard() {
    // Needs both a quest and a board; showBoard() has checked the two.
    const TournamentQuestInfo& now = *round();
    widget<Label>(board_.board(), "door_name").setText(getlang(nameOfDoor(now.door)));
    widget<Label>(board_.board(), "gone")
        .setText(std::to_string(now.accept) + "/" + std::to_string(tournament::patients_behind));
    widget<Label>(board_.board(), "cured").setText(std::to_string(now.cure));
    widget<Label>(board_.board(), "rate").setText(cureRate(now.cure, now.accept));
    // The score and the clock stand on the board and on its tab, the other figures on the board
    // alone.
    for (Panel* const panel : {&board_.board(), &board_.tab()})
        widget<Label>(*panel, "score").setText(formatNumber(now.score));
    countDown();
    board_.board().arrange();
    board_.tab().arrange();
}

void ArenaSigns::countDown() {
    // The timer can tick after the quest has gone but before the signal that removes the board.
    if (!round() || !board_) return;
    const int left = round()->secondsLeft();
    // The share of the door's whole time that is left: 45 of 180 seconds put the bar at 25.
    widget<engine::Bar>(board_.board(), "left")
        .setPercent(100.f * static_cast<float>(left) /
                    static_cast<float>(tournament::behind(round()->door).seconds));
    for (Panel* const panel : {&board_.board(), &board_.tab()})
        widget<Label>(*panel, "clock").setText(clockText(left));
}
