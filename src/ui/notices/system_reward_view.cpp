#include "ui/notices/system_reward_view.h"

#include <string>

#include "app/net_sock.h"
#include "app/views/reward_animate.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/help.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "net/protoagent.h"
#include "ui/windows/tabs.h"

using engine::Panel;
using engine::widget;

namespace {

constexpr int first_letter = 10101, thanks = 10102;
constexpr int no_gifts = 676085, did_not_work = 609346;

}  // namespace

System_reward_view::System_reward_view(Panel& window)
    : window_(window), gifts_(widget<engine::PageView>(window, "gifts")) {
    using Self = System_reward_view;
    listening_ = protoagent::getInstance().listen(
        *this, {{"get_system_reward_lst_resp", &Self::get_system_reward_lst_resp},
                {"get_system_reward_resp", &Self::get_system_reward_resp}});
    net_sock::getInstance().send("get_system_reward_list");
}

void System_reward_view::get_system_reward_lst_resp(const Value& answer) {
    gifts_.content().removeChildren();
    if (answer["r_server"].exists()) addGift(unserialize(answer["r_server"]), everybody);
    for (const auto& [place, gift] : unserialize(answer["r_user"])) addGift(gift, player);
    if (gifts_.pageCount() == 0) {
        toast(no_gifts);
        return closeWindow(DialogId::SystemReward);
    }
    gifts_.arrange();
    showDots(widget<Panel>(window_, "dots"), gifts_);
    window_.arrange();
}

void System_reward_view::addGift(const Value& gift, Receiver receiver) {
    const int number = gift["tips"].whole(), item = gift["item"].whole();
    const auto* const letter = vexa_table_system_reward::get_data(number < first_letter ? thanks : number);
    auto page = engine::makeFromLayout("ui/ui/system_reward_ui.json", "gift");
    if (letter) widget<engine::Label>(*page, "letter").setText(getlang(letter->text));
    widget<engine::Sprite>(*page, "icon").setImage("img/" + std::string(getIconLst(item)));
    widget<engine::Label>(*page, "count").setText("x" + gift["num"].text());
    auto& claim = widget<engine::Button>(*page, "claim");
    claim.onClick([this, &claim, receiver, item, number = gift["num"].integer(), kind = gift["r_type"]] {
        claim.setEnabled(false);
        claim_ = {item, number};
        net_sock::getInstance().send("get_system_reward",
                                     {{"type", static_cast<int>(receiver)}, {"r_type", kind}});
    });
    gifts_.addPage(std::move(page));
}

void System_reward_view::get_system_reward_resp(const Value& answer) {
    if (answer["ret"].boolean()) {
        RewardAnimate::getInstance().play_reward_ani(claim_.item, claim_.number);
    } else {
        toast(did_not_work);
    }
    // After a refusal too: the buttons work again.
    net_sock::getInstance().send("get_system_reward_list");
}
