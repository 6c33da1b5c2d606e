/*
 * Two ways to sell: a number of things from one stack, or all gear below a grade. For a stack, the
 * text field holds the number and chosen() reads it from there. Typing passes through accepted(),
 * while the buttons go through set(), and both keep last_ as the number to fall back on and bring
 * the income up to date.
 */
#include "ui/things/selling.h"

#include <algorithm>
#include <string>

#include "app/controls/confirm_boxes.h"
#include "app/controls/long_press_control.h"
#include "app/views/goods.h"
#include "app/views/ink.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "engine/widgets/veil.h"
#include "ui/things/bag_facts.h"
#include "ui/windows/popup.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::TextField;
using engine::widget;

namespace {

constexpr float darkness = 127;

// Between 1 and what there is, typed or counted up and down.
class SellStack final : public engine::Veil {
 public:
    // Keeps its own copy of the item, so the count and limit stay those of the moment when the
    // window opened.
    explicit SellStack(BagItem item)
        : Veil(darkness),
          item_(std::move(item)),
          window_(loadLayout(*this, "ui/ui/batchsell_ui.layout")),
          number_(widget<TextField>(window_, "number")) {
        constexpr int owned = 603219;
        const BagFacts facts = factsOf(item_);
        showGoods(window_, item_.model, 0);
        widget<Label>(window_, "name").setText(facts.name);
        widget<Label>(window_, "owned").setText(fillText(owned, item_.num));
        window_.find("coin")->setVisible(!facts.fetches_gems);
        window_.find("gem")->setVisible(facts.fetches_gems);
        number_.setFilter([this](const std::string& typed) { return accepted(typed); });
        number_.onEvent([this](TextField::Event) {
            last_ = number_.text();
            showIncome();
        });
        countWith("less", -1);
        countWith("more", 1);
        for (const char* const way_out : {"close", "cancel"})
            widget<Button>(window_, way_out).onClick([this] { remove(); });
        // With an empty field nothing is sold and the window stays. Otherwise it closes itself
        // last, after the number has been read from the field.
        onSecondTap(widget<Button>(window_, "sell_these"), [this] {
            if (chosen() == 0) return;
            Belongings::getInstance().sell(item_, chosen());
            remove();
        });
        set(1);
        arrange();
    }

 private:
    // An empty field counts as 0, since std::stoi throws when given no digits.
    int chosen() const { return number_.text().empty() ? 0 : std::stoi(number_.text()); }

    // Digits that make a number there is; anything else leaves the field as it was.
    std::string accepted(const std::string& typed) {
        // Five digits at most, so the number can't overflow an int.
        const bool is_number =
            typed.size() <= 5 && std::ranges::all_of(typed, [](char c) { return c >= '0' && c <= '9'; });
        const int number = is_number && !typed.empty() ? std::stoi(typed) : 0;
        // An empty field is let through, so that the player can clear it and type afresh. With 40
        // in the stack and "4" in the field, typing a 5 would make 45, so "4" stays; a lone 0 is
        // refused too.
        if (typed.empty() || (number >= 1 && number <= item_.num)) last_ = typed;
        return last_;
    }

    // Any number may come in: stepping beyond either end stops there, and stepping down from an
    // empty field gives 1. The stack must hold at least one.
    void set(int number) {
        last_ = std::to_string(std::clamp(number, 1, item_.num));
        number_.setText(last_);
        showIncome();
    }

    void showIncome() {
        // Widened to 64 bits before multiplying, so that a large stack of dear things doesn't
        // overflow.
        widget<Label>(window_, "income")
            .setText(formatNumber(static_cast<std::int64_t>(chosen()) * Belongings::sellValue(item_.model)));
        // What is left for the next land.
        const auto* const land = isLandCard(item_.model) ? nextLand() : nullptr;
        window_.find("land")->setVisible(land);
        if (land) {
            // With 120 held, 30 to be sold and 100 needed, 90 are left and shown as lacking;
            // selling only 20 leaves just enough.
            const int left = item_.num - chosen(),
                      needed = land->num[static_cast<std::size_t>(item_.model - blue_card)];
            auto& cards = widget<Label>(window_, "cards");
            cards.setText(heldAndNeeded(left, needed));
            cards.setColor(left < needed ? ink::lack : ink::gain);
        }
        window_.arrange();
    }

    // A tap is one step; held down, it goes on.
    void countWith(const char* name, int by) {
        constexpr double hold = 0.4, each = 0.1;
        auto& button = widget<Button>(window_, name);
        LongPressControl::registerLongPressHandler(
            button,
            [this, by](LongPressControl::Press press) {
                // Each report ends the counting under way, and only a press that begins starts it
                // again, so letting go stops it.
                counting_ = {};
                if (press == LongPressControl::Press::begin)
                    counting_ = engine::scheduler().every(each, [this, by] { set(chosen() + by); });
            },
            [this, by] { set(chosen() + by); }, hold);
    }

    const BagItem item_;
    engine::Panel& window_;
    TextField& number_;
    std::string last_;
    engine::Registration counting_;
};

}  // namespace

void showSellStack(engine::Node& bag, const BagItem& item) {
    bag.add<SellStack>(item);
}

void showSellGear(engine::Node& bag) {
    constexpr int are_you_sure = 610121, yes = 603521;
    constexpr struct {
        const char* row;
        int grade, name;
    } rows[] = {{"grade6", 6, 631413}, {"grade5", 5, 609123}, {"grade4", 4, 609122}};

    engine::Panel& panel = addPopup(bag, "ui/sell_gear.layout");
    for (const auto& [row, grade, name] : rows) {
        // Grade and name are copied into the handler, because the table is local and gone by the
        // time of the tap. Nothing is sold until the notice is answered.
        widget<Button>(*panel.find(row), "sell").onClick([&panel, grade = grade, name = name] {
            NoticeBox::show(panel, fillText(are_you_sure, getlang(name)), std::string(getlang(yes)),
                            [grade] { Belongings::getInstance().sellBelow(grade); });
        });
    }
}
