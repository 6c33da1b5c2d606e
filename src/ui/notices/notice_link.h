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
    void addActivities(engine::List& rows);
    void addNotice(engine::List& rows, NoticeMgr::Kind kind);
};
