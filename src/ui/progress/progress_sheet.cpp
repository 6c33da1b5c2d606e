/*
 * Fills the windows of research, quests and goals with sample data and opens them without a
 * server. The helpers start the modules concerned and then dispatch messages as if a server had
 * answered; the functions below them choose the data and the window. Modules are begun before the
 * dispatch, so that they are there to take the message in.
 */
#include "ui/progress/progress_sheet.h"

#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/progress/goals.h"
#include "app/progress/level_up.h"
#include "app/progress/main_quests.h"
#include "app/progress/research.h"
#include "app/views/attention.h"
#include "app/views/windows.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/progress/level_up_view.h"
#include "ui/progress/quest_view.h"

namespace {

// A hospital with a witch at work in the laboratory.
void tellResearch(int level = 36) {
    HospitalInfo::getInstance().begin();
    Research::getInstance().begin();
    auto& server = ServerMessages::getInstance();
    // The fields under rt are themselves serialized, so they are packed once before they go into
    // the message.
    server.dispatch("home_main_info", {{"rt", serialize({{"hl", level}, {"hm", 21500}, {"hg", 365}})}});
    // The study under way is named by tid and is the same as t6. Its end is a moment on the
    // server's clock, not a length of time: with 2468 seconds added, 41 minutes and 8 seconds
    // remain.
    server.dispatch("tech_info_resp", {{"t1", "7005"},
                                       {"t2", "7104"},
                                       {"t3", "7204"},
                                       {"t4", "7303"},
                                       {"t5", "7402"},
                                       {"t6", "7501"},
                                       {"t7", "7600"},
                                       {"t8", "7700"},
                                       {"t9", "7800"},
                                       {"t10", "7900"},
                                       {"t11", "8000"},
                                       {"tid", "7501"},
                                       {"cd", std::to_string(app().server_time + 2468)}});
}

void tellQuest(const char* quest, const char* progress, bool done) {
    // Its begin() is where it starts to listen for changed quests. Begun after the dispatch, it
    // would miss this one, and the board would stay as it was.
    QuestNews::getInstance().begin();
    MainQuests::getInstance().begin();
    ServerMessages::getInstance().dispatch("get_questsystem_info_resp",
                                           {{"qid", quest}, {"num", progress}, {"state", done}});
}

void tellGoal(int goal, const char* second_part) {
    Goals::getInstance().begin();
    ServerMessages::getInstance().dispatch(
        "get_target_rate_resp",
        {{"rs", serialize({{goal, {{"t1", "0"}, {"t2", second_part}, {"t3", "0"}}}})}});
}

// The fifth goal, with one of its parts done.
void tellGoal() {
    // Takes the default hospital level of 36, unlike earlyGoal().
    tellResearch();
    tellGoal(71005, "1");
}

}  // namespace

void progress_sheet::research(engine::Node&) {
    tellResearch();
    openWindow(DialogId::research);
}
void progress_sheet::nextLevel(engine::Node&) {
    tellResearch();
    openWindow(DialogId::research_step, 204);
}
void progress_sheet::fasterTreatment(engine::Node&) {
    tellResearch();
    openWindow(DialogId::research_step, 200);
}
void progress_sheet::firstLevel(engine::Node&) {
    tellResearch();
    openWindow(DialogId::research_step, 206);
}
void progress_sheet::closedLine(engine::Node&) {
    tellResearch();
    openWindow(DialogId::research_info, 206);
}
void progress_sheet::line(engine::Node&) {
    tellResearch();
    openWindow(DialogId::research_info, 200);
}

void progress_sheet::quest(engine::Node&) {
    tellQuest("59005", "0", false);
    openWindow(DialogId::main_quest);
}
// Opens no window: what there is to see is what QuestNews makes of a finished quest beside the
// hospital.
void progress_sheet::questDone(engine::Node&) {
    tellQuest("59001", "1", true);
}

void progress_sheet::questsOver(engine::Node&) {
    tellQuest("59999", "0", false);
    openWindow(DialogId::main_quest);
}

void progress_sheet::levelUp(engine::Node&) {
    HospitalInfo::getInstance().begin();
    ServerMessages::getInstance().dispatch("home_main_info", {{"rt", serialize({{"hl", 20}})}});
    // Creates the view, whose constructor listens for reached and registers how the news is shown.
    // It has to exist before the next call.
    LevelUpView::getInstance();
    LevelUps::getInstance().reached(19, 20);
    Attention::getInstance().tell(News::level, 20);
}

void progress_sheet::goal(engine::Node&) {
    tellGoal();
    openWindow(DialogId::goal);
}
// Two of its parts open later.
void progress_sheet::earlyGoal(engine::Node&) {
    tellResearch(7);
    // The form without arguments won't do here, as it would set level 36 and goal 71005 again.
    tellGoal(71002, "0");
    openWindow(DialogId::goal);
}
void progress_sheet::allGoals(engine::Node&) {
    tellGoal();
    openWindow(DialogId::goals);
}
