/*
 * Lets the player drag two staff members into two boxes and sends the request to exchange them.
 * The drag control, not a field, holds the choice: each face is a node named after its member's
 * id, and memberAt and memberOn read it back. choose fills the row, makes a new drag control and
 * ends in showAll, which also follows a finished drop and redraws everything from the boxes. The
 * swap button leads through showConfirm to swap, which waits with busy_ set, keeps both ids in
 * sent_ and sends them; onChangeExp then shows the result for those ids.
 */
#include "ui/staff/experience_trade_view.h"

#include <array>
#include <utility>

#include "app/events/bonus_days.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/open_while.h"
#include "app/views/send_once.h"
#include "data/growth_prices.h"
#include "data/lang.h"
#include "data/perks.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "net/server_messages.h"
#include "ui/help/window_help.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/expchange_ui.layout";
// at_a_side and in_the_row are the two drag groups. mayDrop tells them apart, so they have to
// differ.
constexpr int kinds = 3, at_a_side = 1, in_the_row = 1000;
constexpr std::array sides = {"left", "right"};
constexpr engine::Size in_a_cell{68, 66}, in_a_box{118, 118};
constexpr double exchanging = 3, page_seconds = 0.3;

const RosterMember* find(const std::string& member_id) {
    return StaffRoster::getInstance().find(member_id);
}

// Worked out from both stars and the current rate at each call, so the result can change while a
// popup is open. It is 0 when either member isn't found.
int priceOf(const std::string& one, const std::string& other) {
    const auto *const first = find(one), *const second = find(other);
    return first && second
               ? swapPrice(first->star, second->star, BonusDays::getInstance().rate(perk::experience_price))
               : 0;
}

void showFace(Panel& side, const RosterMember& member) {
    widget<Sprite>(side, "portrait").setImage(portraitOf(member));
    widget<Label>(side, "star").setText(std::to_string(member.star));
}

}  // namespace

ExperienceTradeView::ExperienceTradeView(Panel& window)
    : window_(window),
      tabs_(window, "tab", kinds, [this](int kind) { choose(kind); }),
      listening_(ServerMessages::getInstance().listen(
          *this, {{"changeExp_resp", &ExperienceTradeView::onChangeExp}})) {
    widget<Button>(window, "previous").onClick([this] { turnPage(-1); });
    widget<Button>(window, "next").onClick([this] { turnPage(1); });
    widget<Button>(window, "swap").onClick([this] { showConfirm(); });
    constexpr int help = 630459;
    explainWith(widget<Button>(window, "help"), help);
    // Comes last of the setup because choose needs tabs_ and ends in showAll, which draws the
    // whole window.
    choose(1);
    // Whom the player has put beside somebody stays there, and so does the row until then.
    keepUp(window, [this] {
        if (!memberOn(left).empty() || !memberOn(right).empty()) return showAll();
        auto& list = widget<engine::List>(window_, "members");
        // choose scrolls the row back to its start, so the position is read before the call and
        // put back after it.
        const engine::Point where = list.scrolled();
        choose(kind_);
        list.scrollTo(where);
    });
}

void ExperienceTradeView::choose(int kind) {
    // A new kind would remove the drag control, and with it the faces whose names swap reads at
    // the end of its wait.
    if (busy_) return;
    kind_ = kind;
    tabs_.show(kind);
    // The old drag control holds items made from the frames of the present cells, so it goes
    // before the list is cleared. This also empties both boxes, which is why two members of
    // different kinds can't meet there.
    if (drag_) {
        drag_->removeDragAll();
        drag_->remove();
    }
    auto& list = widget<engine::List>(window_, "members");
    list.clear();
    const auto members = StaffRoster::getInstance().getMemberListByType(kind);
    int number = 0;
    for (const auto* const member : members) {
        auto& cell = list.addItem(engine::makeFromLayout(layout, "cell"));
        // The cell carries the id as its name; loadDrag3 reads it from there to make the face.
        cell.setName(member->id);
        widget<Label>(cell, "number").setText(std::to_string(++number));
    }
    list.arrange();
    list.scrollTo({0, 0});
    window_.find("nobody")->setVisible(members.empty());
    // Needs the new cells in the list, and showAll in turn needs the new drag control: without
    // one, memberAt finds nobody anywhere.
    loadDrag3();
    showAll();
}

// --- Dragging

void ExperienceTradeView::loadDrag3() {
    auto& drag = window_.add<UIDrag>();
    drag_ = drag;
    window_.setSpot(drag, {.free = true});
    for (const char* const name : sides) {
        auto& side = widget<Panel>(window_, name);
        drag.addDragItem(widget<Panel>(side, "box"), at_a_side).setReach(side);
    }
    for (engine::Node* const cell : widget<engine::List>(window_, "members").items()) {
        // The id is copied into the function, so making a face doesn't depend on the cell. The
        // face gets the id as its name, which is what memberAt returns wherever the face lies
        // later.
        drag.addDragItem(widget<Panel>(*cell, "frame"), in_the_row).setDragObjFun([id = cell->name()] {
            const auto* const member = find(id);
            auto face = engine::make<Sprite>(member ? portraitOf(*member) : "");
            face->setRoom(in_a_cell);
            face->setName(id);
            return face;
        });
    }
    drag.onDragDownBefore = [this](const auto& from, const auto& to) { return mayDrop(from, to); };
    drag.onDragDownAfter = [this] { showAll(); };
}

// The row keeps its order.
bool ExperienceTradeView::mayDrop(const UIDragItem& from, const UIDragItem& to) const {
    // Refuses a move within the row only. From the row to a side, from one side to the other and
    // back into the row are all allowed, unless an exchange is running.
    return !busy_ && !(from.getGroup() == in_the_row && to.getGroup() == in_the_row);
}

// Empty in three cases: there is no drag control, the node isn't a place in it, or no face lies
// there. Callers take the empty string as an empty place.
std::string ExperienceTradeView::memberAt(const engine::Node& box) const {
    const UIDragItem* const place = drag_ ? drag_->find(box) : nullptr;
    const engine::Node* const face = place ? place->dragObj() : nullptr;
    return face ? face->name() : "";
}

std::string ExperienceTradeView::memberOn(Side side) const {
    return memberAt(widget<Panel>(widget<Panel>(window_, sides[side]), "box"));
}

// --- What is to be seen

void ExperienceTradeView::showAll() {
    for (engine::Node* const cell : widget<engine::List>(window_, "members").items()) {
        auto& frame = widget<Panel>(*cell, "frame");
        const auto* const member = find(memberAt(frame));
        // A cell whose face has been dragged to a side stays in the row, but without its level.
        cell->find("level")->setVisible(member);
        if (!member) continue;
        widget<Label>(*cell, "star").setText(std::to_string(member->star));
        // A face that comes back from a side still has the larger room of a box, so the size is
        // set each time. Neither pointer is null here, since memberAt has just read the name of
        // this face.
        static_cast<Sprite*>(drag_->find(frame)->dragObj())->setRoom(in_a_cell);
    }
    widget<engine::List>(window_, "members").arrange();
    showRoleInfo(left);
    showRoleInfo(right);
    const std::string one = memberOn(left), other = memberOn(right);
    auto& key = widget<Button>(window_, "swap");
    key.setVisible(!one.empty() && !other.empty());
    // Until then it says what the exchange is for.
    window_.find("rule")->setVisible(!key.visible());
    showPrice(key, {.gems = priceOf(one, other)});
    window_.arrange();
}

void ExperienceTradeView::showRoleInfo(Side side) {
    auto& panel = widget<Panel>(window_, sides[side]);
    const auto* const member = find(memberOn(side));
    panel.find("facts")->setVisible(member);
    panel.find("empty")->setVisible(!member);
    if (!member) return;
    // The counterpart of the step in showAll: a face from the row arrives with the smaller room of
    // a cell.
    static_cast<Sprite*>(drag_->find(widget<Panel>(panel, "box"))->dragObj())->setRoom(in_a_box);
    showName(widget<Label>(panel, "name"), *member);
    widget<Label>(panel, "star").setText(std::to_string(member->star));
    showSkillSigns(panel, *member);
    showFigures(panel, *member);
}

void ExperienceTradeView::turnPage(int way) {
    auto& list = widget<engine::List>(window_, "members");
    // Moves by one width of the list. With a width of 500 and the row at 500, -1 leads to 0 and 1
    // leads to 1000.
    list.scrollTo({list.scrolled().x + static_cast<float>(way) * list.size().width, 0}, page_seconds);
}

// --- The exchange

void ExperienceTradeView::showConfirm() {
    const std::string one = memberOn(left), other = memberOn(right);
    // hasGems stands last, so it is asked only when nothing is running and both places are taken.
    if (busy_ || one.empty() || other.empty() || !hasGems(priceOf(one, other))) return;
    Panel& box = addPopup(window_, "ui/ui/expchange_confirm_1_ui.layout");
    showFace(widget<Panel>(box, sides[left]), *find(one));
    showFace(widget<Panel>(box, sides[right]), *find(other));
    auto& confirm = widget<Button>(box, "confirm");
    showPrice(confirm, {.gems = priceOf(one, other)});
    confirm.onClick([this, &box] {
        box.parent()->remove();
        swap();
    });
    box.arrange();
    // The condition holds as long as the price isn't higher than the one at opening. Opened at 50,
    // a fall to 40 keeps it true and a rise to 60 makes it false.
    openWhile(*box.parent(),
              [one, other, price = priceOf(one, other)] { return priceOf(one, other) <= price; });
}

void ExperienceTradeView::swap() {
    // Tests and sets busy_ in one step, so a second call during the wait does nothing.
    if (std::exchange(busy_, true)) return;
    widget<Button>(window_, "close").setEnabled(false);
    auto& between = widget<Panel>(window_, "between");
    auto& whirl = addLoop(between, "expchange/exchanging_start", 0.125);
    between.setSpot(whirl, {.free = true});
    whirl.setPosition({between.size().width / 2, between.size().height / 2});
    // agreedPrice() is evaluated here, when the function is made, and not when it runs after the
    // wait. The price carried along is therefore the one from the moment of confirming.
    window_.once(exchanging, [this, &whirl, agreed = agreedPrice()] {
        whirl.remove();
        widget<Button>(window_, "close").setEnabled(true);
        busy_ = false;
        // The boxes can be read this late because mayDrop and choose refuse changes while busy_ is
        // set. The ids are stored because the player may move the faces again before the answer
        // comes.
        sent_[left] = memberOn(left);
        sent_[right] = memberOn(right);
        agreeTo(agreed);
        sendOnce("change_exp", {{"mid", sent_[left]}, {"t_mid", sent_[right]}});
    });
}

// What both are now, the staff's own news have told before.
void ExperienceTradeView::onChangeExp(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    showResult();
    showAll();
}

// Goes by sent_ and not by the boxes, which may hold others by now. If either member is no longer
// found, no popup opens.
void ExperienceTradeView::showResult() const {
    const auto *const one = find(sent_[left]), *const other = find(sent_[right]);
    if (!one || !other) return;
    Panel& box = addPopup(window_, "ui/ui/expchange_confirm_2_ui.layout");
    for (const auto& [side, member] : {std::pair{left, one}, std::pair{right, other}}) {
        auto& panel = widget<Panel>(box, sides[side]);
        showFace(panel, *member);
        showFigures(panel, *member);
    }
    box.arrange();
}
