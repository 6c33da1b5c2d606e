#include "ui/hud/menu_manager.h"

#include <algorithm>
#include <iterator>

#include "app/app.h"
#include "app/config/button_id.h"
#include "app/config/dialog_id.h"
#include "app/config/game_config.h"
#include "app/config/layers.h"
#include "app/dataModel/hospital_info.h"
#include "app/device.h"
#include "app/devices/device_mgr.h"
#include "app/display.h"
#include "app/language.h"
#include "app/offers/sales.h"
#include "app/progress/system_quest.h"
#include "app/sound/sound_manager.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/chat_rules.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/button.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "net/interfaces/guide_mgr.h"
#include "ui/hud/gift_piles.h"
#include "ui/hud/hud_counters.h"
#include "ui/hud/new_function.h"
#include "ui/hud/reception.h"
#include "ui/hud/season_button.h"
#include "ui/hud/un_lock_view.h"
#include "ui/menu/menu_view.h"
#include "ui/patients/ambulance.h"
#include "ui/patients/emergency_popups.h"
#include "ui/patients/patient_cards.h"
#include "ui/rooms/constructs_dialog.h"
#include "ui/windows/dialog_manager.h"

using engine::Button;
using engine::Label;
using engine::Node;
using engine::Panel;
using engine::widget;

namespace {

constexpr int chat_refused = 609460;
// In Latin letters: half as many Chinese characters.
constexpr int quest_name_width = 18;
// The menu lies over the buttons, and windows over both, whichever comes first.
constexpr int below_all = -2;
// The star of a new level has burst by then.
constexpr double after_level_up = 2.5;

// Buttons that open a window.
constexpr struct {
    int button, dialog;
} openers[] = {
    {ButtonId::DOCTOR, DialogId::DOCTOR},
    {ButtonId::PHONE, DialogId::PHONE},
    {ButtonId::HOSPITAL, DialogId::HOSPITAL},
    {ButtonId::MONEY, DialogId::DIAMOND_TO_COIN},
    {ButtonId::RECRUIT, DialogId::RECRUIT},
    {ButtonId::CONSTRUCTION, DialogId::CONSTRUCTION},
    {ButtonId::REPAIR_ALL, DialogId::REPAIR_ALL},
    {ButtonId::QUEST, DialogId::QUEST_SYSTEM},
    {ButtonId::PATIENT_RESULT_ICON, DialogId::PATIENT_RESULT},
};

// Buttons that are presented once they are there, with the picture that flies and the word below them.
constexpr struct Presented {
    std::string_view name;
    int button;
    const char *picture, *caption;
} presented[] = {
    {"DOCTOR", ButtonId::DOCTOR, "window_button_manage_n.png", "staff"},
    {"RECRUIT", ButtonId::RECRUIT, "window_button_recruit_n.png", "recruit"},
    {"CONSTRUCTION", ButtonId::CONSTRUCTION, "window_button_build_n.png", "build"},
    {"PHONE", ButtonId::PHONE, "window_button_iphone_n.png", "call"},
    {"QUEST", ButtonId::QUEST, "mainquest_bigbutton_n.png", "quest"},
};

const Presented* findPresented(std::string_view name) {
    const auto found =
        std::find_if(std::begin(presented), std::end(presented), [&](auto& row) { return row.name == name; });
    return found == std::end(presented) ? nullptr : found;
}

void setVisible(Node* node, bool visible) {
    if (node) node->setVisible(visible);
}

}  // namespace

MenuManager::MenuManager() = default;
MenuManager::~MenuManager() = default;

void MenuManager::InitAllItems() {
    Node* const layer = UILayerInit::getInstance().GetUILayer(window_layer);
    if (!layer) return;
    Panel& hud = loadLayout(*layer, "ui/ui/hud.layout", below_all);
    hud_ = hud;
    for (const char* side : {"left_notch", "right_notch"})
        widget<Panel>(hud, side).setSize({notchWidth(), 0});
    hud.arrange();
    counters_ = std::make_unique<HudCounters>(hud);
    gifts_ = std::make_unique<GiftPiles>(hud);
    reception_ = std::make_unique<Reception>(hud);
    season_ = std::make_unique<SeasonButton>(hud);
    bindButtons();
    setIconText();
    listenToFeatures();
    UnLockView::getInstance();
    PatientPopups::getInstance();
    EmergencyPopups::getInstance();
    Ambulance::getInstance().init();
    listening_.push_back(EventDelegate::registerInterface<interfaces::MenuManager>(*this));
}

// --- Finding them

// A group is the button with its caption and its marks; some buttons stand alone.
Node* MenuManager::item(int button) const {
    const ButtonType* const row = GameConfig::Get_UI_BTN_TYPE(button);
    if (!row || !hud_) return nullptr;
    return hud_->find(row->item ? row->item : row->btn_tag);
}

Button* MenuManager::press(int button) const {
    const ButtonType* const row = GameConfig::Get_UI_BTN_TYPE(button);
    return row && hud_ ? dynamic_cast<Button*>(hud_->find(row->btn_tag)) : nullptr;
}

Node* MenuManager::part(int button, std::string_view name) const {
    Node* const group = item(button);
    return group ? group->find(name) : nullptr;
}

Node* MenuManager::GetMenuItemByName(std::string_view name) const {
    const Presented* const row = findPresented(name);
    return row ? item(row->button) : nullptr;
}

bool MenuManager::getBtnVisible(int button) {
    const Node* const found = press(button);
    return found && found->shown();
}

void MenuManager::setBtnVisible(int button, bool visible) {
    setVisible(press(button), visible);
}

void MenuManager::show(int button, bool visible) {
    setVisible(item(button), visible);
}

// --- What they do

void MenuManager::bindButtons() {
    for (const auto& row : openers) {
        if (auto* button = press(row.button)) {
            button->onClick([this, row] { openDialog(row.button, row.dialog); });
        }
    }
    widget<Button>(*hud_, "board").onClick([this] {
        auto& quests = system_quest::getInstance();
        quests.isDone() ? quests.claim() : openDialog(ButtonId::QUEST, DialogId::QUEST_SYSTEM);
    });
    widget<Button>(*hud_, "builders").onClick([] {
        if (!app().isMyCity) return;
        openWindow(DialogId::BUY_WORKER);
    });
    widget<Button>(*hud_, "chat").onClick([this] { openChat(); });
    widget<Button>(*hud_, "sales").onClick([] {
        MessageHandler::getInstance().sendMsg(g_c2c_function_found{NewFunction::offers});
        sendOnce("get_package");
    });
    widget<Button>(*hud_, "more_crystals").onClick([] {
        if (!DialogManager::getInstance().GetDialogVisible()) Sales::getInstance().open(SalesTab::crystals);
    });
}

// While a window is open a tap only closes that.
bool MenuManager::mayOpen(int button) {
    if (auto* pressed = press(button)) removeSparkle(*pressed);
    return !DialogManager::getInstance().GetDialogVisible();
}

void MenuManager::openDialog(int button, int dialog) {
    if (button == ButtonId::HOSPITAL && !app().isMyCity) return;
    if (!mayOpen(button)) return;
    auto& dialogs = DialogManager::getInstance();
    dialogs.SetDialogVisible(dialog, true);
    if (dialog == DialogId::CONSTRUCTION && dialogs.isOpen(dialog)) {
        SoundManager::getInstance().setVolumeSize(false);
    }
}

void MenuManager::openChat() {
    if (!mayOpen(ButtonId::CHAT)) return;
    if (HospitalInfo::getInstance().GetLevel() < chat_from_level) {
        return toast(chat_refused);
    }
    MessageHandler::getInstance().sendMsg(g_c2c_function_found{NewFunction::chat});
    DialogManager::getInstance().SetDialogVisible(DialogId::CHAT_VIEW, true);
}

// --- Which of them are seen

void MenuManager::showAll(HudMoment moment) {
    hospital_level_ = HospitalInfo::getInstance().GetLevel();
    away_ = moment == HudMoment::visit || moment == HudMoment::editor_opened;
    const bool tutorial_over = !interfaces::tutorialRuns();
    for (const ButtonType& row : GameConfig::Get_UI_BTN_TYPE()) {
        const auto shown = buttonShown(row.id, moment, hospital_level_, tutorial_over);
        if (shown) show(row.id, *shown);
    }
    // These know by themselves what they show at home.
    for (const char* part : {"builders", "news", "events"})
        if (hud_) setVisible(hud_->find(part), !away_);
    UnLockView::getInstance().showAll(!away_);
    if (moment == HudMoment::home || moment == HudMoment::editor_closed) {
        // It says whether there is something to repair.
        DeviceMgr::getInstance().statistics();
    }
}

void MenuManager::visibleAll(bool visible) {
    showAll(visible ? HudMoment::editor_closed : HudMoment::editor_opened);
    MenuView::getInstance().hideShowBtn(visible);
}

void MenuManager::listenToFeatures() {
    on<g_c_2_c_show_menus>([this](auto&) {
        if (hospital_level_ == 0) showAll(HudMoment::login);
    });
    on<g_c_2_c_show_memu_when_visit>([this](const g_c_2_c_show_memu_when_visit& event) {
        showAll(event.visible ? HudMoment::home : HudMoment::visit);
    });
    on<g_c_2_c_set_memuLb_when_visit>(
        [this](const g_c_2_c_set_memuLb_when_visit& event) { counters_->setHospitalTopLb(event.visited); });
    on<g_c2c_show_menubtn_byid>([this](const g_c2c_show_menubtn_byid& event) {
        const bool dot = event.only_dot && event.button == ButtonId::PATIENT_RESULT_ICON;
        setVisible(dot ? part(event.button, "new") : item(event.button), event.visible);
    });
    on<g_c_2_c_show_one_key_fixing>([this](const g_c_2_c_show_one_key_fixing& event) {
        show(ButtonId::REPAIR_ALL, event.visible && app().isMyCity);
    });
    listening_.push_back(app().language_changed.listen([this] { setIconText(); }));
    on<g_c2c_show_menuView>([](auto&) { MenuView::getInstance().init(); });
    on<g_c2c_show_left_menu_btn>([this](const g_c2c_show_left_menu_btn& event) {
        MenuView::getInstance().hideShowBtn(event.visible);
        setBtnVisible(ButtonId::CHAT, event.visible);
    });

    // A new level may bring a button.
    listening_.push_back(HospitalInfo::getInstance().GetCallbackToNoticeOtherModule(
        HospitalKey::level, [this](std::int64_t level, int) {
            if (hospital_level_ == 0 || level <= hospital_level_ || !hud_) return;
            hospital_level_ = static_cast<int>(level);
            hud_->once(after_level_up, [this] { presentNewButton(); });
        }));

    // Marks: something waits behind a button.
    on<g_c_2_c_activate_new_menu>(
        [this](const g_c_2_c_activate_new_menu& event) { ActivateNewFunction(event.button); });
    on<g_c_2_c_update_strategy_num>(
        [this](const g_c_2_c_update_strategy_num& event) { updateStrategyNum(event.count); });
    on<g_c2c_show_Phone_ac>([this](auto&) { showPhoneAction(); });
    on<g_c_2_c_showEquipMask>([this](const g_c_2_c_showEquipMask& event) {
        setVisible(part(ButtonId::DOCTOR, "new"), event.visible);
    });
    on<g_c2c_update_unlocked_num>(
        [this](const g_c2c_update_unlocked_num& event) { showNumber(ButtonId::CONSTRUCTION, event.count); });
    on<g_c_2_c_show_package_red>([this](const g_c_2_c_show_package_red& event) {
        setVisible(part(ButtonId::SALES, "new"), event.visible);
    });
}

// --- What is new

void MenuManager::ActivateNewFunction(const std::string& name) {
    const Presented* const row = findPresented(name);
    Button* const button = row ? press(row->button) : nullptr;
    if (!button) return;
    const engine::Size size = button->size();
    presentNewFunction(*hud_->parent(), row->picture, button->toScreen({size.width / 2, size.height / 2}),
                       [this, row] {
                           show(row->button, true);
                           if (auto* there = press(row->button)) addSparkle(*there);
                           // Who has passed several levels at once gets one button after the other.
                           presentNewButton();
                       });
}

void MenuManager::presentNewButton() {
    if (away_) return;
    const int level = HospitalInfo::getInstance().GetLevel();
    show(ButtonId::SALES, buttonShown(ButtonId::SALES, HudMoment::home, level, true).value_or(false));
    for (const char* name : {"PHONE", "DOCTOR"}) {
        const int button = findPresented(name)->button;
        const Node* const group = item(button);
        if (!group || group->visible()) continue;
        if (!buttonShown(button, HudMoment::home, level, true).value_or(false)) continue;
        return MessageHandler::getInstance().sendMsg(g_c_2_c_activate_new_menu{name});
    }
}

void MenuManager::showNumber(int button, int count) {
    Node* const badge = part(button, "new");
    if (!badge) return;
    badge->setVisible(count > 0);
    widget<Label>(*badge, "count").setText(std::to_string(count));
}

void MenuManager::updateStrategyNum(int waiting) {
    showNumber(ButtonId::PHONE, waiting);
}

// The ringing phone takes the button's place.
void MenuManager::showPhoneAction() {
    Button* const phone = press(ButtonId::PHONE);
    if (!phone || !phone->shown()) return;
    // Whoever lets it ring has other things to do: for a while, the next calls are only seen.
    constexpr double silent_for = 180;
    if (!rang_) {
        SoundManager::getInstance().playSound(SOUND_TYPE::PHONE_RING);
        rang_ = engine::scheduler().once(silent_for, [this] { rang_.end(); });
    }
    phone->setVisible(false);
    engine::spriteFrames().load("effect/therescall.plist");
    auto& ringing = item(ButtonId::PHONE)->add<engine::Sprite>("#therescall_0001");
    ringing.setPosition(phone->position());
    ringing.run(repeatForever(animate(engine::framesOf("therescall_%04d", 1.0 / 12, 1, 4))));
    ringing.run(
        sequence(engine::wait(1), engine::call([phone] { phone->setVisible(true); }), engine::removeNode()));
}

void MenuManager::setVisibleIconMsg(bool visible) {
    if (getBtnVisible(ButtonId::CHAT)) setVisible(part(ButtonId::CHAT, "new"), visible);
}

void MenuManager::setQuest(bool shown, std::string_view name, const std::string& progress, bool done) {
    if (!hud_) return;
    auto& board = widget<Button>(*hud_, "board");
    board.setVisible(shown);
    setVisible(part(ButtonId::QUEST, "new"), done && !shown);
    if (!shown) return;
    widget<Label>(board, "name").setText(getShortName(name, quest_name_width, quest_name_width));
    widget<Label>(board, "progress").setText(progress);
    auto& waits = widget<Panel>(board, "reward_waits");
    if (done != waits.visible()) {
        constexpr double beat = 0.4;
        waits.setVisible(done);
        waits.stopActions();
        if (done) waits.run(repeatForever(sequence(engine::scaleTo(beat, 1.08f), engine::scaleTo(beat, 1))));
    }
    board.arrange();
}

void MenuManager::setIconText() {
    if (!hud_) return;
    for (const Presented& row : presented) {
        if (Node* const group = item(row.button)) {
            widget<engine::Sprite>(*group, "caption")
                .setImage("button_text_language/buttontext_" + std::string(row.caption) + "_" +
                          GetSystemLanguage() + ".png");
        }
    }
    hud_->arrange();
}
