/*
 * Drives notices from a web server within the test to the window on the stage and back. The tests
 * put JSON pages on the server, let the notices fetch them, let time pass until a window opens and
 * read its title, then close it and wait for the requests that follow. Which versions were closed
 * is remembered for each server address, and maintenance goes before the other notices.
 */
#include "app/notices/notice_mgr.h"

#include "engine/http.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/json.h"
#include "game.h"
#include "log_lines.h"
#include "web_server.h"

namespace {

// State "1" puts a notice on show and "0" holds it back. The Chinese text differs from the title,
// so a test would notice the wrong language.
std::string document(const std::string& title, const std::string& version, const std::string& state = "1") {
    const Value words = {{"cn", "中文"}, {"en", title}};
    return writeJson({{"title", words}, {"content", words}, {"version", version}, {"state", state}});
}

class Notices : public GameTest {
 protected:
    Notices() {
        selectLanguage("en");
        enter();
    }

    void enter() {
        engine::stage().setScene(engine::make<engine::Node>());
        app().cur_scene = engine::stage().scene();
    }
    void write(const std::string& name, const std::string& text) {
        web_.pages["/vexa_notice/" + name + ".json"] = text;
    }
    void fetch() {
        ASSERT_TRUE(until([&] {
            // The server is driven from this same loop: it has to be updated while the client
            // waits, or the request would not be answered.
            web_.server.update(0);
            return !engine::http().busy();
        }));
    }
    void start() {
        application_.notices.begin(web_.address());
        application_.notices.setServer();
        fetch();
    }
    // The title on show after the next check.
    std::string next() {
        play(5.1);
        const auto* const title = engine::stage().scene().find("title");
        return title ? static_cast<const engine::Label*>(title)->text() : "";
    }
    void close() {
        engine::widget<engine::Button>(engine::stage().scene(), "close").click();
        // Closing a maintenance notice asks for it again, so the answer is awaited here before the
        // test goes on.
        fetch();
    }

    WebServer web_;
};

TEST_F(Notices, EachVersionOpensOnceOneAfterTheOther) {
    write("notice", document("one", "1"));
    write("server_notice", document("off", "1", "0"));
    write("server_notice_300", document("three", "1"));
    start();
    EXPECT_EQ(next(), "one");
    // Still open, so the next check neither replaces it nor moves on to the one that waits.
    EXPECT_EQ(next(), "one");
    close();
    EXPECT_EQ(next(), "three");
    // The player goes on to another scene before having read it.
    enter();
    EXPECT_EQ(next(), "three");
    close();
    EXPECT_EQ(next(), "");

    write("notice", document("new", "2"));
    start();
    // Only the raised version opens again. "three" still has version 1, which was closed before.
    EXPECT_EQ(next(), "new");
    close();
    EXPECT_EQ(next(), "");
}

TEST_F(Notices, EachWebServerCountsItsOwnVersions) {
    write("notice", document("one", "1"));
    start();
    EXPECT_EQ(next(), "one");
    close();
    write("notice", document("of a friend", "1"));
    // The friend's version 1 opens although version 1 was closed at home. In the second round it
    // has been closed there too, and nothing opens.
    for (const char* const title : {"of a friend", ""}) {
        application_.notices.begin(web_.address(), "https://a.friend");
        fetch();
        EXPECT_EQ(next(), title);
        if (*title) close();
    }
}

TEST_F(Notices, MaintenanceComesBackUntilItIsOver) {
    write("notice", document("one", "1"));
    write("maintain", document("closed", ""));
    start();
    EXPECT_EQ(next(), "closed");
    close();
    EXPECT_EQ(next(), "closed");
    write("maintain", document("closed", "", "0"));
    close();
    // This one was held back while maintenance lasted, not lost.
    EXPECT_EQ(next(), "one");
    close();

    // Nobody can log in meanwhile: it is told before.
    write("maintain", document("closed again", ""));
    application_.notices.begin(web_.address());
    fetch();
    EXPECT_EQ(next(), "closed again");
    web_.pages.erase("/vexa_notice/maintain.json");
    close();
    EXPECT_EQ(next(), "");

    // Or the player waits for the server, which lets them in.
    write("maintain", document("closed", ""));
    application_.notices.begin(web_.address());
    fetch();
    EXPECT_EQ(next(), "closed");
    web_.pages.erase("/vexa_notice/maintain.json");
    application_.notices.setServer();
    fetch();
    // Nobody closed the window: the new answer without maintenance takes it away.
    EXPECT_EQ(next(), "");
}

TEST_F(Notices, WhatCannotBeShownIsLeftOut) {
    const std::string long_text(9000, 'x');
    // In turn: nothing, no JSON, a list, an object without its fields, a line break in the title,
    // 9000 letters, and a character that reverses the direction of the text. Each costs exactly
    // one line in the log.
    const std::string broken[] = {"",
                                  "<html>",
                                  "[]",
                                  "{}",
                                  document("two\nlines", "1"),
                                  document(long_text, "1"),
                                  document("a\u202eb", "1")};
    for (const std::string& text : broken) {
        const ErrorLines errors;
        write("notice", text);
        start();
        EXPECT_EQ(errors.size(), 1) << text.substr(0, 60);
        EXPECT_EQ(next(), "") << text.substr(0, 60);
    }
}

}  // namespace
