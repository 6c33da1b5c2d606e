/*
 * Shows the update while it runs and hands over when it ends. The constructor only wires the
 * callbacks and loads the layout; entered() starts the update, whose callbacks then fill in the
 * bar and the notice, or offer a retry when nobody answers. The waiting veil and the bar share
 * updating_, so that the first progress replaces the one with the other.
 */
#include "app/scenes/update_scene.h"

#include <utility>

#include "app/scenes/background.h"
#include "app/update/notice.h"
#include "app/views/system_box.h"
#include "app/views/waiting_veil.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/bar.h"
#include "shell/shell.h"

using namespace engine;

namespace {

constexpr int nobody_answers = 606620;

// Most starts are over before anybody would wonder what is going on.
constexpr double seconds_to_wonder = 0.5;

}  // namespace

UpdateScene::UpdateScene(Shell& shell, WebHosts hosts, std::function<void(const Update&)> ended)
    : shell_(shell),
      ended_(std::move(ended)),
      session_(std::in_place),
      update_(shell, std::move(hosts),
              {.notice = [this](const std::string& json) { showNotice(json); },
               .progress = [this](int percent) { showProgress(percent); },
               .offline =
                   [this] {
                       SystemBox::getInstance().openBox([this] { update_.retry(); }, getlang(nobody_answers));
                   },
               .ended = [this] { end(); }}) {
    setAnchor({0, 0});
    setSize(engine::stage().size());
    addMorning(*this);
    controls_ = &loadLayout(*this, "ui/ui/update_scene.layout");
}

void UpdateScene::entered() {
    SystemBox::getInstance().initScene(*this);
    WaitingVeil::getInstance().begin(*this);
    // Progress within the first half second sets updating_, and the waiting veil then never covers
    // the bar.
    once(seconds_to_wonder, [this] {
        if (!updating_) WaitingVeil::getInstance().playReload();
    });
    update_.start();
}

void UpdateScene::showProgress(int percent) {
    // exchange gives back the old value, so the veil goes and the bar comes on the first call
    // only, even at 0 percent.
    if (!std::exchange(updating_, true)) {
        WaitingVeil::getInstance().clearWaiting();
        widget<Node>(*controls_, "progress").setVisible(true);
    }
    widget<Bar>(*controls_, "bar").setPercent(static_cast<float>(percent));
    widget<Label>(*controls_, "percent").setText(asPercent(percent));
}

void UpdateScene::showNotice(const std::string& json) {
    const auto notice = UpdateNotice::read(json, noticeLanguage(shell_));
    if (!notice) return;
    widget<Label>(*controls_, "title").setText(notice->title);
    widget<Label>(*controls_, "text").setText(notice->text);
    widget<Node>(*controls_, "notice").setVisible(true);
    controls_->arrange();
}

void UpdateScene::end() {
    // The session ends first: whatever ended_ puts in place begins without this scene's session.
    session_.reset();
    ended_(update_);
}
