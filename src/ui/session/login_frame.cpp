/*
 * Runs the desktop login form from the choice of a server to the accepted login. Choosing a server
 * settles the address in app() and connects; the buttons then send a login or a registration, and
 * the answers come back as server messages to onLogin and onSignup. A registration leads back to
 * the login panel, and the first accepted login hides the form and hands the answer to
 * LoadingFrame. The fields are read through one trimming helper, so the checks on the buttons and
 * the messages sent see the same text.
 */
#include "ui/session/login_frame.h"

#include <algorithm>
#include <array>

#include "app/app.h"
#include "app/controls/confirm_box.h"
#include "app/scenes/background.h"
#include "app/server_link.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "net/server_messages.h"
#include "ui/session/loading_frame.h"

using engine::Button;
using engine::TextField;
using engine::widget;

namespace {

// Numbers of texts in the language data, not the states that the server answers with; those are
// compared as strings in onSignup and onLogin.
constexpr int wrong_password = 670004, no_such_account = 670005, account_taken = 670006,
              too_many_accounts = 670037, signed_up = 670061;

// The servers for those who try out the game. Without a host of its own, one leads to the server that the
// game was started with.
struct ServerChoice {
    // The button's name in the layout, then the number of the text that names the server, then the
    // address that replaces app().server_ip unless it is empty.
    const char* widget;
    int name;
    const char* host;
};
constexpr std::array<ServerChoice, 3> server_choices{
    {{"server1", 670007, ""}, {"server2", 670008, ""}, {"server3", 670009, ""}}};

// Compares plain ranges instead of asking the locale, so the bytes of an accented or Chinese
// letter are refused on every device.
bool isLetterOrDigit(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

// True for an empty text as well. Whoever needs something to be there has to test that apart, as
// checkInput does.
bool JudgeEnglishFigure(std::string_view text) {
    return std::all_of(text.begin(), text.end(), isLetterOrDigit);
}

std::string trimmed(const std::string& text) {
    // For an empty or blank text both searches give npos, which is why begin is tested before the
    // length is worked out. For " ab " they give 1 and 2, so the length is 2 - 1 + 1 = 2.
    const auto begin = text.find_first_not_of(" \t\r\n"), end = text.find_last_not_of(" \t\r\n");
    return begin == std::string::npos ? std::string() : text.substr(begin, end - begin + 1);
}

std::string read(engine::Panel& form, const char* field) {
    return trimmed(widget<TextField>(form, field).text());
}

}  // namespace

std::string emailEncode(std::string_view email) {
    constexpr char digits[] = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : email) {
        if (isLetterOrDigit(c) || c == '_' || c == '@' || c == '.') {
            encoded += c;
        } else {
            // Made unsigned first: where char is signed, a byte above 127 would be negative and
            // the shift would give an index outside the digits.
            const auto byte = static_cast<unsigned char>(c);
            // The high half comes first: "+" is 0x2B, so the digits at 2 and 11 make "%2B". "%"
            // itself becomes "%25", so an encoded byte can't be mistaken for typed text.
            encoded += {'%', digits[byte >> 4], digits[byte & 15]};
        }
    }
    return encoded;
}

void LoginFrame::begin(engine::Node& layer) {
    engine::Panel& form = engine::loadLayout(layer, "ui/ui/hd_loginui_1.layout");
    // Set before anything is wired, since checkInput and the handlers find their widgets through
    // this handle.
    form_ = form;
    auto& background = widget<engine::Panel>(form, "background");
    coverScreen(background, background.size().width);
    if (readsChinese()) widget<engine::Sprite>(form, "name").setImage("login/title.png");
    for (const auto& choice : server_choices) {
        // The choice is captured by value, as the loop's reference is gone when the button is
        // pressed. The text is looked up at the click.
        widget<Button>(form, choice.widget).onClick([this, choice] {
            chooseServer(getlang(choice.name), choice.host);
        });
    }
    widget<Button>(form, "log_in").onClick([this] { loginAccount(); });
    widget<Button>(form, "register").onClick([this] { onRegister(); });
    widget<Button>(form, "to_register").onClick([this] { show(true); });
    widget<Button>(form, "to_login").onClick([this] { show(false); });
    for (const char* field : {"account", "password", "new_account", "new_password", "email"}) {
        widget<TextField>(form, field).onEvent([this](TextField::Event) { checkInput(); });
    }
    // No field has reported an event yet, so the buttons get their first state here.
    checkInput();

    listening_ = ServerMessages::getInstance().listen(
        *this, {{"signup_response", &LoginFrame::onSignup}, {"login_response", &LoginFrame::onLogin}});
}

// The address is settled before connect(), which is given none. The label shows that address if it
// is set and differs from the game's own server, and the name of the choice otherwise.
void LoginFrame::chooseServer(std::string_view name, const std::string& host) {
    if (!host.empty()) app().server_ip = host;
    // Where the player has named one, that is where they are.
    const bool is_named = !app().server_ip.empty() && app().server_ip != MyApp::own_server;
    widget<engine::Node>(*form_, "servers").setVisible(false);
    widget<engine::Label>(*form_, "server")
        .setText(std::string(getlang(670010)) + (is_named ? app().server_ip : std::string(name)));
    show(false);
    ServerLink::getInstance().connect();
}

void LoginFrame::show(bool registering) {
    // Every change of panel empties all five fields, passwords included. Whatever should survive
    // it must be read before and put back after, as onSignup does with the account.
    for (const char* field : {"account", "password", "new_account", "new_password", "email"}) {
        widget<TextField>(*form_, field).setText("");
    }
    widget<engine::Node>(*form_, "register_panel").setVisible(registering);
    widget<engine::Node>(*form_, "login_panel").setVisible(!registering);
    checkInput();
}

// What can't be sent can't be pressed.
void LoginFrame::checkInput() {
    const auto filled = [this](const char* field) { return !read(*form_, field).empty(); };
    const auto plain = [this](const char* field) { return JudgeEnglishFigure(read(*form_, field)); };
    // Empty fields count as plain, so an untouched form shows no warning; the filled tests keep
    // its button off. With "ab 1" as the new password the warning appears and registering is
    // barred. The login fields are only tested for being filled.
    const bool all_plain = plain("new_account") && plain("new_password");
    widget<engine::Node>(*form_, "letters_only").setVisible(!all_plain);
    widget<Button>(*form_, "log_in").setEnabled(filled("account") && filled("password"));
    widget<Button>(*form_, "register")
        .setEnabled(filled("new_account") && filled("new_password") && filled("email") && all_plain);
}

void LoginFrame::loginAccount() {
    app().account = read(*form_, "account");
    // The digest is made from the trimmed password, here and in onRegister. Both must treat the
    // text alike, or a password typed with a space at its end would give two different digests.
    sendOnce("login_account", {{"login_account", app().account},
                               {"version", app().version},
                               {"login_pwd", engine::md5(read(*form_, "password"))}});
}

void LoginFrame::onRegister() {
    sendOnce("signup", {{"account", read(*form_, "new_account")},
                        {"pwd", engine::md5(read(*form_, "new_password"))},
                        {"email", emailEncode(read(*form_, "email"))}});
}

void LoginFrame::onSignup(const Value& answer) {
    const std::string state = answer["signup_state"].text();
    if (state == "90001") toast(account_taken);
    if (state == "90002") {
        // Read before show(false), which empties the field.
        const std::string account = read(*form_, "new_account");
        show(false);
        widget<TextField>(*form_, "account").setText(account);
        const engine::Size screen = engine::stage().size();
        ToastTips::getInstance().addItem(getlang(signed_up), engine::Point{screen.width / 2, 56});
    }
    if (state == "90006") toast(too_many_accounts);
}

void LoginFrame::onLogin(const Value& answer) {
    // Written for every answer, refusals too, before the state is looked at.
    app().player_id = whoLoggedIn(answer);
    const std::string state = answer["login_state"].text();
    if (state == "90003") return toast(no_such_account);
    if (state == "90004") {
        widget<TextField>(*form_, "password").setText("");
        checkInput();
        return toast(wrong_password);
    }
    if (state == "90006") {
        // Many wrong guesses are refused for a while only: the form is there again once this has been read.
        app().isShowExitApp = true;
        ConfirmBox::show(*form_, {.text = whyRefused(answer), .closed = [] { app().isShowExitApp = false; }});
    }
    // The flag is exchanged only when the state is 90005, so a refusal leaves it alone. A second
    // accepted answer finds it already true and doesn't start the loading again. The state 90006
    // ends here too, with its box open.
    if (state != "90005" || std::exchange(app().login, true)) return;
    form_->setVisible(false);
    LoadingFrame::getInstance().startProcess(answer);
}
