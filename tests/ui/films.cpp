/*
 * Takes films from the offer to the reward and checks when one is paid, kept over a restart,
 * refused or offered again the next day. waitForFilm comes before each film, since the offer isn't
 * there at once, and toShowAd starts it. When a film was seen to its end, the reward waits until
 * toGainReward fetches it. The last part touches the shop for tickets and the cars that stand
 * outside.
 */
#include "data/films.h"

#include "app/config/dialog_id.h"
#include "app/films/film_rewards.h"
#include "app/map/tile_mgr.h"
#include "app/progress/tutorial.h"
#include "app/server_link.h"
#include "app/views/windows.h"
#include "data/map/tiles.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "hospital_game.h"
#include "server/deeds.h"

namespace {

class FilmsOnScreen : public HospitalGame {
 protected:
    static FilmRewards& films() { return FilmRewards::getInstance(); }
    // A minute lies between two films.
    bool waitForFilm() {
        // Steps of 5 seconds up to 80, which is more than the minute between two films. The offer
        // is asked for once more at the end, so the result holds for the moment of return.
        for (int seconds = 0; seconds < 80 && !films().offers(Film::gems); seconds += 5) play(5);
        return films().offers(Film::gems);
    }
};

TEST_F(FilmsOnScreen, AFilmPaysWhoeverStaysToTheEnd) {
    ASSERT_TRUE(waitForFilm());
    films().toShowAd(Film::gems);
    // Left after 3 seconds. The full length of a film then goes by, so a reward that merely
    // counted time would show up here.
    play(3);
    press("leave");
    play(film_seconds);
    EXPECT_FALSE(films().rewardWaits(Film::gems));

    ASSERT_TRUE(waitForFilm());
    films().toShowAd(Film::gems);
    play(film_seconds + 1);
    ASSERT_TRUE(until([] { return films().rewardWaits(Film::gems); }));
    press("done");
    play(1);
    EXPECT_FALSE(find("done"));

    // The reward hasn't been fetched yet, so it must outlast a restart.
    close();
    open();
    ASSERT_TRUE(until([] { return films().rewardWaits(Film::gems); })) << "it has waited";
    // Read after the restart and just before fetching, so that the one gem more can only be the
    // reward.
    const auto gems = held(server::Count::gems);
    films().toGainReward(Film::gems);
    EXPECT_TRUE(until([&] { return held(server::Count::gems) == gems + 1; }));
    EXPECT_TRUE(until([] { return !films().rewardWaits(Film::gems); }));
}

TEST_F(FilmsOnScreen, PatientsPassBeforeTheCars) {
    for (const char* name : {"film_car", "staff_car"}) {
        const engine::Node* const car = find(name);
        ASSERT_TRUE(car) << name;
        // Half the height below the car's middle is its lower edge, where it meets the pavement.
        // Somebody on that tile has to be drawn after the car, so their order must be higher.
        const Tile pavement =
            TileMgr::getInstance().positionToTile(car->position() - engine::Point{0, car->size().height / 2});
        EXPECT_LT(car->z(), Tiles::getZorder(pavement)) << name;
    }
}

// Its card would come and go behind the film.
TEST_F(FilmsOnScreen, ANewLevelWaitsForTheEndOfTheFilm) {
    ASSERT_TRUE(waitForFilm());
    constexpr int last_step = 70029;
    Tutorial::getInstance().reach(last_step);
    films().toShowAd(Film::gems);
    give({{server::Count::level, 1}});
    // A minute is plenty for the card to appear if it didn't wait for the film.
    play(60);
    EXPECT_FALSE(find("ui/level_up.layout"));
    press("done");
    EXPECT_TRUE(inTime([] { return find("ui/level_up.layout"); }));
}

TEST_F(FilmsOnScreen, AFilmPaysAlsoWhenNothingReachedTheServerMeanwhile) {
    ASSERT_TRUE(waitForFilm());
    films().toShowAd(Film::gems);
    // Moves the engine and the server's clock by hand, second by second, in place of play. The
    // film runs to its end, one second beyond its length included, and then the connection breaks
    // before the game loads again.
    for (int second = 0; second <= film_seconds; ++second) {
        engine_->frame(1);
        server_.now += 1;
    }
    ServerLink::getInstance().netBroken();
    loadAnew();
    EXPECT_TRUE(until([] { return films().rewardWaits(Film::gems); }));
}

TEST_F(FilmsOnScreen, WhoHasSeenAllOfTodaysFindsNewOnesTomorrow) {
    constexpr double day = 86400;
    // Enters the whole day's number of films for both kinds directly, instead of watching them.
    for (const Film film : {Film::tickets, Film::gems})
        did(player(), server::Deed::video_watched, filmsADay(film), static_cast<int>(film));
    // Comes to 90 seconds before midnight: if 30000 seconds of the day are gone, 56310 are added,
    // which makes 86310 of 86400. waitForFilm uses up to 80 of the 90, and the 20 seconds after it
    // lead into the new day.
    openAt(server_.now + day - 90 - std::fmod(server_.now, day));
    ASSERT_TRUE(until([] { return films().hasHadEnough(Film::gems); }));
    EXPECT_FALSE(waitForFilm());
    play(20);
    EXPECT_TRUE(until([] { return !films().hasHadEnough(Film::gems); }));
    EXPECT_TRUE(waitForFilm());
}

TEST_F(FilmsOnScreen, TwoThumbsAskAboutOneGood) {
    give({{server::Count::ad_tickets, 50}});
    openWindow(DialogId::film_shop);
    play(1 + late_);
    const auto goods = find("goods")->children();
    using Phase = engine::Touch::Phase;
    // Both fingers go down before either is lifted, so the two taps overlap. Finger 0 is on the
    // first good and finger 1 on the second.
    for (const Phase phase : {Phase::began, Phase::ended}) {
        for (const int finger : {0, 1}) {
            const engine::Node& good = *goods.at(static_cast<std::size_t>(finger));
            engine::stage().touch(finger, phase,
                                  good.toScreen({good.size().width / 2, good.size().height / 2}));
        }
    }
    play(1);
    ASSERT_TRUE(find("trade"));
    // Closes one window only. Had both taps opened a question, the second would still be found.
    engine::closeFrontWindow();
    play(1);
    EXPECT_FALSE(find("trade"));
}

}  // namespace
