/*
 * Puts a veil with the window of one announcement on the scene and fills in its title and text.
 * The veil is what the caller gets, so removing it takes the whole popup away.
 */
#include "app/notices/notice_view.h"

#include <utility>

#include "app/views/fit_rows.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/veil.h"

using engine::widget;

engine::Node& showNotice(engine::Node& scene, const NoticeDocument& notice, std::function<void()> closed) {
    constexpr int above_all_layers = 300;
    constexpr float edges = 8, darkness = 105;
    auto& veil = scene.add<engine::Veil>(darkness);
    veil.setZ(above_all_layers);
    engine::Panel& popup = loadLayout(veil, "ui/ui/NoticeUI.layout");
    widget<engine::Label>(popup, "title").setText(notice.title.shown());
    auto& list = widget<engine::List>(popup, "text");
    const engine::TextStyle style{.size = 19, .color = {67, 64, 94, 255}};
    list.addItem(engine::make<engine::Label>(notice.content.shown(), style,
                                             engine::Size{list.size().width - edges, 0}));
    fitRows(popup, list);
    veil.arrange();
    // The order matters: removing the veil takes away the button that holds this handler, and
    // closed with it, so closed has to run first.
    widget<engine::Button>(popup, "close").onClick([&veil, closed = std::move(closed)] {
        closed();
        veil.remove();
    });
    return veil;
}
