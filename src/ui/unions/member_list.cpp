/*
 * Shows a union's members as rows, sorted by title, and opens a menu of deeds beside a tapped row.
 * show() rebuilds the rows when the members have changed; choose() builds the menu from deedsFor()
 * and addKey(). A touch closes an open menu before the click that follows reaches choose(), so
 * chosen_ outlives the menu for that moment: if it still names the tapped member, choose() opens
 * nothing. menu_, row_ and card_ belong together: the open menu, its marked row, and the picture
 * which that row gets back.
 */
#include "ui/unions/member_list.h"

#include <algorithm>
#include <functional>
#include <string>

#include "app/app.h"
#include "app/controls/confirm_boxes.h"
#include "app/display.h"
#include "app/unions/union_bans.h"
#include "app/unions/union_mgr.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/unions/letter_sheet.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/set_out.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/union_members.layout";

struct Key {
    MemberDeed deed;
    int text;
    const char* style = "key";
};
// addKey() takes it that a deed is found here, so each MemberDeed needs its entry. The order of
// the menu comes from deedsFor(), not from this table.
constexpr Key keys[] = {
    {MemberDeed::write, 677503},          {MemberDeed::visit, 601105},
    {MemberDeed::promote, 609312},        {MemberDeed::demote, 609319},
    {MemberDeed::hand_over, 609468},      {MemberDeed::send_away, 609313, "red_key"},
    {MemberDeed::ban, 631645, "red_key"},
};

engine::NodePtr makeRow(const UnionMember& member, int points) {
    constexpr int last_seen = 609621;
    auto row = engine::makeFromLayout(layout, member.online ? "here" : "away");
    const auto write = [&](const char* name, const std::string& words) {
        widget<Label>(*row, name).setText(words);
    };
    write("level", std::to_string(member.lv));
    write("name", nameOfHospital(member.name));
    write("title", titleText(member.title));
    write("score", formatNumber(points));
    if (!member.online) write("seen", fillText(last_seen, formatAge(app().server_time - member.seen)));
    showGrade(*row, member.unspent_contribution);
    widget<Sprite>(*row, "house").setImage(housePicture(member.pid, member.online));
    // The amber stays: show() gives this row no click, so neither mark() nor closeMenu() changes
    // its picture.
    if (member.pid == app().player_id) static_cast<Button&>(*row).setImage("kit/card_amber.png");
    return row;
}

}  // namespace

std::vector<MemberDeed> deedsFor(const UnionRecord& own, bool is_own_union, const UnionMember& member) {
    if (!is_own_union)
        return own.mayLead() ? std::vector{MemberDeed::visit, MemberDeed::ban}
                             : std::vector{MemberDeed::visit};
    std::vector deeds = {MemberDeed::write, MemberDeed::visit};
    // A smaller title ranks higher, so nobody gets keys against an equal or a superior: a deputy
    // who looks at another deputy may only write and visit.
    if (!own.mayLead() || own.title >= member.title) return deeds;
    if (own.title == UnionTitle::leader) {
        deeds.push_back(member.title == UnionTitle::deputy ? MemberDeed::demote : MemberDeed::promote);
        // The town's neighbours would give it back.
        if (!member.of_town) deeds.push_back(MemberDeed::hand_over);
    }
    deeds.push_back(MemberDeed::send_away);
    deeds.push_back(MemberDeed::ban);
    return deeds;
}

MemberList::MemberList(Panel& page, Panel& window, Points points)
    : page_(page), window_(window), points_(points) {
    // A touch anywhere else closes the menu. One on the same member only does that.
    touches_ = engine::stage().touchBegan.listen([this](const engine::Touch& touch) {
        const engine::Node* const touched = engine::stage().touchable(touch.position);
        if (menu_ && touched && touched->isBelow(*menu_)) return;
        // On the marked row chosen_ is kept, so that the click to come finds it in choose() and
        // ends there. Elsewhere it is cleared, and a click on another row opens that one's menu.
        const bool same = menu_ && row_ && touched && (touched == row_.get() || touched->isBelow(*row_));
        closeMenu();
        if (!same) chosen_.clear();
    });
}

// The menu lies in the window and not in the page, so it could outlive the list, with keys that
// still hold this.
MemberList::~MemberList() {
    closeMenu();
    explanation_.close();
}

void MemberList::show(const std::string& union_id, const std::map<std::string, UnionMember>& members) {
    // Much else becomes known of a union while somebody reads this.
    if (union_id == union_id_ && members == shown_) return;
    union_id_ = union_id;
    shown_ = members;
    std::vector<const UnionMember*> sorted;
    for (const auto& [id, member] : members) sorted.push_back(&member);
    // Below each title, those come first who have scored most, or who have the largest hospital.
    const bool ever = points_ == Points::all;
    // A stable sort leaves equals in the order of the map's keys, so they don't swap places from
    // one call to the next.
    std::ranges::stable_sort(sorted, [ever](const UnionMember* one, const UnionMember* other) {
        if (one->title != other->title) return one->title < other->title;
        return ever ? one->score > other->score : one->lv > other->lv;
    });
    const bool menu_stays = menu_ && members.contains(chosen_);
    if (menu_stays) {
        // Nobody moves away from beside it.
        std::ranges::stable_sort(sorted, {}, [this](const UnionMember* member) {
            // Those new to the list get the index one past the last and so come after the rest, in
            // the order sorted above. With order_ at a, b and sorted at c, b, a the indices are 2,
            // 1, 0, and the list becomes a, b, c.
            return std::ranges::find(order_, member->pid) - order_.begin();
        });
    } else {
        closeMenu();
        chosen_.clear();
    }
    order_.clear();
    for (const UnionMember* const member : sorted) order_.push_back(member->pid);
    auto& rows = widget<engine::List>(page_, "list");
    rows.clear();
    const bool is_own = union_id == UnionMgr::getInstance().getUnionInfo().union_id;
    for (const UnionMember* const member : sorted) {
        auto& row =
            static_cast<Button&>(rows.addItem(makeRow(*member, ever ? member->score : member->add_score)));
        // The handler copies the member, since the pointers lead into the caller's map, which need
        // not last as long as the row.
        if (member->pid != app().player_id) row.onClick([this, &row, who = *member] { choose(who, row); });
        if (is_own && member->title == UnionTitle::leader) explainLeader(row);
        // The marked row went with the old list. The new one must take its place in row_, or a
        // second tap on it would open the menu again and not just close it.
        if (menu_stays && member->pid == chosen_) mark(*member, row);
    }
    rows.arrange();
}

// What happens when they stay away.
void MemberList::explainLeader(engine::Node& row) {
    constexpr int successor = 632388;
    auto& sign = widget<Button>(row, "about_leader");
    sign.setVisible(true);
    sign.onClick([this, &sign] { explanation_.toggle(window_, sign, std::string(getlang(successor))); });
}

void MemberList::choose(const UnionMember& member, Button& row) {
    if (chosen_ == member.pid) return chosen_.clear();
    // Another finger may have opened one meanwhile.
    closeMenu();
    const UnionRecord& own = UnionMgr::getInstance().getUnionInfo();
    auto made = engine::makeFromLayout(layout, "menu");
    auto& menu = static_cast<Panel&>(*made);
    auto& list = widget<Panel>(menu, "keys");
    for (const MemberDeed deed : deedsFor(own, own.exists() && own.union_id == union_id_, member))
        addKey(list, deed, member);
    window_.adopt(std::move(made), 1);
    window_.setSpot(menu, {.free = true});
    menu.arrange();
    // Beside the row, over other members: what the union is like stays in sight.
    constexpr float apart = 6;
    const engine::Size size = row.size(), room = menu.size();
    const engine::Point left = window_.toLocal(row.toScreen({0, size.height / 2}));
    const engine::Point right = window_.toLocal(row.toScreen({size.width, size.height / 2}));
    // To the right if there is room, else to the left. In a window 960 wide, a row that ends at
    // 700 and a menu 250 wide need 956, so the menu starts at 706. A row that ends at 710 would
    // need 966, so the menu ends 6 before the row's left edge.
    const bool fits = right.x + apart + room.width <= window_.size().width;
    const float half = room.height / 2;
    menu.setAnchor({fits ? 0.f : 1.f, 0.5f});
    // std::clamp needs an upper bound that isn't below the lower one. A window 400 high and a menu
    // 300 high give 150 to 250; a menu 500 high would give 250 to 150, so max() makes it 250 to
    // 250.
    menu.setPosition({fits ? right.x + apart : left.x - apart,
                      std::clamp(left.y, half, std::max(half, window_.size().height - half))});
    menu.onEscape([this] {
        closeMenu();
        chosen_.clear();
    });
    menu_ = menu;
    chosen_ = member.pid;
    mark(member, row);
}

// If another row is still marked, closeMenu() has to run first: this overwrites the row and the
// picture that it restores from.
void MemberList::mark(const UnionMember& member, Button& row) {
    row_ = row;
    card_ = member.online ? "kit/card.png" : "kit/card_grey.png";
    row.setImage("kit/card_blue.png");
}

// Leaves chosen_ as it is, because the touch listener still decides about it afterwards. Whoever
// is done with the choice clears it too.
void MemberList::closeMenu() {
    if (!menu_) return;
    menu_->remove();
    if (row_) row_->setImage(card_);
}

void MemberList::addKey(Panel& list, MemberDeed deed, const UnionMember& member) {
    constexpr int hand_over_to = 609467, sure_to_ban = 631650, yes = 603521;
    const Key& key = *std::ranges::find(keys, deed, &Key::deed);
    auto made = engine::makeFromLayout(layout, key.style);
    auto& button = static_cast<Button&>(*made);
    button.setText(getlang(key.text));
    list.adopt(std::move(made));

    // The menu goes first, and the row may go with the list: all that is needed is taken along.
    const auto act = [this](auto action) {
        return [this, action = std::move(action)] {
            closeMenu();
            chosen_.clear();
            action();
        };
    };
    // Holds the window itself and not this, so that the box doesn't need the list. The actions
    // copy it, as addKey() has returned long before they run.
    const auto ask = [&window = window_](const std::string& question, std::function<void()> agreed) {
        NoticeBox::show(window, question, std::string(getlang(yes)), std::move(agreed), {}, ConfirmBox::red);
    };
    const std::string id = member.pid, name = nameOfHospital(member.name);
    switch (deed) {
        case MemberDeed::write:
            return button.onClick(act([&window = window_, id, name] { writeLetter(window, id, name); }));
        case MemberDeed::visit:
            return button.onClick(act([id, name = member.name] { setOut(id, name); }));
        case MemberDeed::promote:
            return button.onClick(act([id] { UnionMgr::getInstance().promote(id, UnionTitle::deputy); }));
        case MemberDeed::demote:
            return button.onClick(act([id] { UnionMgr::getInstance().promote(id, UnionTitle::member); }));
        case MemberDeed::send_away:
            return onSecondTap(button, act([id] { UnionMgr::getInstance().kick(id); }));
        case MemberDeed::hand_over:
            return button.onClick(
                act([ask, id, question = fillText(hand_over_to, name, titleText(member.title))] {
                    ask(question, [id] { UnionMgr::getInstance().handOver(id); });
                }));
        case MemberDeed::ban:
            return button.onClick(act([ask, id] {
                ask(std::string(getlang(sure_to_ban)), [id] { UnionBans::getInstance().ban(id); });
            }));
    }
}
