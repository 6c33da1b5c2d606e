#include "app/views/privacy_view.h"

#include "app/app.h"
#include "app/application.h"
#include "app/language.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/veil.h"
#include "framework/json.h"
#include "shell/shell.h"

using namespace engine;

namespace {

constexpr const char* consent = "pelmoragame-qvb-pravicy";
constexpr const char* address = "/pravicy.json";
constexpr int above_the_scene = 100;
constexpr float darkness = 204, text_width = 690;

void showText(Panel& popup, const std::string& text, bool chinese) {
    widget<Button>(popup, "tab1").setEnabled(!chinese);
    widget<Button>(popup, "tab2").setEnabled(chinese);
    auto& list = widget<List>(popup, "text");
    list.clear();
    list.addItem(make<Label>(text, TextStyle{.size = 18, .color = {67, 64, 94, 255}}, Size{text_width, 0}));
    list.arrange();
    list.scrollTo({0, 0});
}

}  // namespace

bool PrivacyView::accepted() {
    return store().text(consent) == "1";
}

void PrivacyView::show(bool persist) {
    if (shell().platform() == "ios") return;
    asking_ = http().send({.url = application().hosts().web + address},
                          [this, persist](const HttpResponse& answer) {
                              if (answer.ok()) noticeResponse(answer.body, persist);
                          });
}

void PrivacyView::noticeResponse(const std::string& document, bool persist) {
    const Value content = parseJson(document)["content"];
    const std::string cn = content["cn"].text(), en = content["en"].text();
    if (cn.empty() || en.empty()) return logError("the terms of use are not complete");
    // The second page is in the player's language, where the terms are written in it.
    const std::string language = getSystemLanguage(), own = content[language].text();
    const bool chinese = language == "cn" || (language == "tr" && own.empty());
    const bool has_own = !chinese && !own.empty();

    auto& veil = stage().scene().add<Veil>(darkness);
    veil.setZ(above_the_scene);
    Panel& popup = loadLayout(veil, "ui/ui/pravicy.layout");
    veil.arrange();
    widget<Button>(popup, "tab1").onClick([&popup, cn] { showText(popup, cn, true); });
    const std::string second = has_own ? own : en;
    widget<Button>(popup, "tab2").onClick([&popup, second] { showText(popup, second, false); });
    if (has_own)
        widget<Label>(widget<Button>(popup, "tab2"), "words").setText(getlang(nameOfLanguage(language)));
    showText(popup, chinese ? cn : second, chinese);
    widget<Button>(popup, "refuse").onClick([] { shell().exitApp(); });
    widget<Button>(popup, "accept").onClick([&veil, persist] {
        veil.remove();
        if (!persist) return;
        store().setText(consent, "1");
        store().flush();
        shell().askForPermission();
    });
}
