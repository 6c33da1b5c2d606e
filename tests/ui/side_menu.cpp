/*
 * Tests the side menu without a server: levels and the chosen head arrive as messages dispatched
 * by hand, and the menu's widgets are then read from the scene. The tests follow its entries
 * through levels and languages, its sliding under a resting finger, and its retreat before windows
 * and other hospitals.
 */
#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/game.h"
#include "app/hospital_info.h"
#include "app/language.h"
#include "app/progress/achievements.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/all_windows.h"
#include "ui/menu/menu_view.h"
#include "ui/windows/dialog_manager.h"

namespace {

// Language, layers, windows and level 4 are all in place before the menu begins, since the first
// test expects Chinese names at that level. The destructor restores English for the tests that
// come after.
class SideMenu : public GameTest {
 protected:
    SideMenu() {
        setLanguage("cn", false);
        UILayers::getInstance().initLayer(engine::stage().scene());
        DialogManager::getInstance().begin(allWindows());
        HospitalInfo::getInstance().begin();
        reach(4);
        MenuView::getInstance().begin();
    }
    ~SideMenu() override { setLanguage("en", false); }
    // Takes the path of a real answer: the level sits as "hl" in a serialized value under "rt".
    static void reach(int level) {
        ServerMessages::getInstance().dispatch("home_main_info", {{"rt", serialize(Value{{"hl", level}})}});
    }
    template <class Widget = engine::Node>
    static Widget& part(const char* name) {
        return engine::widget<Widget>(engine::stage().scene(), name);
    }
    // Its entries, those that are locked in brackets.
    static std::string entries() {
        std::string names;
        for (engine::Node* entry : part<engine::List>("entries").items()) {
            const auto& name = engine::widget<engine::Label>(*entry, "name").text();
            // A locked entry gets brackets and no space, an open one a space behind it. Locked 急诊
            // before open 精英员工 therefore reads "(急诊)精英员工 ".
            names += entry->name() == "locked" ? "(" + name + ")" : name + " ";
        }
        return names;
    }
};

TEST_F(SideMenu, ALevelOpensItsEntriesAndALanguageNamesThem) {
    EXPECT_EQ(entries(), "设置 外出模式 成就 访客 仓库 背包 研究 图鉴 病人数 环境 ");
    press(part<engine::Button>("tab"));
    play(1);
    press(part<engine::Button>("ways2"));
    EXPECT_EQ(entries(), "排行榜 幸运转盘 每日任务 (急诊)精英员工 商城 活动 停车场 布局编辑 ");
    reach(20);
    auto& list = part<engine::List>("entries");
    list.scrollTo(list.reach());
    // Without anything to scroll, the comparison of positions after the next level would hold by
    // itself.
    ASSERT_GT(list.reach().y, 0);
    reach(30);
    EXPECT_EQ(entries().find('('), std::string::npos);
    EXPECT_EQ(list.scrolled(), list.reach()) << "another entry lies under the finger";
    setLanguage("en", false);
    EXPECT_TRUE(entries().starts_with("Rankings Lucky Wheel "));
}

TEST_F(SideMenu, ASlowDoubleClickOpensNoEntryThatSlidesUnderTheFinger) {
    // A point on the screen, taken before the menu moves. It stays put while the tab slides away
    // and the entries arrive beneath it.
    const engine::Point finger = fingerOn(part("tab"));
    tap(finger);
    play(0.3);
    ASSERT_TRUE(engine::stage().touchable(finger)->isBelow(part("entries")));
    // At 0.3 seconds an entry is already under the finger but still refuses the tap; at 0.6
    // seconds it accepts one.
    EXPECT_TRUE(engine::stage().isTooEarly(finger));
    play(0.3);
    EXPECT_FALSE(engine::stage().isTooEarly(finger));
}

TEST_F(SideMenu, GivesWayToWindowsAndVisits) {
    // An empty screen takes the place of the bag, as only the opening of some window matters here.
    DialogManager::getInstance().replace(DialogId::bag,
                                         [](engine::Panel&) { return std::make_unique<DialogScreen>(); });
    press(part<engine::Button>("tab"));
    play(1);
    EXPECT_TRUE(part("sheet").visible());
    EXPECT_FALSE(part("tab").visible());
    DialogManager::getInstance().showWindow(DialogId::bag, true);
    play(1);
    EXPECT_FALSE(part("sheet").visible());
    EXPECT_TRUE(part("tab").visible());

    // The tab doesn't come back while another hospital is on show.
    MenuView::getInstance().showMenu(true);
    // The flag is set before the signal, so that whoever listens finds the new state.
    app().isMyCity = false;
    app().hospital_changed();
    play(1);
    EXPECT_FALSE(part("sheet").visible() || part("tab").visible());
    app().isMyCity = true;
    app().hospital_changed();
    play(1);
    EXPECT_TRUE(part("tab").visible());
}

TEST_F(SideMenu, ShowsTheFaceThatThePlayerChooses) {
    Achievements::getInstance().begin();
    const auto before = part<engine::Sprite>("head").image();
    ServerMessages::getInstance().dispatch("get_head_resp", {{"head", "2"}});
    // Any other image will do, which requires that head "2" isn't the one shown at the start.
    EXPECT_NE(part<engine::Sprite>("head").image(), before);
}

}  // namespace
