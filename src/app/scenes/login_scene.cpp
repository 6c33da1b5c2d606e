/*
 * Runs the title screen, from logging in to entering the game. ChannelLogin reports who plays
 * through choose() and signedIn(). The latter sets LoginData to work, which answers through the
 * registered interface with updateInfo() or checkVersionFailed(). `signed_in_` decides which
 * controls show, and `hurried_` remembers a press on play that came before the server did. start()
 * then hands the chosen server to app() and enters the game scene.
 */
#include "app/scenes/login_scene.h"

#include <utility>

#include "app/age_icon.h"
#include "app/application.h"
#include "app/scenes/background.h"
#include "app/scenes/leaving.h"
#include "app/scenes/server_address.h"
#include "app/scenes/server_list.h"
#include "app/sound/sound_manager.h"
#include "app/stored_login.h"
#include "app/update/new_content.h"
#include "app/views/system_box.h"
#include "app/views/toast_tips.h"
#include "app/views/waiting_veil.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "net/interfaces.h"
#include "net/interfaces/login_data.h"
#include "shell/shell.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr int server_name = 606611, nobody_answers = 606620, switch_account = 606621, log_in = 606622,
              hello = 606623, guest = 606624;
constexpr int too_old = 670001, update = 502608;

// An animation that comes and goes at once would only flicker.
constexpr double seconds_to_wonder = 0.4;

// Here the game goes on.
void breathe(engine::Node& button) {
    using namespace engine;
    // Each way takes 0.9 seconds, so one breath from 1 to 1.05 and back lasts 1.8.
    const auto grow = [](float size) { return scaleTo(0.9, size).eased(Ease::sineInOut); };
    button.run(repeatForever(sequence(grow(1.05f), grow(1))));
}

}  // namespace

// The callbacks work on the controls, which are there only after the layout has been loaded below.
// So logging in begins in entered(), not here.
LoginScene::LoginScene()
    : login_({.signed_in = [this](const std::string& name) { signedIn(name); },
              .choice = [this] { choose(); }}) {
    setAnchor({0, 0});
    setSize(engine::stage().size());
    addMorning(*this);
    controls_ = &engine::loadLayout(*this, "ui/ui/login_scene.layout");
    widget<Label>(*controls_, "version")
        .setText("v" + app().version + " " + engine::store().text("pelmora-game_updateVersion"));
    bindButtons();
    SoundManager::getInstance().begin();
    SoundManager::getInstance().playSound(SoundId::title_music);
}

void LoginScene::bindButtons() {
    const auto on = [this](const char* button, std::function<void()> action) {
        widget<Button>(*controls_, button).onClick(std::move(action));
    };
    on("play", [this] { start(); });
    on("change_server", [this] {
        // Before the list is here, the window would stay empty.
        auto* data = Services::get<interfaces::LoginData>();
        if (data && data->getServerSelected()) ServerList::open(*this);
    });
    // One button, two meanings: it logs out whoever is in, and otherwise opens the login of the
    // shop.
    on("account_button", [this] { signed_in_ ? login_.logOut() : login_.loginChannel(); });
    on("guest", [this] { login_.loginGuest(); });
    on("wechat", [this] { login_.loginChannel(Shell::With::WeChat); });
    on("qq", [this] { login_.loginChannel(Shell::With::QQ); });

    breathe(widget<Node>(*controls_, "play"));

    const std::string& shop = app().channel;
    // So "ysdk" shows WeChat and QQ but no guest, "offical" shows WeChat and guest, and any other
    // shop shows the guest button alone.
    widget<Button>(*controls_, "wechat").setVisible(shop == "offical" || shop == "ysdk");
    widget<Button>(*controls_, "qq").setVisible(shop == "ysdk");
    widget<Button>(*controls_, "guest").setVisible(shop != "ysdk");
}

void LoginScene::entered() {
    ::ToastTips::getInstance().begin(*this);
    SystemBox::getInstance().initScene(*this);
    // Has to come before the login begins: LoginData finds this scene only through the
    // registration, and its answers would be lost without it.
    own(Services::registerInterface<interfaces::LoginScene>(*this));
    listenToBackKey(*this);
    login_.begin();
    // In review, a start without a stored account goes straight in as a guest instead of waiting
    // for a choice.
    if (app().g_review && StoredLogin::load().account.empty()) login_.loginGuest();
    addAgeIcon(*this);
}

// --- Who plays

void LoginScene::choose() {
    // A press on play that is still waiting must not start the game for the next account.
    signed_in_ = hurried_ = false;
    // Also stops the requests under way, so that no late answer brings back the servers of the
    // account that has left.
    if (auto* data = Services::get<interfaces::LoginData>()) data->clean();
    stopAnimation();
    widget<Label>(*controls_, "server").setText("");
    showControls();
}

void LoginScene::signedIn(const std::string& name) {
    signed_in_ = true;
    const std::string shown = name.empty() ? std::string(getlang(guest)) : name;
    widget<Label>(*controls_, "greeting").setText(fillText(hello, shown));
    showControls();
    if (auto* data = Services::get<interfaces::LoginData>()) data->begin();
}

void LoginScene::showControls() {
    // The shop "quicksdk" has a login of its own, behind the button that also ends it.
    const bool shop_asks = app().channel == "quicksdk";
    // For "quicksdk" with nobody logged in, only the account button is left, and it then reads as
    // a login.
    widget<Node>(*controls_, "choice").setVisible(!signed_in_ && !shop_asks);
    widget<Node>(*controls_, "start_area").setVisible(signed_in_);
    widget<Node>(*controls_, "account").setVisible((signed_in_ || shop_asks) && !app().g_review);
    widget<Node>(*controls_, "greeting_plate").setVisible(signed_in_);
    widget<Label>(*controls_, "account_words").setText(getlang(signed_in_ ? switch_account : log_in));
    widget<Label>(*controls_, "shop").setText(signed_in_ && shop_asks ? app().login_channel : "");
    controls_->arrange();
}

// --- Where

void LoginScene::updateInfo(const interfaces::ServerEntry& server) {
    stopAnimation();
    // An empty entry means that no server was found. The box tries again, and `hurried_` stays as
    // it is, so a press on play made earlier still counts once a server turns up.
    if (server.ip.empty() || server.name.empty()) {
        SystemBox::getInstance().openBox(
            [] {
                if (auto* data = Services::get<interfaces::LoginData>()) data->begin();
            },
            getlang(nobody_answers));
        return;
    }
    const bool may_play = setServerIP(server.ip);
    widget<Label>(*controls_, "server").setText(fillText(server_name, server.name));
    // The wish to play is used up even if the identity form has just opened: after filling it in,
    // the player presses play again.
    if (std::exchange(hurried_, false) && may_play) start();
}

// The player can't go on: the box comes back, and leads to the shop each time.
void LoginScene::checkVersionFailed() {
    SystemBox::getInstance().openBox(
        [this] {
            checkVersionFailed();
            shell().openStorePage();
        },
        getlang(too_old), update);
}

void LoginScene::ToastTips(const std::string& text) {
    toast(text);
}

void LoginScene::startAnimation() {
    // LoginData calls this on each begin(), also on a retry, and one robot is enough.
    if (robot_) return;
    engine::Node& robot = addRobot(*this);
    robot.setVisible(false);
    // If the server is known after 0.2 seconds, stopAnimation() removes the robot before it was
    // ever seen.
    robot.run(sequence(engine::wait(seconds_to_wonder), engine::show()));
    robot_ = robot;
}

void LoginScene::stopAnimation() {
    if (robot_) robot_->remove();
}

void LoginScene::start() {
    auto* data = Services::get<interfaces::LoginData>();
    const auto server = data ? data->getServerSelected() : std::nullopt;
    // The list of servers is still on its way: the game begins as soon as it is here.
    hurried_ = !server || server->ip.empty();
    if (hurried_) return;
    // A second tap must not enter the game again while the scene changes.
    widget<Button>(*controls_, "play").setEnabled(false);
    setServerIP(server->ip);
    // The main server has notices of its own; all the others share one set.
    const bool is_main = server->ip == application().settings().main_server;
    app().server_id = is_main ? NoticeMgr::main_notices : NoticeMgr::shared_notices;
    app().server_name = server->name;
    NewContent::goesOn();
    application().enterScene("GameScene");
}
