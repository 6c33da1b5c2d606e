#include "server/kept_hospitals.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <map>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <tuple>
#include <utility>

#include "data/patients.h"
#include "data/quests.h"
#include "data/stages.h"
#include "server/deeds.h"
#include "server/hospital.h"
#include "server/records.h"
#include "server/rooms.h"
#include "server/table_writer.h"

namespace server {
namespace {

std::int64_t numberIn(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(1);
    std::int64_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// Up to the next mark, which is gone afterwards.
std::string_view cut(std::string_view& text, char mark) {
    const std::string_view first = text.substr(0, text.find(mark));
    text.remove_prefix(std::min(text.size(), first.size() + 1));
    return first;
}

std::vector<std::string_view> split(std::string_view line) {
    std::vector<std::string_view> cells;
    while (!line.empty()) cells.push_back(cut(line, '\t'));
    return cells;
}

// What the numbers of a column count from, by the word behind its name: "built+time" from now,
// "room+room" from the last room that anybody has.
class Starts {
 public:
    explicit Starts(const Player& player)
        : player_(player), all_{{"time", player.now}, {"day", player.today()}} {}

    std::int64_t of(std::string_view what) {
        const auto found = all_.find(what);
        if (found != all_.end()) return found->second;
        const auto last =
            player_.database.first<std::int64_t>("SELECT seq FROM sqlite_sequence WHERE name = ?", what);
        return all_.emplace(what, last.value_or(0)).first->second;
    }

 private:
    const Player& player_;
    std::map<std::string, std::int64_t, std::less<>> all_;
};

bool isCounted(std::string_view cell) {
    return cell.starts_with('+') || cell.starts_with('-');
}

// A table of the hospital: "#" with its name and its columns, then its rows.
void putUpTable(const Player& player, std::string_view header, std::string_view& lines, Starts& starts) {
    std::vector<std::string_view> columns = split(header);
    const std::string_view table = columns.front();
    std::vector<std::optional<std::int64_t>> from;
    for (std::string_view& column : columns) {
        std::string_view rest = column;
        column = cut(rest, '+');
        from.push_back(rest.empty() ? std::nullopt : std::optional(starts.of(rest)));
    }
    columns.front() = "player";
    TableWriter writer(player.database, table, columns);
    writer.clear(player.id);
    while (!lines.empty() && lines.front() != '#') {
        std::string_view line = cut(lines, '\n');
        std::vector<TableWriter::Cell> cells = {player.id};
        for (std::size_t place = 1; place < columns.size(); ++place) {
            const std::string_view cell = cut(line, '\t');
            if (cell == "\\N") {
                cells.emplace_back();
            } else if (from[place] && isCounted(cell)) {
                cells.emplace_back(numberIn(cell) + *from[place]);
            } else {
                cells.emplace_back(cell);
            }
        }
        writer.add(cells);
    }
}

}  // namespace

std::filesystem::path keptIn(const std::filesystem::path& resources) {
    return resources / "hospitals.zip";
}

KeptHospitals::KeptHospitals(const World& world) : archive_(world.kept_hospitals) {
    for (const std::string& name : archive_.names()) {
        std::string_view level = name;
        const auto run = static_cast<int>(numberIn(cut(level, '/')));
        all_.push_back({run, static_cast<int>(numberIn(level))});
    }
    std::ranges::sort(all_, {}, [](const KeptHospital& one) { return std::tuple(one.run, one.level); });
}

void KeptHospitals::putUp(const Player& player, const KeptHospital& hospital) const {
    const std::string name = std::to_string(hospital.run) + "/" + std::to_string(hospital.level);
    const auto kept = archive_.read(name);
    if (!kept) throw std::runtime_error("there is no kept hospital " + name);
    Transaction all(player.database);
    Starts starts(player);
    std::string_view lines = *kept;
    while (!lines.empty()) {
        const std::string_view header = cut(lines, '\n');
        putUpTable(player, header.substr(1), lines, starts);
    }
    // What was being built then is finished: the builders are free, and it is ranked as it will be.
    for (Room room : roomsOf(player)) {
        room.built = 0;
        if (room.upgraded) {
            room.upgraded = player.now;
            room.reachLevel();
        }
        keepRoom(player, room);
    }
    all.commit();
}

void putUpGrown(const Player& player, int level) {
    const KeptHospitals kept(player.world);
    const auto grown = std::ranges::min_element(kept.all(), {}, [level](const KeptHospital& one) {
        return one.level < level ? std::numeric_limits<int>::max() : one.level;
    });
    if (grown == kept.all().end() || grown->level < level)
        throw std::runtime_error("no kept hospital has reached level " + std::to_string(level));
    kept.putUp(player, *grown);
    // Who begins here wants to play, not to be told of each patient who is new.
    for (const DiseaseRow& disease : DiseaseRow::all())
        player.database.run("INSERT OR IGNORE INTO disease_met VALUES (?, ?)", player.id, disease.id);
    // Nor of today's present: it has been taken.
    if (const auto days = times(player, Deed::day_played))
        player.database.run("INSERT OR IGNORE INTO calendar_present VALUES (?, ?)", player.id,
                            (days - 1) % LoginDayRow::days + 1);
    // Nor to wait until tomorrow for a film or a challenge.
    for (const Deed deed : {Deed::video_watched, Deed::stage_tried_free})
        player.database.run("UPDATE deed SET today = 0 WHERE player = ? AND deed = ?", player.id,
                            static_cast<int>(deed));
    // The challenges that its goals count stand on the map as won, each as fast as its stars ask for.
    for (const int won : subjectsOf(player, Deed::stage_won)) {
        const auto* const stage = StageRow::get(won);
        const auto stars = static_cast<std::size_t>(starsOf(player, won));
        if (stage)
            player.database.run("INSERT INTO stage_best VALUES (?, ?, ?, ?)", player.id, won,
                                stage->time[stars - 1], player.now);
    }
    // And whoever took in its patients isn't here.
    player.database.run("DELETE FROM deed WHERE player = ? AND deed = ?", player.id,
                        static_cast<int>(Deed::patient_handed_over));
    // The books know when everybody came who works here: one a day.
    player.database.run(
        "INSERT INTO staff_history (player, kind, event, time, star)"
        " SELECT player, kind, 'recuilt', ?2 - 86400 * ROW_NUMBER() OVER (ORDER BY id DESC), star"
        " FROM member WHERE player = ?1 ORDER BY id",
        player.id, player.now);
    // In a holiday's shop there is something to choose from, too.
    constexpr int points = 500;
    exchange(player, {{Count::party_score, points}}, Reason::none);
}

}  // namespace server
