/*
 * Tests the chat window, its lists of lines and the marks for unread ones. Most lines are
 * dispatched as messages, as if the server had sent them, so a test decides who speaks and in
 * which order; two tests send through the server or a line that can be cut. The window makes older
 * rows over several frames, so rows are counted only after lookAround. Marks and rows belong to
 * the window, while ChatMgr keeps the lines themselves.
 */
#include "app/chat/chat_mgr.h"

#include "app/config/button_id.h"
#include "app/config/dialog_id.h"
#include "app/server_link.h"
#include "app/views/heralds.h"
#include "engine/keyboard.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "ui/hud/menu_manager.h"
#include "ui/windows/dialog_manager.h"

namespace {

class Talk : public HospitalGame {
 protected:
    Talk() : HospitalGame(30) {}

    // The record travels serialized inside msg, with the server's present time beside it. Answers
    // of another shape, such as chat_wait, are dispatched directly.
    static void hear(const char* message, const Value& record) {
        ServerMessages::getInstance().dispatch(
            message, {{"msg", serialize(record)}, {"time", std::to_string(app().server_time)}});
    }
    static void hearWorld(const std::string& words, const char* pid = "7") {
        hear("recv_msg_in_world", {{"tp", 10}, {"pid", pid}, {"name", "Ben"}, {"level", 9}, {"msg", words}});
    }
    // Older lines are made one in a frame.
    void lookAround() {
        // With one line made in a frame, 200 frames are enough for the 200 rows that the list
        // keeps, and they take only one second together.
        for (int line = 0; line < 200; ++line) frame(0.005);
    }
    static engine::List& rows() { return engine::widget<engine::List>(engine::stage().scene(), "world"); }
    static void openChat() { DialogManager::getInstance().showWindow(DialogId::chat, true); }
    static void closeChat() { DialogManager::getInstance().showWindow(DialogId::chat, false); }
};

TEST_F(Talk, WordsThatNobodyHasHeardComeBack) {
    openChat();
    auto& words = engine::widget<engine::TextField>(engine::stage().scene(), "words_to_say");
    words.setText("Hello everybody");
    press("send");
    ASSERT_EQ(words.text(), "");
    // The field is emptied as soon as the words are sent, and a refusal puts them back. Reason 1
    // allows another try at once; after reason 2 the words stay in the field when send is pressed.
    ServerMessages::getInstance().dispatch("chat_wait", {{"why", 1}});
    EXPECT_EQ(words.text(), "Hello everybody");
    press("send");
    EXPECT_EQ(words.text(), "") << "nobody who is too new is too fast";
    words.open();
    engine::keyboard().typed("again");
    ServerMessages::getInstance().dispatch("chat_wait", {{"why", 2}});
    // The refused words go in front of what was typed meanwhile, so neither is lost.
    EXPECT_EQ(words.text(), "Hello everybody again");
    press("send");
    EXPECT_EQ(words.text(), "Hello everybody again");
}

TEST_F(Talk, WhoeverHasSaidSomethingWritesOn) {
    openChat();
    engine::widget<engine::TextField>(engine::stage().scene(), "words_to_say").open();
    for (const char* const words : {"Hello", "everybody"}) {
        // Checked at the start of each round: in the second it proves that sending the first word
        // has left the keyboard open.
        ASSERT_TRUE(engine::keyboard().isOpen());
        engine::keyboard().typed(words);
        engine::keyboard().pressed(engine::Keyboard::Key::enter);
    }
    EXPECT_TRUE(engine::keyboard().isOpen()) << "the second came too soon, and waits there";
}

TEST_F(Talk, WordsThatWereLostWithTheConnectionComeBack) {
    // Looks the field up each time, because loading anew builds the scene again and a kept
    // reference would point to the old field.
    const auto words = []() -> engine::TextField& {
        return engine::widget<engine::TextField>(engine::stage().scene(), "words_to_say");
    };
    playOverLine();
    openChat();
    // The line hangs first, so the words leave the field without an answer, and is cut afterwards.
    // That makes them lost, not refused.
    line_->hang();
    words().setText("Hello everybody");
    press("send");
    ASSERT_EQ(words().text(), "");
    line_->cut();
    ServerLink::getInstance().netBroken();
    loadAnew();
    openChat();
    EXPECT_EQ(words().text(), "Hello everybody");
    press("send");
    closeChat();
    // This time the connection holds and no answer has been played for. Putting the words back now
    // could make the player say them twice.
    openChat();
    EXPECT_EQ(words().text(), "") << "they may only be on their way";
}

TEST_F(Talk, WhoeverReadsStaysThereWhileOthersTalk) {
    constexpr const char* shielded = "8";
    ServerMessages::getInstance().dispatch(
        "response_shield_somebody",
        {{"ret", "0"}, {"list", serialize(Value::list({shielded, app().server_time}))}});
    constexpr const char* loud = "9";
    for (int line = 0; line < 205; ++line)
        hearWorld("Line " + std::to_string(line), line % 100 == 20 ? loud : "7");
    openChat();
    lookAround();
    EXPECT_EQ(rows().items().size(), 200u);
    EXPECT_EQ(rows().scrolled(), rows().reach()) << "the last line comes first";

    // In the middle, new lines and those that go for them move nothing, and what is not heard even less.
    rows().scrollTo({0, 3000});
    hearWorld("Nobody listens to me", shielded);
    ASSERT_FLOAT_EQ(rows().scrolled().y, 3000);
    const engine::Node& read = *rows().items()[60];
    const float place = read.toScreen({}).y;
    for (const char* words :
         {"One more", "And a long one that takes up several lines, since it goes on and on and on"})
        hearWorld(words);
    lookAround();
    // Two lines came in below and the two oldest went above. The list has to scroll by the height
    // of those that went, or the row would jump on the screen.
    EXPECT_FLOAT_EQ(read.toScreen({}).y, place);
    EXPECT_EQ(rows().items().size(), 200u);

    // One of these was above, the other below.
    ServerMessages::getInstance().dispatch(
        "response_shield_somebody",
        {{"ret", "0"}, {"list", serialize(Value::list({loud, app().server_time}))}});
    lookAround();
    // Shielding the loud player takes out two rows, 200 - 2 = 198. Only the one above the reader
    // has to be made up for.
    EXPECT_EQ(rows().items().size(), 198u);
    EXPECT_FLOAT_EQ(read.toScreen({}).y, place);

    // After a lost connection, many come at once.
    rows().scrollTo(rows().reach());
    // Whoever is at the end is carried along, unlike the reader in the middle; three lines in a
    // row must not leave the view behind.
    for (const char* words : {"Are you there?", "Hello?", "The last word"}) hearWorld(words);
    lookAround();
    EXPECT_EQ(rows().scrolled(), rows().reach());
}

TEST_F(Talk, NothingThatIsWrittenLeavesItsLine) {
    openChat();
    std::string tower = "H";
    for (int mark = 0; mark < 60; ++mark) tower += "\xcc\x80";
    // Writing from right to left, 60 accents on one letter, a line without a break, and signs that
    // could be taken for a format: each must be kept as it was typed and stay within its row.
    for (const std::string& words :
         {std::string("שלום"), tower, std::string(140, 'W'), std::string("#609607 %s")}) {
        hearWorld(words);
        const engine::Node& row = *rows().items().back();
        EXPECT_TRUE(row.clipping());
        EXPECT_EQ(engine::widget<engine::Label>(const_cast<engine::Node&>(row), "words").text(), words);
        EXPECT_LE(row.size().width, rows().size().width);
    }
}

TEST_F(Talk, WhatMembersHaveSaidIsMarkedUntilItIsRead) {
    const auto hearMember = [] {
        hear("dispatch_msg", {{"tp", 3}, {"pid", "7"}, {"name", "Ben"}, {"level", 9}, {"msg", "Hello"}});
    };
    const auto onButton = [] { return Heralds::getInstance().isAsking(Herald::chat); };
    const auto onTab = [] { return find("tab2")->find("new")->visible(); };
    // The button isn't there during a visit.
    MenuManager::getInstance().setBtnVisible(ButtonId::chat, false);
    // Arrives while the button is hidden. The mark has to be remembered and show once the button
    // is back.
    hearMember();
    MenuManager::getInstance().setBtnVisible(ButtonId::chat, true);
    EXPECT_TRUE(onButton());

    openChat();
    EXPECT_TRUE(onTab()) << "the world has nothing new to say";
    closeChat();
    EXPECT_TRUE(onButton()) << "nobody has read it";
    openChat();
    press("tab2");
    // The tab of the members is open now, so what arrives counts as read at once and leaves no
    // mark on the tab or the button.
    hearMember();
    EXPECT_FALSE(onTab());
    closeChat();
    EXPECT_FALSE(onButton());
}

TEST_F(Talk, APatientWhomSomebodyHasTakenInIsOfferedNoMore) {
    auto& chat = ChatMgr::getInstance();
    const Value offer = {
        {"tp", 4}, {"pid", "7"}, {"name", "Ben"}, {"model_id", 300001}, {"transfer_id", "12"}};
    hear("dispatch_msg", offer);
    ASSERT_EQ(chat.lines(ChatChannel::members).size(), 1u);
    // The same offer with delete set changes the line that is there: the count stays 1 and the
    // kind becomes taken, with no line added or removed.
    Value taken = offer;
    taken.set("delete", true);
    hear("dispatch_msg", taken);
    ASSERT_EQ(chat.lines(ChatChannel::members).size(), 1u);
    EXPECT_EQ(chat.lines(ChatChannel::members).front().kind, ChatLine::Kind::taken);
}

TEST_F(Talk, WhatThePlayerSaysComesBackFromTheServer) {
    auto& chat = ChatMgr::getInstance();
    const auto& lines = chat.lines(ChatChannel::world);
    EXPECT_FALSE(chat.say(ChatChannel::world, "  "));
    EXPECT_TRUE(chat.say(ChatChannel::world, "Hello"));
    EXPECT_TRUE(until([&] { return lines.size() == 1; }));
    EXPECT_TRUE(lines.front().isOwn());
    // Refused because the first line was only just said. After 22 seconds the player may speak
    // again, here with an emoji.
    EXPECT_FALSE(chat.say(ChatChannel::world, "And again")) << "everybody gets their turn";
    play(22);
    EXPECT_TRUE(chat.sendEmoji(ChatChannel::world, 10001));
    EXPECT_TRUE(until([&] { return lines.size() == 2; }));
    EXPECT_FALSE(chat.say(ChatChannel::members, "Is anybody there?")) << "there is no union";

    // As after a restart.
    ServerMessages::getInstance().dispatch("response_latest_world",
                                           {{"list", "{}"}, {"time", "0"}, {"shield", "{}"}});
    // The empty answer above clears the lines, so the two that are waited for must come from the
    // server. The player's own recent line among them keeps the pause going, which is why the next
    // words are refused.
    ServerLink::getInstance().send("latest_world");
    EXPECT_TRUE(until([&] { return lines.size() == 2; }));
    EXPECT_FALSE(chat.say(ChatChannel::world, "Here I am again"));
}

}  // namespace
