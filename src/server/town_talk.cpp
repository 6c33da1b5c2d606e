// The town talks to everybody, so that nobody says hello to an empty room: neighbours tell of their day now
// and then, answer whoever has nobody else to talk to, and greet who is new. Where people talk, they are
// silent.
#include <algorithm>
#include <array>
#include <set>
#include <string>
#include <vector>

#include "data/chat_rules.h"
#include "engine/random.h"
#include "server/chat.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/origin.h"
#include "server/played.h"

namespace server {
namespace {

constexpr int first_story = 690220, last_story = 690243, own_level = 690221;
constexpr std::array answers = {690245, 690246, 690247};
constexpr std::array greetings = {690248, 690249};

constexpr std::int64_t hour = 3600;
// People who have spoken in so many hours have each other.
constexpr std::int64_t hours_of_company = 6;
constexpr std::int64_t hours_between_stories = 2, hours_between_answers = 4;
// Whoever has reached this level knows the town.
constexpr int newcomers_below_level = 6;

// In letters that everybody can read, whatever language the player has.
bool hasReadableName(const Player& neighbour) {
    const std::string name = nameOf(neighbour);
    return !name.empty() && static_cast<unsigned char>(name.front()) < 0x80;
}

// The same few all day long: one gets to know them.
PlayerId speakerOf(World& world) {
    constexpr std::size_t talkative = 3;
    std::vector<PlayerId> town = neighbours(world);
    const auto last = std::ranges::partition(town, [&](PlayerId id) { return hasReadableName({world, id}); });
    if (last.begin() != town.begin()) town.erase(last.begin(), town.end());
    engine::Random draw(static_cast<std::uint64_t>(world.now / seconds_a_day));
    while (town.size() > talkative) std::erase(town, draw.oneOf(town));
    return world.random.oneOf(town);
}

// One that nobody has heard for long, or never.
int nextStory(World& world) {
    std::vector<int> fresh;
    for (int story = first_story; story <= last_story; ++story) {
        if (!world.database.has("SELECT 1 FROM town_story WHERE words = ?", story)) fresh.push_back(story);
    }
    if (!fresh.empty()) return world.random.oneOf(fresh);
    // Always the oldest, and they would come in the same order for ever.
    constexpr int old = 8;
    return world.random.oneOf(
        world.database.all<int>("SELECT words FROM town_story ORDER BY time, words LIMIT ?", old));
}

void tellStory(World& world, std::int64_t time) {
    const int story = nextStory(world);
    const Player speaker(world, speakerOf(world));
    world.database.run("INSERT OR REPLACE INTO town_story VALUES (?, ?)", story, time);
    speakForTown(speaker, story, story == own_level ? std::to_string(held(speaker, Count::level)) : "", time);
}

void speakTo(const Player& player, int words) {
    speakForTown({player.world, speakerOf(player.world)}, words, nameOf(player), player.now);
}

// --- When there is something to say

// Everybody reads their name then: a crowd has no more of that than of other lines.
bool isNew(const Player& player) {
    const auto level = held(player, Count::level);
    return level >= chat_from_level && level < newcomers_below_level && hasPlayedForAWhile(player) &&
           player.database.run("INSERT OR IGNORE INTO town_welcomed VALUES (?)", player.id) &&
           takeShare(player, Share::chat_lines);
}

bool waitsForAnswer(const Player& player, const Said& last) {
    return last.speaker == player.id &&
           player.database.run(
               "INSERT INTO town_answer VALUES (?1, ?2) ON CONFLICT DO UPDATE SET time = ?2 WHERE time < ?3",
               player.id, player.now, player.now - hours_between_answers * hour);
}

void talk(const Player& player) {
    auto& world = player.world;
    if (!world.neighbours) return;
    const auto said = saidToWorld(world, world.now - hours_of_company * hour);
    std::set<PlayerId> people;
    for (const Said& one : said) people.insert(one.speaker);
    std::erase_if(people, [&](PlayerId id) { return isNeighbour({world, id}); });
    if (people.size() > 1) return;
    if (isNew(player)) return speakTo(player, world.random.oneOf(greetings));
    if (!said.empty() && waitsForAnswer(player, said.front()))
        return speakTo(player, world.random.oneOf(answers));
    if (said.empty() || said.front().time <= world.now - hours_between_stories * hour)
        tellStory(world, world.now);
}

// Whoever comes after a long silence finds that somebody has been here.
void fillSilence(const Player& player) {
    auto& world = player.world;
    if (!world.neighbours || !saidToWorld(world, world.now - hours_of_company * hour).empty()) return;
    for (const std::int64_t minutes_ago : {190, 75, 20}) tellStory(world, world.now - minutes_ago * 60);
}

const Feature town_talk({
    .name = "town_talk",
    .tables = {"CREATE TABLE town_story (words INTEGER PRIMARY KEY, time INTEGER NOT NULL);"
               "CREATE TABLE town_greeted (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE);"
               "CREATE TABLE town_answer (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " time INTEGER NOT NULL)",
               // Whoever starts over is known all the same.
               "CREATE TABLE town_welcomed (player INTEGER PRIMARY KEY REFERENCES player ON DELETE CASCADE);"
               "INSERT INTO town_welcomed SELECT player FROM town_greeted;"
               "DROP TABLE town_greeted"},
    .comes = fillSilence,
    .minute = talk,
});

}  // namespace
}  // namespace server
