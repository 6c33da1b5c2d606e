#include "ui/session/loading_frame.h"

#include <algorithm>

#include "app/application.h"
#include "app/controls/confirm_boxes.h"
#include "app/device.h"
#include "app/hospital_info.h"
#include "app/records/known_level.h"
#include "app/records/opening.h"
#include "app/records/union_lead.h"
#include "app/records/woken.h"
#include "app/scenes/background.h"
#include "app/server_link.h"
#include "app/sound/hospital_music.h"
#include "app/sound/sound_manager.h"
#include "app/update/update.h"
#include "app/views/greetings.h"
#include "data/lang.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/image_cache.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/store.h"
#include "framework/log.h"
#include "net/server_messages.h"
#include "shell/ad_bridge.h"
#include "shell/shell.h"
#include "ui/account/account_list.h"
#include "ui/events/season_pass_news.h"
#include "ui/session/loading_steps.h"
#include "ui/settings/rate_view.h"

using engine::Panel;
using engine::widget;

namespace {

constexpr int first_tip = 502550, last_tip = 502599, try_again = 502605;
// How far the plunger goes, in points.
constexpr float syringe = 136;
// Every so many loadings the player is asked for an opinion.
constexpr int loadings_between_ratings = 8;

// The name as on the title; in Chinese its letters dance.
void showName(Panel& screen) {
    if (!readsChinese()) return;
    widget<engine::Sprite>(screen, "name").run(engine::loop("login/loading_hospital_name", 1.0 / 15));
}

// The shop "quicksdk" keeps a book of who plays where.
void tellShop(const Value& answer) {
    if (app().channel != "quicksdk") return;
    shell().setUserInfo(std::to_string(app().server_id) + " " + app().server_name + " " +
                            answer["level"].text() + " " + app().player_id,
                        answer["is_new"].boolean());
}

// The rating prompt comes at every eighth loading, until the player declines it for good. Somebody whose
// hospital is broke has other worries.
void countLoading() {
    const std::string key = app().player_id + "_login_times";
    const auto before = engine::store().integer(key);
    const auto times = before >= loadings_between_ratings ? 1 : before + 1;
    engine::store().setInteger(key, times);
    engine::store().flush();
    if (times == loadings_between_ratings && HospitalInfo::getInstance().canPaySalaries() &&
        !engine::store().boolean(app().player_id + "_never_show_rate"))
        Greetings::getInstance().add(Greeting::opinion, [] { RateView::getInstance().show(); });
}

void showPendingNotice() {
    if (app().ts_tips == 0 || !app().cur_scene) return;
    const auto show = [text = std::exchange(app().ts_tips, 0)] {
        NoticeBox::show(*app().cur_scene, std::string(getlang(text)), std::string(getlang(600463)));
    };
    Greetings::getInstance().add(Greeting::union_news, show, app().record<UnionLead>().seen);
}

std::string keyOfBeginnings() {
    return app().player_id + "_begun";
}

// An older server doesn't tell how often. Nor does one that has begun anew keep its level.
bool hasBegunAnew(const Value& login) {
    const auto before = engine::store().integer(keyOfBeginnings()), now = login["begun"].integer();
    const int level = login["level"].whole();
    return (now && before && now != before) || (level && level < knownLevel());
}

// The account may have been changed by its shop, on another device, or right before the connection was lost.
// There, its hospital may also have begun anew.
void forgetOtherHospital(const Value& login) {
    struct LastPlayed {
        std::string player;
    };
    std::string& last = app().record<LastPlayed>().player;
    const bool is_other = std::exchange(last, app().player_id) != app().player_id;
    if (hasBegunAnew(login)) app().starts_over = true;
    if (is_other || app().starts_over) app().forgetHospital();
}

bool isOpen(LoadingStage stage) {
    const auto gates = loadingGates();
    return std::all_of(gates.begin(), gates.end(),
                       [stage](const auto& gate) { return gate.stage != stage || gate.open(); });
}

void carryOut(LoadingStage stage) {
    for (const auto& action : loadingActions()) {
        if (action.stage == stage) action.run();
    }
}

}  // namespace

std::string whyRefused(const Value& answer) {
    constexpr int login_refused = 609425;
    const int why = answer["why"].whole();
    return fillText(login_refused, hasText(why) ? std::string(getlang(why)) : answer["account_list"].text());
}

std::string whoLoggedIn(const Value& answer) {
    const auto number = answer["login_pid"].optionalInteger();
    return number ? std::to_string(*number) : "";
}

void LoadingFrame::begin(engine::Node& layer) {
    layer_ = layer;
    Panel& screen = engine::loadLayout(layer, "ui/loading.layout");
    screen_ = screen;
    auto& background = widget<engine::Panel>(screen, "background");
    coverScreen(background, background.size().width);
    showName(screen);
    const int tip = engine::random().between(first_tip, last_tip);
    widget<engine::Label>(screen, "tip").setText(getlang(tip));
    showProgress();
    if (!shell().isPhone()) return;
    answer_ = ServerMessages::getInstance().listen("login_response",
                                                   [this](const Value& answer) { onLogin(answer); });
    expectAnswer();
}

// --- The login

void LoadingFrame::networkConnected() {
    if (!shell().isPhone()) return;
    if (app().account.empty()) return logError("there is no account to log in with");
    Value request{{"platform", shell().platform() == "ios" ? 1 : 2}, {"id", app().account}};
    const bool through_shop = app().channel == "quicksdk";
    request.set("channel", through_shop ? app().login_channel : app().channel);
    if (app().channel != "ysdk") request.set("mac", app().mac);
    if (const auto maker = makerOfPhone(app().login_channel); maker && through_shop) {
        request.set("model", *maker);
        if (auto* const advertiser = dynamic_cast<AdBridge*>(&shell())) advertiser->initAd();
    }
    if (const auto since = std::exchange(app().record<Woken>().asleep, 0)) request.set("asleep", since);
    ServerLink::getInstance().send("login", std::move(request));
    expectAnswer();
}

// What hasn't come after so long never will.
void LoadingFrame::expectAnswer() {
    constexpr double longest_wait = 60;
    patience_ = engine::scheduler().once(longest_wait, [] { ServerLink::getInstance().giveUp(); });
}

void LoadingFrame::onLogin(const Value& answer) {
    const std::string state = answer["login_state"].text();
    if (state != "90004" && state != "90005" && state != "90006") return;
    patience_.end();
    app().player_id = whoLoggedIn(answer);
    engine::store().setText(Update::player_key, app().player_id);
    if (state == "90006") return refuse(answer);
    // The account was last bound to another one: only the first session of a run asks which to keep.
    if (state == "90004" && !app().reload && layer_) {
        return BindAccountView::getInstance().begin(*layer_, readHospitals(answer["account_list"]));
    }
    if (state == "90005") tellShop(answer);
    if (std::exchange(app().login, true)) return;
    startProcess(answer);
}

void LoadingFrame::refuse(const Value& answer) {
    if (!layer_) return;
    app().isShowExitApp = true;
    ConfirmBox::show(*layer_,
                     {.text = whyRefused(answer),
                      .choices = {{std::string(getlang(try_again)), [] { application().replaceScene(); }}},
                      .closes = false});
}

// --- The loading

void LoadingFrame::startProcess(const Value& login) {
    forgetOtherHospital(login);
    begun_ = login["begun"].integer();
    app().record<Opening>() = {.goes_on = true, .level = login["level"].whole()};
    auto& sounds = SoundManager::getInstance();
    sounds.begin();
    // The title is heard until the hospital is there, unless whoever has come wants no music.
    if (sounds.musicOff()) sounds.stopSoundPlay(SoundId::title_music);
    sounds.playSound(SoundId::loading_music);
    step_ = 1;
    ticking_ = engine::scheduler().everyFrame([this](double) { onUpdate(); });
}

void LoadingFrame::onUpdate() {
    const auto stage = static_cast<LoadingStage>(step_);
    if (!isOpen(stage)) return;
    carryOut(stage);
    ++step_;
    expectAnswer();
    showProgress();
    if (step_ == last_step) finish();
}

void LoadingFrame::showProgress() {
    if (!screen_) return;
    const float way = syringe * static_cast<float>(step_) / last_step;
    // The juice stays where it is while its window gets shorter from the left.
    auto& window = widget<Panel>(*screen_, "window");
    const float right = 31 + syringe;
    window.setSize({syringe - way, window.size().height});
    window.setPosition({right - (syringe - way) * (1 - window.anchor().x), window.position().y});
    engine::Node& juice = widget<engine::Node>(*screen_, "juice");
    juice.setPosition({syringe - way - juice.size().width * (1 - juice.anchor().x), juice.position().y});
    engine::Node& plunger = widget<engine::Node>(*screen_, "plunger");
    plunger.setPosition(
        {31 + way + 3 - plunger.size().width * (1 - plunger.anchor().x), plunger.position().y});
}

void LoadingFrame::finish() {
    app().inMainScene = true;
    app().record<Opening>().goes_on = false;
    app().starts_over = false;
    ticking_.end();
    patience_.end();
    // Whoever closes the game while it loads would find the old hospital's patients with the next start.
    if (begun_) engine::store().setInteger(keyOfBeginnings(), begun_);
    countLoading();
    SoundManager::getInstance().playSound(hospitalMusic());
    if (screen_) screen_->remove();
    engine::spriteFrames().drop("login/loading_hospital_name.plist");
    engine::images().dropUnused();
    SeasonPassNews::getInstance().remind();
    showPendingNotice();
    application().notices.setServer();
    carryOut(LoadingStage::settled);
    ServerMessages::getInstance().everybodyListens();
}
