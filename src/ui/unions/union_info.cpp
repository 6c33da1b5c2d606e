/*
 * Fills the pages about a union: the own one, with editing and leaving, and another one, with
 * joining. Both write the head through showSummary, hand the members to their list, and draw again
 * whenever UnionMgr reports a change. What the player may do is worked out anew at each drawing,
 * from the records and the player's level.
 */
#include "ui/unions/union_info.h"

#include <algorithm>
#include <string>

#include "app/controls/confirm_boxes.h"
#include "app/hospital_info.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/views/open_while.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/unions/union_signs.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

UnionMgr& unions() {
    return UnionMgr::getInstance();
}

void write(engine::Node& parent, const char* name, const std::string& words) {
    widget<Label>(parent, name).setText(words);
}

void showSummary(Panel& page, const UnionSummary& shown) {
    constexpr int level = 631538;
    showBadge(*page.find("badge"), shown.badge);
    write(page, "name", shownName(shown.name));
    write(page, "level", fillText(level, std::to_string(shown.level)));
    write(page, "description", shownText(shown.rules.description));
    // Hides the part around the description when there is none, so no empty frame is left.
    page.find("words")->setVisible(!shown.rules.description.empty());
    write(*page.find("language"), "value", languageOf(shown.rules));
    write(*page.find("from_level"), "value", std::to_string(shown.rules.fromLevel()));
    write(*page.find("members"), "value",
          std::to_string(shown.num) + "/" + std::to_string(most_union_members));
    write(*page.find("door"), "value", doorOf(shown.rules));
    page.arrange();
    widget<engine::List>(page, "text").arrange();
}

// Nothing when the player can come in, or ask to.
std::string whyNobodyJoins(const UnionSummary& shown) {
    constexpr int on_its_way = 609333, takes_nobody = 690203, full = 609413, opens_later = 690204,
                  gone = 609335;
    // The first reason that holds is the one shown, so the order counts. A union without members
    // is gone, whatever its rules say. An application holds the player back unless the door is
    // open; with an open door the later tests decide. Last comes the level: a player at 10 reads
    // the number 12 if the union takes members from 12 on.
    if (!shown.num) return std::string(getlang(gone));
    if (shown.has_applied && shown.rules.door != UnionDoor::open) return std::string(getlang(on_its_way));
    if (shown.rules.door == UnionDoor::closed) return std::string(getlang(takes_nobody));
    if (shown.num >= most_union_members) return std::string(getlang(full));
    if (HospitalInfo::getInstance().getLevel() < shown.rules.fromLevel())
        return fillText(opens_later, shown.rules.fromLevel());
    return {};
}

}  // namespace

OwnUnionPage::OwnUnionPage(Panel& page, UnionPages& pages)
    : page_(page), window_(pages.window()), members_(page, pages.window()) {
    widget<Button>(page, "edit").onClick([&pages] { pages.show(UnionPage::form); });
    auto& leaves = widget<Button>(page, "leave");
    leaves.setVisible(true);
    leaves.onClick([this] { leave(); });
    changed_ = unions().changed.listen([this] { showAll(); });
    showAll();
}

void OwnUnionPage::showAll() {
    const UnionRecord& own = unions().getUnionInfo();
    showSummary(page_, own);
    members_.show(own.union_id, own.member_list);
    page_.find("edit")->setVisible(own.mayLead());
    page_.find("alone")->setVisible(own.member_list.size() == 1);
}

// Somebody else leads after a leader who goes; whoever goes last takes the union along. The town's neighbours
// keep none for themselves.
void OwnUnionPage::leave() {
    constexpr int sure = 609328, sure_to_dissolve = 609329, sure_during_a_quest = 690205, yes = 603521;
    // A function and not a value, because it is asked twice: for the text of the box, and later to
    // see whether that text still holds.
    const auto question = [] {
        const UnionRecord& own = unions().getUnionInfo();
        // Neighbours from the town don't count as players. A leader with three of them and nobody
        // else gives players == 1, so leaving dissolves the union.
        const auto players =
            std::ranges::count_if(own.member_list, [](const auto& member) { return !member.second.of_town; });
        const bool is_last = own.title == UnionTitle::leader && players == 1;
        const auto& quest = UnionQuests::getInstance().own();
        // Dissolving outweighs a quest under way, so a last leader with an open quest is asked
        // about the union. The quest may be missing and is tested before it is used.
        return is_last ? sure_to_dissolve : quest && !quest->isDone() ? sure_during_a_quest : sure;
    };
    engine::Node& box = NoticeBox::show(
        window_, std::string(getlang(question())), std::string(getlang(yes)), [] { unions().quit(); }, {},
        ConfirmBox::red);
    // The box stays while the question is still the same. If another player joins meanwhile, the
    // warning about dissolving would be untrue, and the box goes instead of taking a yes to it.
    openWhile(box, [question, asked = question()] { return question() == asked; });
}

OtherUnionPage::OtherUnionPage(Panel& page, Panel& window, MemberList::Points points)
    : page_(page), members_(page, window, points) {
    widget<Button>(page, "join").onClick([] { unions().join(); });
    changed_ = unions().changed.listen([this] { showAll(); });
    showAll();
}

void OtherUnionPage::showAll() {
    const auto& [summary, members] = unions().getOtherUnion();
    const UnionRecord& own = unions().getUnionInfo();
    // Of the own one more is known: what has become of it meanwhile.
    const bool is_own = own.exists() && own.union_id == summary.union_id;
    showSummary(page_, is_own ? own : summary);
    members_.show(summary.union_id, is_own ? own.member_list : members);
    // Who has a union sees neither button nor reason. Anybody else sees exactly one of them: the
    // button when the reason is empty, the reason otherwise.
    const std::string why_not = own.exists() ? "" : whyNobodyJoins(summary);
    page_.find("join")->setVisible(!own.exists() && why_not.empty());
    write(page_, "why_not", why_not);
    page_.find("why_not")->setVisible(!why_not.empty());
}
