#include "ui/unions/union_info.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/dataModel/hospital_info.h"
#include "app/unions/union_mgr.h"
#include "app/userControl/confirm_boxes.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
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
    write(page, "name", shownText(shown.name));
    write(page, "level", fillText(level, std::to_string(shown.level)));
    write(page, "description", shownText(shown.rules.description));
    write(*page.find("language"), "value", languageOf(shown.rules));
    write(*page.find("from_level"), "value", std::to_string(shown.rules.fromLevel()));
    write(*page.find("members"), "value",
          std::to_string(shown.num) + "/" + std::to_string(most_union_members));
    write(*page.find("door"), "value", doorOf(shown.rules));
}

engine::NodePtr makeRow(const UnionMember& member) {
    constexpr int last_seen = 609621;
    auto row = engine::makeFromLayout("ui/ui/union_own.layout", member.online ? "here" : "away");
    write(*row, "level", std::to_string(member.lv));
    write(*row, "name", nameOfHospital(member.name));
    write(*row, "title", titleText(member.title));
    write(*row, "score", std::to_string(member.score));
    if (!member.online)
        write(*row, "seen",
              fillText(last_seen, formatTime(std::max<std::int64_t>(60, app().server_time - member.seen))));
    const auto& grade = vexa_table_lmpinji::of(static_cast<int>(member.uncontribution));
    const std::string folder = "grang/union_contribution/contri_level_";
    widget<engine::Sprite>(*row, "grade").setImage(folder + std::to_string(grade.title()) + ".png");
    return row;
}

void showMembers(Panel& page, const std::map<std::string, UnionMember>& members) {
    std::vector<const UnionMember*> sorted;
    for (const auto& [id, member] : members) sorted.push_back(&member);
    std::ranges::stable_sort(sorted, [](const UnionMember* one, const UnionMember* other) {
        return one->title != other->title ? one->title < other->title : one->score > other->score;
    });
    auto& rows = widget<engine::List>(page, "list");
    rows.clear();
    for (const UnionMember* const member : sorted) rows.addItem(makeRow(*member));
    rows.arrange();
}

}  // namespace

OwnUnionPage::OwnUnionPage(Panel& page, UnionPages& pages) : page_(page) {
    widget<Button>(page, "edit").onClick([&pages] { pages.show(UnionPage::form); });
    widget<Button>(page, "leave").onClick([this] { leave(); });
    changed_ = unions().changed.listen([this] { showAll(); });
    showAll();
}

void OwnUnionPage::showAll() {
    const UnionRecord& own = unions().getUnionInfo();
    showSummary(page_, own);
    showMembers(page_, own.member_list);
    page_.find("edit")->setVisible(own.mayLead());
    page_.arrange();
}

void OwnUnionPage::leave() {
    constexpr int sure = 609328, sure_to_dissolve = 609329, yes = 603521, no = 603522;
    const bool leads = unions().getUnionInfo().title == UnionTitle::leader;
    ComfirmControl::show(page_, std::string(getlang(leads ? sure_to_dissolve : sure)),
                         std::string(getlang(yes)), std::string(getlang(no)),
                         [leads] { leads ? unions().dismiss() : unions().quit(); });
}

OtherUnionPage::OtherUnionPage(Panel& page, UnionPages&) {
    const auto& [summary, members] = unions().getOtherUnion();
    showSummary(page, summary);
    showMembers(page, members);
    auto& join = widget<Button>(page, "join");
    join.setVisible(!unions().getUnionInfo().exists() && summary.rules.door != UnionDoor::closed &&
                    HospitalInfo::getInstance().GetLevel() >= summary.rules.fromLevel());
    join.onClick([] { unions().join(); });
    page.arrange();
}
