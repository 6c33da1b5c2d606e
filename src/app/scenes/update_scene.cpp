#include "app/scenes/update_scene.h"

#include <utility>

#include "app/scenes/background.h"
#include "app/update/notice.h"
#include "app/views/common_tips.h"
#include "app/views/waiting_shader.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "shell/shell.h"

using namespace engine;

namespace {

constexpr int nobody_answers = 606620;

// Most starts are over before anybody would wonder what is going on.
constexpr double seconds_to_wonder = 0.5;

constexpr float bar_height = 70;
constexpr Size notice_box{540, 280};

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
                       CommonTips::getInstance().openBox([this] { update_.retry(); },
                                                         getlang(nobody_answers));
                   },
               .ended = [this] { end(); }}) {
    setAnchor({0, 0});
    setSize(engine::stage().size());
    addMorning(*this);
}

void UpdateScene::entered() {
    CommonTips::getInstance().initScene(*this);
    WaitingShader::getInstance().init(*this);
    once(seconds_to_wonder, [this] {
        if (!bar_) WaitingShader::getInstance().PlayReload();
    });
    update_.start();
}

void UpdateScene::showProgress(int percent) {
    if (!bar_) {
        WaitingShader::getInstance().ClearWaiting();
        auto& frame = add<Sprite>("loginserver/up_bg.png");
        frame.setPosition({size().width / 2, bar_height});
        const Point middle{frame.size().width / 2, frame.size().height / 2};
        bar_ = &frame.add<Meter>("loginserver/up_bar.png");
        bar_->setPosition(middle);
        percent_ = &frame.add<Label>("", TextStyle{.size = 18, .color = {255, 255, 255, 255}, .outline = 2});
        percent_->setPosition(middle);
    }
    bar_->setPercent(static_cast<float>(percent));
    percent_->setText(std::to_string(percent) + "%");
}

void UpdateScene::showNotice(const std::string& json) {
    const auto notice = UpdateNotice::read(json, noticeLanguage(shell_));
    if (!notice) return;
    auto& panel = add<Sprite>("loginserver/loading_notice.png");
    panel.setPosition({size().width / 2, size().height / 2});
    auto& title = panel.add<Label>(notice->title, TextStyle{.size = 24, .align = Align::center});
    title.setPosition({panel.size().width / 2, panel.size().height - 56});
    auto& text = panel.add<Label>(notice->text, TextStyle{.size = 18}, notice_box);
    text.setPosition({panel.size().width / 2, panel.size().height / 2 - 20});
}

void UpdateScene::end() {
    session_.reset();
    ended_(update_);
}
