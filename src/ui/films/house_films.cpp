#include "ui/films/house_films.h"

#include <memory>
#include <string>

#include "app/dataModel/hospital_info.h"
#include "app/sound/sound_manager.h"
#include "app/views/ui_layers.h"
#include "data/films.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr double answer_after = 4;

// Somebody comes in and asks.
void playQuestion(engine::Panel& film, const FilmRow& row) {
    constexpr double way = 0.6, hop = 0.35;
    engine::Node& who = *film.find("who");
    const engine::Point place = who.position();
    who.setPosition(place - engine::Point{500, 0});
    who.run(sequence(engine::moveTo(way, place).eased(engine::Ease::backOut),
                     engine::repeatForever(sequence(
                         engine::moveTo(hop, place + engine::Point{0, 12}).eased(engine::Ease::sineOut),
                         engine::moveTo(hop, place).eased(engine::Ease::sineIn), engine::wait(0.5)))));
    widget<Label>(film, "words").setText(getlang(row.question));
}

void playHint(engine::Panel& film, const FilmRow& row) {
    constexpr double appears = 0.4, swings = 0.5, turn = 24;
    constexpr float tilt = 5;
    engine::Node &rays = *film.find("rays"), &thing = *film.find("thing");
    rays.setVisible(true);
    rays.run(engine::repeatForever(engine::rotateBy(turn, 360)));
    thing.setVisible(true);
    thing.setScale(0);
    thing.run(engine::scaleTo(appears, 1).eased(engine::Ease::backOut));
    thing.run(
        engine::repeatForever(sequence(engine::rotateTo(swings, tilt), engine::rotateTo(swings, -tilt))));
    widget<Label>(film, "words").setText(getlang(row.hint));
    film.arrange();
}

}  // namespace

std::optional<int> HouseFilms::callFromGameSide(Command command, int) {
    constexpr int yes = 0, no = 1, is_there = 1;
    switch (command) {
        case Command::show:
            return show() ? yes : no;
        case Command::load:
            return is_there;
        default:
            return yes;
    }
}

bool HouseFilms::show() {
    engine::Node* const layer = UILayers::getInstance().getLayer(loading_layer);
    if (!layer || screen_) return false;
    const auto films = filmsFor(HospitalInfo::getInstance().getLevel());
    if (!next_) next_ = static_cast<std::size_t>(engine::random().between(1, static_cast<int>(films.size())));
    const FilmRow& row = *films[next_++ % films.size()];

    auto& veil = layer->add<engine::Veil>(255.f);
    screen_ = veil;
    engine::Panel& film = loadLayout(veil, "ui/film.layout");
    widget<engine::Sprite>(film, "ground").setImage("kit/tint_" + std::string(row.colour) + ".png");
    widget<engine::Sprite>(film, "who").setImage(std::string(row.who) + ".png");
    widget<engine::Sprite>(film, "what").setImage(std::string(row.what) + ".png");
    film.find("thing")->setVisible(false);
    veil.arrange();
    playQuestion(film, row);
    film.once(answer_after, [&film, &row] { playHint(film, row); });

    const auto left = std::make_shared<int>(film_seconds);
    const auto count = [&film, left] { widget<Label>(film, "clock").setText(std::to_string(*left)); };
    count();
    film.every(1, [this, &film, left, count] {
        if (*left == 0) return;
        --*left;
        count();
        if (*left) return;
        for (const char* part : {"time", "leave"}) film.find(part)->setVisible(false);
        for (const char* part : {"over", "done"}) film.find(part)->setVisible(true);
        callback(Event::effective);
    });
    for (const char* way_out : {"leave", "done"}) widget<Button>(film, way_out).onClick([this] { end(); });
    veil.onEscape([this] { end(); });
    if (!SoundManager::getInstance().soundOff()) tune_ = engine::sound().playEffect("sound/film.mp3");
    return true;
}

void HouseFilms::end() {
    engine::sound().stopEffect(tune_);
    screen_->remove();
    callback(Event::closed);
}
