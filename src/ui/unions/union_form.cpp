#include "ui/unions/union_form.h"

#include <string>

#include "app/dataModel/hospital_info.h"
#include "app/unions/union_mgr.h"
#include "app/views/paying.h"
#include "app/views/price_button.h"
#include "app/views/toast_tips.h"
#include "data/dirty_words.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "framework/text.h"
#include "ui/unions/union_signs.h"

using engine::Button;
using engine::Label;
using engine::TextField;
using engine::widget;

namespace {

UnionMgr& unions() {
    return UnionMgr::getInstance();
}

}  // namespace

UnionForm::UnionForm(engine::Panel& page, UnionPages&) : page_(page) {
    const UnionRecord& own = unions().getUnionInfo();
    const bool is_new = !own.exists();
    if (is_new) {
        auto& chance = engine::random();
        badge_ = {chance.between(1, UnionBadge::icons), chance.between(1, UnionBadge::grounds),
                  chance.between(1, UnionBadge::colors)};
    } else {
        rules_ = own.rules;
        badge_ = own.badge;
        door_ = static_cast<int>(own.rules.door);
    }
    bindStep("door", door_, static_cast<int>(UnionDoor::closed));
    bindStep("from_level", rules_.level_limit, UnionRules::level_limits);
    bindStep("language", rules_.language, UnionRules::languages);
    bindStep("pick_icon", badge_.icon, UnionBadge::icons);
    bindStep("pick_ground", badge_.ground, UnionBadge::grounds);
    bindStep("pick_color", badge_.color, UnionBadge::colors);

    auto& name = widget<TextField>(page, "name");
    name.setText(own.name);
    auto& description = widget<TextField>(page, "description");
    description.setFilter([](const std::string& typed) { return filterDirtyWords(typed).text; });
    description.setText(rules_.description);

    auto& create = widget<Button>(page, "create");
    showPrice(create, {.money = union_founding_price});
    create.setVisible(is_new);
    create.setEnabled(HospitalInfo::getInstance().GetLevel() >= union_founding_level);
    create.onClick([this] { found(); });
    auto& save = widget<Button>(page, "save");
    save.setVisible(!is_new);
    save.onClick([this] {
        rules_.description = widget<TextField>(page_, "description").text();
        if (!(badge_ == unions().getUnionInfo().badge)) unions().edit(badge_);
        unions().edit(rules_);
    });
    showChoices();
}

void UnionForm::bindStep(const char* name, int& value, int highest) {
    engine::Node& row = *page_.find(name);
    const auto step = [this, &value, highest](int by) {
        value = (value - 1 + by + highest) % highest + 1;
        showChoices();
    };
    widget<Button>(row, "less").onClick([step] { step(-1); });
    widget<Button>(row, "more").onClick([step] { step(1); });
}

void UnionForm::showChoices() {
    rules_.door = UnionDoor{door_};
    const auto write = [this](const char* row, const std::string& words) {
        widget<Label>(*page_.find(row), "value").setText(words);
    };
    write("door", doorOf(rules_));
    write("from_level", std::to_string(rules_.fromLevel()));
    write("language", languageOf(rules_));
    write("pick_icon", std::to_string(badge_.icon));
    write("pick_ground", std::to_string(badge_.ground));
    write("pick_color", std::to_string(badge_.color));
    showBadge(*page_.find("badge"), badge_);
}

void UnionForm::found() {
    constexpr int no_name = 603533, not_this_name = 631255;
    const std::string name = widget<TextField>(page_, "name").text();
    rules_.description = widget<TextField>(page_, "description").text();
    if (name.find_first_not_of(' ') == std::string::npos) return toast(no_name);
    if (!isUnionName(name)) return toast(not_this_name);
    // The question about missing coins closes this window: what was written goes with it.
    afford({.money = union_founding_price},
           [name, rules = rules_, badge = badge_](bool) { unions().create(name, rules, badge); });
}
