// How soon a window stands when there is as much in it as a player can have, and how long a frame takes while
// its pages are turned.
#include <algorithm>
#include <string>

#include "app/chat/chat_mgr.h"
#include "app/config/dialog_id.h"
#include "app/staff/gear_bag.h"
#include "app/staff/staff_roster.h"
#include "app/unions/union_mgr.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "figure.h"
#include "framework/serialize.h"
#include "lone_game.h"
#include "net/server_messages.h"
#include "ui/all_windows.h"
#include "ui/windows/dialog_manager.h"

namespace {

// Walks round and round the kinds until the table holds enough people. Rows whose `tp` isn't 1 are
// passed over, so the loop counts what is in the table and not its own steps. At least one row
// must have `tp` 1, or it never ends.
void employ(std::size_t number) {
    Value staff = Value::table();
    const auto kinds = EmployeeRow::all();
    for (std::size_t i = 0; staff.size() < number; i = (i + 1) % kinds.size()) {
        // The stars follow the place of the row and not the person: row 0 gives 1 star, row 59
        // gives 60, and row 60 gives 1 again.
        if (kinds[i].tp == 1)
            staff.set(std::to_string(staff.size() + 1), {{"id", kinds[i].id}, {"star", 1 + i % 60}});
    }
    StaffRoster::getInstance().onMemberList({{"rt", serialize(staff)}});
}

// Each piece of equipment is a thing of its own.
void fillBag(std::size_t number) {
    Value bag = Value::table();
    const auto models = GearRow::all();
    // Models may repeat, keys don't: if there were 300 models, things 1 and 301 would share one
    // and still be two entries.
    for (std::size_t i = 0; i < number; ++i)
        bag.set(std::to_string(i + 1), {{"model", models[i % models.size()].id}, {"show", true}});
    GearBag::getInstance().setBagList(bag);
}

// As many members as there can be.
void joinUnion() {
    Value members = Value::table();
    // Everything but the title is derived from the number, so no two rows are alike: member 1 has
    // level 17 and score 100, member 2 has level 18 and score 200.
    for (int i = 1; i <= most_union_members; ++i) {
        const std::string id = std::to_string(i);
        members.set(id, {{"pid", id},
                         {"name", "Hospital " + id},
                         {"lv", 16 + i},
                         {"title", i == 1 ? "1" : "3"},
                         {"score", i * 100},
                         {"uncontribution", i * 1000}});
    }
    UnionMgr::getInstance().begin();
    const Value own = {{"union_id", "1"}, {"name", "Night Owls"}, {"member_list", members}};
    ServerMessages::getInstance().dispatch("get_union_info_resp", {{"rt", serialize(own)}});
}

// As the game's window is drawn: only what has changed.
void frame() {
    // Kept from call to call: a new canvas would know nothing of the frame before and would have
    // to draw everything.
    static engine::Canvas canvas;
    // The game moves on by a 60th of a second, however long the call really takes.
    engine::engine().frame(1.0 / 60);
    canvas.update(960, 640, 1, [] { engine::engine().draw(canvas); });
}

// Gives after how many milliseconds the player sees it.
double open(int window) {
    // Started before the window is asked for, so that building it counts as well as its first
    // frame.
    const auto start = Stopwatch::now();
    DialogManager::getInstance().showWindow(window, true);
    frame();
    return milliseconds(start);
}

// What is still seen of it on its way out isn't counted for the next one.
void putAway(int window) {
    // Ten frames are a sixth of a second of the game's time.
    constexpr int leaves = 10;
    DialogManager::getInstance().showWindow(window, false);
    for (int i = 0; i < leaves; ++i) frame();
}

void open(int window, const char* full_of) {
    figure((std::string(full_of) + ": their window is open and drawn after").c_str(), open(window), "ms", 50);
}

// What a player opens most, each for the first time.
void measureOthers() {
    // The slowest and not the average, so that three quick windows can't hide a slow one.
    double slowest = 0;
    for (const int window :
         {DialogId::build_menu, DialogId::recruit, DialogId::main_quest, DialogId::coins_for_gems})
        slowest = std::max(slowest, open(window));
    figure("build menu, recruiting, quests and shop: the slowest is open after", slowest, "ms", 50);
}

// The button is looked up once and used for all pages, so the window has to keep the same one
// while it turns them.
void measure(int window, const char* full_of) {
    open(window, full_of);
    auto& next = engine::widget<engine::Button>(engine::stage().scene(), "next");
    double slowest = 0;
    for (int page = 0; page < 30; ++page) {
        // Each page gets 20 frames, a third of a second, which makes 600 in all. Only the first of
        // them clicks, and the work of the click is part of its time.
        for (int i = 0; i < 20; ++i) {
            const auto moved = Stopwatch::now();
            if (i == 0) next.click();
            frame();
            slowest = std::max(slowest, milliseconds(moved));
        }
    }
    // If the button still works after the last click, the pages haven't run out. Otherwise some
    // clicks would have turned nothing, and their quick frames would have measured nothing.
    require(next.enabled(), "there are no more than 30 pages");
    figure("  the slowest frame while 30 pages are turned", slowest, "ms", 16);
    putAway(window);
}

void measureUnion() {
    joinUnion();
    open(DialogId::unions, "30 members of a union");
    double slowest = 0;
    // "own3" and "own1" come twice, so coming back to a tab is measured as well as seeing it
    // first.
    for (const char* tab : {"own3", "own4", "own5", "own1", "own3", "own1"}) {
        const auto moved = Stopwatch::now();
        engine::widget<engine::Button>(engine::stage().scene(), tab).click();
        frame();
        slowest = std::max(slowest, milliseconds(moved));
    }
    figure("  the slowest change of its tab", slowest, "ms", 16);
}

// So many lines, of all kinds, to the world and in the union.
void talk(int number) {
    ChatMgr::getInstance().begin();
    const Value kinds[] = {
        {{"tp", 10}, {"msg", "Who has a room for the feverish? My queue is as long as the street."}},
        {{"tp", 11}, {"msg", "10011"}},
        {{"tp", 12}, {"msg", serialize({{"archievement", 1328}, {"date", "2026-12-20"}})}},
        {{"tp", 10}, {"msg", "Hello"}}};
    // The four kinds take turns: of 100 lines, each channel gets 25 of each kind.
    for (int line = 0; line < number; ++line) {
        Value said = kinds[line % std::ssize(kinds)];
        said.set("pid", "7");
        said.set("level", 30);
        said.set("name", "Sunny Hospital");
        // A line travels as text within a table. Where `tp` is 12, its `msg` is serialized already
        // and gets wrapped a second time here.
        for (const char* channel : {"recv_msg_in_world", "dispatch_msg"})
            ServerMessages::getInstance().dispatch(channel, {{"msg", serialize(said)}, {"time", "1"}});
    }
}

void measureChat() {
    talk(100);
    auto& windows = DialogManager::getInstance();
    double slowest = 0;
    // The first round also opens the window, so building it is in the time of that frame. Thirty
    // frames follow the slide for half a second.
    for (int i = 0; i < 30; ++i) {
        const auto start = Stopwatch::now();
        if (i == 0) windows.showWindow(DialogId::chat, true);
        frame();
        slowest = std::max(slowest, milliseconds(start));
    }
    // An empty list would slide in quickly and pass, so the lines must really have arrived.
    require(engine::widget<engine::List>(engine::stage().scene(), "world").items().size() > 5,
            "nobody speaks");
    figure("100 lines in each channel of the chat: the slowest frame while it slides in", slowest, "ms", 16);
}

}  // namespace

int main(int, char**) {
    LoneGame game;
    UILayers::getInstance().initLayer(engine::stage().scene());
    DialogManager::getInstance().begin(allWindows());
    // Staff and bag are filled before a stopwatch runs: taking in the data isn't part of what a
    // window needs.
    employ(200);
    fillBag(1000);

    // The game has written something before.
    DialogManager::getInstance().showWindow(DialogId::settings, true);
    frame();
    putAway(DialogId::settings);
    measure(DialogId::staff, "200 staff");
    measure(DialogId::bag, "1,000 things");
    measureUnion();
    measureOthers();
    measureChat();
    return verdict();
}
