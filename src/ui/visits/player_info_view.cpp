/*
 * Asks the server about another player and fills the window from the answer. asked() stores the id
 * in player_ and sends the request; onOtherPlayerInfo() checks the answer against that id, writes
 * the figures and passes the rest to showStaff() and showUnion(). A click on a staff member leads
 * to showMember(), which lays a card over the window.
 */
#include "ui/visits/player_info_view.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/display.h"
#include "app/hospital_info.h"
#include "app/records/visited_player.h"
#include "app/server_link.h"
#include "app/views/answers_cover.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/quests.h"
#include "data/staff.h"
#include "data/studies.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/staff_facts.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/set_out.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/playerinfo_ui.layout";

void write(engine::Node& parent, const char* name, const std::string& words) {
    widget<Label>(parent, name).setText(words);
}

// A figure is a node with a label "value" inside it. The name must be in the layout, since the
// result of find() is dereferenced directly.
void writeFigure(engine::Node& parent, const char* name, const std::string& value) {
    write(*parent.find(name), "value", value);
}

}  // namespace

PlayerInfoView::PlayerInfoView(Panel& window) : window_(window) {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_other_player_info_resp", &PlayerInfoView::onOtherPlayerInfo}});
    // Nothing is said of somebody of whom nothing is known yet.
    for (const char* part : {"who", "union", "visit"}) window.find(part)->setVisible(false);
    // player_ and name_ are still empty here. The lambda goes through this and so reads them at
    // the click, after asked() and the answer have set them.
    widget<Button>(window, "visit").onClick([this] { setOut(player_, name_); });
    // A touch that ends on the window puts away the open card, if there is one.
    window.onTouch([this](const engine::Touch& touch) {
        if (touch.ended() && card_) card_->remove();
        return true;
    });
}

void PlayerInfoView::asked(const std::any& player, const std::any&) {
    // The pointer form of any_cast gives null for a wrong type instead of throwing, and then no
    // request is sent. A string literal doesn't match: the opener must pass a std::string.
    const auto* const id = std::any_cast<std::string>(&player);
    if (!id) return;
    // Stored before sending, because the handler compares the answer with it.
    player_ = *id;
    ServerLink::getInstance().send("get_other_player_info", {{"pid", player_}});
    coverUntilAnswered();
}

void PlayerInfoView::onOtherPlayerInfo(const Value& answer) {
    constexpr int not_found = 609101;
    // Without "rt" there is no such player to show, so the window says so and closes.
    if (!answer["rt"].exists()) {
        toast(not_found);
        return closeWindow(DialogId::player);
    }
    const Value player = unserialize(answer["rt"]);
    // An answer about somebody else, such as a late one, is ignored and leaves the window as it
    // is.
    if (player["pid"].text() != player_) return;
    // Kept as the server sent it, for setOut(); nameOfHospital() is applied only for display.
    name_ = player["p_name"].text();
    window_.find("who")->setVisible(true);
    write(window_, "name", nameOfHospital(name_));
    write(window_, "level", player["lv"].text());
    write(window_, "score", formatNumber(player["score"].integer()));
    write(window_, "likes", formatNumber(player["like"].integer()));
    widget<Sprite>(window_, "face").setImage(headPicture(player["head"].whole()));
    widget<Sprite>(window_, "badge")
        .setImage("achievement/achieve_badge/" + std::string(MedalRow::of(player["a_point"].whole()).image));
    window_.find("town")->setVisible(player["town"].boolean());
    writeFigure(window_, "rate", asPercent(player["p_succ_rate"].text()));
    writeFigure(window_, "rooms", player["build_num"].text());
    writeFigure(window_, "patients", formatNumber(player["visit_num"].integer()));
    writeFigure(window_, "staff", player["member_num"].text());
    writeFigure(window_, "cured", formatNumber(player["p_succ"].integer()));
    showStaff(player["employee_list"]);
    showUnion(player);
    // One is there already, or at home.
    widget<Button>(window_, "visit").setVisible(player_ != playerOnShow() && player_ != app().player_id);
    window_.arrange();
}

// Called for players without a union too: quests and points are written for them as well, and the
// badge, name, level and title only for members.
void PlayerInfoView::showUnion(const Value& player) {
    constexpr int quests = 609443, points = 609444, level = 631538;
    auto& line = widget<Panel>(window_, "union");
    line.setVisible(true);
    const std::string id = player["union_id"].text();
    const bool belongs = !id.empty();
    line.find("belongs")->setVisible(belongs);
    line.find("nowhere")->setVisible(!belongs);
    write(line, "quests", fillText(quests, player["union_q_num"].whole()));
    write(line, "points", fillText(points, player["union_score"].whole()));
    auto& look = widget<Button>(line, "look");
    // The level tested is the one in HospitalInfo, not the "lv" of the player on show.
    look.setVisible(belongs && HospitalInfo::getInstance().getLevel() >= union_founding_level);
    // Copies the id, as the click comes after this call has ended.
    look.onClick([id] { openWindow(DialogId::unions, id); });
    if (!belongs) return;
    showBadge(*line.find("badge"),
              {player["icon"].whole(), player["icon_bg"].whole(), player["icon_color"].whole()});
    write(line, "name", shownName(player["name"].text()));
    // A level below 1 is shown as 1.
    write(line, "level", fillText(level, std::to_string(std::max(1, player["union_level"].whole()))));
    write(line, "title", titleText(UnionTitle{player["title"].whole()}));
}

void PlayerInfoView::showStaff(const Value& staff) {
    constexpr std::size_t most = 6;
    auto& members = widget<Panel>(window_, "members");
    // Clears the staff of an earlier answer, which would otherwise stay and count towards the six.
    members.removeChildren();
    for (const auto& [place, member] : staff) {
        const auto* const kind = EmployeeRow::get(member["id"].whole());
        // Members of an unknown kind are passed over without using up a place, so the first six
        // known ones are shown. Once there are six, the loop runs on without adding more.
        if (!kind || members.children().size() == most) continue;
        auto made = engine::makeFromLayout(layout, "member");
        widget<Sprite>(*made, "portrait").setImage(portraitOf(*kind));
        write(*made, "star", member["star"].text());
        // The copy of member lives in the lambda, since the list it came from is gone by the time
        // of the click. The cast needs the root of the "member" pattern to be a Button.
        static_cast<Button&>(*made).onClick([this, member = member] { showMember(member); });
        members.adopt(std::move(made));
    }
    members.arrange();
}

void PlayerInfoView::showMember(const Value& member) {
    // One card at a time: the old one goes before the new one is made.
    if (card_) card_->remove();
    // Dereferenced without a test because showStaff() makes buttons only for members whose kind
    // has a row.
    const auto& kind = *EmployeeRow::get(member["id"].whole());
    auto made = engine::makeFromLayout(layout, "card");
    auto& card = static_cast<Panel&>(*made);
    card_ = card;
    card.setPosition({window_.size().width / 2, window_.size().height / 2});
    // The window takes ownership here. The reference card stays valid, since moving the pointer
    // doesn't move the node.
    window_.adopt(std::move(made), 1);
    closeOnTouch(card);
    widget<Sprite>(card, "portrait").setImage(portraitOf(kind));
    const std::string own_name = member["name"].text();
    // A member without a name of their own goes by the name of their kind.
    write(card, "name", own_name.empty() ? std::string(getlang(kind.name)) : own_name);
    write(card, "star", member["star"].text());
    writeFigure(card, "cure", member["cure"].text());
    writeFigure(card, "speed", percent(member["workcd"].whole()));
    writeFigure(card, "charm", member["charm"].text());
    writeFigure(card, "energy", member["energy"].text());
    // The skills come keyed, so they are copied into a vector to be reached by index. With two
    // skills, skill1 and skill2 are shown and further signs hidden; skills past most_skills are
    // left out.
    std::vector<Value> skills;
    for (const auto& [room_type, skill] : member["skill_data"]) skills.push_back(skill);
    for (std::size_t i = 0; i < most_skills; ++i) {
        engine::Node& sign = *card.find("skill" + std::to_string(i + 1));
        sign.setVisible(i < skills.size());
        if (i < skills.size())
            showSkillSign(sign, skills[i]["room_type"].whole(), skills[i]["level"].whole());
    }
    card.arrange();
}
