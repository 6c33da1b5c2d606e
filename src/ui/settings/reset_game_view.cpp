#include "ui/settings/reset_game_view.h"

#include <string>

#include "app/app.h"
#include "app/controls/confirm_box.h"
#include "app/records/own_union.h"
#include "app/server_link.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "net/server_messages.h"

namespace {

constexpr int title = 603111, warning = 603101, think = 603104, type_yes = 603102, confirm = 502602;

// The game loads anew, without a question, and finds the new hospital.
void onResetGame(const Value& answer) {
    app().starts_over = answer["result"].boolean();
    if (app().starts_over) ServerLink::getInstance().netBroken();
}

// Should the connection break before the answer comes, the next login tells which hospital is there.
void startOver() {
    sendOnce("reset_game");
}

}  // namespace

ResetGameView::ResetGameView()
    : answer_(ServerMessages::getInstance().listen("reset_game_resp", onResetGame)) {}

void ResetGameView::begin(engine::Node& window) {
    constexpr int leave_union_first = 632233;
    if (ownUnion()) return toast(leave_union_first);
    const std::string words = std::string(getlang(think)) + "\n" + std::string(getlang(warning)) + "\n\n" +
                              std::string(getlang(type_yes));
    ConfirmBox::show(window, {.title = std::string(getlang(title)),
                              .text = words,
                              .choices = {{std::string(getlang(confirm)), startOver, ConfirmBox::red}},
                              .typed_yes = true});
}
