/*
 * Drives a server in this process through game clients and checks what becomes of letters, notices
 * and the documents an operator writes. A letter starts either with sendLetter, for one player, or
 * with postLetter, which puts a document into the "letters" folder, where it stays until
 * emptyPostBox has the world act on it. A client then lists its letters, marks them as read and
 * takes what is enclosed, and the tests compare the answers with the player's record or the
 * database. Days go by through server.pass, which moves the server's clock for all clients alike.
 */
#include "server/mail.h"

#include <sys/stat.h>
#include <unistd.h>

#include <fstream>

#include "data/items.h"
#include "data/letters.h"
#include "data/progress.h"
#include "engine/digest.h"
#include "engine/files.h"
#include "framework/json.h"
#include "log_lines.h"
#include "server/chat.h"
#include "server/deeds.h"
#include "server/post_box.h"
#include "server/union.h"
#include "server/why.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

using server::Count;

constexpr int thank_you = 10102;
constexpr double day = 86400;

class MailTest : public testing::Test {
 protected:
    // player() looks the player up by game.player, so the login has to come before a test sends
    // its first letter.
    MailTest() { game.logIn(); }

    server::Player player() { return server.player(game.player); }
    // The answer carries the list as JSON text in "rt", which has to be parsed a second time.
    // Places in a list count from 1, so the first letter is [1].
    Value letters(TestGame& of) {
        return parseJson(
            of.ask("get_sys_reward_lst", Value::table(), "get_sys_reward_lst_resp")["rt"].text());
    }
    Value letters() { return letters(game); }
    // True when the enclosed things were handed over. A letter that is somebody else's, already
    // taken or out of date gives false, as does an id that isn't a number.
    Value take(TestGame& taker, const Value& id) {
        return taker.ask("get_sys_reward", {{"type", 2}, {"id", id}}, "get_sys_reward_resp")["ret"];
    }

    // The server has to stand before the game, which is built from it; members are made in this
    // order and destroyed in the reverse one.
    TestServer server;
    TestGame game{server};
};

TEST_F(MailTest, WhatIsInALetterIsTakenOnce) {
    sendLetter(player(), {thank_you, gem_item, 10});
    sendLetter(player(), {thank_you, 452, 2});
    game.wait("email_update_resp");
    const Value all = letters();
    ASSERT_EQ(all.size(), 2);
    // "tp" tells how to read the rest: with "0" the gems are in "num", with "6" the item is in
    // "reward_item", and "10", in the next test, has nothing enclosed.
    EXPECT_EQ(all[1]["tp"], Value("0"));
    EXPECT_EQ(all[1]["num"], Value("10"));
    EXPECT_EQ(all[2]["tp"], Value("6"));
    EXPECT_EQ(all[2]["reward_item"], Value("452"));

    // Counted before the first try, so that the sum below covers all four: two by the owner, one
    // by somebody else and one with a malformed id may add 10 together, not 20.
    const auto gems = game.record()["hg"].integer();
    TestGame other(server);
    other.logIn("somebody else's long id");
    EXPECT_EQ(take(other, all[1]["id"]), Value(false));
    EXPECT_EQ(take(game, all[1]["id"]), Value(true));
    EXPECT_EQ(take(game, all[1]["id"]), Value(false));
    // The id has to be refused as a whole. Cut down to the number 12, or taken as a piece of SQL,
    // it could stand for some letter.
    EXPECT_EQ(take(game, "12 OR 1=1"), Value(false));
    EXPECT_EQ(game.record()["hg"].integer(), gems + 10);
    EXPECT_EQ(letters().size(), 1);
}

TEST_F(MailTest, ALetterStaysReadAndGoesWhenItsTimeIsOver) {
    sendLetter(player(), {thank_you});
    const Value letter = letters()[1];
    EXPECT_EQ(letter["tp"], Value("10"));
    game.send("read_email", {{"id", letter["id"]}});
    // The list of read letters comes as text, with each id in quotes, so a single letter 3 would
    // be ["3"].
    EXPECT_EQ(game.ask("get_sys_reward_lst", Value::table(), "get_sys_reward_lst_resp")["read_lst"],
              Value("[\"" + letter["id"].text() + "\"]"));
    // Time ends a letter that has been read but not taken: it is gone from the list, and its id is
    // refused.
    server.pass(61 * day);
    EXPECT_EQ(take(game, letter["id"]), Value(false));
    EXPECT_EQ(letters().size(), 0);
}

// A union can take somebody in and send them away all day long.
TEST_F(MailTest, LettersWithNothingInThemDontPileUp) {
    // Sent first, so it is the oldest when the 60 empty ones push in. A limit that went by age
    // alone would drop this one before the others.
    sendLetter(player(), {thank_you, gem_item, 10});
    for (int i = 0; i < 60; ++i) sendLetter(player(), {thank_you});
    const Value all = letters();
    // The 50 empty letters that are kept, and the one with gems, which doesn't count towards them.
    EXPECT_EQ(all.size(), 51);
    EXPECT_EQ(all[1]["num"], Value("10"));
}

TEST_F(MailTest, ALetterToAllIsTakenOnceByEach) {
    const TemporaryFolder folder;
    // The stream is a temporary that closes at the end of the statement, so the whole document is
    // on the disk before postLetter reads it. The title lacks "cn" on purpose.
    std::ofstream(folder / "news.json") << R"({"title": {"en": "Moved"}, "content": {"cn": "搬好了",
        "en": "The move is done."}, "item": 60000, "number": 7, "days": 2})";
    server::postLetter(folder / "news.json", folder.path);
    server::emptyPostBox(server.running.world(), folder.path);
    // The second round must find nothing left to send. Otherwise each player would have the letter
    // twice, and the counts at the end would be 2 and 1.
    server::emptyPostBox(server.running.world(), folder.path);
    sendLetter(player(), {thank_you});

    // This player comes into being after the letter went out and still gets it.
    TestGame other(server);
    other.logIn("somebody else's long id");
    for (TestGame* const one : {&game, &other}) {
        const Value letter = letters(*one)[1];
        EXPECT_EQ(letter["tp_target"], Value("0"));
        EXPECT_EQ(letter["lang"], Value(""));
        // Without a Chinese title the English one fills the field, while the text has its own
        // Chinese version and uses that.
        EXPECT_EQ(letter["title_cn"], Value("Moved"));
        EXPECT_EQ(letter["txt_cn"], Value("搬好了"));
        // One letter serves both players, yet reading and taking are remembered for each: the
        // second round of the loop would fail if the first had used the letter up.
        one->send("read_email", {{"id", letter["id"]}});
        EXPECT_EQ(one->ask("get_sys_reward_lst", Value::table(), "get_sys_reward_lst_resp")["read_lst"],
                  Value("[\"" + letter["id"].text() + "\"]"));
        const auto gems = one->record()["hg"].integer();
        EXPECT_EQ(take(*one, letter["id"]), Value(true));
        EXPECT_EQ(take(*one, letter["id"]), Value(false));
        EXPECT_EQ(one->record()["hg"].integer(), gems + 7);
    }
    // The personal letter is what remains here; the other player had none.
    EXPECT_EQ(letters().size(), 1);
    EXPECT_EQ(letters(other).size(), 0);
}

TEST_F(MailTest, AGiftToAllIsToldAtOnce) {
    const TemporaryFolder folder;
    std::ofstream(folder / "gift.json") << R"({"gift": 10102, "item": 60000, "number": 5})";
    server::postLetter(folder / "gift.json", folder.path);
    server::emptyPostBox(server.running.world(), folder.path);
    // A gift doesn't wait to be listed: the client hears of it unasked as soon as the box is
    // emptied.
    const Value gift = unserialize(game.wait("get_system_reward_lst_resp")["r_server"]);
    EXPECT_EQ(gift["item"], Value(60000));
    EXPECT_EQ(gift["num"], Value(5));
}

TEST_F(MailTest, ANoticeIsReadAtOnce) {
    const TemporaryFolder folder;
    // Writes, posts and delivers one document, then returns the notice that the connected game
    // hears.
    const auto post = [&](const char* document) {
        std::ofstream(folder / "notice.json") << document;
        server::postLetter(folder / "notice.json", folder.path);
        server::emptyPostBox(server.running.world(), folder.path);
        return game.wait("notice_system");
    };
    EXPECT_EQ(post(R"({"notice": "Back in a minute"})")["content"], Value("Back in a minute"));
    // A notice can be a text, sent as "content", or a number, sent as "index" with its parameters
    // serialized in "param", counted from 1.
    const Value notice = post(R"({"notice": 600266, "number": 5})");
    EXPECT_EQ(notice["index"], Value(600266));
    EXPECT_EQ(unserialize(notice["param"])[1], Value(5));
}

// What the documents for whoever looks after the players do.
class OperatorTest : public MailTest {
 protected:
    // Nothing when it went out, or why not.
    std::optional<std::string> post(const std::string& document) {
        std::ofstream(folder_ / "letter.json") << document;
        const auto posted = server::postLetter(folder_ / "letter.json", folder_.path);
        // True even for a document that is refused: it has been dealt with, and the reason is
        // found through the posted path. False means that the box has to be tried again, as when
        // the database can't write.
        EXPECT_TRUE(server::emptyPostBox(server.running.world(), folder_.path));
        return server::refusalOf(posted);
    }
    // The client sends the digest of the password, not the password itself. In these tests "90005"
    // is a login that worked, "90004" a wrong password and "90006" somebody shut out.
    static Value logIn(TestGame& game, const std::string& name, const std::string& password) {
        return game.ask("login_account",
                        {{"login_account", name}, {"login_pwd", engine::md5(password)}, {"version", "1.0"}},
                        "login_response")["login_state"];
    }

    TemporaryFolder folder_;
    // The base class has logged in by the time this is set. It keeps the number of the player even
    // after the account is deleted.
    const std::string id_ = game.player;
};

TEST_F(OperatorTest, ShutsSomebodyOutAndLetsThemInAgain) {
    EXPECT_EQ(post(R"({"shut_out": )" + id_ + R"(, "days": 2, "reason": "Selling gold"})"), std::nullopt);
    while (!game.closed()) game.listen();
    TestGame again(server);
    const Value answer = again.logIn();
    EXPECT_EQ(answer["login_state"], Value("90006"));
    // For somebody shut out, this field carries the operator's reason instead of accounts.
    EXPECT_EQ(answer["account_list"], Value("Selling gold"));
    // Zero days lift the ban, and then no reason is needed. The refused connection is still open
    // and can log in at once.
    EXPECT_EQ(post(R"({"shut_out": )" + id_ + R"(, "days": 0})"), std::nullopt);
    EXPECT_EQ(again.logIn()["login_state"], Value("90005"));
}

TEST_F(OperatorTest, DeletesAnAccountAndLeavesItsUnionALeader) {
    TestGame other(server);
    other.logIn("somebody else's long id");
    auto& world = server.running.world();
    // The first row of a new table gets the id 1, which enter uses below.
    world.database.run("INSERT INTO players_union (name, founded) VALUES ('Owls', 0)");
    // The player who will be deleted enters first, so that the other has to move up to leader.
    for (const TestGame* const one : {&game, &other}) enter(server.player(one->player), 1);
    giveNotice(server.player(id_), "Rude words");
    EXPECT_EQ(post(R"({"delete": )" + id_ + "}"), std::nullopt);
    EXPECT_FALSE(world.database.has("SELECT 1 FROM players_union WHERE instr(notice, 'Rude')"));
    other.ask("reply_msg", {{"m_id", id_}, {"msg", "Hello?"}}, "reply_msg_resp");
    EXPECT_EQ(other.wait("refused")["why"], Value(static_cast<int>(server::Why::is_gone)));
    EXPECT_EQ(unionOf(server.player(other.player))->title, UnionTitle::leader);
    // Counted before the next login, since the same long id then makes a new player with a new
    // number.
    EXPECT_EQ(world.database.first<int>("SELECT count(*) FROM player"), 1);
    EXPECT_EQ(world.database.first<int>("SELECT count(*) FROM account"), 2) << "the other one, and nobody's";
    TestGame again(server);
    EXPECT_NE(again.logIn()["login_pid"].text(), id_);
    EXPECT_EQ(post(R"({"delete": 17})"), "there is no player 17");
}

TEST_F(OperatorTest, GivesANewPasswordAndKeepsNone) {
    const Value anna = {{"account", "Anna"}, {"pwd", engine::md5("forgotten")}, {"email", "a@example.org"}};
    game.ask("signup", anna, "signup_response");
    // Signed up as "Anna" and written "anna" here: the name is found whatever its case.
    std::ofstream(folder_ / "new.json") << R"({"login": "anna", "password": "fresh air"})";
    const auto posted = server::postLetter(folder_ / "new.json", folder_.path);
    // Has to be read before the box is emptied, which takes the document away.
    EXPECT_EQ(engine::readFile(posted)->find("fresh air"), std::string::npos);
    EXPECT_TRUE(server::emptyPostBox(server.running.world(), folder_.path));
    EXPECT_EQ(logIn(game, "Anna", "forgotten"), Value("90004"));
    EXPECT_EQ(logIn(game, "Anna", "fresh air"), Value("90005"));
    EXPECT_TRUE(post(R"({"login": "Ben", "password": "x"})").has_value());
    EXPECT_THROW(server::readLetter(R"({"login": "anna", "password": "fresh air "})", 0),
                 std::invalid_argument)
        << "nobody can type it";
}

// Whoever has taken over a server's user may have put a link there, and root may have copied the data to
// where nobody else goes.
TEST(PostBox, IsFilledByRootAsByTheServersOwnUser) {
    if (::geteuid() != 0) GTEST_SKIP() << "only root can be somebody else";
    constexpr uid_t nobody = 65534;
    // Follows links, as stat does. A path that can't be looked up gives uid_t(-1), which equals
    // neither root nor nobody, so a missing file fails the comparison.
    const auto ownerOf = [](const std::filesystem::path& path) {
        struct stat about {};
        return ::stat(path.c_str(), &about) == 0 ? about.st_uid : uid_t(-1);
    };
    const TemporaryFolder closed, roots;
    // Nobody but the owner, root, gets through this folder, although "data" inside it will belong
    // to somebody else.
    std::filesystem::permissions(closed.path, std::filesystem::perms::owner_all);
    const auto folder = closed / "data";
    std::filesystem::create_directory(folder);
    std::ofstream(roots / "notice.json") << R"({"notice": "Hello"})";
    const auto post = [&] {
        ASSERT_EQ(::chown(folder.c_str(), nobody, nobody), 0);
        // Runs in a child process, so whatever posting changes about its process, such as the
        // user, ends there. The child leaves by _exit, without destructors, and the temporary
        // folders remain for the parent. An exception is accepted, because the owners of the files
        // decide.
        EXPECT_EXIT(
            {
                try {
                    server::postLetter(roots / "notice.json", folder);
                } catch (const std::exception&) {
                }
                ::_exit(0);
            },
            testing::ExitedWithCode(0), "");
    };
    // Posting through the link must not hand root's own folder to the other user.
    std::filesystem::create_directory_symlink(roots.path, folder / "letters");
    post();
    EXPECT_EQ(ownerOf(roots.path), 0);
    // Removes the link and not the folder it points to, so the next post has to make a real one.
    std::filesystem::remove(folder / "letters");
    post();
    EXPECT_EQ(ownerOf(folder / "letters"), nobody);
    for (const auto& letter : std::filesystem::directory_iterator(folder / "letters"))
        EXPECT_EQ(ownerOf(letter), nobody);
}

TEST_F(MailTest, ALetterWaitsForTheDiskAndGoesOutOnce) {
    const TemporaryFolder folder;
    auto& world = server.running.world();
    std::ofstream(folder / "news.json") << R"({"title": {"en": "News"}, "content": {"en": "All is well."}})";
    server::postLetter(folder / "news.json", folder.path);
    // Kept from before the delivery, to put the same document back later.
    std::filesystem::copy(folder / "letters", folder / "copy");
    {
        const ErrorLines errors;
        // Makes each write fail, as a full disk would. The letter must then stay in the box.
        world.database.run("PRAGMA query_only = ON");
        EXPECT_FALSE(server::emptyPostBox(world, folder.path));
        world.database.run("PRAGMA query_only = OFF");
    }
    // The document has to be gone after this, since the copy that follows doesn't overwrite and
    // would throw if the file were still there.
    EXPECT_TRUE(server::emptyPostBox(world, folder.path));
    // The server ended before it could take the document away.
    std::filesystem::copy(folder / "copy", folder / "letters");
    EXPECT_TRUE(server::emptyPostBox(world, folder.path));
    EXPECT_EQ(letters().size(), 1);
}

TEST_F(MailTest, AFaultyLetterToAllIsRefused) {
    const std::string words = R"("title": {"en": "News"}, "content": {"en": "All is well."})";
    // These words alone pass, so the cases below that add to them fail for what is added.
    EXPECT_NO_THROW(server::readLetter("{" + words + "}", 0));
    for (const std::string& faulty :
         {std::string("News"), std::string(R"({"title": {"en": "News"}})"),
          std::string(R"({"title": {"en": "a\nb"}, "content": {"en": "All is well."}})"),
          R"({"title": {"en": ")" + std::string(61, 'a') + R"("}, "content": {"en": "All is well."}})",
          std::string(R"({"notice": 1})"), std::string(R"({"gift": 10102})"),
          std::string(R"({"gift": 1, "item": 60000})"), "{" + words + R"(, "numbr": 20000})",
          "{" + words + R"(, "item": 1})", "{" + words + R"(, "number": 20})",
          "{" + words + R"(, "item": 60000, "number": -5})", "{" + words + R"(, "days": "soon"})",
          // None of them is 0, which would lift it.
          std::string(R"({"silence": 17, "hours": 0.5})"),
          std::string(R"({"shut_out": 17, "days": 0.5, "reason": "Noise"})")})
        EXPECT_THROW(server::readLetter(faulty, 0), std::invalid_argument) << faulty;
}

// Every level that brings one has something that can be enclosed.
TEST_F(MailTest, ThanksComeWithLevels) {
    const auto top = HospitalLevelRow::all().back().exp;
    for (int level = 1; level < 50; ++level) game.give({{Count::experience, top}});
    const Value all = letters();
    // Keeps the loop below from passing because there was nothing to take.
    EXPECT_GT(all.size(), 5);
    for (const auto& [place, letter] : all) EXPECT_EQ(take(game, letter["id"]), Value(true));
}

TEST_F(MailTest, WhoeverComesBackAfterDaysFindsOnePresent) {
    // Uses send and hears instead of ask, because there is no answer when nothing is offered.
    const auto isOffered = [this] {
        game.send("get_baits");
        return game.hears("response_baits");
    };
    EXPECT_FALSE(isOffered());
    server.pass(2.5 * day);
    EXPECT_FALSE(isOffered());
    game.send("claim_baits");
    EXPECT_FALSE(game.hears("response_claim"));

    // Each number is a further absence after the last claim: 3 and 8 days bring kind "1", 15 and
    // 400 bring kind "2".
    for (const auto& [days, kind] : {std::pair{3, "1"}, {8, "1"}, {15, "2"}, {400, "2"}}) {
        server.pass(days * day);
        // A game that runs tells so before it asks.
        game.ask("refresh_time", Value::table(), "refresh_time_resp");
        const Value offer = game.ask("get_baits", Value::table(), "response_baits");
        EXPECT_EQ(offer["tp"], Value(kind));
        EXPECT_EQ(game.ask("claim_baits", Value::table(), "response_claim")["item"], offer["item"]);
        game.send("claim_baits");
        EXPECT_FALSE(game.hears("response_claim"));
        EXPECT_FALSE(isOffered());
    }

    for (int i = 0; i < 4; ++i) {
        server.pass(day);
        // Four days go by, enough for a present, but a deed on each of them counts as being there.
        did(server.player(game.player), server::Deed::fee_earned);
    }
    EXPECT_FALSE(isOffered()) << "somebody was here";

    server.pass(15 * day);
    const Value best = game.ask("get_baits", Value::table(), "response_baits");
    // The shorter absence that follows must not replace the better offer with a new one.
    server.pass(3 * day);
    EXPECT_EQ(game.ask("get_baits", Value::table(), "response_baits"), best) << "it waits for the player";
}

}  // namespace
