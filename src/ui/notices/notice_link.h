#pragma once

#include "app/notices/notice_mgr.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/dialog_screen.h"

// The board of notices: all that are switched on, however often they have been read, and what is on today.
class NoticeLink final : public DialogScreen {
 public:
    explicit NoticeLink(engine::Panel& window);

 private:
    void show();
    void addActivities();
    void addNotice(NoticeMgr::Kind kind);

    engine::Panel& window_;
    engine::List& rows_;
    // As the layout has them.
    const engine::Size window_size_, list_size_;
};
