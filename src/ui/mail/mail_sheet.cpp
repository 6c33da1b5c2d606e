/*
 * Fills the mailbox with six made-up letters by dispatching a server reply locally, then opens the
 * mail window on them. The letter samples go through open(), which can also click one envelope;
 * the two welcome samples call WelcomeBack directly and need no letters.
 */
#include "ui/mail/mail_sheet.h"

#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/mail/letters.h"
#include "engine/widgets/button.h"
#include "framework/json.h"
#include "net/server_messages.h"
#include "ui/mail/welcome_back.h"
#include "ui/windows/dialog_manager.h"

namespace {

Value record(int id, const char* kind, int item, int num) {
    return {{"id", std::to_string(id)},
            {"tp", kind},
            {"tp_target", "1"},
            {"lang", "10102"},
            {"over_time", std::to_string(app().server_time + 300'000)},
            {"num", std::to_string(num)},
            {"reward_item", std::to_string(item)}};
}

// In the order in which the letters lie in the mailbox.
void open(int envelope) {
    Letters::getInstance().begin();
    const Value letters =
        Value::list({record(1, "0", 60000, 20), record(2, "10", 0, 0), record(3, "2", 60001, 3),
                     record(4, "5", 63102, 1), record(5, "6", 452, 2), record(6, "1", 60005, 5000)});
    // The letters have to be there before the window, as MailboxView closes it when it finds none.
    ServerMessages::getInstance().dispatch("get_sys_reward_lst_resp",
                                           {{"read_lst", "[\"3\"]"}, {"rt", writeJson(letters)}});
    auto& windows = DialogManager::getInstance();
    windows.showWindow(DialogId::mail, true);
    // 0 stays at the list. Other numbers count from 1, as MailboxView names its envelopes; it
    // makes five at most, so 6 would find no button and click nothing.
    if (!envelope) return;
    auto* const layer = app().cur_scene.get();
    if (auto* const found = dynamic_cast<engine::Button*>(layer->find("envelope" + std::to_string(envelope))))
        found->click();
}

}  // namespace

void mail_sheet::mailbox(engine::Node&) {
    open(0);
}
void mail_sheet::letter(engine::Node&) {
    open(1);
}
void mail_sheet::wordsAlone(engine::Node&) {
    open(3);
}
void mail_sheet::welcome(engine::Node&) {
    WelcomeBack::getInstance().onOpen(60000, 50, 1);
}
void mail_sheet::welcomeWithGear(engine::Node&) {
    WelcomeBack::getInstance().onOpen(63102, 1, 2);
}
