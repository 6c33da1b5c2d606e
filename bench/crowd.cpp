// How well one sees the people in the kept hospitals: a mean of so many who stand or walk about in the first
// view, and of these, whose face lies behind somebody else, behind a thing or under a sign; and of the nurses
// at the desks. After 40, 70 and 100 seconds, in four games each.
//
//     build/game/bench/bench_crowd [GAMES [LEVEL ...]]
#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <vector>

#include "app/life/on_show.h"
#include "app/map/cutout.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/people/role.h"
#include "data/rooms.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "figure.h"
#include "levels.h"
#include "play_game.h"

namespace {

using engine::Point;

// A Wednesday, on which nothing else goes on.
constexpr std::int64_t wednesday = 1'794'391'200;

// All pictures on the map, in the order in which they are drawn, and whose they are.
struct Drawn {
    const engine::Sprite* picture;
    const Role* whose;
    bool is_sign;
};

void list(const engine::Node& node, const Role* whose, bool is_sign, std::vector<Drawn>& all) {
    if (!node.visible()) return;
    const auto* const role = dynamic_cast<const Role*>(&node);
    const auto children = node.children();
    const auto listBelow = [&](bool behind) {
        for (const engine::Node* const child : children) {
            if ((child->z() < 0) == behind)
                list(*child, role ? role : whose, is_sign || child->z() >= over_map::locks, all);
        }
    };
    listBelow(true);
    const auto* const picture = dynamic_cast<const engine::Sprite*>(&node);
    if (picture && picture->image()) all.push_back({picture, whose, is_sign});
    listBelow(false);
}

struct Count {
    int moments = 0, people = 0, by_others = 0, by_things = 0, by_signs = 0, nurses = 0;
};

// A face is hidden when one sees less than two thirds of it.
void look(const engine::Node& map, const hospital::Hospital& hospital, Count& count) {
    constexpr float face = 44, wide = 11, high = 10;
    std::vector<Drawn> all;
    list(map, nullptr, false, all);
    ++count.moments;
    for (auto drawn = all.begin(); drawn != all.end(); ++drawn) {
        const Role* const role = drawn->whose;
        if (!role || drawn->picture != &role->figure()) continue;
        const hospital::Person* const person = hospital.people.find(role->who());
        const hospital::Room* const room = person ? hospital.rooms.find(person->walker.floor) : nullptr;
        if (!person || (room && room->type != desk_room)) continue;
        const Point feet = map.toLocal(role->toScreen({role->size().width / 2, 0}));
        int others = 0, things = 0, signs = 0;
        for (const int row : {-1, 0, 1}) {
            for (const int column : {-1, 0, 1}) {
                const Point place = map.toScreen(feet + Point{column * wide, face + row * high});
                const auto over = std::find_if(drawn + 1, all.end(), [&](const Drawn& one) {
                    const Point local = one.picture->toLocal(place);
                    const engine::Size size = one.picture->size();
                    return one.whose != role && engine::Rect{0, 0, size.width, size.height}.contains(local) &&
                           one.picture->shown() && isDrawnAt(*one.picture, local);
                });
                if (over != all.end()) ++(over->whose ? others : over->is_sign ? signs : things);
            }
        }
        const bool is_hidden = others + things + signs > 3;
        if (room) {
            count.nurses += is_hidden;
            continue;
        }
        ++count.people;
        if (!is_hidden) continue;
        const int most = std::max({others, things, signs});
        ++(others == most ? count.by_others : things == most ? count.by_things : count.by_signs);
    }
}

void measure(int level, int games) {
    Count count;
    for (int seed = 1; seed <= games; ++seed) {
        Options options;
        options.data = std::filesystem::temp_directory_path() / ("crowd-" + engine::randomHex(8));
        options.language = "en";
        options.hospital = level;
        options.width = 1600, options.height = 900;
        constexpr std::array moments = {40, 70, 100};
        std::size_t next = 0;
        std::optional<double> began;
        playGame(options, wednesday, seed, 600, [&] {
            if (!began) began = engine::clock().now();
            if (engine::clock().now() - *began < moments[next]) return false;
            look(*MapMgr::getInstance().getMap(), *OnShow::getInstance().hospital(), count);
            return ++next == moments.size();
        });
        std::filesystem::remove_all(options.data);
    }
    const auto mean = [&count](int all) { return static_cast<double>(all) / count.moments; };
    std::printf("%5d %7.1f %10.1f %10.1f %9.1f %7.1f\n", level, mean(count.people), mean(count.by_others),
                mean(count.by_things), mean(count.by_signs), mean(count.nurses));
    std::fflush(stdout);
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto [games, levels] = Levels(count, words, 4, {12, 20, 30, 45});
    std::puts("level  people  by others  by things  by signs  nurses");
    for (const int level : levels) measure(level, games);
    figure("measured", static_cast<double>(levels.size()), "");
    return verdict();
}
