/*
 * Builds the box that sells the premium pass: the sums of its best rewards, the staff to choose
 * from, the time left and the price. The second tap on the buy button removes the box and buys, if
 * the gems suffice. The clock and the listener for a change of season belong to the box, so they
 * end when it goes.
 */
#include "ui/events/season_pass_premium.h"

#include <string>

#include "app/events/season_pass.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "data/lang.h"
#include "data/staff.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/popup.h"
#include "ui/windows/two_taps.h"

using engine::widget;

namespace {

constexpr const char* layout = "ui/superpass_premium.layout";

// What is best in it, with how much of it all levels give together.
void showThings(engine::Panel& box) {
    constexpr int best[] = {season_pass::kind::black_gear, season_pass::kind::red_gear,
                            season_pass::kind::gems, season_pass::kind::crystals};
    for (const int kind : best) {
        // The rewards of this kind on all premium levels are added up, 10 on one level and 20 on
        // another showing as 30; the picture is that of the highest such level.
        int number = 0;
        std::string_view picture;
        for (int level = 1; level <= season_pass::levels; ++level) {
            const auto reward = season_pass::rewardOf(season_pass::Track::premium, level);
            if (reward.kind != kind) continue;
            number += reward.number;
            picture = reward.picture;
        }
        auto& thing =
            widget<engine::Panel>(box, "things").adopt(engine::makeFromLayout("kit.layout", "item"));
        widget<engine::Sprite>(thing, "icon").setImage("img/" + std::string(picture));
        widget<engine::Label>(thing, "count").setText(std::to_string(number));
    }
}

void showStaff(engine::Panel& box) {
    for (const int kind : SeasonPass::getInstance().staff()) {
        auto& face = widget<engine::Panel>(box, "staff").adopt(engine::makeFromLayout(layout, "face"));
        widget<engine::Sprite>(face, "portrait").setImage(portraitOf(*EmployeeRow::get(kind)));
    }
}

void showEnd(engine::Panel& box) {
    constexpr int season_ends = 631805;
    // With no time left the label keeps its last text; taking the box away is left to
    // season_changed.
    if (const auto left = SeasonPass::getInstance().getTimeLeft())
        widget<engine::Label>(box, "ends").setText(fillText(season_ends, formatTime(left)));
}

}  // namespace

void offerPremium(engine::Panel& window) {
    constexpr int price = season_pass::premium_price;
    engine::Panel& box = addPopup(window, layout);
    showThings(box);
    showStaff(box);
    // It hides the window's own clock, and ends with the season.
    showEnd(box);
    box.every(1, [&box] { showEnd(box); });
    auto& buy = widget<engine::Button>(box, "buy_premium");
    showPrice(buy, {.gems = price});
    onSecondTap(buy, [veil = box.parent()] {
        // With too few gems the box stays. Otherwise its parent, the veil, is removed before the
        // purchase is made.
        if (!hasGems(price)) return;
        veil->remove();
        SeasonPass::getInstance().buyPremium();
    });
    box.own(SeasonPass::getInstance().season_changed.listen([veil = box.parent()] { veil->remove(); }));
    box.arrange();
}
