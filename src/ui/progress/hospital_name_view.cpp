#include "ui/progress/hospital_name_view.h"

#include <algorithm>
#include <string>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/map/hospital_name.h"
#include "app/map/objects_loader.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/ranking.h"
#include "app/server_link.h"
#include "app/views/answers_cover.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/dirty_words.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "framework/text.h"
#include "net/interfaces/tutorial.h"
#include "net/server_messages.h"

using engine::Button;
using engine::Panel;
using engine::TextField;
using engine::widget;

namespace {

constexpr int nameless = 600200, too_short = 600201, too_long = 600202, new_sign = 600204, bad_word = 600206,
              no_letters = 603533, taken = 602704, unreadable = 676450;
// In letters.
constexpr int longest_wide = 13, longest = 18;
// The tutorial's trigger.
constexpr int named = 1017;

// The text that says what is wrong with a name, or 0.
int faultOf(const std::string& name) {
    if (filterDirtyWords(name).found) return bad_word;
    if (name.empty()) return no_letters;
    if (!engine::fonts().canWrite(name)) return unreadable;
    const NameLength length = hospitalNameLength(name);
    return length == NameLength::too_short ? too_short : length == NameLength::too_long ? too_long : 0;
}

// Above it or below: the player looks at it.
void praiseSign() {
    const engine::Size screen = engine::stage().size();
    const engine::Node* const sign = ObjectsLoader::getInstance().building("namestone");
    const bool is_high = sign && sign->toScreen({}).y > screen.height / 2;
    ToastTips::getInstance().addItem(
        getlang(new_sign), engine::Point{screen.width / 2, screen.height * (is_high ? 0.25f : 0.75f)});
}

}  // namespace

HospitalNameView::HospitalNameView(Panel& window)
    : window_(window),
      field_(widget<TextField>(window, "new_name")),
      sign_(addSignWords(widget<engine::Sprite>(window, "sign"))) {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_hospital_renamed_resp", &HospitalNameView::onHospitalRenamed},
                {"hospital_name_resp", &HospitalNameView::onHospitalName}});
    field_.onEvent([this](auto) { show(); });
    field_.setText(HospitalInfo::getInstance().getName());
    show();
    if (withoutBlanksAround(field_.text()).empty()) suggest();
    widget<Button>(window, "done").onClick([this] { submit(); });
    ServerLink::getInstance().send("get_hospital_renamed");
    coverUntilAnswered();
}

// The sign has room for so many letters, and whoever types sees it coming.
void HospitalNameView::show() {
    const int most = isWide(field_.text()) ? longest_wide : longest;
    field_.setMaxLength(most);
    sign_.setText(field_.text());
    widget<engine::Label>(window_, "letters")
        .setText(std::to_string(characters(field_.text())) + "/" + std::to_string(most));
}

// Only the first name is free: nobody is led into taking the proposed one.
engine::Node& HospitalNameView::next() const {
    if (field_.text() == suggested_ && !field_.isOpen()) return field_;
    return widget<Button>(window_, "done");
}

// No two hospitals have the same name: where one is taken, there are ten times as many to choose from.
void HospitalNameView::suggest() {
    constexpr int most = 100'000;
    suggestions_ = std::min(most, suggestions_ * 10);
    const int number = engine::random().between(suggestions_ / 10, suggestions_ - 1);
    suggested_ = std::string(getlang(nameless)) + " " + std::to_string(number);
    field_.propose(suggested_);
    show();
}

void HospitalNameView::onHospitalRenamed(const Value& answer) {
    free_ = answer["rs"].whole() <= 0;
    paying_.forget();
    auto& done = widget<Button>(window_, "done");
    showPrice(done, {.gems = free_ ? 0 : new_name_price});
    // Nobody pays by a key.
    done.setTakesEnter(free_);
}

void HospitalNameView::submit() {
    name_ = withoutUnseen(withoutBlanksAround(field_.text()));
    if (const int fault = faultOf(name_)) return toast(fault);
    if (!free_ && (!hasGems(new_name_price) || !paying_.on())) return;
    sendOnce("hospital_name", {{"h_name", name_}, {"o_name", HospitalInfo::getInstance().getName()}});
}

// The new name has come before it.
void HospitalNameView::onHospitalName(const Value& answer) {
    const std::string state = answer["state"].text();
    if (state == "-2") {
        if (name_ == suggested_) suggest();
        return toast(taken);
    }
    if (state != "1") return toast(bad_word);
    praiseSign();
    // They would have the old one for some minutes.
    reportForRanking();
    if (auto* const guide = Services::get<interfaces::Tutorial>()) guide->reachStepOf(named);
    closeWindow(DialogId::hospital_name);
}
