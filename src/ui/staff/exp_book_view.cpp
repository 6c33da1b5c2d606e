#include "ui/staff/exp_book_view.h"

#include <utility>

#include "app/dataModel/hospital_info.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/net_sock.h"
#include "app/views/toast_tips.h"
#include "app/views/waiting_shader.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "net/events.h"
#include "net/protoagent.h"
#include "ui/staff/staff_facts.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/oneexp_ui.json";
constexpr float darkness = 177;
constexpr int kinds = 3, first_book = 60011, first_name = 630054, none_left = 630087;

// What has risen is pointed out.
void point(engine::Node& figure) {
    figure.run(sequence(engine::scaleTo(0.12, 1.3f), engine::scaleTo(0.2, 1)));
}

}  // namespace

ExpBookView::ExpBookView(int book)
    : Veil(darkness),
      book_(book),
      window_(loadLayout(*this, layout)),
      tabs_(window_, "tab", kinds, [this](int type) { selectTag(type); }) {
    setZ(1);
    widget<Label>(window_, "book").setText(getlang(first_name + book_ - first_book));
    widget<Button>(window_, "close").onClick([this] { remove(); });
    widget<Button>(window_, "use").onClick([this] { read(); });
    listening_.push_back(
        MessageHandler::getInstance().RegisterCallbackByName<g_c_2_c_expbook_star_upgrade>([this](auto&) {
            const std::string before = widget<Label>(window_, "star").text();
            choose(chosen_);
            point(widget<Label>(window_, "progress"));
            if (widget<Label>(window_, "star").text() != before) point(widget<Label>(window_, "star"));
        }));
    listening_.push_back(
        protoagent::getInstance().listen(*this, {{"use_expbook_resp", &ExpBookView::use_expbook_resp}}));
    selectTag(1);
}

int ExpBookView::owned() const {
    return HospitalInfo::getInstance().GetExpBookByType(book_ - first_book + 1);
}

void ExpBookView::selectTag(int type) {
    type_ = type;
    tabs_.show(type);
    const auto members = ModelPlayerMemberInfo::getInstance().getMemberListByType(type);
    choose(members.empty() ? "" : members.front()->id);
}

void ExpBookView::choose(const std::string& member_id) {
    chosen_ = member_id;
    auto& list = widget<engine::List>(window_, "members");
    list.clear();
    for (const auto* const member : ModelPlayerMemberInfo::getInstance().getMemberListByType(type_)) {
        auto& card = static_cast<Button&>(list.addItem(engine::makeFromLayout(layout, "reader")));
        widget<Sprite>(card, "face").setImage(portraitOf(*member));
        widget<Label>(card, "level").setText(std::to_string(member->star));
        showName(widget<Label>(card, "called"), *member);
        card.setEnabled(member->id != chosen_);
        card.onClick([this, id = member->id] { choose(id); });
    }
    list.arrange();
    const auto* const member = ModelPlayerMemberInfo::getInstance().find(chosen_);
    window_.find("details")->setVisible(member != nullptr);
    window_.find("nobody")->setVisible(!member);
    if (member) showMember(*member);
    arrange();
}

void ExpBookView::showMember(const ModelPlayerMemberItem& member) {
    auto& details = widget<Panel>(window_, "details");
    widget<Sprite>(details, "portrait").setImage(portraitOf(member));
    showName(widget<Label>(details, "name"), member);
    showStar(details, member);
    for (const auto& [name, attribute] :
         {std::pair{"cure", StaffAttribute::cure}, std::pair{"speed", StaffAttribute::work_speed},
          std::pair{"charm", StaffAttribute::charm}, std::pair{"most_energy", StaffAttribute::energy},
          std::pair{"most_morale", StaffAttribute::morale}})
        show(widget<Panel>(details, name), figureOf(member, attribute));
    widget<Label>(details, "count").setText("x" + std::to_string(owned()));
    widget<Button>(details, "use").setEnabled(member.star < top_star);
}

void ExpBookView::read() {
    if (owned() <= 0) return toast(none_left);
    WaitingShader::getInstance().PlayWaittingAni();
    net_sock::getInstance().send("use_expbook", {{"item", book_}, {"m_id", chosen_}});
}

void ExpBookView::use_expbook_resp(const Value&) {
    WaitingShader::getInstance().ClearWaiting();
}
