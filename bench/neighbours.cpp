// What the town costs: a server's first start with it, the next ones, a look at the rankings, and a server on
// which nobody plays.
#include <algorithm>
#include <filesystem>
#include <optional>
#include <string>

#include "data/map/ground.h"
#include "data/table.h"
#include "engine/digest.h"
#include "figure.h"
#include "net/schema.h"
#include "server/accounts.h"
#include "server/feature.h"
#include "server/kept_hospitals.h"
#include "server/origin.h"
#include "server/server.h"
#include "server/union_record.h"

namespace {

// All servers here start at this same date, so no time has gone by for them between one start and
// the next.
constexpr double date = 1'700'000'000;

// In milliseconds of work.
double startOf(const Protocol& protocol, const server::Settings& settings) {
    // Taken before the server is made, so that its construction and its first update both count.
    // The result is reckoned before the server is destroyed, so shutting down does not count.
    const double before = processorSeconds();
    server::Server server(protocol, settings);
    server.update(date);
    return (processorSeconds() - before) * 1000;
}

// Everybody has a place, and somebody looks.
void look(server::Server& server) {
    constexpr int players = 10'000, kinds = 4;
    auto& database = server.world().database;
    // Ends up as the last player made, who is the one to look.
    server::PlayerId last = 0;
    {
        // One transaction for all 40,000 rows. With one for each row, the database would have to
        // commit 40,000 times, and the preparation would take far longer than the measurement.
        server::Transaction all(database);
        for (int number = 0; number < players; ++number) {
            last = server::newPlayer(server.world());
            // 7919 has no factor in common with 10,000, so within a kind each value from 0 to
            // 9,999 comes up exactly once, but scattered: player 1 gets 7919, player 2 gets 5838.
            // The largest product is about 79 million and fits into an int.
            for (int kind = 1; kind <= kinds; ++kind)
                database.run("INSERT INTO ranked VALUES (?, ?, ?)", last, kind, number * 7919 % players);
        }
        all.commit();
    }
    const server::Transaction together(database);  // as the server answers
    server::Origin origin("one line");
    server.world().enter(last, 1, origin);
    server::Player player = server.player(last);
    bool looked = false;
    // The handler is looked up by the name of its request among those the features have
    // registered, so what is measured is what a real request would reach.
    for (const server::Feature* feature : server::allFeatures()) {
        for (const server::Handler& handler : feature->parts.handlers) {
            if (handler.request != "get_leardboard_list") continue;
            looked = true;
            // Handlers come in more than one signature. If this one changes its own, std::get
            // throws here.
            const auto answer = std::get<void (*)(server::Player&, const Value&)>(handler.handle);
            figure("the rankings of 10,000 players with their neighbours",
                   bestOf(5, 20,
                          [&] {
                              answer(player, Value::table());
                              server.world().takeBack(0);
                          }),
                   "ms", 1);
        }
    }
    require(looked, "nobody answers about the rankings");
    // The origin ends with this function, so nobody who came in through it may stay online.
    server.world().online.clear();
}

// Somebody belongs to one of the unions there, and plays for an hour.
void play(server::Server& server) {
    constexpr int minutes = 60;
    auto& world = server.world();
    // Needs a server that has been started with the town: without a row in this table there would
    // be no home to enter.
    const auto home = world.database.first<server::UnionId>("SELECT min(home) FROM town_union");
    const auto somebody = server::newPlayer(world);
    server::putUpGrown(server.player(somebody), 30);
    server::enter(server.player(somebody), *home);
    const server::Transaction together(world.database);
    const auto& features = server::allFeatures();
    // Looked up by name, so that the minutes below run the work of this one feature and not that
    // of the others.
    const auto unions = std::ranges::find(features, "town_unions",
                                          [](const server::Feature* feature) { return feature->parts.name; });
    if (unions == features.end()) return fault("the town has no unions");
    const double before = processorSeconds();
    for (int minute = 0; minute < minutes; ++minute) {
        // The clock is put forward by hand. The hour passes without any waiting, and the figure is
        // the average of its 60 minutes.
        world.now += 60;
        (*unions)->parts.minute(server.player(somebody));
        world.takeBack(0);
    }
    figure("what the town's unions do in a minute", (processorSeconds() - before) * 1000 / minutes, "ms", 2);
}

// All members of a full union are there, and one of them has news.
void tell(server::Server& server) {
    auto& world = server.world();
    const server::Transaction together(world.database);
    const auto founder = server::newPlayer(world);
    const auto home = *server::foundUnion(server.player(founder), "Night Owls", {}, {});
    // The members are counted afresh in each round, and a new player is made for every place until
    // the union is full.
    while (server::membersOf(world, home).size() < most_union_members)
        server::enter(server.player(server::newPlayer(world)), home);
    // Raised before it is used, so the members get the connections 1, 2, 3 and so on, and 0 is
    // given to nobody.
    server::ConnectionId connection = 0;
    server::Origin origin("one line");
    for (const auto member : server::membersOf(world, home)) world.enter(member, ++connection, origin);
    const auto push = [&] {
        server::tellOfMember(server.player(founder), home, "online");
        world.takeBack(0);
    };
    // The 30 is written out here, while the loop above goes by most_union_members: whoever changes
    // that constant has to change the caption too.
    figure("a push to 30 members", bestOf(5, 100, push), "ms", 0.1);
    world.online.clear();
}

void rest(server::Server& server) {
    constexpr int seconds = 10;
    const double before = processorSeconds();
    for (int second = 0; second < seconds; ++second) {
        // The date goes on by a second with each wait, as it would for a running server.
        server.wait(1);
        server.update(date + second);
    }
    // Processor time over ten seconds as a share of one core: 0.005 seconds of work would be 0.05
    // %.
    figure("a server on which nobody plays, of a core", (processorSeconds() - before) / seconds * 100, "%",
           0.1);
}

}  // namespace

int main(int, char**) {
    for (const auto& wrong : loadTables(GAME_RESOURCES "/data")) fault(wrong);
    const auto protocol = Protocol::load(GAME_RESOURCES);
    // The random ending keeps two runs at the same time out of each other's folder.
    const auto folder = std::filesystem::temp_directory_path() / ("town-" + engine::randomHex(8));
    server::Settings alone;
    alone.ground = readGround(GAME_RESOURCES);
    alone.kept_hospitals = server::keptIn(GAME_RESOURCES);
    alone.data = folder / "alone";
    // Copied after the ground and the kept hospitals are set, so both servers begin with the same
    // ones and differ in the town and the folder alone.
    server::Settings town = alone;
    town.neighbours = 60;
    town.almanac = GAME_RESOURCES "/data/almanac.txt";
    town.data = folder / "town";
    // The order matters: the first start finds no data, and the second finds what the first has
    // left. The two starts with the town below go the same way, so each is compared with its own
    // like.
    const double first = startOf(*protocol, alone), again = startOf(*protocol, alone);
    figure("the first start with the town: longer by", startOf(*protocol, town) - first, "ms", 300);
    figure("each further one: longer by", startOf(*protocol, town) - again, "ms", 20);
    {
        // The block closes this server before the next one opens the same folder.
        server::Server server(*protocol, town);
        server.update(date);
        play(server);
        tell(server);
        look(server);
    }
    {
        // A new server on the old data: the town is there, but none of the players from before is
        // online.
        server::Server server(*protocol, town);
        server.update(date);
        rest(server);
    }
    // Only now, when both servers are gone and nothing holds the files open any longer.
    std::filesystem::remove_all(folder);
    return verdict();
}
