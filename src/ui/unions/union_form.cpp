/*
 * Edits the rules and badge of a union, for founding one or for changing the own one. The
 * constructor fills rules_, badge_ and door_, then ties arrows to their numbers; each step changes
 * a number in place and showChoices writes all of them out again. The text fields are different:
 * name and description are read when the player founds, saves or renames. UnionMgr does the work
 * and answers through edited and changed.
 */
#include "ui/unions/union_form.h"

#include <string>

#include "app/controls/long_press_control.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/unions/union_mgr.h"
#include "app/views/toast_tips.h"
#include "data/dirty_words.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "framework/text.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::TextField;
using engine::widget;

namespace {

UnionMgr& unions() {
    return UnionMgr::getInstance();
}

UnionBadge anyBadge() {
    auto& chance = engine::random();
    return {chance.between(1, UnionBadge::icons), chance.between(1, UnionBadge::grounds),
            chance.between(1, UnionBadge::colors)};
}

}  // namespace

UnionForm::UnionForm(engine::Panel& page, UnionPages& pages)
    : page_(page), before_(unions().getUnionInfo()), badge_(anyBadge()) {
    const UnionRecord& own = unions().getUnionInfo();
    rules_.language = UnionMgr::ownLanguage();
    if (own.exists()) {
        // Replaces the language set above and the random badge, which serve a new union.
        rules_ = own.rules;
        badge_ = own.badge;
        // The arrows need a plain int to step through, so the door is kept as a number beside the
        // rules until showChoices puts it back.
        door_ = static_cast<int>(own.rules.door);
    }
    // The number of the closed door serves as the highest, so it has to stay the last of the
    // doors, and they have to count from 1.
    bindStep("door", door_, static_cast<int>(UnionDoor::closed));
    bindStep("from_level", rules_.level_limit, UnionRules::level_limits);
    bindStep("language", rules_.language, UnionRules::languages);
    bindStep("pick_icon", badge_.icon, UnionBadge::icons);
    bindStep("pick_ground", badge_.ground, UnionBadge::grounds);
    bindStep("pick_color", badge_.color, UnionBadge::colors);

    auto& description = widget<TextField>(page, "description");
    description.setLastFilter([](const std::string& typed) { return filterDirtyWords(typed).text; });
    description.setText(rules_.description);

    auto& create = widget<Button>(page, "create");
    showPrice(create, {.money = union_founding_price});
    // Either create or save is visible, depending on whether there is a union already.
    create.setVisible(!own.exists());
    create.setEnabled(HospitalInfo::getInstance().getLevel() >= union_founding_level);
    create.onClick([this] { found(); });
    auto& saves = widget<Button>(page, "save");
    saves.setVisible(own.exists());
    saves.onClick([this] { save(); });
    edited_ = unions().edited.listen([&pages] { pages.show(UnionPage::own); });
    if (own.exists()) showRenaming();
    showChoices();
}

// The value is taken by reference and changed by later taps, so it has to be a member of the form
// and not a local.
void UnionForm::bindStep(const char* name, int& value, int highest) {
    constexpr double hold = 0.4, from_one_to_the_next = 0.1;
    engine::Node& row = *page_.find(name);
    for (const auto& [arrow, by] : {std::pair{"less", -1}, {"more", 1}}) {
        const auto step = [this, &value, highest, by = by] {
            // Counts from 0 for the remainder and from 1 again after it. With a highest of 5, a
            // step up from 5 gives (4 + 1 + 5) % 5 + 1 = 1, and a step down from 1 gives (0 - 1 +
            // 5) % 5 + 1 = 5. Without adding highest, the step down would give a negative
            // remainder.
            value = (value - 1 + by + highest) % highest + 1;
            showChoices();
        };
        LongPressControl::registerLongPressHandler(
            *row.find(arrow),
            [this, step](LongPressControl::Press press) {
                // Whatever the press reports, the running repetition ends first, and just a
                // beginning press starts a new one. The rows share repeating_, so no two of them
                // run at once.
                repeating_.end();
                if (press == LongPressControl::Press::begin)
                    repeating_ = engine::scheduler().every(from_one_to_the_next, step);
            },
            step, hold);
    }
}

void UnionForm::showChoices() {
    // Has to come before doorOf reads the rules. Founding and saving rely on it too, as they send
    // rules_ and not door_.
    rules_.door = UnionDoor{door_};
    const auto write = [this](const char* row, const std::string& words) {
        widget<Label>(*page_.find(row), "value").setText(words);
    };
    const auto count = [](int number, int of) { return std::to_string(number) + "/" + std::to_string(of); };
    write("door", doorOf(rules_));
    write("from_level", std::to_string(rules_.fromLevel()));
    write("language", languageOf(rules_));
    write("pick_icon", count(badge_.icon, UnionBadge::icons));
    write("pick_ground", count(badge_.ground, UnionBadge::grounds));
    write("pick_color", count(badge_.color, UnionBadge::colors));
    showBadge(*page_.find("badge"), badge_);
}

std::string UnionForm::name() const {
    constexpr int no_name = 603533, not_this_name = 631255;
    // Blanks go before the check, so a name of nothing but blanks counts as empty and gets the
    // text for a missing name.
    const std::string name = withoutBlanksAround(withoutUnseen(widget<TextField>(page_, "name").text()));
    if (isUnionName(name)) return name;
    toast(name.empty() ? no_name : not_this_name);
    return {};
}

void UnionForm::found() {
    const std::string chosen = name();
    if (chosen.empty()) return;
    // Typing doesn't touch rules_, so the description is fetched here, before the rules are copied
    // for the callback.
    rules_.description = widget<TextField>(page_, "description").text();
    // The question about missing coins closes this window: what was written goes with it.
    afford({.money = union_founding_price},
           [chosen, rules = rules_, badge = badge_](bool) { unions().create(chosen, rules, badge); });
}

void UnionForm::save() {
    rules_.description = widget<TextField>(page_, "description").text();
    // Sends the union as it was at opening along with the new state, even if the record has
    // changed meanwhile.
    unions().edit(before_, rules_, badge_);
}

void UnionForm::showRenaming() {
    auto& field = widget<TextField>(page_, "name");
    auto& renames = widget<Button>(page_, "rename");
    field.setText(unions().getUnionInfo().name);
    // The button stands beside the field.
    constexpr float beside = 194;
    // Narrows the field by the width the button needs. A second call would narrow it again, so
    // this runs once for each form, from the constructor.
    field.setSize({field.size().width - beside, field.size().height});
    renames.setVisible(true);
    page_.arrange();
    showPrice(renames, {.gems = union_renaming_price});
    // The new name can be bought just while it differs from the present one. This is checked now,
    // at each event of the field, and when the union changes: once the rename has come through,
    // both are equal and the button goes off.
    const auto offer = [&field, &renames] {
        renames.setEnabled(field.text() != unions().getUnionInfo().name);
    };
    offer();
    field.onEvent([offer](TextField::Event) { offer(); });
    changed_ = unions().changed.listen(offer);
    onSecondTap(renames, [this] {
        // Read at the second tap, so what counts is the text in the field at that moment.
        const std::string chosen = name();
        if (!chosen.empty())
            afford({.gems = union_renaming_price}, [chosen](bool) { unions().rename(chosen); });
    });
}
