/*
 * Looks for unions by words and lists the answer. A search hands the field's text to UnionMgr; the
 * rows are made in showAll, when `listed` fires and getUnionList() is read. The first search runs
 * from the constructor, with whatever the field holds by then. A tap on a row calls look() with
 * the id of its union and changes nothing on this page by itself.
 */
#include "ui/unions/union_list.h"

#include <string>

#include "app/unions/union_mgr.h"
#include "app/views/answers_cover.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "ui/unions/union_signs.h"

using engine::Button;
using engine::Label;
using engine::TextField;
using engine::widget;

namespace {

UnionMgr& unions() {
    return UnionMgr::getInstance();
}

// How often it has come first, second and third in a race.
void showCups(engine::Panel& cups, const UnionSummary& one) {
    constexpr const char* places[] = {"first", "second", "third"};
    // rank_history may have no more entries than `places` has names. With 2, 0 and 1 in it, the
    // first cup shows 2, the second is hidden and the third shows 1.
    for (std::size_t place = 0; place < one.rank_history.size(); ++place) {
        engine::Node& cup = *cups.find(places[place]);
        cup.setVisible(one.rank_history[place] > 0);
        widget<Label>(cup, "number").setText(std::to_string(one.rank_history[place]));
    }
    cups.arrange();
}

}  // namespace

UnionList::UnionList(engine::Panel& page, UnionPages&) : page_(page) {
    const auto search = [this] {
        unions().search(widget<TextField>(page_, "words").text());
        coverUntilAnswered();
    };
    widget<Button>(page, "search").onClick(search);
    widget<Button>(page, "all").onClick([this, search] {
        // The search reads this field, so it has to be emptied first.
        widget<TextField>(page_, "words").setText("");
        search();
    });
    // Listening starts before the first search, so that its answer finds a listener.
    listed_ = unions().listed.listen([this] { showAll(); });
    search();
}

void UnionList::showAll() {
    constexpr int level = 631538, language_and_level = 690202;
    auto& rows = widget<engine::List>(page_, "unions");
    rows.clear();
    const std::string& own = unions().getUnionInfo().union_id;
    for (const UnionSummary& one : unions().getUnionList()) {
        auto row = engine::makeFromLayout("ui/ui/union_list.layout", one.union_id == own ? "own" : "other");
        showBadge(*row->find("badge"), one.badge);
        widget<Label>(*row, "name").setText(shownName(one.name));
        widget<Label>(*row, "about")
            .setText(fillText(language_and_level, languageOf(one.rules), one.rules.fromLevel()));
        widget<Label>(*row, "level").setText(fillText(level, std::to_string(one.level)));
        widget<Label>(*row, "door").setText(doorOf(one.rules));
        widget<Label>(*row, "members")
            .setText(std::to_string(one.num) + "/" + std::to_string(most_union_members));
        showCups(widget<engine::Panel>(*row, "cups"), one);
        // The id is copied, as the row may outlast the list entry it was made from.
        dynamic_cast<Button&>(*row).onClick([id = one.union_id] { unions().look(id); });
        rows.addItem(std::move(row));
    }
    rows.arrange();
    rows.scrollTo({});
    page_.find("nobody")->setVisible(unions().getUnionList().empty());
}
