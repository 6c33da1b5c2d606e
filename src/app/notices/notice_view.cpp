#include "app/notices/notice_view.h"

#include <utility>

#include "app/views/fit_rows.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"

using engine::widget;

engine::Node& showNotice(engine::Node& scene, const NoticeDocument& notice, std::function<void()> closed) {
    constexpr int above_all_layers = 300;
    constexpr float edges = 8, as_the_picture = 180;
    engine::Panel& popup = loadLayout(scene, "ui/ui/NoticeUI.layout", above_all_layers);
    const auto stand = [&popup] {
        const engine::Size screen = engine::stage().size();
        popup.setPosition({screen.width / 2, screen.height / 2});
    };
    stand();
    popup.own(engine::engine().resized.listen(stand));
    widget<engine::Label>(popup, "title").setText(notice.title.shown());
    auto& list = widget<engine::List>(popup, "text");
    const engine::TextStyle style{.size = 19, .color = {67, 64, 94, 255}};
    list.addItem(engine::make<engine::Label>(notice.content.shown(), style,
                                             engine::Size{list.size().width - edges, 0}));
    fitRows(popup, list, as_the_picture);
    widget<engine::Button>(popup, "close").onClick([&popup, closed = std::move(closed)] {
        closed();
        popup.remove();
    });
    return popup;
}
