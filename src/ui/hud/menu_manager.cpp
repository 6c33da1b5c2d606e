/*
 * Builds the buttons around the map and decides which are seen, what a tap on them does and which
 * carry a mark. initAllItems comes first: it loads the layout into hud_, through which the lookups
 * find their nodes, then binds the taps and subscribes to the features. showAll applies the rules
 * of buttonShown whenever the player logs in, comes home, visits or edits, and keeps
 * hospital_level_ and away_ for the listeners. New buttons go through Attention, which is handed
 * present or presentNewButton; land then makes the button visible.
 */
#include "ui/hud/menu_manager.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/advisor/phone_calls.h"
#include "app/advisor/report_mark.h"
#include "app/app.h"
#include "app/config/button_id.h"
#include "app/config/dialog_id.h"
#include "app/config/game_config.h"
#include "app/config/layers.h"
#include "app/controls/tips_control.h"
#include "app/device.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/language.h"
#include "app/life/on_show.h"
#include "app/map/plot_locks.h"
#include "app/offers/sales.h"
#include "app/progress/better_rooms.h"
#include "app/progress/main_quests.h"
#include "app/rooms/new_room_types.h"
#include "app/sound/sound_manager.h"
#include "app/staff/gear_bag.h"
#include "app/staff/staff_roster.h"
#include "app/views/attention.h"
#include "app/views/claimed.h"
#include "app/views/free_place.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/chat_rules.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/tap.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "net/interfaces/tutorial.h"
#include "ui/hud/gift_piles.h"
#include "ui/hud/hud_counters.h"
#include "ui/hud/left_alone.h"
#include "ui/hud/new_function.h"
#include "ui/hud/new_function_bubbles.h"
#include "ui/hud/reception.h"
#include "ui/hud/season_button.h"
#include "ui/hud/way_home.h"
#include "ui/menu/menu_view.h"
#include "ui/patients/ambulance.h"
#include "ui/patients/emergency_popups.h"
#include "ui/patients/patient_cards.h"
#include "ui/rooms/build_menu.h"
#include "ui/windows/dialog_manager.h"

using engine::Button;
using engine::Label;
using engine::Node;
using engine::Panel;
using engine::widget;

namespace {

constexpr int claim = 502611;
// The widest the quest's progress may be: the whole line, or what is left while the reward sign
// stands beside it.
constexpr float progress_width = 166, progress_beside_claim = 96;
// Buttons that open a window.
constexpr struct {
    int button, dialog;
} openers[] = {
    {ButtonId::staff, DialogId::staff},
    {ButtonId::phone, DialogId::phone},
    {ButtonId::hospital, DialogId::hospital_books},
    {ButtonId::coins, DialogId::coins_for_gems},
    {ButtonId::recruit, DialogId::recruit},
    {ButtonId::build, DialogId::build_menu},
    {ButtonId::repair_all, DialogId::repair_all},
    {ButtonId::quest, DialogId::main_quest},
    {ButtonId::patient_log, DialogId::patient_log},
};

// Buttons that are presented once they are there, with the picture that flies and the word below them.
constexpr MenuManager::Presented presented[] = {
    {"DOCTOR", ButtonId::staff, "window_button_manage_n.png", "staff"},
    {"RECRUIT", ButtonId::recruit, "window_button_recruit_n.png", "recruit"},
    {"CONSTRUCTION", ButtonId::build, "window_button_build_n.png", "build"},
    {"PHONE", ButtonId::phone, "window_button_iphone_n.png", "call"},
    {"QUEST", ButtonId::quest, "mainquest_bigbutton_n.png", "quest"},
};

// The result points into the constant table, so it may be kept in presented_ or in a lambda for
// any length of time. Unknown names give null.
const MenuManager::Presented* findPresented(std::string_view name) {
    const auto found =
        std::find_if(std::begin(presented), std::end(presented), [&](auto& row) { return row.name == name; });
    return found == std::end(presented) ? nullptr : found;
}

void setVisible(Node* node, bool visible) {
    if (node) node->setVisible(visible);
}

// What stands beside a button and belongs to it presses it as well.
void makePress(Node& sign, Button& button) {
    // A touch on the sign is moved to the middle of the button, so that the button's own hit test
    // accepts it; for a button of 80 by 60 that is (40, 30). A finger that has slid off the sign
    // keeps its real position. Both nodes are held by reference and must be alive whenever the
    // sign is touched.
    sign.onTouch([&sign, &button](engine::Touch touch) {
        const engine::Size size = button.size();
        if (sign.hit(sign.toLocal(touch.position)))
            touch.position = button.toScreen({size.width / 2, size.height / 2});
        return button.touched(touch);
    });
}

}  // namespace

MenuManager::MenuManager() = default;
// Destroying a std::unique_ptr needs the complete type behind it, and the headers of the HUD's
// parts are included here.
MenuManager::~MenuManager() = default;

void MenuManager::initAllItems() {
    Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    Panel& hud = loadLayout(*layer, "ui/ui/hud.layout", below_windows::buttons);
    // Set before anything is bound, because item and press return null without it and bindButtons
    // uses several of their results unchecked.
    hud_ = hud;
    for (const char* side : {"left_notch", "right_notch"})
        widget<Panel>(hud, side).setSize({notchWidth(), 0});
    // The notches have just been given their width, and the rest of the layout has to make room
    // for them.
    hud.arrange();
    counters_ = std::make_unique<HudCounters>(hud);
    gifts_ = std::make_unique<GiftPiles>(hud);
    reception_ = std::make_unique<Reception>(hud);
    season_ = std::make_unique<SeasonButton>(hud);
    way_home_ = std::make_unique<WayHome>(hud);
    left_alone_ = std::make_unique<LeftAlone>();
    bindButtons();
    setIconText();
    constexpr double look_every = 0.1;
    hud.every(look_every, [] { PlotLocks::getInstance().stayClearOf(takenOverMap()); });
    // Subscribed only now that buttons, counters and captions are in place, since the listeners
    // reach for them.
    listenToFeatures();
    NewFunctionBubbles::getInstance();
    PatientPopups::getInstance();
    EmergencyPopups::getInstance();
    Ambulance::getInstance().begin();
    listening_.push_back(Services::registerInterface<interfaces::MenuManager>(*this));
}

// --- Finding them

// A group is the button with its caption and its marks; some buttons stand alone.
Node* MenuManager::item(int button) const {
    const ButtonType* const row = GameConfig::buttonRows(button);
    if (!row || !hud_) return nullptr;
    // Rows without a group fall back to the button itself, so callers can treat both alike.
    return hud_->find(row->item ? row->item : row->btn_tag);
}

Button* MenuManager::press(int button) const {
    const ButtonType* const row = GameConfig::buttonRows(button);
    // Null for an unknown id, before the layout is loaded, and also if the node found under the
    // tag isn't a Button.
    return row && hud_ ? dynamic_cast<Button*>(hud_->find(row->btn_tag)) : nullptr;
}

Node* MenuManager::part(int button, std::string_view name) const {
    Node* const group = item(button);
    return group ? group->find(name) : nullptr;
}

Node* MenuManager::getMenuItemByName(std::string_view name) const {
    const Presented* const row = findPresented(name);
    return row ? item(row->button) : nullptr;
}

bool MenuManager::getBtnVisible(int button) {
    const Node* const found = press(button);
    return found && found->shown();
}

void MenuManager::setBtnVisible(int button, bool visible) {
    // Switches the button alone: its caption and marks stay, and nothing is arranged anew. Use
    // show for the whole group.
    setVisible(press(button), visible);
}

void MenuManager::show(int button, bool visible) {
    Node* const node = item(button);
    // Leaving early when nothing changes spares the arranging, which matters as showAll comes
    // through here for each button. A node that was found also proves that hud_ is there.
    if (!node || node->visible() == visible) return;
    node->setVisible(visible);
    // Others stand below it.
    hud_->arrange();
}

// --- What they do

void MenuManager::bindButtons() {
    for (const auto& row : openers) {
        // A button that the layout doesn't have is passed over.
        if (auto* button = press(row.button)) {
            button->onClick([this, row] { openDialog(row.button, row.dialog); });
        }
    }
    for (const auto& row : presented) {
        // The touch handler goes on the whole group, so the caption and marks around the button
        // press it too.
        if (Button* const button = press(row.button)) makePress(*item(row.button), *button);
    }
    auto& prestige = widget<Panel>(*hud_, "prestige_plate");
    engine::onTap(prestige, prestige, [this, &prestige] {
        // The order matters: during a visit the tap does nothing at all, whereas mayOpen would
        // already close an open window.
        if (app().isMyCity && mayOpen(ButtonId::hospital))
            TipsControl::getInstance().explain(TipsControl::Help::hospital_score, prestige);
    });
    // Pairs of a button and the sign that hangs over its edge. They are looked up by widget, so
    // each name must exist in the layout.
    constexpr std::pair<const char*, const char*> hanging_over[] = {{"bell", "badge"},
                                                                    {"boxes", "badge"},
                                                                    {"packets", "badge"},
                                                                    {"season", "new"},
                                                                    {"board", "reward_waits"}};
    for (const auto& [name, sign] : hanging_over) {
        auto& button = widget<Button>(*hud_, name);
        makePress(widget<Node>(button, sign), button);
    }
    auto& more_crystals = widget<Button>(*hud_, "more_crystals");
    makePress(*item(ButtonId::coins), *press(ButtonId::coins));
    // The group of the crystals passes its touches to the separate plus button, whose click is set
    // further down.
    makePress(*item(ButtonId::crystals), more_crystals);
    auto& board = widget<Button>(*hud_, "board");
    board.onClick([this, &board] {
        auto& quests = MainQuests::getInstance();
        // An unfinished quest opens its window. Only a finished one goes on to be claimed, and
        // that without any window.
        if (!quests.isDone()) return openDialog(ButtonId::quest, DialogId::main_quest);
        // Until one hears how the quests stand.
        Heralds::getInstance().show(Herald::reward, widget<Panel>(board, "reward_waits"), false);
        stampClaimed(board);
        // Claimed last, so that if this leads to setQuest, what that shows isn't hidden again by
        // the lines above.
        quests.claim();
    });
    widget<Button>(*hud_, "builders").onClick([] {
        if (!app().isMyCity) return;
        openWindow(DialogId::buy_builder);
    });
    widget<Button>(*hud_, "chat").onClick([this] { openChat(); });
    widget<Button>(*hud_, "sales").onClick([] { sendOnce("get_package"); });
    more_crystals.onClick([] {
        // Like mayOpen, the first tap only closes an open window; the shop opens when there was
        // none.
        if (!DialogManager::getInstance().closeOpenWindow()) Sales::getInstance().open(SalesTab::crystals);
    });
}

// While a window is open a tap only closes that.
bool MenuManager::mayOpen(int button) {
    // The sparkle goes with the first tap, even if that tap merely closes a window. As this call
    // has such effects, it belongs once into each tap and not into a mere question.
    if (auto* pressed = press(button)) removeSparkle(*pressed);
    return !DialogManager::getInstance().closeOpenWindow();
}

void MenuManager::openDialog(int button, int dialog) {
    // Asked before mayOpen, so that during a visit this button leaves an open window alone.
    if (button == ButtonId::hospital && !app().isMyCity) return;
    if (!mayOpen(button)) return;
    DialogManager::getInstance().showWindow(dialog, true);
}

void MenuManager::openChat() {
    if (mayOpen(ButtonId::chat)) DialogManager::getInstance().showWindow(DialogId::chat, true);
}

// --- Which of them are seen

void MenuManager::showAll(HudMoment moment) {
    // From now on the level isn't 0 any more, which tells the listeners that the buttons have been
    // sorted once.
    hospital_level_ = HospitalInfo::getInstance().getLevel();
    away_ = moment == HudMoment::visit || moment == HudMoment::editor_opened;
    const bool tutorial_over = !interfaces::tutorialRuns();
    for (const ButtonType& row : GameConfig::buttonRows()) {
        // No answer means that the button stays as it is. The phone and the repair button are such
        // cases at home, and are settled below by showCalls and the device statistics.
        const auto shown = buttonShown(row.id, moment, hospital_level_, tutorial_over);
        if (shown) show(row.id, *shown);
    }
    // These know by themselves what they show at home.
    for (const char* part : {"builders", "news", "events"})
        if (hud_) setVisible(hud_->find(part), !away_);
    // A row that was arranged while they were hidden has no place for them.
    if (hud_) hud_->arrange();
    showCalls();
    if (moment == HudMoment::home || moment == HudMoment::editor_closed) {
        // It says whether there is something to repair.
        DeviceMgr::getInstance().statistics();
    }
}

void MenuManager::visibleAll(bool visible) {
    // Hiding everything counts as opening the editor, showing it again as closing it; away_
    // changes accordingly.
    showAll(visible ? HudMoment::editor_closed : HudMoment::editor_opened);
    MenuView::getInstance().hideShowBtn(visible);
}

void MenuManager::showLeftButtons(bool visible) {
    // During a visit a wish to show them is turned into hiding them.
    visible = visible && app().isMyCity;
    MenuView::getInstance().hideShowBtn(visible);
    setBtnVisible(ButtonId::chat, visible);
}

void MenuManager::listenToFeatures() {
    on<ShowButtons>([this](auto&) {
        // Only the first request sorts the buttons for the login. Later ones would undo nothing
        // but could bring back what a visit has hidden.
        if (hospital_level_ == 0) showAll(HudMoment::login);
    });
    listening_.push_back(app().hospital_changed.listen(
        [this] { showAll(app().isMyCity ? HudMoment::home : HudMoment::visit); }));
    on<ShowButton>([this](const ShowButton& event) { show(event.button, event.visible); });
    listening_.push_back(ReportMark::getInstance().changed.listen(
        [this] { showNumber(Herald::reports, ButtonId::patient_log, ReportMark::getInstance().news()); }));
    listening_.push_back(DeviceMgr::getInstance().changed.listen([this] {
        // A single worn device isn't enough: the button comes with the second one, and never while
        // away_ is set.
        show(ButtonId::repair_all, !away_ && DeviceMgr::getInstance().wornDevices().size() >= 2);
    }));
    listening_.push_back(app().language_changed.listen([this] { setIconText(); }));

    listening_.push_back(Attention::getInstance().told.listen([this](News what) {
        // The flight's own end calls land as well; whichever comes first does the work.
        if (what == News::button) land();
    }));
    // A new level may bring a button.
    listening_.push_back(
        HospitalInfo::getInstance().listen(HospitalKey::level, [this](std::int64_t level, int) {
            // Before the first sorting, 0 is no level to compare with. Equal or lower levels bring
            // nothing new either.
            if (hospital_level_ == 0 || level <= hospital_level_ || !hud_) return;
            hospital_level_ = static_cast<int>(level);
            tellOfNewButton();
        }));

    // Marks: something waits behind a button.
    auto& phone = PhoneCalls::getInstance();
    listening_.push_back(phone.changed.listen([this] { showCalls(); }));
    listening_.push_back(phone.rings.listen([this] { showPhoneAction(); }));
    // Whether somebody can be improved depends on the bag, the staff, the books and what is on
    // show, so all of these lead to the same check.
    const auto mark_staff = [this] { markStaff(); };
    listening_.push_back(GearBag::getInstance().changed.listen(mark_staff));
    listening_.push_back(
        StaffRoster::getInstance().hired.listen([mark_staff](const auto&) { mark_staff(); }));
    // Who takes something off is told after the bag.
    listening_.push_back(
        StaffRoster::getInstance().changed.listen([mark_staff](const auto&) { mark_staff(); }));
    listening_.push_back(OnShow::getInstance().opened.listen(mark_staff));
    for (int grade = 0; grade <= last_book - first_book; ++grade) {
        // Counts up from the first key, so the keys of the book grades must follow each other
        // without gaps: grade 2 is experience_books_1 + 2.
        const auto books =
            static_cast<HospitalKey>(static_cast<int>(HospitalKey::experience_books_1) + grade);
        listening_.push_back(HospitalInfo::getInstance().listen(books, [this](auto...) { markStaff(); }));
    }
    listening_.push_back(NewRoomTypes::getInstance().changed.listen(
        [this] { showNumber(Herald::new_room, ButtonId::build, NewRoomTypes::getInstance().count()); }));
    listening_.push_back(Sales::getInstance().marked.listen(
        [this](bool has_news) { mark(Herald::offers, ButtonId::offers, has_news); }));
}

void MenuManager::markStaff() {
    // During a visit the mark isn't judged at all and keeps its last state.
    if (!app().isMyCity) return;
    // The books are asked first; the staff are gone through only if those don't suffice, and only
    // up to the first member who can put something on.
    const bool any = hasBooksForAStar() ||
                     std::ranges::any_of(StaffRoster::getInstance().getMembers(), [](const auto& one) {
                         return GearBag::getInstance().isMemberCanEquip(one.second);
                     });
    mark(Herald::staff, ButtonId::staff, any);
}

// --- What is new

void MenuManager::activateNewFunction(const std::string& name) {
    // The row is looked up now, so the name needn't outlive this call. An unknown name leaves a
    // null row, for which present shows nothing.
    Attention::getInstance().tell(News::button, [this, row = findPresented(name)] { return present(row); });
}

Node* MenuManager::present(const Presented* row) {
    Button* const button = row ? press(row->button) : nullptr;
    if (!button) return nullptr;
    const engine::Size size = button->size();
    // Noted before the flight begins, because land takes from here which button has arrived.
    presented_ = row;
    return &presentNewFunction(*hud_->parent(), row->picture,
                               button->toScreen({size.width / 2, size.height / 2}), [this] { land(); });
}

// Also when the player has turned to something else before it was there.
void MenuManager::land() {
    // Taking the row out makes a second call harmless: when both the flight's end and the news
    // about it arrive, the later one finds null and leaves.
    const Presented* const row = std::exchange(presented_, nullptr);
    // Whoever is away by now gets no button here; showAll decides about it on the way home.
    if (!row || away_) return;
    show(row->button, true);
    if (auto* there = press(row->button))
        Heralds::getInstance().show(Herald::new_button, addSparkle(*there), true);
    // Who has passed several levels at once gets one button after the other.
    tellOfNewButton();
}

void MenuManager::tellOfNewButton() {
    // Level and buttons are read when the lambda runs, not when the news is handed over, so
    // several levels gained meanwhile count together.
    Attention::getInstance().tell(News::button, [this] { return presentNewButton(); });
}

Node* MenuManager::presentNewButton() {
    if (!hud_ || away_) return nullptr;
    const int level = HospitalInfo::getInstance().getLevel();
    const auto opens = [level](int button) {
        // Asked as if at home with the tutorial over, so only the level decides. No answer counts
        // as no.
        return buttonShown(button, HudMoment::home, level, true).value_or(false);
    };
    // Offers and chat simply appear, without a flight.
    for (const int button : {ButtonId::offers, ButtonId::chat}) show(button, opens(button));
    const Presented* const staff = findPresented("DOCTOR");
    const Node* const group = item(staff->button);
    // Null once the staff button is visible or while the level is below its limit. This also ends
    // the chain in which land calls tellOfNewButton again.
    return group && !group->visible() && opens(staff->button) ? present(staff) : nullptr;
}

void MenuManager::mark(Herald what, int button, bool asks) {
    // Buttons without a sign called "new" are silently passed over.
    if (Node* const sign = part(button, "new")) Heralds::getInstance().show(what, *sign, asks);
}

void MenuManager::showNumber(Herald what, int button, int count) {
    mark(what, button, count > 0);
    if (Node* const badge = part(button, "new"))
        widget<Label>(*badge, "count").setText(std::to_string(count));
}

// The phone is there while somebody calls.
void MenuManager::showCalls() {
    const auto calls = static_cast<int>(PhoneCalls::getInstance().events().size());
    // With no calls left the phone disappears, which is also how it goes away for a visit.
    show(ButtonId::phone, !away_ && calls > 0);
    showNumber(Herald::call, ButtonId::phone, calls);
}

// The ringing phone takes the button's place, and is answered with a tap as well.
void MenuManager::showPhoneAction() {
    Button* const phone = press(ButtonId::phone);
    constexpr std::string_view call = "ringing";
    // The name given to the animation below serves as the sign that it is still running, so a
    // further call in the same second doesn't add another.
    if (!phone || !phone->shown() || part(ButtonId::phone, call)) return;
    // Whoever lets it ring has other things to do: for a while, the next calls are only seen.
    constexpr double silent_for = 180;
    if (!rang_) {
        SoundManager::getInstance().playSound(SoundId::phone);
        // The sound rests for 180 seconds, the picture doesn't: after a ring at 0, a call at 100
        // is only seen, and one at 200 is heard again. Ending rang_ is what allows the next sound.
        rang_ = engine::scheduler().once(silent_for, [this] { rang_.end(); });
    }
    phone->setOpacityPassedOn(true);
    // Made transparent and not invisible, so that the visible flag, which show compares, stays
    // untouched.
    phone->setOpacity(0);
    auto& ringing = addLoop(*item(ButtonId::phone), "effect/therescall", 1.0 / 12);
    ringing.setName(std::string(call));
    ringing.setPosition(phone->position());
    // The phone gets its opacity back before the node removes itself, since the sequence ends
    // along with the node that runs it.
    ringing.run(
        sequence(engine::wait(1), engine::call([phone] { phone->setOpacity(255); }), engine::removeNode()));
}

void MenuManager::setVisibleIconMsg(bool visible) {
    mark(Herald::chat, ButtonId::chat, visible);
}

void MenuManager::setQuest(bool shown, std::string_view name, const std::string& progress, bool done) {
    if (!hud_) return;
    auto& board = widget<Button>(*hud_, "board");
    board.setVisible(shown);
    // A finished quest is marked in one place only: on the button while the board is hidden,
    // otherwise on the board.
    mark(Herald::reward, ButtonId::quest, done && !shown);
    widget<Label>(board, "name").setText(name);
    auto& counted = widget<Label>(board, "progress");
    counted.setText(progress);
    // Finished, the text has 96 instead of 166, as the claim sign needs the rest.
    counted.setWidestLine(done ? progress_beside_claim : progress_width);
    auto& waits = widget<Panel>(board, "reward_waits");
    widget<Label>(waits, "claim_words").setText(getlang(claim));
    constexpr double beat = 0.4;
    constexpr int beating = 1;
    // Tested before the sign is shown below: one that is already visible is beating and isn't
    // started anew. A beat takes 0.4 + 0.4 = 0.8 seconds.
    if (!waits.visible())
        waits.run(repeatForever(sequence(engine::scaleTo(beat, 1.08f), engine::scaleTo(beat, 1))), beating);
    Heralds::getInstance().show(Herald::reward, waits, done && shown);
    board.arrange();
}

void MenuManager::setIconText() {
    if (!hud_) return;
    // The captions are pictures, one for each word and language; with the language "en" the staff
    // button gets buttontext_staff_en.png. Their sizes may differ, hence the arranging at the end.
    for (const auto& row : presented) {
        if (Node* const group = item(row.button)) {
            widget<engine::Sprite>(*group, "caption")
                .setImage("button_text_language/buttontext_" + std::string(row.caption) + "_" +
                          getSystemLanguage() + ".png");
        }
    }
    hud_->arrange();
}
