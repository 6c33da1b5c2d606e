#include "ui/hud/new_function_bubbles.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/contests/tournament_mgr.h"
#include "app/events/bonus_days.h"
#include "app/hospital_info.h"
#include "app/map/entry_building.h"
#include "app/map/map_mgr.h"
#include "app/offers/sales.h"
#include "app/progress/level_up.h"
#include "app/progress/main_quests.h"
#include "app/progress/research.h"
#include "app/records/opening.h"
#include "app/unions/union_mgr.h"
#include "app/views/attention.h"
#include "app/views/free_place.h"
#include "app/views/heralds.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/quests.h"
#include "engine/action.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/tap.h"
#include "net/client_events.h"
#include "net/events.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/news_plate.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int above_all_of_the_map = 100000000;
// Of a bubble on the map, so far from its side.
constexpr float tail = 31;
// In seconds: how much time there is for what the last one has shown, or for the player to notice it.
constexpr double gives_way_within = 0.1, after_one = 40, stays = 120;
// It lies over the hospital, so it goes when it has been read.
constexpr double read_within = 12;
// So long a tap was meant for what lies below a new bubble.
constexpr double until_seen = 0.5;

// It would lie over the bell, and over what was left for the player.
bool isFreeBesideChat() {
    constexpr const char* beside_chat[] = {"bell", "boxes", "packets"};
    const engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    return layer && std::ranges::none_of(beside_chat, [&](const char* name) {
               const engine::Node* const button = layer->find(name);
               return button && button->shown();
           });
}
bool eventRuns() {
    return !BonusDays::getInstance().running().empty();
}
bool unionRaces() {
    const UnionRecord& own = UnionMgr::getInstance().getUnionInfo();
    return own.exists() && own.race.runs;
}
// Nobody is sent there while one runs, or before one could begin.
bool mayResearch() {
    const auto& research = Research::getInstance();
    return !research.getLevel() &&
           std::ranges::count(research.lines(), Research::Line::State::open, &Research::Line::state) > 0;
}
bool hasTicket() {
    return HospitalInfo::getInstance().held(HospitalKey::ad_tickets) > 0;
}
bool tournamentRuns() {
    return TournamentMgr::getInstance().getIsMatchBegin();
}

struct Bubble {
    // By its number the player's device remembers it. A new one takes the next, NewFunction{20}: it needs a
    // name only where others ask for it.
    NewFunction function;
    // When it is of use; 0 for when it opens.
    int level;
    // A sentence of three short lines: 20 Chinese characters, 60 letters.
    int title, content;
    // On the map, or beside which button.
    engine::Point place;
    const char* button = nullptr;
    // Where the player finds it, if that is no building's own window.
    int window = 0;
    // Whether the function can be used today, and its bubble has a place.
    bool (*is_ready)() = nullptr;
};
// In the order in which the game speaks of them.
constexpr Bubble bubbles[] = {
    {NewFunction::research, 3, 606250, 606251, {2262, 866}, nullptr, 0, mayResearch},
    {NewFunction::chat, 0, 681100, 681101, {}, "chat", DialogId::chat, isFreeBesideChat},
    {NewFunction::daily_quests, 0, 606244, 606245, {963, 626}},
    {NewFunction::lucky_wheel, 0, 606254, 606255, {1232, 1161}},
    {NewFunction::calendar, 0, 601549, 681102, {1407, 1046}, nullptr, DialogId::notices, eventRuns},
    {NewFunction::donation_box, 5, 606246, 606247, {2126, 667}},
    {NewFunction::ticket_shop, 0, 632207, 630791, {1380, 350}, nullptr, DialogId::film_shop, hasTicket},
    {NewFunction::goals, 0, 606242, 606243, {855, 690}},
    {NewFunction::experience_cabinet, 6, 606248, 606249, {2568, 790}},
    {NewFunction::friends, 0, 609004, 681104, {}, "tab", DialogId::friends},
    {NewFunction::emergencies, 0, 606240, 606241, {624, 701}, nullptr, DialogId::emergency},
    {NewFunction::stages, 0, 606252, 606253, {1328, 1324}},
    {NewFunction::offers, 0, 681105, 681106, {}, "sales", DialogId::offers},
    {NewFunction::officers, 10, 631293, 631294, {2760, 648}},
    {NewFunction::season_pass, 0, 681103, 631827, {1200, 184}},
    {NewFunction::unions, 0, 609440, 609461, {512, 407}},
    {NewFunction::union_race, 0, 609372, 609462, {890, 285}, nullptr, 0, unionRaces},
    {NewFunction::tournament, 0, 609820, 679833, {208, 632}, nullptr, 0, tournamentRuns},
    {NewFunction::experience_exchange, 0, 630468, 630469, {2543, 920}},
};
static_assert(std::ranges::all_of(bubbles,
                                  [](const Bubble& one) {
                                      return std::ranges::count(bubbles, one.function, &Bubble::function) ==
                                             1;
                                  }),
              "each has a number of its own");

int levelOf(const Bubble& bubble) {
    return bubble.level ? bubble.level : levelOf(bubble.function);
}
// Null for one that only newer content knows.
const Bubble* bubbleOf(NewFunction function) {
    const auto found = std::ranges::find(bubbles, function, &Bubble::function);
    return found == std::end(bubbles) ? nullptr : found;
}
// Whoever has started over has a long way there again.
bool isReady(const Bubble& bubble) {
    return HospitalInfo::getInstance().getLevel() >= levelOf(bubble) &&
           (!bubble.is_ready || bubble.is_ready());
}

// The nurse has just said why, and one tap leads there.
bool isAskedFor(NewFunction function) {
    constexpr std::pair<NewFunction, QuestGoal> asked_for[] = {
        {NewFunction::research, QuestGoal::reach_research},
        {NewFunction::lucky_wheel, QuestGoal::spin_wheel},
        {NewFunction::daily_quests, QuestGoal::finish_daily_quest},
        {NewFunction::donation_box, QuestGoal::empty_box}};
    const auto* const quest = MainQuests::getInstance().quest();
    return quest && quest->isExplained() &&
           std::ranges::count(asked_for, std::pair(function, QuestGoal{quest->tp}));
}

// They stand open long before their turn: whoever uses them by then knows them.
constexpr std::array open_before = {NewFunction::research, NewFunction::ticket_shop, NewFunction::offers};
std::string keyOfUse(NewFunction function) {
    return app().player_id + "_uses_function_" + std::to_string(static_cast<int>(function));
}

EntryBuilding* buildingOf(NewFunction function) {
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map) return nullptr;
    for (engine::Node* const node : map->children()) {
        auto* const building = dynamic_cast<EntryBuilding*>(node);
        if (building && building->type().function == function) return building;
    }
    return nullptr;
}

// What the player finds in a window, whichever way they have come.
NewFunction functionIn(int window) {
    const auto bubble = std::ranges::find(bubbles, window, &Bubble::window);
    if (bubble != std::end(bubbles)) return bubble->function;
    const auto type = std::ranges::find(entryTypes(), window, &EntryType::dialog);
    return type == entryTypes().end() ? NewFunction::none : type->function;
}

// Half a sentence at the edge, or under a button, says nothing.
bool isWhole(const Panel& bubble) {
    const engine::Point from = bubble.toScreen({}),
                        to = bubble.toScreen({bubble.size().width, bubble.size().height});
    return freePlace(from, {to.x - from.x, to.y - from.y}, roomOverMap(), takenOverMap()) == from;
}

engine::Node* buttonOf(const char* name) {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    engine::Node* const button = layer ? layer->find(name) : nullptr;
    return button && button->shown() ? button : nullptr;
}

// With room for the words.
bool isOnScreen(engine::Point place) {
    constexpr float beside = 60, above = 160;
    const engine::Node* const map = UILayers::getInstance().getLayer(mainui_layer);
    const engine::Size screen = engine::stage().size();
    return map &&
           engine::Rect{beside, beside, screen.width - 2 * beside, screen.height - beside - above}.contains(
               map->toScreen(place));
}

// On a map that is seen from farther away, words have to be larger than it.
constexpr float readable = 0.8f;

Panel* makeOnMap(engine::Point place) {
    engine::Node* const map = UILayers::getInstance().getLayer(mainui_layer);
    if (!map) return nullptr;
    Panel& panel = loadLayout(*map, "ui/new_function.layout", above_all_of_the_map);
    panel.setPosition(place);
    const auto stand = [&panel](double = 0) {
        // From its tail to the side that has room for it.
        const float width = panel.size().width, zoom = std::max(panel.parent()->scaleX(), readable);
        const bool is_left = panel.parent()->toScreen(panel.position()).x + (width - tail) * zoom >
                             engine::stage().size().width;
        panel.setAnchor({(is_left ? width - tail : tail) / width, 0});
        panel.find("to_the_left")->setVisible(is_left);
        panel.find("to_the_right")->setVisible(!is_left);
    };
    stand();
    panel.everyFrame(stand);
    return &panel;
}

// On the side that has room for it.
Panel* makeBesideButton(const char* name) {
    engine::Node* const button = buttonOf(name);
    if (!button) return nullptr;
    const engine::Size size = button->size();
    const bool is_left = button->toScreen({size.width / 2, 0}).x < engine::stage().size().width / 2;
    auto& panel = static_cast<Panel&>(
        UILayers::getInstance()
            .getLayer(window_layer)
            ->adopt(engine::makeFromLayout("ui/new_button.layout", is_left ? "to_the_right" : "to_the_left"),
                    below_windows::signs));
    panel.arrange();
    panel.setAnchor({is_left ? 0.f : 1.f, 0.5f});
    const auto stand = [&panel, is_left, there = engine::Handle<>(*button)] {
        if (there)
            panel.setPosition(there->toScreen({is_left ? there->size().width : 0, there->size().height / 2}));
    };
    stand();
    panel.own(engine::engine().resized.listen(stand));
    return &panel;
}

}  // namespace

int toldAt(NewFunction function) {
    const Bubble* const bubble = bubbleOf(function);
    return bubble ? levelOf(*bubble) : 0;
}

NewFunctionBubbles::NewFunctionBubbles() {
    auto& attention = Attention::getInstance();
    listening_.push_back(LevelUps::getInstance().reached.listen([this](int before, int level) {
        for (const Bubble& bubble : bubbles) {
            if (before < levelOf(bubble) && levelOf(bubble) <= level) tell(bubble.function);
        }
    }));
    tellOfUpdate();
    listening_.push_back(attention.show(
        News::function, [this](int function) { return present(NewFunction{function}); },
        [this](int function) { return mayCome(NewFunction{function}); }));
    listening_.push_back(attention.told.listen([this](News what) { has_new_level_ |= what == News::level; }));
    listening_.push_back(
        ClientEvents::getInstance().listen<FunctionFound>([this](const FunctionFound& event) {
            // Buildings are the same in another hospital, and lead elsewhere.
            if (app().isMyCity) find(event.function);
        }));
    listening_.push_back(DialogManager::getInstance().opened.listen([this](int window) {
        const NewFunction function = app().isMyCity ? functionIn(window) : NewFunction::none;
        if (std::ranges::count(open_before, function)) {
            engine::store().setBoolean(keyOfUse(function), true);
            engine::store().flush();
        }
        find(function);
    }));
}

void NewFunctionBubbles::tell(NewFunction function) {
    if (!engine::store().boolean(keyOfUse(function)))
        Attention::getInstance().tell(News::function, static_cast<int>(function));
}

// Whoever was past its level when it came hears of a new function, too.
void NewFunctionBubbles::tellOfUpdate() {
    const std::string key = app().player_id + "_last_function";
    // Before the device kept it, there were these.
    const auto last = engine::store().integer(key, static_cast<int>(NewFunction::offers));
    const auto newest = static_cast<int>(std::ranges::max(bubbles, {}, &Bubble::function).function);
    if (last >= newest) return;
    for (const Bubble& bubble : bubbles) {
        if (static_cast<int>(bubble.function) > last && levelOf(bubble) <= app().record<Opening>().level)
            tell(bubble.function);
    }
    engine::store().setInteger(key, newest);
    engine::store().flush();
}

void NewFunctionBubbles::find(NewFunction function) {
    Attention::getInstance().drop(News::function, static_cast<int>(function));
    if (bubble_ && function == on_show_) bubble_->remove();
}

// Of the first thing that a new level has brought the player hears wherever they look: the map is theirs, and
// moves only with a tap. Of all others they hear when they look there.
bool NewFunctionBubbles::mayCome(NewFunction function) const {
    const Bubble* const bubble = bubbleOf(function);
    if (!bubble || !isReady(*bubble) || isAskedFor(function)) return false;
    const bool has_time = has_new_level_ || engine::clock().now() - came_at_ >= (bubble_ ? stays : after_one);
    return has_time && (bubble->button ? buttonOf(bubble->button) != nullptr
                                       : has_new_level_ || isOnScreen(bubble->place));
}

engine::Node* NewFunctionBubbles::present(NewFunction function) {
    const Bubble& row = *bubbleOf(function);
    const EntryBuilding* const building = buildingOf(function);
    has_new_level_ = false;
    if (row.button || !building || isOnScreen(row.place)) {
        showBubble(function);
        return nullptr;
    }
    return tellOfNew(
        std::string(building->type().picture), getlang(row.title), getlang(row.content),
        [this, function, &row] {
            // The words come to the middle of the screen, where no buttons are, as near as one reads them.
            MapMgr::getInstance().zoomTo(std::max(app().MapScale, readable));
            if (Panel* const words = showBubble(function))
                MapMgr::getInstance().moveToFocusOnSpeed(
                    row.place + engine::Point{words->size().width / 2 - tail, words->size().height / 2});
        });
}

// It stays until it has been read or the next one comes, and meanwhile others speak.
Panel* NewFunctionBubbles::showBubble(NewFunction function) {
    const Bubble& row = *bubbleOf(function);
    Panel* const made = row.button ? makeBesideButton(row.button) : makeOnMap(row.place);
    if (!made) return nullptr;
    if (bubble_) bubble_->remove();
    Panel& panel = *made;
    bubble_ = panel;
    on_show_ = function;
    came_at_ = engine::clock().now();
    const auto setTexts = [&panel, &row] {
        widget<Label>(panel, "title").setText(getlang(row.title));
        widget<Label>(panel, "content").setText(getlang(row.content));
        panel.arrange();
    };
    setTexts();
    panel.own(app().language_changed.listen(setTexts));
    panel.setScale(0.5f);
    panel.setOpacity(10);
    panel.run(engine::scaleTo(0.15, row.button ? 1 : std::max(readable / app().MapScale, 1.f)));
    panel.run(sequence(engine::wait(0.1), engine::fadeIn(0.15), engine::wait(until_seen),
                       engine::call([this, &panel, function] {
                           engine::onTap(panel, [this, function] { open(function); });
                       })));
    // It lies over nothing that the player needs meanwhile.
    panel.every(gives_way_within, [&panel, &row] {
        Heralds::getInstance().show(Herald::new_function, panel,
                                    Attention::getInstance().doing() >= Attention::Doing::taps &&
                                        isReady(row) && (row.button || isWhole(panel)));
    });
    goAfter(panel, read_within);
    return &panel;
}

void NewFunctionBubbles::open(NewFunction function) {
    find(function);
    if (EntryBuilding* const building = buildingOf(function)) return building->enter();
    // The server says first what there is.
    if (function == NewFunction::offers) return Sales::getInstance().open(SalesTab::by_itself);
    if (const int window = bubbleOf(function)->window) openWindow(window);
}
