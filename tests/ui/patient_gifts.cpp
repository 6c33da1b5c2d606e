/*
 * Checks how gifts of patients and red packets appear as piles on the screen and are opened. They
 * are laid down on the server's side, by leaveGift or straight in the database; the tests then
 * wait until a pile is shown, press it and compare its count and what is held. Waits are
 * lengthened by late_ where an answer may be slow.
 */
#include "server/patient_gifts.h"

#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "hospital_game.h"

namespace {

class PatientGiftsOnScreen : public HospitalGame {
 protected:
    PatientGiftsOnScreen() : HospitalGame(9) {}

    void leave(const std::map<int, int>& traits) { leaveGift(player(), {300600, "7", traits}); }
    // False for a pile that doesn't exist as well as for a hidden one.
    static bool isShown(const char* name) { return find(name) && find(name)->shown(); }
    static std::string countOn(const char* pile) {
        return engine::widget<engine::Label>(*find(pile), "count").text();
    }
};

TEST_F(PatientGiftsOnScreen, ABoxIsPresentedAndOneAfterTheOtherIsOpened) {
    EXPECT_FALSE(isShown("boxes"));
    leave({{1000, 2}});

    play(3 + late_);
    ASSERT_TRUE(isShown("boxes"));
    leave({{1001, 3}, {1005, 3}});
    play(3 + late_);
    // Boxes are counted, not what lies in them: two gifts with three kinds of traits make 2.
    EXPECT_EQ(countOn("boxes"), "2");
    const auto money = held(server::Count::money);
    press("boxes");
    press("box");
    ASSERT_TRUE(until([] { return isShown("opened"); }));
    EXPECT_GT(held(server::Count::money), money);
    EXPECT_EQ(countOn("boxes"), "1");
    press("next");
    play(1);
    tap(*find("tap_to_open"));
    ASSERT_TRUE(until([] { return isShown("opened"); }));
    EXPECT_FALSE(isShown("next"));
    EXPECT_FALSE(isShown("boxes"));
}

// It comes between two other buttons, and these stay where they are.
TEST_F(PatientGiftsOnScreen, ATapMeansNoBoxThatHasJustCome) {
    player().database.run("INSERT INTO red_packet (player, kind, gems) VALUES (?, 300600, 3)", player().id);
    close();
    open();
    play(3 + late_);
    const auto ignored = [] {
        return std::pair{engine::stage().isTooEarly(*find("boxes")),
                         engine::stage().isTooEarly(*find("packets"))};
    };
    EXPECT_EQ(ignored(), std::pair(false, false));
    leave({{1000, 2}});
    // Goes on in small steps and stops as soon as the box is there. A whole second more, as below,
    // and the tap would count again.
    for (int frames = 0; frames < 100 && !isShown("boxes"); ++frames) frame(0.1);
    frame(0);
    EXPECT_EQ(ignored(), std::pair(true, false));
    play(1);
    EXPECT_EQ(ignored(), std::pair(false, false));
}

// They outlive the game, and the days on which they are given.
TEST_F(PatientGiftsOnScreen, ARedPacketWaitsForTheNextGame) {
    player().database.run("INSERT INTO red_packet (player, kind, gems) VALUES (?, 300600, 3)", player().id);
    close();
    open();
    ASSERT_TRUE(until([] { return isShown("packets"); }));
    const auto gems = held(server::Count::gems);
    press("packets");
    press("open", "closed");
    ASSERT_TRUE(until([] { return isShown("opened"); }));
    // The 3 are the gems of the row inserted above.
    EXPECT_EQ(held(server::Count::gems), gems + 3);
    EXPECT_FALSE(isShown("packets"));
}

}  // namespace
