/*
 * Asks the server how far the visited player's research is and lists the answer, a line for each
 * row reached. The constructor sends the request, and onPersonResearch() empties the list before
 * filling it, so a further answer replaces the lines.
 */
#include "ui/visits/visited_research_view.h"

#include <set>

#include "app/records/visited_player.h"
#include "app/server_link.h"
#include "data/lang.h"
#include "data/progress.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/scroll.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/rooms/research_lines.h"

using engine::Label;
using engine::widget;

namespace {

constexpr int level_text = 600251, not_begun = 520436;

}  // namespace

VisitedResearchView::VisitedResearchView(engine::Panel& window) : window_(window) {
    // Listening starts before the request goes out, so the answer can't come too early.
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_person_tech_resp", &VisitedResearchView::onPersonResearch}});
    ServerLink::getInstance().send("get_person_tech", {{"ppid", playerOnShow()}});
}

void VisitedResearchView::onPersonResearch(const Value& answer) {
    std::set<int> reached;
    for (const auto& [line, id] : unserialize(answer["rs"])) {
        // Ids without a ResearchRow are dropped here, which lets the loop below dereference each
        // row untested. The set also removes duplicates and sorts by id.
        if (line.text() != "pid" && ResearchRow::get(id.whole())) reached.insert(id.whole());
    }
    auto& lines = widget<engine::List>(window_, "lines");
    lines.clear();
    for (const int id : reached) {
        const auto& row = *ResearchRow::get(id);
        auto line = engine::makeFromLayout("ui/ui/visit_tech.layout", "line");
        widget<engine::Sprite>(*line, "icon").setImage(signOfLine(row.room_type, !row.level));
        widget<Label>(*line, "name").setText(getlang(row.tech_name));
        // Level 0 counts as not begun and gets a text without a number.
        widget<Label>(*line, "level")
            .setText(row.level ? fillText(level_text, row.level) : std::string(getlang(not_begun)));
        lines.addItem(std::move(line));
    }
    lines.arrange();
}
