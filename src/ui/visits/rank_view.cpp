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

}  // namespace

RankView::RankView(engine::Panel& window)
    : window_(window), tabs_(window, "tab", Rankings::kinds, [this](int tab) { showTypeTag(tab); }) {
    // New lists come every few minutes: whoever reads stays where they are.
    changed_ = Rankings::getInstance().changed.listen([this] {
        auto& rows = widget<engine::List>(window_, "places");
        const engine::Point where = rows.scrolled();
        showTypeTag(shown_);
        rows.scrollTo(where);
    });
    showTypeTag(1);
}

void RankView::showTypeTag(int tab) {
    shown_ = tab;
    tabs_.show(tab);
    const auto kind = static_cast<Rankings::Kind>(tab - 1);
    const auto& places = Rankings::getInstance().places(kind);
    auto& rows = widget<engine::List>(window_, "places");
    rows.clear();
    for (const Rankings::Place& place : places) addRow(place, kind);
    if (!places.empty()) rows.addItem(engine::makeFromLayout(layout, "end"));
    rows.arrange();
    rows.scrollTo({});
    window_.find("nobody")->setVisible(places.empty());
}

void RankView::addRow(const Rankings::Place& place, Rankings::Kind kind) {
    auto row = engine::makeFromLayout(layout, place.own ? "own" : "other");
    widget<Label>(*row, "place").setText(std::to_string(place.place));
    widget<Sprite>(*row, "face").setImage(headPicture(place.head));
    widget<Label>(*row, "level").setText(std::to_string(place.level));
    widget<Label>(*row, "name").setText(nameOfHospital(place.name));
    widget<Label>(*row, "likes").setText(formatNumber(place.likes));
    widget<Sprite>(*row, "icon").setImage(icons[kind]);
    // What somebody has given to their union has grades.
    const bool has_grades = kind == Rankings::contribution;
    row->find("icon")->setVisible(!has_grades);
    row->find("grade_of_union")->setVisible(has_grades);
    if (has_grades) showGrade(*row, place.value);
    widget<Label>(*row, "value").setText(formatNumber(place.value));
    if (!place.own)
        widget<Button>(*row, "visit").onClick([id = place.player_id, name = place.name] {
            setOut(id, name);
        });
    widget<engine::List>(window_, "places").addItem(std::move(row));
}
