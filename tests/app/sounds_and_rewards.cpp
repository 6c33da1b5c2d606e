/*
 * Covers music and its rests, the plates that announce rewards, and the short form of large
 * amounts. The music tests play sounds by id and read what is running from engine::sound(), where
 * an empty name means silence. The reward tests feed RewardAnimate directly or through
 * notice_rewarded messages, then read the plate on the tips layer or the places reported by
 * put_away.
 */
#include "app/records/opening.h"
#include "app/sound/sound_manager.h"
#include "app/views/goods.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/sound.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "game.h"
#include "net/server_messages.h"

namespace {

class SoundManagerTest : public GameTest {};

TEST_F(SoundManagerTest, PlaysWhatThePlayerWantsToHear) {
    auto& sounds = SoundManager::getInstance();
    sounds.playSound(SoundId::hospital_music);
    EXPECT_EQ(engine::sound().music(), "") << "nobody knows yet what the player wants";

    // The wish belongs to the player_id and is taken up by begin(), so begin() follows each change
    // of player below.
    app().player_id = "1";
    sounds.begin();
    sounds.playSound(SoundId::hospital_music);
    EXPECT_TRUE(engine::sound().music().starts_with("sound/city_sound"));
    // While this switch is on, stopSoundPlay() leaves the music running.
    sounds.stopMusicSwitch(true);
    sounds.stopSoundPlay(SoundId::hospital_music);
    EXPECT_NE(engine::sound().music(), "");
    sounds.stopMusicSwitch(false);
    sounds.stopSoundPlay(SoundId::hospital_music);
    // True means music off: the next playSound() stays silent and musicOff() holds for this
    // player.
    sounds.setMusicSwitch(true);
    sounds.playSound(SoundId::stage_music);
    EXPECT_EQ(engine::sound().music(), "");

    app().player_id = "2";
    sounds.begin();
    EXPECT_FALSE(sounds.musicOff()) << "that was somebody else's wish";
    app().player_id = "1";
    sounds.begin();
    EXPECT_TRUE(sounds.musicOff());
}

// Whoever switches the music off in a rest has switched it off.
TEST_F(SoundManagerTest, RestsAfterAPiece) {
    auto& sounds = SoundManager::getInstance();
    app().player_id = "1";
    sounds.begin();
    // Imitates a piece that has run out: the engine falls silent first, then reports the end.
    const auto end = [] {
        engine::sound().stopMusic();
        engine::sound().musicEnded();
    };
    for (const bool stopped : {false, true}) {
        sounds.playSound(SoundId::hospital_music);
        end();
        play(4);
        EXPECT_EQ(engine::sound().music(), "");
        if (stopped) sounds.stopSoundPlay(SoundId::hospital_music);
        // 24 seconds after the end the music is back by itself, unless it was stopped during the
        // rest.
        play(20);
        EXPECT_EQ(engine::sound().music().empty(), stopped);
    }
}

TEST_F(SoundManagerTest, GoesOnSoonAfterAFanfare) {
    auto& sounds = SoundManager::getInstance();
    app().player_id = "1";
    sounds.begin();
    // The fanfare comes either before the piece ends or one second into the rest. Both times music
    // is back 5 seconds after the end, while a plain rest is still silent after 4.
    for (const bool in_the_rest : {false, true}) {
        sounds.playSound(SoundId::hospital_music);
        if (!in_the_rest) sounds.playSound(SoundId::upgraded);
        engine::sound().stopMusic();
        engine::sound().musicEnded();
        play(1);
        if (in_the_rest) sounds.playSound(SoundId::upgraded);
        play(4);
        EXPECT_NE(engine::sound().music(), "");
        play(30);
    }
}

class RewardTest : public GameTest {
 protected:
    RewardTest() { UILayers::getInstance().initLayer(engine::stage().scene()); }
    // What the plate on the screen says.
    static std::string shown() {
        // The plate is looked up afresh on each call, and no plate gives an empty text. An amount
        // node that is not a Label would make the cast throw.
        const auto* layer = UILayers::getInstance().getLayer(tips_layer);
        const auto* const amount = layer->find("amount");
        return amount ? dynamic_cast<const engine::Label&>(*amount).text() : "";
    }
};

TEST_F(RewardTest, ComeOneAfterTheOther) {
    auto& rewards = RewardAnimate::getInstance();
    rewards.begin();
    rewards.showReward(60005, 1500);
    // A reward of nothing gets no plate, so +7 follows +1500 directly.
    rewards.showReward(60005, 0);
    rewards.showReward(60004, 3);  // Prestige has no picture.
    // Amounts may come as text. The key x is no item number and is passed over, as is the whole
    // message below, which holds no table.
    ServerMessages::getInstance().dispatch("notice_rewarded", {{"rewarded", R"({["60000"]="7",["x"]=1,})"}});
    ServerMessages::getInstance().dispatch("notice_rewarded", {{"rewarded", "no table"}});
    EXPECT_EQ(shown(), "+1500");
    play(1.35);
    EXPECT_EQ(shown(), "+7");
    play(1.35);
    EXPECT_EQ(shown(), "");
}

TEST_F(RewardTest, FliesFromWhereThePlayerHasTappedForIt) {
    auto& rewards = RewardAnimate::getInstance();
    rewards.begin();
    std::vector<engine::Point> from;
    const engine::Registration listens =
        rewards.put_away.listen([&](int, long long, engine::Point place) { from.push_back(place); });
    const engine::Size screen = engine::stage().size();
    const engine::Point button{100, 300}, named{screen.width / 2 - 155, screen.height - 32};
    tap(button);
    // Both rewards keep the place of the tap, although the second has to wait its turn. The one
    // given 10 seconds later starts from the fixed place instead, which on a 1280 by 720 screen
    // would be (485, 688).
    rewards.showReward(60005, 1500);
    rewards.showReward(60000, 3);
    play(10);
    rewards.showReward(60000, 3);
    EXPECT_EQ(from, (std::vector{button, button, named}));
}

// What the union gives each week comes with the login. The server tells it again until it was seen.
TEST_F(RewardTest, WaitUntilThePlayerSeesTheHospital) {
    app().record<Opening>().goes_on = true;
    RewardAnimate::getInstance().begin();
    bool waits = false;
    // The callback hears true while the reward is held back and false once it has been shown, so
    // waits must live until after catchUp().
    ServerMessages::getInstance().dispatch("notice_rewarded", {{"rewarded", R"({["60005"]="1500",})"}},
                                           [&](bool still) { waits = still; });
    play(1);
    EXPECT_EQ(shown(), "");
    EXPECT_TRUE(waits);
    app().record<Opening>().goes_on = false;
    RewardAnimate::getInstance().catchUp();
    play(1);
    EXPECT_EQ(shown(), "+1500");
    EXPECT_FALSE(waits);
}

class Amounts : public GameTest {};

TEST_F(Amounts, AreShortFromAMillionOn) {
    struct Case {
        const char* language;
        std::int64_t amount;
        const char* text;
    };
    // Digits are cut, not rounded: 1,290,000 gives 1.2M, and a zero after the point is dropped.
    // Chinese counts in steps of ten thousand, so 1,200,000 / 10,000 = 120万 and 2,790,000,000 /
    // 100,000,000 = 27.9亿.
    const Case cases[] = {{"en", 999'999, "999,999"},    {"en", 1'000'000, "1M"},
                          {"en", 1'290'000, "1.2M"},     {"en", 250'000'000, "250M"},
                          {"gr", 1'200'000, "1,2 Mio."}, {"cn", 1'200'000, "120万"},
                          {"en", 2'790'000'000, "2.7B"}, {"cn", 2'790'000'000, "27.9亿"}};
    for (const auto& [language, amount, text] : cases) {
        selectLanguage(language);
        EXPECT_EQ(shortNumber(amount), text);
    }
    // The language is shared by the whole program, so it is put back for the tests that follow.
    selectLanguage("en");
}

}  // namespace
