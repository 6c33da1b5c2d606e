/*
 * Fills the notice board with the notices that are switched on, today's occasions and the running
 * bonus activities, in that order. The constructor keeps the sizes given by the layout and calls
 * show(), which empties and refills the list and runs again whenever WhatsOn changes. Each row
 * carries its own action for a tap.
 */
#include "ui/notices/notice_link.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "app/application.h"
#include "app/events/bonus_days.h"
#include "app/hospital_info.h"
#include "app/views/fit_rows.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/new_functions.h"
#include "data/visitors.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/events/whats_on.h"
#include "ui/windows/scenery.h"

using engine::widget;

namespace {

// The part "activity" must be a button at its root, as the cast relies on it.
void addRow(engine::List& rows, int title, std::function<void()> open) {
    auto made = engine::makeFromLayout("ui/ui/NoticeLinkUI.layout", "activity");
    widget<engine::Label>(*made, "title").setText(getlang(title));
    static_cast<engine::Button&>(*made).onClick(std::move(open));
    rows.addItem(std::move(made));
}

}  // namespace

NoticeLink::NoticeLink(engine::Panel& window)
    : window_(window),
      rows_(widget<engine::List>(window, "rows")),
      window_size_(window.size()),
      list_size_(rows_.size()) {
    // The window keeps this registration, so the class needs no field for it.
    window.own(WhatsOn::getInstance().changed.listen([this] { show(); }));
    show();
}

void NoticeLink::show() {
    rows_.clear();
    for (const auto kind : {NoticeMgr::notice, NoticeMgr::all_server_notice, NoticeMgr::server_notice})
        addNotice(kind);
    for (const WhatsOn::Occasion& occasion : WhatsOn::today()) addRow(rows_, occasion.title, occasion.open);
    addActivities();
    window_.find("nothing")->setVisible(rows_.items().empty());
    // Both sizes go back to the layout's before fitRows(), so each refill is measured from the
    // same start and not from the previous fit.
    window_.setSize(window_size_);
    rows_.setSize(list_size_);
    constexpr float two_rows = 232;
    fitRows(window_, rows_, two_rows);
    showRoomLeft(window_, rows_);
}

// The newest first.
void NoticeLink::addActivities() {
    std::vector<BonusDays::Activity> all;
    for (const auto& [id, activity] : BonusDays::getInstance().running()) all.push_back(activity);
    // Activities that start together keep the order they had: starts of 100, 300 and 300 become
    // 300, 300, 100, with the two equal ones as they were.
    std::ranges::stable_sort(all, std::greater(), &BonusDays::Activity::start_time);
    for (const auto& activity : all) {
        const auto* const row = BuffRow::get(activity.id);
        // Without a table row there is no name to show, so the activity is left out.
        if (!row) continue;
        addRow(rows_, row->name, [] {
            constexpr int too_early = 601152;
            // Checked at the tap, so a level gained while the board is open counts at once.
            if (HospitalInfo::getInstance().getLevel() < levelOf(NewFunction::calendar))
                return toast(too_early);
            openWindow(DialogId::events);
        });
    }
}

void NoticeLink::addNotice(NoticeMgr::Kind kind) {
    const auto* const document = application().notices.find(kind);
    if (!document || !document->is_on) return;
    auto made = engine::makeFromLayout("ui/ui/NoticeLinkUI.layout", "notice");
    auto& row = static_cast<engine::Button&>(*made);
    widget<engine::Label>(row, "title").setText(document->title.shown());
    // Only the kind is captured, so the notice is looked up again when it is tapped.
    row.onClick([kind] {
        application().notices.show(kind);
        closeWindow(DialogId::notices);
    });
    rows_.addItem(std::move(made));
}
