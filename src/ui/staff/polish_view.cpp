/*
 * Shows one worn piece of gear and lets the player unlock its lines, draw a line anew once, or
 * draw ten candidates and keep one or none. The view holds only the id of the piece and looks it
 * up in the bag each time, so a change in the bag is enough to bring the window up to date.
 * Requests go out from the buttons, and the handlers registered in the constructor take the
 * answers. Before a line is redrawn its old value is put into polished_; success moves it to
 * before_, from where it is shown beside the new one.
 */
#include "ui/staff/polish_view.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_box.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/growth_prices.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/staff/gear_cells.h"
#include "ui/staff/gear_lines.h"
#include "ui/windows/popup.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// Places count from 1 to 3, in the requests to the server as in the names of the rows.
constexpr int places = 3;
// Where the law limits it.
constexpr int most_in_china = 30;
constexpr int polish_words = 603231, thorough_words = 632624, what_thorough = 632625, its_price = 632626,
              why_ten = 630651, choose_one = 630650;
constexpr int free_times = 603235, enough_today = 610004, before_words = 675601;

std::string at(const char* name, int number) {
    return name + std::to_string(number);
}

// Searches by place and not by index, since a piece may have fewer lines than places. Null means
// that the line is not open yet. The pointer goes into the piece, so it must not be kept beyond a
// change in the bag.
const GearPiece::Line* lineAt(const GearPiece& piece, int place) {
    const auto found = std::ranges::find(piece.lines, place, &GearPiece::Line::place);
    return found == piece.lines.end() ? nullptr : &*found;
}

// Null for a grade without a row in the table: such a piece can't be polished, and its lines are
// only shown.
const PolishRateRow* rateOf(const GearPiece& piece) {
    return PolishRateRow::get(piece.model->grade);
}

}  // namespace

PolishView::PolishView(std::string member, int slot, std::string piece, std::function<void()> swap)
    : member_(std::move(member)),
      piece_(std::move(piece)),
      slot_(slot),
      window_(loadLayout(*this, "ui/ui/polish_ui.layout")),
      tries_(widget<Panel>(window_, "choice")) {
    setZ(1);
    keepOnScreen(window_);
    // Nothing here has to redraw the piece after a purchase by itself: the bag reports the change,
    // and refresh() reads it again.
    listening_.push_back(GearBag::getInstance().changed.listen([this] { refresh(); }));
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"get_polist_count_resp", &PolishView::onPolishCount},
                {"equip_enchant_num_resp", &PolishView::onGearPolishCount},
                {"equip_makeholes_resp", &PolishView::onGearMakeHoles},
                {"equip_enchant_resp", &PolishView::onGearPolish},
                {"equip_enchant10_resp", &PolishView::onGearEnchant10},
                {"get_polish10_resp", &PolishView::onPolish10},
                {"remove_polish10_resp", &PolishView::onRemovePolish10},
                {"polish10_select_resp", &PolishView::onPolish10Select}}));
    widget<Button>(window_, "swap").onClick(std::move(swap));
    bindButtons();
    // Fills the window for the first time, before either answer is there; until then the counts
    // are 0.
    selectTag(1);
    // The count is one for the day, so it is asked for now and again whenever a day begins.
    // onPolishCount() takes the answer.
    const auto ask = [] { ServerLink::getInstance().send("get_polist_count"); };
    listening_.push_back(HospitalTime::getInstance().day_began.listen(ask));
    ask();
    // Ten candidates may have been left without a decision. If so, onPolish10() opens the choice
    // with them.
    ServerLink::getInstance().send("get_polish10", {{"item", piece_}});
}

void PolishView::bindButtons() {
    const auto on = [this](const char* name, std::function<void()> action) {
        widget<Button>(window_, name).onClick(std::move(action));
    };
    on("close", [this] { remove(); });
    on("polish", [this] { startPolish(); });
    on("ten", [this] { offerTen(); });
    on("take_off", [this] {
        // Nothing is closed here. Once the piece can't be found in the bag any more, refresh()
        // removes the view.
        sendOnce("equip_undress", {{"equip", piece_}, {"member", member_}, {"pos", slot_}});
    });
    on("keep_none", [this] { sendOnce("remove_polish10", {{"item", piece_}}); });
    on("keep", [this] {
        remember();
        sendOnce("polish10_select", {{"index", tries_.chosen()}, {"item", piece_}, {"pos", place_}});
    });
    // The place is captured by value, since the loop variable is gone when a button is tapped.
    // Unlocking costs gems, so it takes a second tap.
    for (int place = 1; place <= places; ++place) {
        auto& row = widget<Panel>(window_, at("line", place));
        widget<Button>(row, "open").onClick([this, place] { selectTag(place); });
        onSecondTap(widget<Button>(row, "unlock"), [this, place] { openLine(place); });
    }
    auto& ranges = widget<Button>(window_, "ranges");
    // The button opens and closes the ranges; a tap on them or escape only closes them.
    on("help", [&ranges] { ranges.setVisible(!ranges.visible()); });
    ranges.onClick([&ranges] { ranges.setVisible(false); });
    ranges.onEscape([&ranges] { ranges.setVisible(false); });
}

// --- The piece

void PolishView::refresh() {
    const GearPiece* const worn = piece();
    // The piece can leave the bag while the view is open, and then there is nothing left to show.
    if (!worn) return remove();
    showPiece(widget<Panel>(window_, "piece"), *worn);
    widget<Label>(window_, "name").setText(getlang(worn->model->name));
    for (int place = 1; place <= places; ++place) showPlace(place, *worn);
    showPrices(*worn);
    showRanges(*worn);
    arrange();
}

void PolishView::showPlace(int place, const GearPiece& piece) {
    auto& row = widget<Panel>(window_, at("line", place));
    const auto* const line = lineAt(piece, place);
    const auto* const rate = rateOf(piece);
    auto& open = widget<Button>(row, "open");
    open.setVisible(line != nullptr);
    // The chosen line is disabled, which marks it. A piece that can't be polished has no chosen
    // line, so all of its lines look the same.
    open.setEnabled(place != place_ || !rate);
    // The first place has no lock and no price. The prices begin with the second: place 2 reads
    // num[0], place 3 num[1].
    row.find("closed")->setVisible(!line && rate && place > 1);
    if (rate && place > 1)
        showPrice(widget<Button>(row, "unlock"), {.gems = rate->num[static_cast<std::size_t>(place) - 2]});
    if (!line) return;
    showLine(open, *line, piece.model->grade);
    const auto before = before_.find(place);
    const bool changed = before != before_.end();
    // Null tells showChange() that there is nothing to compare with, as for a line that was not
    // polished since the view opened.
    showChange(open, *line, changed ? &before->second : nullptr);
    auto& was = widget<Label>(open, "before");
    was.setVisible(changed);
    if (changed)
        was.setText(fillText(before_words, std::string(getlang(nameOf(before->second.attribute))) + " " +
                                               valueOf(before->second)));
}

void PolishView::showPrices(const GearPiece& piece) {
    const auto* const rate = rateOf(piece);
    // Either the note that this piece is never polished or the buttons, and the ten only from
    // their level on.
    window_.find("never")->setVisible(!rate);
    window_.find("polish")->setVisible(rate);
    window_.find("ten")->setVisible(rate &&
                                    HospitalInfo::getInstance().getLevel() >= ten_polishes_from_level);
    if (!rate) return;
    auto& button = widget<Button>(window_, "polish");
    widget<Label>(button, "words")
        .setText(std::string(getlang(polish_words)) + (free_ > 0 ? " " + fillText(free_times, free_) : ""));
    // While free tries are left the price is 0 and their number stands on the button.
    // startPolish() looks at the same free_, so what is shown is what is taken.
    showPrice(button, {.money = free_ > 0 ? 0 : rate->money});
}

void PolishView::showRanges(const GearPiece& piece) {
    // The five attributes belong to the rows range1 to range5: 63003 fills range3.
    for (int attribute = 63001; attribute <= 63005; ++attribute) {
        auto& row = widget<Panel>(window_, at("range", attribute - 63000));
        row.setVisible(rateOf(piece));
        widget<Label>(row, "range").setText("+(" + rangeOf(attribute, piece.model->grade) + ")");
    }
}

void PolishView::selectTag(int place) {
    place_ = place;
    refresh();
}

// The piece changes before the answer comes.
void PolishView::remember() {
    const auto* const worn = piece();
    const auto* const line = worn ? lineAt(*worn, place_) : nullptr;
    // A copy, since the line in the bag is about to be overwritten. Without a line there it is
    // emptied, so that no older value is taken for this one.
    polished_ = line ? std::optional(*line) : std::nullopt;
}

void PolishView::celebrate(int place) {
    // Replaces what the place had from an earlier time, so only the last change is compared. After
    // an unlocking polished_ is empty, and nothing is noted.
    if (polished_) before_.insert_or_assign(place, *polished_);
    polished_.reset();
    // Only after before_ is set, because it draws the line again together with its old value.
    selectTag(place);
    auto& gives = widget<Label>(widget<Panel>(window_, at("line", place)), "gives");
    gives.run(sequence(engine::scaleTo(0.12, 1.25f), engine::scaleTo(0.2, 1)));
    constexpr double pause = 0.6;
    auto& button = widget<Button>(window_, "polish");
    // Closed for 0.6 s, longer than the 0.32 s of the animation, so that hasty taps don't draw
    // away a line that the player has not yet read.
    button.setEnabled(false);
    button.once(pause, [&button] { button.setEnabled(true); });
}

// --- One at a time

void PolishView::openLine(int place) {
    const auto* const rate = piece() ? rateOf(*piece()) : nullptr;
    if (!rate || !hasGems(rate->num[static_cast<std::size_t>(place) - 2])) return;
    // The answer is handled by this and not by place_: the line being unlocked is not the chosen
    // one until celebrate() selects it.
    opened_ = place;
    polished_.reset();
    sendOnce("equip_makeholes", {{"equip", piece_}, {"pos", place}});
}

void PolishView::onGearMakeHoles(const Value& answer) {
    if (doneOrTold(answer["result"])) celebrate(opened_);
}

void PolishView::startPolish() {
    const auto* const worn = piece();
    const auto* const rate = worn ? rateOf(*worn) : nullptr;
    // Also stops for a place that is not open: there is nothing to draw anew.
    if (!rate || !lineAt(*worn, place_)) return;
    if (app().channel == "china" && times_today_ > most_in_china) return toast(enough_today);
    remember();
    const Value request = {{"equip", piece_}, {"pos", place_}};
    // A free try goes out at once, with no question about coins.
    if (free_ > 0) return sendOnce("equip_enchant", request);
    if (!isMeant(rate->money)) return;
    // The callback has its own copy of the request, since it may run after this method has
    // returned. Paying in gems adds "trans" to it.
    afford({rate->money, rate->gem}, [request](bool in_gems) {
        Value paid = request;
        if (in_gems) paid.set("trans", true);
        sendOnce("equip_enchant", paid);
    });
}

void PolishView::onGearPolish(const Value& answer) {
    if (!doneOrTold(answer["result"])) return;
    // An answer without a count leaves the last known one as it is.
    if (answer["count"].exists()) times_today_ = answer["count"].whole();
    celebrate(place_);
}

void PolishView::onPolishCount(const Value& message) {
    times_today_ = message["count"].whole();
}

void PolishView::onGearPolishCount(const Value& message) {
    // A negative number counts as none, so the price appears again.
    free_ = std::max(0, message["num"].whole());
    refresh();
}

// --- Ten at once

void PolishView::offerTen() {
    const auto* const rate = piece() ? rateOf(*piece()) : nullptr;
    if (!rate) return;
    // Ten tries cost their number times the single price in coins, and the thorough kind a
    // multiple of that. Both sums are fixed when the box opens, and the same ones are handed to
    // polishTen().
    const int price = TenTries::number * rate->money, dear = thorough_polishing * price;
    ConfirmBox::show(window_, {.text = std::string(getlang(why_ten)),
                               .choices = {{std::string(getlang(polish_words)),
                                            [this, price] { polishTen(price, false); },
                                            {},
                                            {price, 0}},
                                           {std::string(getlang(thorough_words)),
                                            [this, dear] { polishTen(dear, true); },
                                            {},
                                            {dear, 0}}},
                               .help_title = std::string(getlang(thorough_words)),
                               .help = fillText("%s\n\n%s", {getlang(what_thorough), getlang(its_price)}),
                               .width = 540});
}

void PolishView::polishTen(int price, bool thoroughly) {
    // Here only coins count. With too few, the window that sells them opens and nothing is sent,
    // so the player has to start again afterwards.
    if (HospitalInfo::getInstance().getCoins() < price) return openWindow(DialogId::coins_for_gems);
    Value request = {{"equip", piece_}, {"pos", place_}};
    if (thoroughly) request.set("tp", 2);
    // No remember() here: the line stays as it is until one of the ten is kept, and the keep
    // button calls it then.
    sendOnce("equip_enchant10", request);
}

void PolishView::onGearEnchant10(const Value& answer) {
    if (doneOrTold(answer["result"])) showChoice(unserialize(answer["rs"]));
}

// They are still waiting from another time. The player may look at another piece by now.
void PolishView::onPolish10(const Value& message) {
    if (message["item"].text() != piece_) return;
    // With nothing waiting the content is not a table, and the window stays on its main page.
    if (const Value waiting = unserialize(message["rs"]); waiting.isTable()) showChoice(waiting);
}

void PolishView::showChoice(const Value& candidates) {
    // The candidates belong to the line they were drawn for, whichever is chosen now. A place
    // outside 1 to 3 is pulled in: 5 becomes 3.
    if (candidates["pos"].exists()) selectTag(std::clamp(candidates["pos"].whole(), 1, places));
    const GearPiece* const worn = piece();
    const auto* const now = worn ? lineAt(*worn, place_) : nullptr;
    // Without the present line the candidates have nothing to be compared with, and the page does
    // not change.
    if (!now) return;
    tries_.show(candidates, *now, worn->model->grade);
    showPage("choice", choose_one);
}

void PolishView::endChoice() {
    showPage("main", polish_words);
}

void PolishView::showPage(const std::string& page, int title) {
    // Compares text, as page is a std::string. One page is shown and the other hidden in the same
    // pass.
    for (const char* const one : {"main", "choice"}) window_.find(one)->setVisible(one == page);
    widget<Label>(window_, "title").setText(getlang(title));
    arrange();
}

void PolishView::onRemovePolish10(const Value& answer) {
    if (doneOrTold(answer["ret"])) endChoice();
}

void PolishView::onPolish10Select(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    // The main page has to be back before celebrate(), whose animation runs on a line there.
    endChoice();
    celebrate(place_);
}
