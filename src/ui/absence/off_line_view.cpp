/*
 * Shows the offline mode and lets the player switch it by messages to the server. The constructor
 * works out the patient figures once, then asks for the mode; a change of the box sends the wanted
 * one. Only an offline_mode_resp that carries a mode changes on_, and show() draws from on_ alone.
 */
#include "ui/absence/off_line_view.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/dataModel/hospital_info.h"
#include "app/net_sock.h"
#include "app/records/patient_limit.h"
#include "app/userControl/count_down_node.h"
#include "app/views/send_once.h"
#include "data/lang.h"
#include "data/patients.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/button.h"
#include "net/protoagent.h"

using engine::Label;
using engine::widget;

namespace {

constexpr int on_words = 609107, off_words = 609106, still_today = 609105;

}  // namespace

OffLineView::OffLineView(engine::Panel& window) : window_(window) {
    // The frames have to be loaded before show() asks for them by the pattern jxz_%04d.
    engine::spriteFrames().load("offline/jxz.plist");
    // Listens before the request below goes out, so that its answer finds a listener.
    listening_ =
        protoagent::getInstance().listen(*this, {{"offline_mode_resp", &OffLineView::offline_mode_resp}});
    widget<engine::CheckBox>(window, "mode").onChange([](bool on) {
        sendOnce("offline_mode", {{"mode", on ? "1" : "0"}});
    });
    const int left = std::max(0, app().record<limitData>().left);
    // Rounded up: 1 patient at a cap of 7 a day gives 12343 seconds. The 1LL keeps the product out
    // of int, which 24856 patients times 86400 would overflow. Without a row for the level the
    // clock gets 0.
    const auto* const flow = vexa_table_queue::of(HospitalInfo::getInstance().GetLevel());
    constexpr int day = 86400;
    widget<Label>(window, "patients").setText(fillText(still_today, left));
    widget<Label>(window, "clock")
        .setText(clockText(flow ? (1LL * left * day + flow->cap - 1) / flow->cap : 0));
    // Without a mode this message sets none. The window doesn't wait for the answer: show() draws
    // on_ as it starts, which is true.
    net_sock::getInstance().send("offline_mode");
    show();
}

void OffLineView::offline_mode_resp(const Value& answer) {
    if (!answer["mode"].exists()) return;
    on_ = answer["mode"].whole() != 0;
    show();
}

void OffLineView::show() {
    widget<engine::CheckBox>(window_, "mode").setSelected(on_);
    widget<Label>(window_, "state").setText(getlang(on_ ? on_words : off_words));
    auto& picture = widget<engine::Sprite>(window_, "picture");
    // Ends the loop of an earlier show(), which would otherwise run on when the mode is off.
    picture.stopActions();
    if (on_)
        picture.run(repeatForever(animate(engine::framesOf("jxz_%04d", 1.0 / 12, 1, 4))));
    else
        picture.setImage("offline/offline_off.png");
    window_.arrange();
}
