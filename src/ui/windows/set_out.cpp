/*
 * Starts a visit to another player unless the id is empty or isBusy objects.
 */
#include "ui/windows/set_out.h"

#include "app/contests/busy.h"
#include "app/visits/visit_mgr.h"

void setOut(const std::string& player_id, const std::string& name) {
    if (player_id.empty() || isBusy({Busy::editor, Busy::stage, Busy::tournament})) return;
    VisitMgr::getInstance().visitOtherPlayer(player_id, name);
}
