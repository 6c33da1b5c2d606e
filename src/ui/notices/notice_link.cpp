#include "ui/notices/notice_link.h"

#include <algorithm>

#include "app/application.h"
#include "app/views/windows.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "framework/pending.h"

using engine::widget;

NoticeLink::NoticeLink(engine::Panel& window) {
    auto& rows = widget<engine::List>(window, "rows");
    for (const auto kind : {NoticeMgr::notice, NoticeMgr::all_server_notice, NoticeMgr::server_notice})
        addNotice(rows, kind);
    pending("ActivesMgr::getData");
    rows.arrange();
    window.find("nothing")->setVisible(rows.items().empty());
    // As high as what there is.
    constexpr float row = 102, around = 112;
    const auto shown = std::clamp(static_cast<float>(rows.items().size()), 1.f, 4.f);
    rows.setSize({rows.size().width, shown * row});
    window.setSize({window.size().width, around + shown * row});
    window.arrange();
}

void NoticeLink::addNotice(engine::List& rows, NoticeMgr::Kind kind) {
    const auto* const document = application().notices.find(kind);
    if (!document || !document->is_on) return;
    auto made = engine::makeFromLayout("ui/ui/NoticeLinkUI.json", "notice");
    auto& row = static_cast<engine::Button&>(*made);
    widget<engine::Label>(row, "title").setText(document->title.shown());
    row.onClick([kind] {
        application().notices.show(kind);
        closeWindow(DialogId::NOTICE);
    });
    rows.addItem(std::move(made));
}
