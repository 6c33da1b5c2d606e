/*
 * Fills the window that the box and the cabinet share; safe_ decides the words, the pictures, the
 * prices and what the action button does. open() switches the page and show() fills it from Safes.
 * A changed event for this safe runs show() again, so the buttons only send requests and leave the
 * redrawing to the answer. The record page works differently: open() asks for the list, and
 * showRecords() fills the page when the recorded event arrives.
 */
#include "ui/facilities/safe_view.h"

#include "app/config/dialog_id.h"
#include "app/display.h"
#include "app/hospital_info.h"
#include "app/views/goods.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/facilities/safe_buildings.h"
#include "ui/windows/set_out.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/donatebox_ui.layout";
constexpr const char* pages[] = {"info", "upgrade", "record"};
constexpr int at_level = 606300, an_hour = 603306, needs_level = 603322, top_level = 606305, took = 603324;

// What differs between the two.
struct Words {
    int name, description, action;
    const char* sign;
};
constexpr Words box_words{603302, 603303, 675500, "kit/icon_coin.png"};
constexpr Words cabinet_words{603307, 603308, 675501, "kit/icon_book.png"};

const Words& wordsOf(Safe safe) {
    return safe == Safe::box ? box_words : cabinet_words;
}

Safes& safes() {
    return Safes::getInstance();
}

std::string perHour(int speed) {
    return formatNumber(speed) + "/" + std::string(getlang(an_hour));
}

}  // namespace

SafeView::SafeView(Panel& window, Safe safe)
    : window_(window),
      safe_(safe),
      tabs_(window, "tab", 3, [this](int tab) { open(SafeTab{tab}); }),
      cards_(window, "donate_gem_to_card", [this] { show(); }) {
    const Words& words = wordsOf(safe);
    widget<Label>(widget<Button>(window, "tab1"), "words").setText(getlang(words.name));
    // Only the box has a record page, so the cabinet's window hides the third tab.
    window.find("tab3")->setVisible(safe == Safe::box);
    widget<Label>(window, "description").setText(getlang(words.description));
    widget<Label>(window, "action_words").setText(getlang(words.action));
    widget<engine::Sprite>(window, "action_sign").setImage(words.sign);
    widget<engine::Sprite>(widget<Panel>(window, "capacity_change"), "sign").setImage(words.sign);
    widget<Button>(window, "action").onClick([this] { act(); });
    widget<Button>(window, "confirm").onClick([this] { safes().requestToUpgradeLevel(safe_); });
    listening_.push_back(safes().changed.listen([this](Safe changed) {
        if (changed == safe_) show();
    }));
    listening_.push_back(safes().recorded.listen([this](const auto& records) { showRecords(records); }));
    // Comes after the texts and listeners are in place. It starts on the info page; asked() may
    // switch to another one afterwards.
    open(tab_);
}

// Anything but a SafeTab is ignored, and the page stays as it is.
void SafeView::asked(const std::any& tab, const std::any&) {
    if (const auto* wanted = std::any_cast<SafeTab>(&tab)) open(*wanted);
}

// Tabs count from 1 and pages from 0, hence the minus one: record is 3 and shows pages[2]. The
// list is requested each time the record page is opened, not when the safe changes.
void SafeView::open(SafeTab tab) {
    tab_ = tab;
    tabs_.show(static_cast<int>(tab));
    for (int page = 0; page < 3; ++page)
        window_.find(pages[page])->setVisible(page == static_cast<int>(tab) - 1);
    if (tab == SafeTab::record) safes().requestCollectionList();
    show();
}

// The record page has no branch here because its rows come with the recorded event.
void SafeView::show() {
    if (tab_ == SafeTab::info) showInfo();
    if (tab_ == SafeTab::upgrade) showUpgrade();
    window_.arrange();
}

void SafeView::act() {
    safe_ == Safe::box ? safes().requestToCollectCoins() : openWindow(DialogId::give_experience);
}

void SafeView::showInfo() {
    const auto& row = safes().row(safe_);
    const std::int64_t filled = safes().info(safe_).Filled;
    const int capacity = Safes::capacity(safe_, row);
    widget<engine::Sprite>(window_, "building")
        .setImage(safe_ == Safe::box ? boxPicture(safes(), "large") : "donateandexp/archives_large.png");
    widget<Label>(window_, "level").setText(fillText(at_level, row.id));
    widget<Label>(window_, "current").setText(formatNumber(filled) + "/" + formatNumber(capacity));
    widget<engine::Bar>(window_, "progress").setPercent(100 * safes().share(safe_));
    widget<Label>(window_, "rate").setText(perHour(Safes::speed(safe_, row)));
    widget<Label>(window_, "ready").setText(formatNumber(filled));
    // With nothing inside there is nothing to collect or give out, so the button is off at 0.
    widget<Button>(window_, "action").setEnabled(filled > 0);
}

// Knows three cases: the next level can be bought, it exists but needs a higher hospital level, or
// there is none because this is the top. In the last case next is null, and unlocked is false as
// well.
void SafeView::showUpgrade() {
    const auto& row = safes().row(safe_);
    const auto* const next = safes().next(safe_);
    const bool unlocked = next && next->unlock_level <= HospitalInfo::getInstance().getLevel();
    // An empty `more` hides its label, which is how the top level shows figures without a gain.
    const auto write = [this](const char* change, std::string now, const std::string& more) {
        auto& panel = widget<Panel>(window_, change);
        widget<Label>(panel, "now").setText(now);
        widget<Label>(panel, "more").setText(more);
        widget<Label>(panel, "more").setVisible(!more.empty());
    };
    // Takes Safes::capacity or Safes::speed as a function and writes the step to the next level:
    // from 1000 to 1500 it passes 500 on and puts a plus before it. At the top level it gives an
    // empty text.
    const auto gain = [&](int (*value)(Safe, const SafeLevelRow&)) {
        return next ? "+" + shortNumber(value(safe_, *next) - value(safe_, row)) : "";
    };
    write("level_change", std::to_string(row.id), next ? "+1" : "");
    write("capacity_change", shortNumber(Safes::capacity(safe_, row)), gain(Safes::capacity));
    write("rate_change", perHour(Safes::speed(safe_, row)), gain(Safes::speed));

    window_.find("price")->setVisible(next != nullptr);
    window_.find("confirm")->setVisible(unlocked);
    window_.find("closed")->setVisible(!unlocked);
    if (!unlocked) {
        widget<Label>(window_, "opens")
            .setText(next ? fillText(needs_level, next->unlock_level) : std::string(getlang(top_level)));
        window_.find("lock")->setVisible(next != nullptr);
        // Everything below reads the next row, so the top level has to leave here; its price is
        // already hidden.
        if (!next) return;
    }
    // One row holds the prices of both safes side by side: the box's begin at index 0, the
    // cabinet's at 3. For the cabinet, colour 1 is item[4] with num[4].
    const std::size_t first = safe_ == Safe::box ? 0 : 3;
    CardPrice::Needs needs;
    for (std::size_t colour = 0; colour < needs.size(); ++colour)
        needs[colour] = {next->item[first + colour], next->num[first + colour]};
    // show() both draws the cards and tells whether the button may be pressed. It also runs for a
    // locked level, so that the price can be seen in advance.
    widget<Button>(window_, "confirm").setEnabled(cards_.show(needs));
    if (unlocked) return;
    // What it will take, while nobody can pay it yet.
    for (engine::Node* const card : window_.find("colours")->children()) {
        // Relies on the layout: the first child of each card must be a sprite, as the cast doesn't
        // check it. This loop comes after cards_.show() so that its settings have the last word.
        static_cast<engine::Sprite*>(card->children().front())->setGray(true);
        for (const char* part : {"buy", "enough"}) card->find(part)->setVisible(false);
    }
}

// Builds the list anew from each answer. An empty one leaves no rows and shows "nobody".
void SafeView::showRecords(const std::vector<Safes::CollectionRecord>& records) {
    auto& list = widget<engine::List>(window_, "records");
    list.clear();
    window_.find("nobody")->setVisible(records.empty());
    widget<engine::Sprite>(window_, "robbed").setImage(boxPicture(safes(), "large"));
    for (const auto& record : records) {
        auto& row = list.addItem(engine::makeFromLayout(layout, "visitor"));
        widget<engine::Sprite>(row, "house").setImage(housePicture(record.pid));
        widget<Label>(row, "name").setText(nameOfHospital(record.name));
        widget<Label>(row, "money").setText(fillText(took, record.money));
        // The id and name are copied because the button outlives the records, which are passed by
        // reference.
        widget<Button>(row, "visit").onClick([id = record.pid, name = record.name] { setOut(id, name); });
    }
    list.arrange();
    window_.arrange();
}
