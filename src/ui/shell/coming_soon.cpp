#include "ui/shell/coming_soon.h"

#include "app/net_sock.h"
#include "app/views/toast_tips.h"
#include "app/views/waiting_shader.h"
#include "data/lang.h"
#include "framework/pending.h"
#include "ui/shell/dialog_manager.h"

namespace {
constexpr int not_built_yet = 670000;
}  // namespace

void comingSoon(std::string_view operation) {
    pending(operation);
    ToastTips::getInstance().AddItem(getlang(not_built_yet));
}

void askFirst(std::string_view request, int dialog) {
    auto& dialogs = DialogManager::getInstance();
    // As long as the manager lacks the dialog, it is opened and nothing is sent.
    if (!dialogs.has(dialog)) return dialogs.SetDialogVisible(dialog, true);
    WaitingShader::getInstance().PlayWaittingAni();
    net_sock::getInstance().send(request);
}
