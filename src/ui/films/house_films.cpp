/*
 * Plays a short film in three shots over the whole screen and reports to the caller when it has
 * run its time and when it is closed. callFromGameSide starts it through show, which picks the
 * film, builds the screen and sets the timers for shots, bars and clock. Shooting draws each shot
 * on a stage that it empties first. The clock decides when the film counts as watched, while end,
 * reached by either button or by escape, stops the sound and removes the screen.
 */
#include "ui/films/house_films.h"

#include <algorithm>
#include <initializer_list>
#include <memory>
#include <string>
#include <utility>

#include "app/hospital_info.h"
#include "app/sound/sound_manager.h"
#include "app/views/ui_layers.h"
#include "data/films.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

const std::string layout = "ui/film.layout";

// When the second and the third shot begin: the film's music changes with them.
constexpr double help_comes = film_seconds / 3., helps = 2 * help_comes;

// The hall in which all films play: its picture, and how much of it a point of the map is.
constexpr engine::Size hall{1488, 600};
constexpr float enlarged = 2.4f;
// The near corner of its room, from the upper left, in points of the map.
constexpr engine::Point corner{170, 190};

// Behind everybody.
constexpr int backdrop = -1000;

// Tiles count from that corner, as on the map.
engine::Point placeOf(float x, float y) {
    // A step in x goes 38.4 to the right and 19.2 up, a step in y 38.4 to the left and 19.2 up.
    // Tile (0, 0) lands at (408, 144) and (1, 0) at (446.4, 163.2). The corner is measured from
    // the top but the hall from the bottom, hence the subtraction from its height.
    return {(corner.x + (x - y) * 16) * enlarged, hall.height - (corner.y - (x + y) * 8) * enlarged};
}

// A figure in a shot: look is the name of its picture in film/, x and y are its tile, and
// looks_left mirrors it.
struct Player {
    std::string look;
    float x, y;
    bool looks_left = false;
};

// What the camera sees: from which point of the hall on, to the right and down, and how near.
struct View {
    engine::Point from;
    float near;
};

// Holds only references, so the film's panel and the row must outlive it. Each shot begins with
// cut, which clears the stage; whatever is put there earlier would be lost.
class Shooting {
 public:
    Shooting(engine::Panel& film, const FilmRow& row) : film_(film), row_(row) {}

    void trouble() const {
        cut({{197, 65}, 1});
        play({{"nurse_alarmed", 1.3f, -4.3f},
              {"girl_waits", 9.6f, -4.7f, true},
              {"boy_waits", 12.8f, -4.9f, true}});
        engine::Node& who = play({asked("worried"), 5.6f, -4.8f, true});
        constexpr float shivers = 3;
        // The two moves cancel out, so the figure trembles on the spot however long the shot
        // lasts.
        who.run(engine::repeatForever(sequence(engine::moveBy(0.12, {shivers, 0}),
                                               engine::moveBy(0.12, {-shivers, 0}), engine::wait(0.6))));
        say(getlang(row_.question), who.position() + engine::Point{-24, 196});
        put("film/mind_" + std::to_string(row_.id), placeOf(9.6f, -4.7f) + engine::Point{50, 170});
    }

    // Whatever it is about comes in on a trolley.
    void help() const {
        cut({{178, 10}, 0.9f});
        play({{"nurse_shows", 1.6f, -4.6f},
              {asked("glad"), 5.4f, -3.4f},
              {"girl_cheers", 8.4f, -2.8f},
              {"boy_looks", 11.2f, -2.2f}});
        const engine::Point way{-420, 0};
        constexpr double seconds = 2.2;
        const auto comesIn = [&](engine::Node& node) {
            // Everything that comes in is placed where it should end, set back 420 to the right
            // and then moved left by as much.
            node.setPosition(node.position() - way);
            node.run(engine::moveBy(seconds, way).eased(engine::Ease::sineOut));
        };
        comesIn(play({"builder_pushes", 12.2f, -9.7f, true}));
        engine::Node& trolley = put("film/trolley", placeOf(9.2f, -8.6f) + engine::Point{0, 36});
        comesIn(trolley);
        // A child of the trolley, so it rides in with it.
        thing(trolley, 130, {trolley.size().width / 2, 64});
        hint();
    }

    void solved() const {
        cut({{254, 60}, 1});
        play({{"nurse_glad", 1.2f, -4.6f},
              {"girl_cheers", 11.6f, -6.2f, true},
              {"boy_pays", 14.4f, -6.6f, true}});
        engine::Node& who = play({asked("glad"), 3.4f, -5.4f});
        constexpr double hop = 0.3;
        who.run(engine::repeatForever(sequence(engine::moveBy(hop, {0, 14}).eased(engine::Ease::sineOut),
                                               engine::moveBy(hop, {0, -14}).eased(engine::Ease::sineIn))));
        engine::Node& rays = put("joy/rays", placeOf(8.4f, -5) + engine::Point{0, 80});
        // Just before the hall and behind all the players.
        rays.setZ(backdrop + 1);
        rays.setScale(0.8f);
        rays.run(engine::repeatForever(engine::rotateBy(24, 360)));
        engine::Node& shown = thing(stage(), 190, placeOf(8.4f, -5));
        // It grows from nothing out of its foot, as thing puts the picture's lower edge on the
        // point that is scaled.
        shown.setScale(0);
        shown.run(engine::scaleTo(0.4, 1).eased(engine::Ease::backOut));
        hint();
    }

 private:
    engine::Panel& stage() const { return widget<engine::Panel>(film_, "stage"); }
    // Whoever asks needs two pictures, one ending in _worried for the first shot and one in _glad
    // for the other two.
    std::string asked(const char* how) const { return std::string(row_.who) + "_" + how; }

    // A wider or higher screen comes nearer, so that the hall fills it.
    void cut(const View& view) const {
        engine::Panel& stage = this->stage();
        stage.removeChildren();
        auto& scene = *stage.parent();
        // The view is meant for a scene of 1138 by 485. At 1707 by 485 the factor is 1.5; a
        // smaller scene keeps 1 and sees less of the hall.
        const float near = view.near * std::max({1.f, scene.size().width / 1138, scene.size().height / 485});
        static_cast<engine::Panel&>(scene).setSpot(stage, {.free = true});
        stage.setAnchor({0, 1});
        stage.setScale(near);
        // With the anchor in the stage's upper left, this brings the point view.from to the upper
        // left of the scene. For (197, 65) at scale 1 the stage moves 197 to the left and 65 up.
        stage.setPosition({-view.from.x * near, scene.size().height + view.from.y * near});
        put("film/hall", {hall.width / 2, hall.height / 2}).setZ(backdrop);
    }

    engine::Node& put(const std::string& picture, engine::Point place) const {
        engine::Node& node = stage().add<engine::Sprite>(picture + ".png");
        stage().setSpot(node, {.free = true});
        node.setPosition(place);
        return node;
    }

    engine::Node& play(const Player& player) const {
        engine::Node& node = put("film/" + player.look, placeOf(player.x, player.y));
        constexpr float feet = 8.f / 104;
        // The anchor lies a little above the picture's lower edge, so that the feet and not the
        // edge stand on the tile.
        node.setAnchor({0.5f, feet});
        node.setFlipped(player.looks_left);
        // The smaller x + y, the nearer to the viewer: a sum of -3 gives 30 and covers a sum of 2
        // with -20.
        node.setZ(static_cast<int>(-10 * (player.x + player.y)));
        return node;
    }
    void play(std::initializer_list<Player> players) const {
        for (const Player& player : players) play(player);
    }

    // Returns the outer node, not the sprite. The sprite stands on it with its lower edge, so the
    // caller can move or scale the whole from its foot.
    engine::Node& thing(engine::Node& on, float size, engine::Point foot) const {
        auto& place = on.add<engine::Node>();
        place.setPosition(foot);
        auto& sprite = place.add<engine::Sprite>();
        sprite.setRoom({size, size});
        sprite.setImage(std::string(row_.what) + ".png");
        sprite.setAnchor({0.5f, 0});
        return place;
    }

    void say(std::string_view words, engine::Point mouth) const {
        auto bubble = engine::makeFromLayout(layout, "says");
        widget<Label>(*bubble, "words").setText(words);
        auto& said = static_cast<engine::Panel&>(stage().adopt(std::move(bubble), 1000));
        said.arrange();
        stage().setSpot(said, {.free = true});
        constexpr float tail = 26;
        // The lower right corner is the anchor. Moved 26 to the right of the mouth, it leaves the
        // tail above the speaker.
        said.setAnchor({1, 0});
        said.setPosition(mouth + engine::Point{tail, 0});
    }

    void hint() const { widget<Label>(film_, "words").setText(getlang(row_.hint)); }

    engine::Panel& film_;
    const FilmRow& row_;
};

}  // namespace

// For show 0 means that the film runs and 1 that it does not, while load is answered with 1. All
// other commands get 0 and do nothing.
std::optional<int> HouseFilms::callFromGameSide(Command command, int film) {
    constexpr int yes = 0, no = 1, is_there = 1;
    switch (command) {
        case Command::show:
            return show(Film{film}) ? yes : no;
        case Command::load:
            return is_there;
        default:
            return yes;
    }
}

bool HouseFilms::show(Film which) {
    engine::Node* const layer = UILayers::getInstance().getLayer(loading_layer);
    // One film at a time: while screen_ holds one, a second call is refused.
    if (!layer || screen_) return false;
    const auto films = filmsFor(HospitalInfo::getInstance().getLevel());
    // 0 means that no start has been drawn yet, so the draw begins at 1. With 5 films a draw of 5
    // plays index 0, then 1, 2 and so on round the list. The list must not be empty, as its size
    // divides.
    if (!next_) next_ = static_cast<std::size_t>(engine::random().between(1, static_cast<int>(films.size())));
    const FilmRow& row = *films[next_++ % films.size()];

    auto& veil = layer->add<engine::Veil>(255.f);
    screen_ = veil;
    engine::Panel& film = loadLayout(veil, layout);
    widget<engine::Sprite>(film, "pays").setImage("img/" + iconOf(paidBy(which)));
    veil.arrange();
    // Shared by the two timers below, which run long after this method has returned.
    const auto shooting = std::make_shared<const Shooting>(film, row);
    shooting->trouble();
    film.once(help_comes, [shooting] { shooting->help(); });
    film.once(helps, [shooting] { shooting->solved(); });
    film.everyFrame([&film, played = 0.](double seconds) mutable {
        played += seconds;
        constexpr double shots[] = {0, help_comes, helps, film_seconds};
        for (std::size_t shot = 1; shot < std::size(shots); ++shot) {
            // Each bar reckons its own share. In the middle of the second shot the three get 150,
            // 50 and -50 percent.
            const double share = (played - shots[shot - 1]) / (shots[shot] - shots[shot - 1]);
            widget<engine::Bar>(film, "shot" + std::to_string(shot))
                .setPercent(static_cast<float>(100 * share));
        }
    });

    // Shared, because the clock's text and the timer must see the same count.
    const auto left = std::make_shared<int>(film_seconds);
    const auto count = [&film, left] { widget<Label>(film, "clock").setText(std::to_string(*left)); };
    count();
    film.every(1, [this, &film, left, count] {
        // The timer goes on after the end; this keeps effective from being sent a second time.
        if (*left == 0) return;
        --*left;
        count();
        if (*left) return;
        for (const char* part : {"time", "leave"}) film.find(part)->setVisible(false);
        for (const char* part : {"over", "done"}) film.find(part)->setVisible(true);
        // The game's own music waits until whoever watched has left.
        hear("sound/film_over.mp3", true);
        // Sent only when the count reaches 0. Whoever leaves earlier causes closed alone.
        callback(Event::effective);
    });
    for (const char* way_out : {"leave", "done"}) widget<Button>(film, way_out).onClick([this] { end(); });
    veil.onEscape([this] { end(); });
    hear("sound/film.mp3");
    return true;
}

// Each tune is remembered so that end can stop it, above all the repeating one. With the sound off
// nothing is played or kept.
void HouseFilms::hear(const char* tune, bool repeats) {
    if (!SoundManager::getInstance().soundOff())
        tunes_.push_back(engine::sound().playEffect(tune, {.repeats = repeats, .walls = 0}));
}

void HouseFilms::end() {
    for (const engine::Sound::Handle tune : std::exchange(tunes_, {})) engine::sound().stopEffect(tune);
    // Removed before the caller hears of it, since show refuses as long as screen_ holds a film.
    screen_->remove();
    callback(Event::closed);
}
