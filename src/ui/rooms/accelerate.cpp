/*
 * Shows one countdown and offers to shorten it with books or to end it with gems. The constructor
 * wires the buttons, and asked() then names the countdown by setting target_, on which the
 * figures, the book buttons and the payment all depend. From then on refresh() runs twice a
 * second, reads time, length and price anew and closes the window once no time is left. A book
 * that has been read comes back through the `shortened` event, which refreshes at once and plays a
 * flash.
 */
#include "ui/rooms/accelerate.h"

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/accelerate.h"
#include "app/progress/research.h"
#include "app/rooms/room_mgr.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "ui/rooms/research_lines.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

struct Book {
    const char* widget;
    const char* record;
    int size;
    int name;
    // Feeds just the label `effect`; how far a book really shortens the countdown is up to
    // Accelerate::read().
    int seconds;
};
constexpr Book books[] = {
    {"small", "home_cdx", 1, 630059, 30 * 60},
    {"medium", "home_cdz", 2, 630060, 60 * 60},
    {"large", "home_cdd", 3, 630061, 2 * 60 * 60},
};

}  // namespace

AccelerateView::AccelerateView(engine::Panel& window) : window_(window) {
    for (const Book& book : books) {
        engine::Node& card = widget<engine::Panel>(window, book.widget);
        widget<Label>(card, "name").setText(getlang(book.name));
        widget<Label>(card, "effect").setText("-" + formatTime(book.seconds));
        // The reference to the book outlives this loop, because the table has static storage.
        // target_ is read at the tap, so the buttons can be wired before asked() has named a
        // countdown.
        widget<Button>(card, "use").onClick([this, &book] {
            Accelerate::getInstance().read(target_, book.record);
        });
    }
    // Whoever opened the window wants it, and sees the price.
    widget<Button>(window, "finish").onClick([this] { payGems(); });
    shortened_ = Accelerate::getInstance().shortened.listen([this] { flash(); });
}

void AccelerateView::asked(const std::any& target, const std::any&) {
    const auto* countdown = std::any_cast<SpeedUpTarget>(&target);
    // The pointer form of any_cast gives null for another type instead of throwing; the window is
    // then left as it was, and no timer starts.
    if (!countdown) return;
    target_ = *countdown;
    if (target_.kind == SpeedUpKind::research) {
        if (const auto* const research = Research::getInstance().getLevel())
            widget<engine::Sprite>(window_, "icon").setImage(signOfLine(research->room_type));
    } else {
        const int type = RoomMgr::getInstance().getType(target_.id);
        widget<engine::Sprite>(window_, "icon").setImage("cdbar/cdicon_" + std::to_string(type) + ".png");
    }
    refresh();
    window_.every(0.5, [this] { refresh(); });
}

// Research is asked without an id; a room's countdown is found by the id in the target.
int AccelerateView::secondsLeft() const {
    if (target_.kind == SpeedUpKind::research) return Research::getInstance().secondsLeft();
    return RoomMgr::getInstance().getCD(target_.id);
}

// 0 when nobody knows.
int AccelerateView::fullLength() const {
    if (target_.kind == SpeedUpKind::research) {
        const auto* const research = Research::getInstance().getLevel();
        return research ? research->upgrade_cd : 0;
    }
    auto& rooms = RoomMgr::getInstance();
    const int type = rooms.getType(target_.id);
    return target_.kind == SpeedUpKind::build
               ? buildTime(type)
               : upgradeTime(type, rooms.getLevel(target_.id), HospitalInfo::getInstance().getLevel());
}

// Worked out anew at each call. The sum on the button can therefore be up to half a second older
// than the one payGems() checks.
int AccelerateView::price() const {
    if (target_.kind == SpeedUpKind::research) return Research::getInstance().neededGems();
    return skipPrice(target_.kind == SpeedUpKind::upgrade ? Wait::upgrade : Wait::build, secondsLeft());
}

void AccelerateView::refresh() {
    for (const Book& book : books) {
        engine::Node& card = widget<engine::Panel>(window_, book.widget);
        const int held = HospitalInfo::getInstance().getSpeedUpBook(book.size);
        widget<Label>(card, "count").setText("x" + std::to_string(held));
        if (held == 0) widget<Button>(card, "use").setEnabled(false);
    }
    const int left = secondsLeft(), whole = fullLength();
    // Has to come before the price and the clock, which make sense only for time that is still to
    // run.
    if (left <= 0) return closeWindow(DialogId::speed_up);
    showPrice(widget<Button>(window_, "finish"), {.gems = price()});
    widget<Label>(window_, "time").setText(clockText(left));
    // The part that is done: with 900 of 3600 seconds left it is 1 - 0.25, so the bar stands at
    // 75. An unknown length gives a full bar and avoids a division by zero.
    const float share = whole > 0 ? 1 - static_cast<float>(left) / static_cast<float>(whole) : 1;
    widget<engine::Bar>(window_, "progress").setPercent(share * 100);
    window_.arrange();
}

void AccelerateView::flash() {
    refresh();
    engine::Node& icon = *window_.find("icon");
    auto& light = addFlash(icon, "jjc/shanguang_w", 1.0 / 24);
    light.setPosition({icon.size().width / 2, icon.size().height / 2});
}

void AccelerateView::payGems() {
    // Without enough gems nothing is started, and the window stays open with its countdown.
    if (!hasGems(price())) return;
    if (target_.kind == SpeedUpKind::research) {
        Research::getInstance().beginForGems();
    } else {
        RoomMgr::getInstance().killCD(target_.id);
    }
    closeWindow(DialogId::speed_up);
}
