/*
 * Builds the side menu, fills its two tabs and slides its sheet in and out. begin() loads the
 * layout once and then listens for changes of hospital, level, language, head and windows; until
 * then the other methods do nothing visible. showMenuByType() rebuilds the rows from menuEntries()
 * and remembers the level they were made for. showMenu() moves the sheet, and showTab() derives
 * from wanted_, open_ and the sheet whether the tab at the edge may be seen.
 */
#include "ui/menu/menu_view.h"

#include <algorithm>
#include <limits>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/device.h"
#include "app/display.h"
#include "app/hospital_info.h"
#include "app/progress/achievements.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/web_pictures.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "shell/shell.h"
#include "ui/menu/menu_entries.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/scenery.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

// Besides the menu itself, showMenuByType() takes its rows from this layout, from the parts
// "locked" and "entry".
constexpr const char* layout = "ui/ui/menu_functions_ui.layout";
constexpr int slide = 1;
constexpr int opens_at = 630470;
constexpr float head_size = 30;
// So much of the sheet stays outside the screen.
constexpr float outside = 16;

// These shops tell who the player is.
bool shopKnowsPlayer() {
    const std::string& login = app().login_channel;
    return shell().isPhone() && (login == "wx" || login == "ysdk" || app().channel == "quicksdk");
}

}  // namespace

void MenuView::begin() {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // A second call finds menu_ set and leaves, so nothing is listened to twice.
    if (!layer || menu_) return;
    // A greeting may be there already.
    Panel& menu = loadLayout(*layer, layout, below_windows::menu);
    menu_ = menu;
    widget<Panel>(menu, "left_notch").setSize({notchWidth(), 0});
    widget<Button>(menu, "tab").onClick([this] { toggle(); });
    widget<Button>(menu, "hide").onClick([this] { toggle(); });
    widget<Panel>(menu, "sheet").onEscape([this] { showMenu(false); });
    DialogManager::getInstance().knowMenu(widget<Panel>(menu, "sheet"));
    // The tabs need the loaded layout, and showMenuByType() uses them, so they are made between
    // the two.
    tabs_.emplace(menu, "ways", 2, [this](int tab) { showMenuByType(tab); });
    showMenuByType(1);
    showTab();
    showSign();
    listen();
}

void MenuView::listen() {
    listening_.push_back(app().hospital_changed.listen([this] {
        showMenu(false);
        hideShowBtn(app().isMyCity);
    }));
    // A new level opens entries; a new language names them.
    listening_.push_back(
        HospitalInfo::getInstance().listen(HospitalKey::level, [this](std::int64_t level, int) {
            // level_ is the level the rows were made for; when it hasn't changed, they still hold.
            if (!menu_ || level == level_) return;
            // The player may be about to tap one.
            auto& list = widget<engine::List>(*menu_, "entries");
            // Read before the rebuild, because showMenuByType() scrolls back to the top.
            const engine::Point where = list.scrolled();
            showMenuByType(tab_);
            list.scrollTo(where);
        }));
    listening_.push_back(app().language_changed.listen([this] {
        showMenuByType(tab_);
        showSign();
    }));
    listening_.push_back(Achievements::getInstance().head_changed.listen([this] { showSign(); }));
    auto& dialogs = DialogManager::getInstance();
    // Nothing goes on behind a window that has just opened.
    listening_.push_back(dialogs.opening.listen([this] { showMenu(false, 0); }));
    listening_.push_back(dialogs.touchedOutside.listen([this] { showMenu(false); }));
}

// --- Its entries

void MenuView::showMenuByType(int tab) {
    if (!menu_) return;
    tab_ = tab;
    tabs_->show(tab);
    auto& list = widget<engine::List>(*menu_, "entries");
    list.clear();
    level_ = HospitalInfo::getInstance().getLevel();
    // Beside what is open stands the next one to come.
    const auto opensAt = [this](const MenuEntry& entry) {
        // Entries that are open get the largest int, so the minimum is the nearest locked one. At
        // level 4, entries for 2, 9 and 7 give the maximum, 9 and 7, and the one for 7 is next.
        return entry.opensAt() > level_ ? entry.opensAt() : std::numeric_limits<int>::max();
    };
    const auto entries = menuEntries(tab);
    // Of several with the same level the first in the table wins. When nothing is locked this is
    // simply the first entry, which is shown anyway. The table must not be empty.
    const MenuEntry& next = *std::ranges::min_element(entries, {}, opensAt);
    for (const MenuEntry& entry : entries) {
        const bool locked = level_ < entry.opensAt();
        if (locked && &entry != &next) continue;
        // Both parts of the layout must be buttons at their root for this cast to hold.
        auto& row =
            static_cast<Button&>(list.addItem(engine::makeFromLayout(layout, locked ? "locked" : "entry")));
        widget<Sprite>(row, "icon").setImage("menu/menu_list_" + std::to_string(entry.number) + ".png");
        widget<Label>(row, "name").setText(getlang(entry.text()));
        row.arrange();
        // The entry lives in a static table, so the reference outlasts this call. Whether it is
        // locked is fixed here, which is why a new level has to rebuild the rows.
        row.onClick([&entry, locked] {
            if (!locked) return follow(entry);
            toast(fillText(opens_at, entry.opensAt()));
        });
    }
    list.arrange();
    list.scrollTo({0, 0});
    showRoomLeft(*menu_, list);
}

// --- In and out

void MenuView::toggle() {
    // In another player's hospital the menu neither opens nor closes this way.
    if (app().isMyCity) showMenu(!open_);
}

void MenuView::showMenu(bool open, double seconds) {
    if (!menu_ || open == open_) return;
    if (open) {
        DialogManager::getInstance().hideDialog();
        showSign();
    }
    open_ = open;
    showTab();
    auto& sheet = widget<Panel>(*menu_, "sheet");
    const float half = sheet.size().width / 2, height = sheet.position().y;
    // Only a hidden sheet is put at its starting place; one that is still sliding out turns round
    // from where it is.
    if (open && !sheet.visible()) sheet.setPosition({-half - notchWidth(), height});
    sheet.setVisible(true);
    // Positions refer to the middle of the sheet. With a width of 400 and a notch of 30 it rests
    // at 200 - 16 = 184 when open and at -200 - 30 = -230 when closed, clear of the notch as well.
    const engine::Point place{open ? half - outside : -half - notchWidth(), height};
    sheet.run(
        sequence(engine::moveTo(seconds, place).eased(engine::Ease::out), engine::call([this, &sheet, open] {
                     // After closing, the sheet is hidden only once the slide has ended; showTab()
                     // runs again because it kept the tab away until then.
                     sheet.setVisible(open);
                     showTab();
                 })),
        slide);
}

engine::Node* MenuView::tabAtEdge() const {
    return menu_ ? menu_->find("tab") : nullptr;
}

void MenuView::hideShowBtn(bool visible) {
    // Kept for later, since the tab may have to stay hidden for now because of the sheet.
    wanted_ = visible;
    showTab();
}

void MenuView::showTab() {
    if (!menu_) return;
    const bool slides = widget<Panel>(*menu_, "sheet").visible();
    widget<Button>(*menu_, "tab").setVisible(wanted_ && !open_ && !slides);
}

// --- Whose hospital it is

void MenuView::showSign() {
    if (!menu_) return;
    const bool known = shopKnowsPlayer();
    widget<Label>(*menu_, "hospital").setText(nameOfHospital(HospitalInfo::getInstance().getName()));
    auto& head = widget<Sprite>(*menu_, "head");
    head.setRoom({head_size, head_size});
    // A player known from the shop gets the account's picture; everybody else gets the head chosen
    // in Achievements.
    if (known) return WebPictures::getInstance().show(app().account, app().picture, head);
    head.setImage(headPicture(Achievements::getInstance().getHead()));
}
