/*
 * Follows letters from the server's mail table to the game's list, its mail window and the
 * greeting that tells of new ones. Tests put letters in on the server's side, wait until Letters
 * has them, then read or take them as a player would. Several break the connection, reopen the
 * game or slow the line in between, because what was told, read or paid must outlast that. Waiting
 * for the letters first matters: they reach the game only some time after sendLetter.
 */
#include <algorithm>

#include "app/config/dialog_id.h"
#include "app/mail/letters.h"
#include "app/server_link.h"
#include "app/views/greetings.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "hospital_game.h"
#include "server/mail.h"
#include "temporary_folder.h"
#include "ui/settings/reset_game_view.h"
#include "ui/windows/dialog_manager.h"

namespace {

class Mailbox : public HospitalGame {};

// It has room for five.
TEST_F(Mailbox, ShowsANewLetterBeforeThoseThatAreRead) {
    constexpr int year_is_over = 10103;
    auto& mail = Letters::getInstance();
    for (int i = 0; i < 6; ++i) sendLetter(player(), {.words = year_is_over});
    ASSERT_TRUE(until([&] { return mail.unread() >= 6; }));
    // The first letter whose item is 0. The loop below reads it again and again, and ends only if
    // a letter that has been read makes way for an unread one.
    const auto next = [&] { return *std::ranges::find(mail.letters(), 0, &MailRecord::item); };
    while (mail.unread() > 1) mail.read(next());
    EXPECT_FALSE(mail.isRead(next()));
}

TEST_F(Mailbox, TellsOnceOfTheSameLetters) {
    constexpr int year_is_over = 10103;
    const auto isTold = [] { return Greetings::getInstance().isWaiting(Greeting::letters); };
    const auto loseConnection = [&] {
        ServerLink::getInstance().netBroken();
        loadAnew();
        ASSERT_TRUE(until([] { return Letters::getInstance().unread() > 0; }));
    };
    sendLetter(player(), {.words = year_is_over});
    ASSERT_TRUE(until(isTold));
    // The greeting hasn't been taken yet, so it must still wait after loading. Once it is taken,
    // the same letters must not bring it back.
    loseConnection();
    EXPECT_TRUE(isTold()) << "nobody has heard of it";
    while (isTold()) Greetings::getInstance().takeFirst();
    loseConnection();
    EXPECT_FALSE(isTold());
    sendLetter(player(), {.words = year_is_over});
    EXPECT_TRUE(until(isTold));

    while (isTold()) Greetings::getInstance().takeFirst();
    // Two letters, less the oldest, plus a new one are two again. A game that compared only their
    // number would miss the new one.
    player().database.run("DELETE FROM letter WHERE id = (SELECT min(id) FROM letter)");
    loseConnection();
    sendLetter(player(), {.words = year_is_over});
    EXPECT_TRUE(until(isTold)) << "there are as many as before, but not the same";
}

TEST_F(Mailbox, TellsOfTheSameLettersOnceADay) {
    constexpr int year_is_over = 10103;
    const TemporaryFolder phone;
    // The folder stays the same for each opening, so what the game writes there is found by the
    // next one.
    data_ = phone.path;
    sendLetter(player(), {.words = year_is_over});
    // Each step counts from the server's time at that moment: the second opening comes 10 minutes
    // after the first round, the third a whole day after the second.
    for (const auto& [minutes, is_told] : {std::pair{5, true}, {10, false}, {24 * 60, true}}) {
        openAt(server_.now + minutes * 60);
        ASSERT_TRUE(until([] { return Letters::getInstance().unread() > 0; }));
        EXPECT_EQ(Greetings::getInstance().isWaiting(Greeting::letters), is_told) << minutes;
        while (Greetings::getInstance().isWaiting(Greeting::letters)) Greetings::getInstance().takeFirst();
    }
}

// They are others than those in the old one, also if there are no more.
TEST_F(Mailbox, TellsOfTheFirstLettersInANewHospital) {
    constexpr int year_is_over = 10103;
    const auto isTold = [] { return Greetings::getInstance().isWaiting(Greeting::letters); };
    close();
    const TemporaryFolder phone;
    data_ = phone.path;
    open();
    ResetGameView::getInstance();
    for (int letters = 0; letters < 3; ++letters) sendLetter(player(), {.words = year_is_over});
    ASSERT_TRUE(until([] { return Letters::getInstance().unread() == 3; }));
    while (isTold()) Greetings::getInstance().takeFirst();
    ServerLink::getInstance().send("reset_game");
    loadAnew();
    // The new hospital starts with no letters, and the one that follows is fewer than the three
    // told of before. It has to be told all the same.
    ASSERT_EQ(Letters::getInstance().unread(), 0u);
    sendLetter(player(), {.words = year_is_over});
    EXPECT_TRUE(until(isTold));
}

TEST_F(Mailbox, LeavesTheLetterOpenThatIsReadWhenAnotherOneComes) {
    constexpr int year_is_over = 10103;
    auto& mail = Letters::getInstance();
    sendLetter(player(), {.words = year_is_over});
    ASSERT_TRUE(until([&] { return mail.unread() == 1; }));
    openWindow(DialogId::mail);
    play(1 + late_);
    press("envelope1");
    sendLetter(player(), {.words = year_is_over});
    ASSERT_TRUE(until([&] { return mail.letters().size() == 2; }));
    play(1);
    ASSERT_TRUE(DialogManager::getInstance().isOpen(DialogId::mail));
    EXPECT_TRUE(find("letter")->visible());
    press("take");
    play(1);
    EXPECT_FALSE(DialogManager::getInstance().isOpen(DialogId::mail)) << "it encloses nothing";
}

// The list was written before the server heard of that.
TEST_F(Mailbox, RemembersWhatIsOpenedWhileTheListIsOnItsWay) {
    constexpr int year_is_over = 10103;
    playOverLine();
    auto& mail = Letters::getInstance();
    sendLetter(player(), {.words = year_is_over});
    ASSERT_TRUE(until([&] { return mail.unread() == 1; }));
    play(3);
    line_->delay = 1;
    sendLetter(player(), {.words = year_is_over});
    // With a second's delay each way, what is read now reaches the server a second later at the
    // earliest. A list written before that still calls the letter unread and must not undo the
    // reading.
    play(1.5);
    // Kept by id, since the new list may put the letter in another place.
    const std::string opened = mail.letters().front().id;
    mail.read(mail.letters().front());
    play(5);
    ASSERT_EQ(mail.letters().size(), 2u);
    EXPECT_TRUE(mail.isRead(*mail.find(opened)));
}

TEST_F(Mailbox, GivesWhatIsEnclosedInOneLetterAfterTheOther) {
    playOverLine();
    auto& mail = Letters::getInstance();
    for (const int gems : {2, 3}) sendLetter(player(), {.words = 10102, .item = 60000, .number = gems});
    ASSERT_TRUE(until([&] { return mail.letters().size() == 2; }));
    line_->delay = 1;
    const auto gems = held(server::Count::gems);
    // The window is opened for each letter, and the answer awaited before the next. The first
    // envelope is pressed both times, so the remaining letter has to move up; 2 and 3 gems make
    // the 5 below.
    for (const int left : {1, 0}) {
        openWindow(DialogId::mail);
        play(1);
        press("envelope1");
        press("take");
        awaitAnswers();
        EXPECT_EQ(std::ssize(mail.letters()), left);
    }
    EXPECT_EQ(held(server::Count::gems), gems + 5);
}

TEST_F(Mailbox, StampsWhatWasPaidAlsoWhereOneLetterIsRefused) {
    auto& mail = Letters::getInstance();
    for (const int gems : {2, 3}) sendLetter(player(), {.words = 10102, .item = 60000, .number = gems});
    ASSERT_TRUE(until([&] { return mail.letters().size() == 2; }));
    openWindow(DialogId::mail);
    play(1);
    // Taken on another device.
    player().database.run("DELETE FROM letter WHERE number = 2");
    // Counted after the deletion and before taking. The game still lists both letters, but the
    // server can pay only for the one with 3 gems, and one effect appears for it.
    const auto gems = held(server::Count::gems);
    const engine::Node& sky = *UILayers::getInstance().getLayer(window_effect_layer);
    press("take_all");
    awaitServer();
    play(0.4);
    EXPECT_EQ(sky.childCount(), 1u);
    EXPECT_EQ(held(server::Count::gems), gems + 3);
}

// The server has it no longer.
TEST_F(Mailbox, HasNoLetterThatHasRunOut) {
    auto& mail = Letters::getInstance();
    sendLetterToAll(server_.running.world(), {.ends = static_cast<std::int64_t>(server_.now) + 60});
    ASSERT_TRUE(until([&] { return mail.unread() == 1; }));
    openWindow(DialogId::mail);
    // Two seconds beyond the letter's end, and more where answers are late. With its only letter
    // gone, the window has to close without a press.
    play(62 + late_);
    EXPECT_EQ(mail.unread(), 0u);
    EXPECT_FALSE(DialogManager::getInstance().isOpen(DialogId::mail));
}

}  // namespace
