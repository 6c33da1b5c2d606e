/*
 * Keeps the player from going on until an identity check has passed, where one is asked for.
 * setServerIP() notes the address and decides whether the form must open. commit() tests both
 * fields on the device and posts them, and answered() turns the reply into a toast. Success stores
 * `pi` in app(), and that is what lets the next call of setServerIP() return true.
 */
#include "app/scenes/identity_form.h"

#include <algorithm>

#include "app/application.h"
#include "app/device.h"
#include "app/scenes/server_address.h"
#include "app/views/toast_tips.h"
#include "app/views/waiting_veil.h"
#include "data/identity.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "framework/json.h"
#include "framework/text.h"
#include "shell/shell.h"

namespace {

constexpr int above_the_scene = 101;
constexpr float darkness = 127;

constexpr int enter_name = 606631, enter_number = 606632, success = 606633, wrong_name = 606634,
              wrong_number = 606635, unknown_reason = 606636, failure = 606637;

// The last of the 18 may be a letter.
bool isNumber(const std::string& text) {
    // With digits alone the search finds nothing and gives npos, which is far above 17. With 17
    // digits and an X it gives 17, and with a letter at index 5 it gives 5, which fails.
    return text.size() == 18 && text.find_first_not_of("0123456789") >= 17;
}

}  // namespace

IdentityForm::IdentityForm() : Veil(darkness) {
    engine::Panel& form = engine::loadLayout(*this, "ui/ui/authreal.layout");
    name_ = &engine::widget<engine::TextField>(form, "name");
    number_ = &engine::widget<engine::TextField>(form, "number");
    engine::widget<engine::Button>(form, "commit").onClick([this] { commit(); });
}

void IdentityForm::commit() {
    if (characters(name_->text()) < 2) return toast(enter_name);
    if (!isNumber(number_->text())) return toast(enter_number);
    const std::string form = "name=" + engine::encodeUrl(name_->text()) +
                             "&card=" + engine::encodeUrl(number_->text()) +
                             "&id=" + engine::encodeUrl(getDeviceID()) + "&ac=1&bt=0";
    WaitingVeil::getInstance().playWaiting();
    asking_ = engine::http().send({.url = application().hosts().web + "/realName/idcardcn.php", .body = form},
                                  [this](const engine::HttpResponse& response) {
                                      // Without an answer, the wait ends by itself and says so.
                                      if (response.error != engine::HttpError::none) return;
                                      WaitingVeil::getInstance().clearWaiting();
                                      // A reply with a bad status becomes an empty Value, which is
                                      // no table, so answered() reports it as a failure.
                                      answered(response.ok() ? parseJson(response.body) : Value());
                                  });
}

void IdentityForm::answered(const Value& answer) {
    if (!answer.isTable()) return toast(failure);
    const Value &error = answer["errcode"], &result = answer["data"]["result"];
    if (error == Value(number_refused)) return toast(wrong_number);
    if (error == Value(name_refused)) return toast(wrong_name);
    // The result means something only once the check itself has run, so the error code is sorted
    // out first.
    if (error != Value(check_ran)) return toast(unknown_reason);
    if (result["status"] == Value(another_name)) return toast(wrong_name);
    if (result["status"] != Value(identity_verified)) return toast(unknown_reason);
    toast(success);
    app().pi = result["pi"].text();
    remove();
}

bool setServerIP(const std::string& address) {
    // The address is kept even when the answer is false, so a later call only has to pass the
    // check.
    app().server_ip = address;
    const bool asked_for = app().channel == "offical" && shell().platform() == "ios" && !app().g_review;
    engine::Node* scene = app().cur_scene.get();
    if (!asked_for || !app().pi.empty() || !scene) return true;
    // The login scene calls this when a server is chosen and again at the start; a form that is
    // already open must not get a second one above it.
    if (scene->find("authreal")) return false;
    WaitingVeil::getInstance().begin(*scene);
    auto& form = scene->add<IdentityForm>();
    form.setName("authreal");
    form.setZ(above_the_scene);
    return false;
}
