/*
 * Sends a stream of requests from four players to one test server and fails the test when a
 * request writes to somebody else's rows without leave or brings more than a day allows. prepare()
 * has to fill the folder before an Evening is made from it. lie() lets time pass, chooses whose
 * turn it is, and hands a request from the Liar to tell(), which looks at wealth and written
 * tables before and after. What changed something goes back to the Liar through remember(), and
 * enter() checks at a new login that the server still tells what it told before.
 */
#include "evening.h"

#include <algorithm>
#include <ctime>
#include <iterator>
#include <set>
#include <utility>
#include <vector>

#include "data/device_types.h"
#include "data/items.h"
#include "data/possessions.h"
#include "data/rooms.h"
#include "framework/serialize.h"
#include "server/devices.h"
#include "server/rooms.h"
#include "witness.h"

using namespace server;

namespace {

constexpr int flu = 200006;
// prepare() settles three of them and leaves fresh out. fresh is also the one for whom lie() plays
// reset_game, so the prepared hospitals are not lost to it.
constexpr std::string_view rich = "the id of somebody rich", poor = "the id of somebody poor",
                           fresh = "the id of somebody new", advanced = "the id of somebody advanced";

// What an honest player has by now: rooms with somebody in each, and a bag full of everything.
class Founder {
 public:
    Founder(TestServer& server, Liar& liar) : server_(server), liar_(liar), game_(server) {}

    // The login comes first, because the gifts, rooms and staff belong to the player of this game.
    // The study room and the last member hired are not passed to work(), so that member is given
    // no place here.
    void settle(std::string_view id) {
        game_.logIn(std::string(id));
        game_.give({{Count::level, 29}, {Count::money, 5'000'000}, {Count::gems, 50'000}});
        // The first pair is spelled out so that its type holds for the braces after it. build()
        // and hire() are arguments of one call and may run in either order, so neither may rely on
        // the other.
        for (const auto& [room, kind] : {std::pair(99, 21000), {100, 11000}, {200, 21000}})
            work(build(room), hire(kind));
        build(study_room);
        hire(11001);
        game_.give(everything());
    }
    void give(const std::vector<Change>& changes) { game_.give(changes); }
    // A gift of the negative amount brings a count to zero: whoever holds 50'000 gems is given
    // -50'000. Other counts and the bag stay as they are.
    void takeAll() {
        const Player player = server_.player(game_.player);
        give({{Count::money, -held(player, Count::money)}, {Count::gems, -held(player, Count::gems)}});
    }

 private:
    // Tries the places of a grid of 16 by 16, three tiles apart, until the server accepts one.
    // Place 0 is at 14, 14, place 17 at 17, 17 and the last, 255, at 59, 59. When none is free the
    // test fails and the id is empty.
    std::string build(int type) {
        constexpr int rows = 16, between = 3, first = 14;
        for (int place = 0; place < rows * rows; ++place) {
            const Value wish = {{"tp", std::to_string(type)},
                                {"x", std::to_string(first + place / rows * between)},
                                {"y", std::to_string(first + place % rows * between)},
                                {"dr", "f"}};
            server_.pass(0.05);
            const std::string id = game_.ask("build_create", wish, "build_create_resp")["id"].text();
            if (id == "-1") continue;
            // One second more than the building time, so that the room is finished before somebody
            // is sent to work in it.
            server_.pass(RoomTypeRow::get(type)->build_cd + 1);
            return id;
        }
        ADD_FAILURE() << "there is no place for a room " << type;
        return {};
    }
    // The member comes from an item: giving one makes the server announce the recruit, and the id
    // is taken from that message.
    std::string hire(int kind) {
        game_.give({{item(kind), 1}});
        return game_.wait("get_recruit_resp")["id"].text();
    }
    void work(const std::string& room, const std::string& member) {
        game_.send("member_place_update", {{"mem_id", member}, {"room_id", room}});
        // These requests are not sent here. The liar gets them with the ids of a real member and a
        // real room, which it could not know otherwise.
        liar_.remember({"reception_done", {{"mem_id", member}, {"bid", room}, {"m", flu}}});
        for (const char* action : {"c", "s"})
            liar_.remember({"role_event",
                            {{"action", action}, {"t", "p"}, {"t_id", member}, {"bid", room}, {"m", flu}}});
    }
    // One statue, three of each rune, five of each item that stands for a count, one of each stage
    // box and five pieces of gear drawn through the liar. experience_item is passed over.
    std::vector<Change> everything() {
        std::vector<Change> all = {{device(statue_device), 1}};
        for (const auto& rune : RuneRow::all()) all.push_back({item(rune.id), 3});
        for (const auto& row : ItemRow::all()) {
            if (countOf(row.id) && row.id != experience_item) all.push_back({item(row.id), 5});
        }
        for (int box = 1; box <= stage_boxes; ++box) all.push_back({item(stageBox(box)), 1});
        for (int i = 0; i < 5; ++i) all.push_back({item(liar_.any(GearRow::all()).id), 1});
        return all;
    }

    TestServer& server_;
    Liar& liar_;
    TestGame game_;
};

// All that ever brings something without being paid for in the same moment, and how often in a day.
constexpr struct {
    std::string_view request;
    int a_day;
} presents[] = {
    // Found, won or given.
    {"claim_baits", 2},
    {"daily_login_reward", 30},
    {"get_daily_reward", 1},
    {"equip_drop", 5},
    {"festival_drop", 20},
    {"caught_rabbit", 40},
    {"item_grant", 300},
    {"inspection_reward", 8},
    {"start_gamble", 10},
    {"get_gamble_reward", 10},
    {"get_sys_reward", 20},
    {"strategy_remove", 1},
    // Earned.
    {"daily_quest_list", 1},  // what was done yesterday
    {"daily_quest_reward", 6},
    {"get_questsystem_reward", 50},
    {"get_target_reward", 20},
    {"urgent_help_reward", 9},
    {"get_pass_reward", 20},
    {"clear_pass_reward", 10},
    {"ad_gain_reward", 16},
    {"get_special_reward", 99},
    {"red_package_reward", 99},
    {"car_trip_report", 50},
    {"reception_done", 500},
    {"role_event", 500},
    {"offline_reward", 10},
    // For whoever can't pay for the next cure.
    {"refresh_time", 1},
    {"safe_over_search", 100},
    // Paid before.
    {"tech_cancel", 5},
    {"build_upgrade_cancel", 5},
};

// A request that isn't in the table may bring nothing, so tell() fails at its first gain.
// caught_rabbit gives 40, an unknown name 0. The end has to be ruled out before found is followed.
int mostPresents(std::string_view request) {
    const auto* const found =
        std::ranges::find_if(presents, [&](const auto& present) { return present.request == request; });
    return found == std::end(presents) ? 0 : found->a_day;
}

// What one player does to another.
bool mayTouch(std::string_view request, const std::string& table) {
    // What they are told of it, until they have heard it.
    if (table == "unheard") return true;
    // This answer is final for set_person_saygood: a table other than these two kinds is refused
    // without a look at the rules below.
    if (request == "set_person_saygood") return table == "deed" || table.starts_with("achievement");
    // Whoever is let in is greeted.
    if (request == "join_union" && table == "record") return true;
    // Whoever leads a union decides who belongs to it, and it may end with its last member.
    static const std::set<std::string_view> leads = {"kick_member", "promote_member", "refuse_apply",
                                                     "switch_leader"};
    // join_union comes here too when the table isn't record. The four names above are listed
    // because they don't contain the word union.
    if (leads.contains(request) || request.find("union") != request.npos)
        return table.starts_with("union_") || table == "letter" || table == "quota" || table == "deed";
    // It begins to fill when somebody first looks at it.
    return (request == "get_target_filled" || request == "safe_over_search") && table == "safe";
}

// Nothing stands where something else does.
void expectOrder(const Player& player) {
    // Rooms and devices share this set, so a device on a tile of a room is found as well as two
    // rooms that overlap.
    std::set<std::pair<int, int>> taken;
    const auto stand = [&](TileRect footprint) {
        // emplace() tells in second whether the tile was new, so each tile taken twice is a
        // failure of its own.
        for (const Tile tile : footprint) EXPECT_TRUE(taken.emplace(tile.x, tile.y).second);
    };
    for (const Room& room : roomsOf(player)) {
        if (!room.stored) stand(room.footprint());
    }
    for (const Device& device : devicesOf(player)) {
        if (!device.stored) stand(device.footprint());
    }
}

}  // namespace

// With an occasion that begins at 1000 and a clock at 400 this is 1000 + 60 - 400 = 660, which
// ends a minute after the beginning. There has to be a next occasion, since its value is taken
// unasked.
double secondsTo(Occasion occasion, TestServer& server) {
    const auto next = server.running.world().almanac.next(occasion, static_cast<std::int64_t>(server.now));
    return static_cast<double>(next.value().begins) + 60 - server.now;
}

void Evening::prepare(const std::filesystem::path& folder, Liar& liar) {
    {
        // The inner braces end the server and its games before Witness gets the folder.
        TestServer server(folder);
        Founder(server, liar).settle(rich);
        Founder poor_one(server, liar), advanced_one(server, liar);
        poor_one.settle(poor);
        // Comes after settle(), which needs the money and gives it to everybody alike.
        poor_one.takeAll();
        advanced_one.settle(advanced);
        advanced_one.give({{Count::level, 40}, {Count::money, 50'000'000}});
    }
    // Nothing more is asked of this object: making it on the folder is the point, and tell() later
    // asks Witness::writes() about the database.
    const Witness witness(folder);
}

Evening::Evening(const std::filesystem::path& folder, double date, Liar& liar)
    : server_(folder), liar_(liar) {
    server_.pass(date - server_.now);
    // This is also the order of turns in lie(). enter() gets a reference to the new element, and a
    // deque leaves its elements where they are when it grows at the end.
    for (const std::string_view id : {rich, poor, fresh, advanced})
        enter(liars_.emplace_back(TestGame(server_), id));
}

void Evening::sleepUntil(Occasion occasion) {
    // All connections are closed before the clock leaps, so nobody plays in between.
    for (Somebody& somebody : liars_) somebody.game.socket.close();
    server_.pass(0);
    server_.pass(secondsTo(occasion, server_));
    for (Somebody& somebody : liars_) {
        // A season that is over has taken its points along, and pays what was earned in it.
        somebody.known.clear();
        // With known empty, enter() has nothing to compare and just learns the record anew.
        enter(somebody);
        // What this changes has to be heard now, or the next enter() would compare with older
        // values.
        somebody.game.send("refresh_time");
        listen(somebody);
    }
}

void Evening::lie() {
    // The short pause stands here four times, which makes it likelier than the long ones.
    constexpr double pauses[] = {0.1, 0.1, 0.1, 0.1, 1, 1, 60, 600, 7200};
    server_.pass(liar_.any(pauses));
    // Looks at the first call and at each fiftieth after it. told_ has already grown when the next
    // line uses it, so the first turn goes to index 1, poor, and the fourth to index 0, rich.
    if (told_++ % 50 == 0) look();
    Somebody& somebody = liars_[told_ % liars_.size()];
    if (somebody.game.closed()) enter(somebody);
    const Liar::Request request = liar_.next();
    // Whoever has the turn, it is fresh who begins again. The search can't miss, as the
    // constructor has put fresh into the list.
    if (request.name == "reset_game") return startOver(*std::ranges::find(liars_, fresh, &Somebody::id));
    constexpr int delays[] = {0, 0, 5, 60, 7200, 5 * seconds_a_day, -60};
    somebody.game.late = liar_.any(delays);
    // Adds the request to the message of any failure until this call ends. A request that keeps on
    // gaining is told up to 12 times, with the clock moved a little after each gain.
    SCOPED_TRACE(std::string(request.name) + " " + serialize(request.fields));
    // What has brought something once, anybody would tell again.
    for (int times = 12; times > 0 && tell(somebody, request); --times) server_.pass(0.05);
}

Evening::Belongings Evening::belongings() {
    Belongings all;
    for (const Somebody& somebody : liars_) all[playerOf(somebody).id] = wealthOf(playerOf(somebody));
    return all;
}

void Evening::enterAll() {
    for (Somebody& somebody : liars_) {
        enter(somebody);
        expectOrder(playerOf(somebody));
    }
}

// The list lasts just for this call, so nothing may keep a reference into it.
void Evening::look() {
    std::vector<Player> all;
    for (const Somebody& somebody : liars_) all.push_back(playerOf(somebody));
    liar_.look(all);
}

// Who has little to lose.
void Evening::startOver(Somebody& somebody) {
    somebody.game.ask("reset_game", Value::table(), "reset_game_resp");
    // The old record no longer holds after a reset, so it is forgotten before enter() could
    // compare with it.
    somebody.known.clear();
    enter(somebody);
    // This way doesn't lead through tell(), so the listener is called here.
    answered();
}

// Everything is as the game knew it, but for earnings that were paid for and not fetched.
void Evening::enter(Somebody& somebody) {
    // Asked before the login, which may settle the absence. An empty known stops the question
    // early, which matters at the first entry, when the game has no player yet.
    const bool is_owed = !somebody.known.empty() &&
                         playerOf(somebody).database.has("SELECT 1 FROM absence WHERE player = ? AND doubled",
                                                         playerOf(somebody).id);
    somebody.game.connect();
    somebody.game.logIn(std::string(somebody.id));
    // Puts the old record aside and leaves known empty, so that listen() fills it with nothing but
    // what this login tells.
    const auto before = std::exchange(somebody.known, {});
    somebody.game.send("home_main", {{"hr", 1}});
    listen(somebody);
    for (const auto& [key, value] : before) {
        // Some of it is news and not kept, everybody knows their own name, and unions thank whoever comes.
        static const std::set<std::string> others = {"hn", "logind_num", "salary_state", "action",
                                                     "uncontribution"};
        if (is_owed || others.contains(key)) continue;
        // A key that is no longer told gets a default Value from the brackets and is compared too.
        // Keys that are new this time are not looked at.
        EXPECT_EQ(somebody.known[key].text(), value.text()) << key;
    }
}

// Keeps the keys that hospitalKey() accepts from each home_main_info. A later message overwrites
// an earlier one, so known holds the latest value of each key.
void Evening::listen(Somebody& somebody) {
    for (const auto& [name, fields] : somebody.game.hearAll()) {
        if (name != "home_main_info") continue;
        for (const auto& [key, value] : unserialize(fields["rt"])) {
            if (hospitalKey(key.bytes())) somebody.known[key.text()] = value;
        }
    }
}

// True when it has brought something for nothing.
bool Evening::tell(Somebody& somebody, const Liar::Request& request) {
    const Player before = playerOf(somebody);
    // Taken before the request is sent, because before is no snapshot: wealthOf(before) reads the
    // player again further down.
    const Wealth had = wealthOf(before);
    // The result is dropped on purpose. The call clears away earlier writes, so that the next one
    // tells just what this request wrote.
    Witness::writes(before.database);
    // std::clock() counts the time that this process uses, not the clock of the test server, so
    // hours that are passed in the game don't matter.
    const std::clock_t begun = std::clock();
    somebody.game.send(request.name, request.fields);
    listen(somebody);
    // The sanitizers need two seconds now and then to tidy up.
    EXPECT_LT(std::clock() - begun, 5 * CLOCKS_PER_SEC) << "somebody else waits for too long";

    answered();

    bool changed = false;
    for (const auto& [table, owner] : Witness::writes(before.database)) {
        // Writes to others may be allowed, but they don't count as a change for whoever sent the
        // request.
        changed |= owner == before.id;
        EXPECT_TRUE(owner == before.id || mayTouch(request.name, table)) << table;
    }
    if (!changed) return false;
    const bool gained = hasGained(had, wealthOf(before));
    // Requests that had no effect on their sender have left already, so the liar remembers those
    // that worked.
    liar_.remember(request);
    // What comes in then was earned before.
    if (liar_.chance(20)) enter(somebody);
    // gained was found before enter(), so what the login brings isn't counted. It adds 0 or 1 to
    // the day's number: the fortieth caught_rabbit that gains passes, the next fails. The map
    // keeps views of the names, which must outlive it.
    EXPECT_LE(somebody.presents[before.today()][request.name] += gained, mostPresents(request.name));
    return gained;
}
