/*
 * Lists the studies of the hospital being visited. The constructor asks the server for them, and
 * the handler turns the answer into one line per study.
 */
#include "ui/visits/other_tech_view.h"

#include <set>

#include "app/net_sock.h"
#include "app/records/other_player_data.h"
#include "data/lang.h"
#include "data/progress.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/scroll.h"
#include "framework/serialize.h"
#include "net/protoagent.h"
#include "ui/progress/research_lines.h"

using engine::Label;
using engine::widget;

namespace {

constexpr int level_text = 600251, not_begun = 520436;

}  // namespace

Other_TechView::Other_TechView(engine::Panel& window) : window_(window) {
    // Listening starts before the request goes out, so the answer finds its handler.
    listening_ = protoagent::getInstance().listen(
        *this, {{"get_person_tech_resp", &Other_TechView::get_person_tech_resp}});
    net_sock::getInstance().send("get_person_tech", {{"ppid", playerOnShow()}});
}

void Other_TechView::get_person_tech_resp(const Value& answer) {
    std::set<int> reached;
    // The "pid" entry is no study, and ids without a table row are dropped, which is why the loop
    // below can dereference get_data() untested. The set puts the ids in ascending order and
    // removes duplicates.
    for (const auto& [line, id] : unserialize(answer["rs"])) {
        if (line.text() != "pid" && vexa_table_tech::get_data(id.whole())) reached.insert(id.whole());
    }
    auto& lines = widget<engine::List>(window_, "lines");
    // A second answer replaces the lines instead of adding to them.
    lines.clear();
    for (const int id : reached) {
        const auto& row = *vexa_table_tech::get_data(id);
        auto line = engine::makeFromLayout("ui/ui/visit_tech.json", "line");
        widget<engine::Sprite>(*line, "icon").setImage(signOfLine(row.room_type, !row.level));
        widget<Label>(*line, "name").setText(getlang(row.tech_name));
        // Level 0 is a study not yet begun, so it gets words in place of a number.
        widget<Label>(*line, "level")
            .setText(row.level ? fillText(level_text, row.level) : std::string(getlang(not_begun)));
        lines.addItem(std::move(line));
    }
    lines.arrange();
}
