/*
 * Builds a scene that shows one widget or window alone with made-up data. makeWidgetSheet() first
 * sets up what the samples rely on, the layers, toasts, windows and server time, and then looks
 * the given name up in the samples table. A known name runs its function on a fresh node in the
 * window layer; an unknown one brings up an index with a button for each entry. Samples share one
 * signature, a function that takes that node, and widgetSheets() hands out their names.
 */
#include "ui/widget_sheet.h"

#include <map>
#include <vector>

#include "app/app.h"
#include "app/controls/booster_dial.h"
#include "app/controls/confirm_boxes.h"
#include "app/controls/feature_reminder.h"
#include "app/controls/progress_timer.h"
#include "app/controls/tips_control.h"
#include "app/controls/top_input_view.h"
#include "app/controls/ui_drag.h"
#include "app/hospital_time.h"
#include "app/map/map_mgr.h"
#include "app/views/chest_show.h"
#include "app/views/reward_animate.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/characters.h"
#include "data/lang.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/advisor/advisor_sheet.h"
#include "ui/all_windows.h"
#include "ui/books/books_sheet.h"
#include "ui/daily/daily_sheet.h"
#include "ui/devices/device_sheet.h"
#include "ui/events/shop_sheet.h"
#include "ui/facilities/facility_sheet.h"
#include "ui/help/ways_to_item.h"
#include "ui/honours/honours_sheet.h"
#include "ui/hud/gift_sheet.h"
#include "ui/hud/hud_sheet.h"
#include "ui/hud/new_function.h"
#include "ui/mail/mail_sheet.h"
#include "ui/patients/patient_sheet.h"
#include "ui/people/people_sheet.h"
#include "ui/progress/progress_sheet.h"
#include "ui/rooms/room_sheet.h"
#include "ui/settings/rate_view.h"
#include "ui/staff/staff_sheet.h"
#include "ui/vehicles/vehicle_sheet.h"
#include "ui/visitors/visitor_sheet.h"
#include "ui/windows/dialog_manager.h"

using namespace engine;

namespace {

// The index, its "sample" buttons and the "card" of the page view all come from this one layout.
constexpr const char* layout = "ui/widget_sheet.layout";

// Makes a string of its own from what getlang() gives, so that the texts can be joined with + and
// put into the boxes' fields.
std::string words(int id) {
    return std::string(getlang(id));
}

// Turns fractions of the stage into a point, so samples keep their places on a stage of any size.
// On a stage of 1000 by 600, at(0.8f, 0.5f) gives 800 and 300.
Point at(float x, float y) {
    const Size screen = stage().size();
    return {screen.width * x, screen.height * y};
}

// Where a marker over a room would stand.
Node& spot(Node& screen, Point place) {
    auto& node = screen.add<Node>();
    node.setPosition(place);
    return node;
}

// --- Times and bars

void countdowns(Node& screen) {
    auto& buff = screen.add<BoosterDial>("item_buff/item_buff_1.png", "item_buff/item_buff_mask.png");
    buff.setPosition(at(0.8f, 0.8f));
    buff.setProgress(35);

    // Each timer gets a node of its own from spot(), which keeps the four apart on the screen.
    ProgressTimer::showRoom(spot(screen, at(0.2f, 0.5f)), "1", 60);
    ProgressTimer::showRescue(spot(screen, at(0.5f, 0.5f)), "2", 300000, 1000);
    // Refers to the rescue timer by its key "2", so it comes after the call that shows that one.
    ProgressTimer::showInfo("2");
    ProgressTimer::showRescue(spot(screen, at(0.8f, 0.5f)), "3", 300001, 4000);
    ProgressTimer::showPatient(spot(screen, at(0.5f, 0.25f)), 300001, 0, 900);
}

// --- Questions

void confirm(Node& screen) {
    NoticeBox::show(screen, fillText(631649, "林小满"), words(603521));
}
void stop(Node& screen) {
    // Two lookups are nested here: text 502041 is fetched first and then filled into the gap of
    // text 600011.
    StopBox::show(screen, fillText(600011, words(502041)), 609143, {});
}
void longText(Node& screen) {
    // Eight paragraphs of two texts each, with a blank line after every one, to see how a box
    // copes with a long text. That is also why this box is wide and its text isn't centred.
    std::string text;
    for (int i = 0; i < 8; ++i) text += words(632850) + " " + words(603101) + "\n\n";
    ConfirmBox::show(screen, {.text = text, .width = 780, .centered = false});
}
void polish(Node& screen) {
    // A choice holds its words, then a field that these samples leave empty, then the colour, then
    // the price. Here the colours are left empty too, and the prices are in money, while buy()
    // below asks for gems.
    ConfirmBox::show(screen, {.text = words(630651),
                              .choices = {{words(603231), {}, {}, {.money = 1000}},
                                          {words(632624), {}, {}, {.money = 30000}}},
                              .help_title = words(632624),
                              .help = words(632625),
                              .width = 540});
}
void buy(Node& screen) {
    ConfirmBox::show(screen, {.title = fillText(609439, words(502041)),
                              .text = words(502131),
                              .picture = "img/bag_rune_451.png",
                              .choices = {{words(603222), {}, ConfirmBox::blue, {.gems = 25}}}});
}
void typeYes(Node& screen) {
    // The choice has a colour but no price, and this is the one sample that sets typed_yes.
    ConfirmBox::show(
        screen,
        {.text = words(603102), .choices = {{words(502602), {}, ConfirmBox::red}}, .typed_yes = true});
}
void card(Node& screen) {
    // There are no choices here and closes is off, so closes_anywhere is the setting left to let
    // the player out of the box.
    ConfirmBox::show(screen, {.title = words(600265),
                              .text = words(502751),
                              .picture = "img/bag_voucher_60001.png",
                              .caption = words(502701),
                              .closes = false,
                              .closes_anywhere = true});
}

// --- Rewards

void reward(Node&) {
    // Both calls are made in a row without waiting, so the second reward is asked for while the
    // first may still be on show. The singleton gets no node from here; the parameter is there
    // because the table wants one signature for all samples.
    RewardAnimate::getInstance().showReward(60005, 1500);
    RewardAnimate::getInstance().showReward(451, 10);
}
void equipment(Node&) {
    ChestShow::getInstance().show({63102}, 1);
}
void bundle(Node&) {
    ChestShow::getInstance().show({451, 452, 453, 460}, 10);
}
void keyBox(Node& screen) {
    // Unlike the two chest samples above, this one starts from a box that is already on the
    // screen. So the box and the mask are both made first and handed over by reference, and both
    // belong to the screen.
    auto& box = screen.add<Sprite>("kit/window.png");
    box.setPosition(at(0.5f, 0.5f));
    auto& mask = screen.add<Node>();
    ChestShow::getInstance().showFromBox(63101, 2, box, "kit/window.png", mask);
}

// --- Help

void help(Node& screen, TipsControl::Help which, Point place) {
    // Shows the explanation at once, without waiting for a tap, and again whenever a touch on the
    // button ends.
    auto& button = screen.add<Sprite>("kit/help.png");
    button.setPosition(place);
    // The button is captured by reference, which holds because the handler belongs to that same
    // button. The kind of help is copied, since the parameter is gone once help() returns.
    button.onTouch([&button, which](const Touch& touch) {
        if (touch.ended()) TipsControl::getInstance().explain(which, button);
        return true;
    });
    TipsControl::getInstance().explain(which, button);
}
void helpOnSkills(Node& screen) {
    // The four help samples differ in the kind of help and in the place of the button, so the
    // explanation can be seen near different edges of the stage.
    help(screen, TipsControl::Help::staff_skills, at(0.2f, 0.8f));
}
void helpOnMood(Node& screen) {
    help(screen, TipsControl::Help::staff_mood, at(0.5f, 0.7f));
}
void helpOnPatients(Node& screen) {
    help(screen, TipsControl::Help::patient_mood, at(0.9f, 0.2f));
}
void helpOnCures(Node& screen) {
    help(screen, TipsControl::Help::chance_of_a_cure, at(0.5f, 0.2f));
}
void marker(Node&) {
    // A fixed point, not a fraction of the stage as at() would give, so it doesn't move with the
    // size of the stage.
    TipsControl::getInstance().showMarker({2000, 1000}, 1);
}
void banner(Node&) {
    FeatureReminder::getInstance().show();
}

void happened(Node&) {
    constexpr int somebody_changed = 603282;
    ToastTips::getInstance().addBanner(getlang(somebody_changed), ToastTips::Banner::blood);
}

void howToGet(Node& screen) {
    WaysToItem::tell(60001, screen);
}
void rating(Node&) {
    RateView::getInstance().show();
}
void newFunction(Node& screen) {
    // The callback is empty, as nothing has to follow the presentation in a sample.
    presentNewFunction(screen, "window_button_manage_n.png", at(0.9f, 0.4f), [] {});
}

// --- Moving things

void cards(Node& screen) {
    auto& strip = screen.add<UIPageView>();
    // As wide as the stage, so the strip reaches from edge to edge when it is centred at 0.5.
    strip.setSize({stage().size().width, 260});
    strip.setPosition(at(0.5f, 0.4f));
    for (int i = 0; i < 9; ++i) strip.addItem(makeFromLayout(layout, "card"));
    strip.arrange();
    // Places count from 0, so a tap on the first of the nine cards says 1 and on the last 9.
    strip.onCard([](Node&, int place) { toast(std::to_string(place + 1)); });
}

// Sets up two slots and a list of twelve cells in one window and registers them all with the same
// UIDrag, the slots with 1 and the cells with 1000.
void drag(Node& screen) {
    Panel& window = loadLayout(screen, "ui/widget_drag.layout");
    window.setPosition(at(0.5f, 0.5f));
    auto& drag = screen.add<UIDrag>();
    for (const char* slot : {"left", "right"}) drag.addDragItem(*window.find(slot), 1);
    auto& list = widget<List>(window, "staff");
    for (int i = 0; i < 12; ++i) {
        // The list takes over the new cell and gives back a reference to it, which is what the
        // drag needs.
        Node& cell = list.addItem(makeFromLayout("ui/widget_drag.layout", "cell"));
        // The portrait is made anew at each call and handed over to the caller. i is copied into
        // the function, which is called long after the loop has ended; the cells run from
        // doctor_3001 for 0 to doctor_3012 for 11.
        drag.addDragItem(cell, 1000).setDragObjFun([i] {
            auto portrait = make<Sprite>("model/image/doctor_" + std::to_string(3001 + i) + ".png");
            // Sets the same room of 64 by 64 for every portrait, whatever the size of its picture.
            portrait->setRoom({64, 64});
            return portrait;
        });
    }
    // Comes after the loop, when all twelve cells are in the list.
    list.arrange();
}

void typing(Node& screen) {
    TopInputView::getInstance().show(screen, words(632850) + " " + words(603101));
}

// A sample can be reached only through its entry here. The map sorts by name, so the index and
// widgetSheets() follow the alphabet and not the order below. Names have to differ, since of two
// equal ones just one would stay. The values are plain function pointers, so a lambda may stand
// here only if it captures nothing, as those for the rooms at work do.
const std::map<std::string, void (*)(Node&)> samples = {
    {"countdowns", countdowns},
    {"confirm", confirm},
    {"stop", stop},
    {"long", longText},
    {"polish", polish},
    {"buy", buy},
    {"type-yes", typeYes},
    {"card", card},
    {"reward", reward},
    {"equipment", equipment},
    {"bundle", bundle},
    {"key-box", keyBox},
    {"help-skills", helpOnSkills},
    {"help-mood", helpOnMood},
    {"help-patients", helpOnPatients},
    {"help-cures", helpOnCures},
    {"banner", banner},
    {"happened", happened},
    {"how-to-get", howToGet},
    {"rating", rating},
    {"new-function", newFunction},
    {"marker", marker},
    {"cards", cards},
    {"drag", drag},
    {"typing", typing},
    {"people", people_sheet::aroundRooms},
    {"people-living", people_sheet::life},
    {"people-at-work", people_sheet::atWork},
    {"people-at-devices", people_sheet::atDevices},
    {"people-with-signs", people_sheet::withSigns},
    {"people-with-effects", people_sheet::withEffects},
    {"people-with-higher-stars", people_sheet::withHigherStars},
    {"hud-1", hud_sheet::atLevel1},
    {"hud-3", hud_sheet::atLevel3},
    {"hud-8", hud_sheet::atLevel8},
    {"hud-30", hud_sheet::atLevel30},
    {"patient", patient_sheet::patient},
    {"patient-with-traits", patient_sheet::patientWithTraits},
    {"patient-cured", patient_sheet::cured},
    {"patient-lost", patient_sheet::lost},
    {"patient-waited", patient_sheet::waited},
    {"patient-dead", patient_sheet::dead},
    {"sign-over-a-head", patient_sheet::signOverAHead},
    {"new-disease", patient_sheet::newDisease},
    {"line", patient_sheet::line},
    {"handbook", patient_sheet::handbook},
    {"disease", patient_sheet::diseaseInHandbook},
    {"quota", patient_sheet::quota},
    {"quota-offers", patient_sheet::moreQuota},
    {"emergencies", patient_sheet::emergencies},
    {"emergency", patient_sheet::emergency},
    {"ambulance", patient_sheet::ambulance},
    {"emergency-over", patient_sheet::emergencyOver},
    {"emergency-lost", patient_sheet::emergencyLost},
    {"staff", staff_sheet::staff},
    {"staff-exchange", staff_sheet::exchange},
    {"staff-member", staff_sheet::member},
    {"staff-study", staff_sheet::study},
    {"staff-studied", staff_sheet::studied},
    {"staff-dormitory", staff_sheet::dormitory},
    {"staff-polish", staff_sheet::polish},
    {"staff-polish-ten", staff_sheet::ten},
    {"staff-own-gear", staff_sheet::ownGear},
    {"staff-officers", staff_sheet::officers},
    {"staff-recruits", staff_sheet::recruits},
    {"staff-rename", staff_sheet::rename},
    {"staff-skill", staff_sheet::skill},
    {"staff-book", staff_sheet::book},
    {"staff-gear", staff_sheet::gear},
    {"books", books_sheet::hospital},
    {"books-diseases", books_sheet::diseases},
    {"books-staff", books_sheet::staff},
    {"books-control", books_sheet::control},
    {"books-empty", books_sheet::empty},
    {"bill", books_sheet::bill},
    {"broke", books_sheet::broke},
    {"shop-christmas", shop_sheet::christmas},
    {"shop-easter", shop_sheet::easter},
    {"shop-easter-good", shop_sheet::easterGood},
    {"shop-easter-staff", shop_sheet::easterStaff},
    {"shop-easter-missing", shop_sheet::easterMissing},
    {"shop-mid-autumn", shop_sheet::midAutumn},
    {"shop-party", shop_sheet::party},
    {"donation-box", facility_sheet::donationBox},
    {"donation-box-upgrade", facility_sheet::boxUpgrade},
    {"donation-box-closed", facility_sheet::closedUpgrade},
    {"donation-box-record", facility_sheet::boxRecord},
    {"donation-box-empty-record", facility_sheet::emptyRecord},
    {"cabinet", facility_sheet::cabinet},
    {"cabinet-share", facility_sheet::distribution},
    {"statue", facility_sheet::statue},
    {"environment-board", facility_sheet::board},
    {"research", progress_sheet::research},
    {"research-next-level", progress_sheet::nextLevel},
    {"research-faster", progress_sheet::fasterTreatment},
    {"research-first-level", progress_sheet::firstLevel},
    {"research-closed-line", progress_sheet::closedLine},
    {"research-line", progress_sheet::line},
    {"quest", progress_sheet::quest},
    {"quest-done", progress_sheet::questDone},
    {"quests-over", progress_sheet::questsOver},
    {"level-up", progress_sheet::levelUp},
    {"goal", progress_sheet::goal},
    {"goal_early", progress_sheet::earlyGoal},
    {"goals", progress_sheet::allGoals},
    {"calendar", daily_sheet::calendar},
    {"calendar-taken", daily_sheet::calendarTaken},
    {"daily-quests", daily_sheet::quests},
    {"daily-quests-done", daily_sheet::questsDone},
    {"daily-quest-reward", daily_sheet::questReward},
    {"wheel", daily_sheet::wheel},
    {"wheel-runs", daily_sheet::wheelRuns},
    {"achievement", honours_sheet::news},
    {"achievements", honours_sheet::book},
    {"achievements-none", honours_sheet::newcomersBook},
    {"avatar", honours_sheet::faces},
    {"mail", mail_sheet::mailbox},
    {"mail-letter", mail_sheet::letter},
    {"mail-words", mail_sheet::wordsAlone},
    {"welcome-back", mail_sheet::welcome},
    {"welcome-back-gear", mail_sheet::welcomeWithGear},
    {"advisor", advisor_sheet::advisor},
    {"advisor-happy", advisor_sheet::happyAdvisor},
    {"phone", advisor_sheet::phone},
    {"phone-room", advisor_sheet::missingRoom},
    {"phone-research", advisor_sheet::missingResearch},
    {"phone-raise", advisor_sheet::raise},
    {"phone-emergency", advisor_sheet::emergency},
    {"phone-likes", advisor_sheet::likes},
    {"phone-thanks", advisor_sheet::thanks},
    {"phone-patient", advisor_sheet::patientWithTraits},
    {"reports", advisor_sheet::reports},
    {"devices", showDevices},
    {"parking", vehicle_sheet::parking},
    {"parking-duty", vehicle_sheet::duty},
    {"garage", vehicle_sheet::garage},
    {"garage-empty", vehicle_sheet::emptyGarage},
    {"car-dealer", vehicle_sheet::dealer},
    {"car-log", vehicle_sheet::log},
    {"rooms", room_sheet::atRest},
    {"rooms-at-work", [](Node& screen) { room_sheet::atWork(screen, 1); }},
    {"rooms-at-work-5", [](Node& screen) { room_sheet::atWork(screen, 5); }},
    {"rooms-at-work-10", [](Node& screen) { room_sheet::atWork(screen, 10); }},
    {"rooms-at-work-20", [](Node& screen) { room_sheet::atWork(screen, 20); }},
    {"rooms-by-level", room_sheet::byLevel},
    {"rooms-in-wallpapers", room_sheet::inWallpapers},
    {"rooms-in-every-state", room_sheet::inEveryState},
    {"rooms-with-buttons", room_sheet::withButtons},
    {"wallpapers", room_sheet::wallpaperPicker},
    {"inspection", visitor_sheet::inspection},
    {"inspection-bad", visitor_sheet::badInspection},
    {"caught-thief", visitor_sheet::caughtThief},
    {"gift-piles", gift_sheet::piles},
    {"gift-new-box", gift_sheet::newBox},
    {"gift-box", gift_sheet::box},
    {"gift-box-opened", gift_sheet::openedBox},
    {"gift-red-packet", gift_sheet::redPacket},
    {"gift-red-packet-opened", gift_sheet::openedRedPacket},
};

// Fills the index with a button for each sample. The index stays when a sample is opened, and
// samples opened one after another all land on the same screen node.
void addIndex(Node& screen) {
    Panel& index = loadLayout(screen, layout);
    auto& buttons = widget<Panel>(index, "buttons");
    for (const auto& [name, show] : samples) {
        auto made = makeFromLayout(layout, "sample");
        // The cast isn't checked, so "sample" in the layout has to be a button.
        auto& button = static_cast<Button&>(*made);
        button.setText(name);
        // The function pointer is copied, while the screen is held by reference: the buttons stand
        // on that node and so don't outlive it.
        button.onClick([&screen, show] { show(screen); });
        // Ownership passes to the panel here, and made is empty afterwards. The reference to the
        // button stays good, because the node itself doesn't move.
        buttons.adopt(std::move(made));
    }
    // The index is arranged once all the buttons are in, and placed after that.
    index.arrange();
    index.setPosition(at(0.5f, 0.5f));
}

}  // namespace

// Returns the scene without putting it on the stage, which is left to the caller. That is why a
// named sample waits for the next turn, while the index is built at once.
NodePtr makeWidgetSheet(const std::string& widget) {
    auto scene = make<Node>();
    // Set before anything else is started, so whatever asks for the current scene from here on
    // finds this one.
    app().cur_scene = *scene;
    auto& layers = UILayers::getInstance();
    layers.initMapLayer(*scene, MapMgr::getInstance().begin());
    layers.initLayer(*scene);
    // The tips layer is dereferenced untested, so this has to come after initLayer().
    ToastTips::getInstance().begin(*layers.getLayer(tips_layer));
    // With all the makers registered, samples that open a window by its number find their screen.
    DialogManager::getInstance().begin(allWindows());
    // The local clock stands in for the server's, so times can be counted without a connection.
    // The cast cuts off fractions of a second.
    HospitalTime::getInstance().setServerTime(static_cast<std::int64_t>(engine::clock().date()));

    // What asks stands on a layer, as a window does.
    auto& screen = layers.getLayer(window_layer)->add<Node>();
    // With the anchor in the corner, positions on this node count from there, as the points from
    // at() do.
    screen.setAnchor({0, 0});
    const auto sample = samples.find(widget);
    if (sample == samples.end()) {
        addIndex(screen);
    } else {
        // Once everything is on the stage.
        screen.once(0, [&screen, show = sample->second] { show(screen); });
    }
    return scene;
}

// Gives copies of the names in alphabetical order, each of which makeWidgetSheet() accepts.
std::vector<std::string> widgetSheets() {
    std::vector<std::string> names;
    for (const auto& [name, show] : samples) names.push_back(name);
    return names;
}
