/*
 * Shows the rankings, one tab for each kind. The first showing, a change of tab and new lists from
 * Rankings all go through showTypeTag(), which rebuilds the whole list, and makePlace() fills in a
 * single entry, whether on the podium or in a row. shown_ remembers the tab, so that new lists
 * redraw the one being read.
 */
#include "ui/visits/rank_view.h"

#include <string>

#include "app/display.h"
#include "data/hospital_name.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/set_out.h"

using engine::Button;
using engine::Label;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/leaderboard.layout";
// What each counts.
constexpr const char* icons[Rankings::kinds] = {"kit/icon_prestige.png", "kit/icon_star.png",
                                                "kit/icon_coin.png", "kit/icon_medal_gold.png",
                                                "kit/icon_gift.png"};
// Fewer than three need no podium.
constexpr std::size_t steps = 3;

// The pattern names a part of the layout. The patterns may look different but must share the names
// used here.
engine::NodePtr makePlace(const Rankings::Place& place, Rankings::Kind kind, const char* pattern) {
    auto made = engine::makeFromLayout(layout, pattern);
    widget<Sprite>(*made, "face").setImage(headPicture(place.head));
    widget<Label>(*made, "level").setText(std::to_string(place.level));
    widget<Label>(*made, "name").setText(nameOfHospital(place.name));
    widget<Label>(*made, "likes").setText(formatNumber(place.likes));
    // Indexed by kind, so icons must keep the order of Rankings::Kind.
    widget<Sprite>(*made, "icon").setImage(icons[kind]);
    // What somebody has given to their union has grades.
    const bool has_grades = kind == Rankings::contribution;
    made->find("icon")->setVisible(!has_grades);
    made->find("grade_of_union")->setVisible(has_grades);
    if (has_grades) showGrade(*made, place.value);
    widget<Label>(*made, "value").setText(formatNumber(place.value));
    // Nobody sets out to visit themselves, so the patterns for one's own place can do without a
    // "visit" button.
    if (!place.own)
        widget<Button>(*made, "visit").onClick([id = place.player_id, name = place.name] {
            // The id and name are copies, so the click doesn't depend on the list this place came
            // from.
            setOut(id, name);
        });
    return made;
}

}  // namespace

RankView::RankView(engine::Panel& window)
    : window_(window), tabs_(window, "tab", Rankings::kinds, [this](int tab) { showTypeTag(tab); }) {
    // New lists come every few minutes: whoever reads stays where they are.
    changed_ = Rankings::getInstance().changed.listen([this] {
        auto& rows = widget<engine::List>(window_, "places");
        // Read before the rebuild, because showTypeTag() ends by scrolling back to the start.
        const engine::Point where = rows.scrolled();
        showTypeTag(shown_);
        rows.scrollTo(where);
    });
    showTypeTag(1);
}

void RankView::showTypeTag(int tab) {
    shown_ = tab;
    tabs_.show(tab);
    // Tabs count from 1 and kinds from 0, so tab 1 is the kind with value 0.
    const auto kind = static_cast<Rankings::Kind>(tab - 1);
    const auto& places = Rankings::getInstance().places(kind);
    auto& rows = widget<engine::List>(window_, "places");
    rows.clear();
    // Either three or none. With two places both become plain rows; with ten, three stand on the
    // podium and the rows begin at index 3.
    const std::size_t champions = places.size() >= steps ? steps : 0;
    if (champions) {
        engine::Node& podium = rows.addItem(engine::makeFromLayout(layout, "podium"));
        for (std::size_t i = 0; i < champions; ++i) {
            auto& step = widget<engine::Panel>(podium, "place" + std::to_string(i + 1));
            step.adopt(makePlace(places[i], kind, places[i].own ? "own_champion" : "other_champion"));
        }
    }
    for (std::size_t i = champions; i < places.size(); ++i) {
        auto row = makePlace(places[i], kind, places[i].own ? "own" : "other");
        // The number comes from the record and not from the index. Podium entries get none written
        // here.
        widget<Label>(*row, "place").setText(std::to_string(places[i].place));
        rows.addItem(std::move(row));
    }
    // The closing line only follows a list with places in it; an empty one shows "nobody" instead.
    if (!places.empty()) rows.addItem(engine::makeFromLayout(layout, "end"));
    rows.arrange();
    rows.scrollTo({});
    window_.find("nobody")->setVisible(places.empty());
}
