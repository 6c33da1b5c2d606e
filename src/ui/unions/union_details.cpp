/*
 * Opens a box about one union after its data has come: show remembers the id and asks UnionMgr,
 * and the looked signal leads to open.
 */
#include "ui/unions/union_details.h"

#include <utility>

#include "app/unions/union_mgr.h"
#include "engine/layout.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/popup.h"

void UnionDetails::show(const std::string& union_id) {
    auto& unions = UnionMgr::getInstance();
    asked_ = union_id;
    looked_ = unions.looked.listen([this] {
        // Emptied while it is compared, so a later signal doesn't open the box again.
        if (std::exchange(asked_, {}) == UnionMgr::getInstance().getOtherUnion().summary.union_id) open();
    });
    unions.look(union_id);
}

void UnionDetails::clean() {
    if (box_) box_->remove();
}

void UnionDetails::open() {
    // One box at a time: the former goes first.
    clean();
    engine::Panel& box = addPopup(window_, "ui/ui/grang_detail_ui.layout");
    box_ = *box.parent();
    showPennants(box, UnionMgr::getInstance().getOtherUnion().summary.badge);
    auto& content = engine::widget<engine::Panel>(box, "content");
    engine::Panel& page = engine::loadLayout(content, "ui/ui/union_info.layout");
    page.setPosition({content.size().width / 2, content.size().height / 2});
    auto made = std::make_shared<OtherUnionPage>(page, box, MemberList::Points::this_week);
    page_ = made;
    // The box holds the one lasting reference to the page. When the box goes, page_ expires and
    // getIsShow turns false.
    box.own(engine::Registration([made = std::move(made)]() mutable { made.reset(); }));
}
