#include <vector>

#include "app/stored_login.h"
#include "engine/http.h"
#include "framework/log.h"
#include "game.h"
#include "web_server.h"

namespace {

class DiagnosticsTest : public GameTest {
 protected:
    DiagnosticsTest() : GameTest({.channel = "offical"}) {
        web_.answer = "{}";
        application_.diagnostics.start(web_.address());
    }

    // Every request that has arrived when nobody waits for an answer any more.
    std::vector<std::string> requests() {
        EXPECT_TRUE(until([&] {
            web_.server.update(0);
            return !engine::http().busy();
        }));
        return std::exchange(web_.requests, {});
    }

    WebServer web_;
};

TEST_F(DiagnosticsTest, ReportsEachErrorOnce) {
    for (int time = 0; time < 50; ++time) logError("no room");
    auto sent = requests();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_TRUE(sent[0].starts_with("POST /qvberrors/qvberrors.php?pid=nil HTTP"));
    EXPECT_TRUE(sent[0].ends_with("msg=" + engine::encodeUrl(R"({"cmd":2,"err":"[android]no room"})")))
        << sent[0];

    app().player_id = "7&x=1";
    logError("no room");
    sent = requests();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_TRUE(sent[0].starts_with("POST /qvberrors/qvberrors.php?pid=7%26x%3D1 "));
}

// A server that lies has new words for ever: each report is a connection, and the web server has few.
TEST_F(DiagnosticsTest, ReportsNoEndOfErrors) {
    constexpr int many = 300;
    for (int error = 0; error < many; ++error) logError("there is no message " + std::to_string(error));
    const std::size_t sent = requests().size();
    EXPECT_GT(sent, 0u);
    EXPECT_LT(sent, many);
}

TEST_F(DiagnosticsTest, PassesOnTheLogOfTheDevice) {
    app().player_id = "42";
    shell_.logLines("a/b c");
    const auto sent = requests();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_TRUE(sent[0].starts_with("GET /qvblog.php?log=pid%3A42-%3Ea%2Fb%20c "));
}

TEST_F(DiagnosticsTest, AsksForTheIdentityUntilItIsKnown) {
    StoredLogin{"anna b", "guest"}.save();
    IdentityCheck check;
    // It is kept for good, and read at each start.
    const std::string endless = R"({"pi":")" + std::string(2u << 20, 'x') + R"("})";
    for (const std::string& answer :
         {std::string("no JSON"), std::string(R"({"code":1})"), endless, std::string(R"({"pi":"proof"})")}) {
        web_.answer = answer;
        EXPECT_TRUE(app().pi.empty());
        check.start(web_.address());
        const auto sent = requests();
        ASSERT_EQ(sent.size(), 1u);
        // Whoever reads the addresses that were asked for doesn't learn who it is.
        EXPECT_TRUE(sent[0].starts_with("POST /isauthcn.php "));
        EXPECT_TRUE(sent[0].ends_with("\r\n\r\nid=anna%20b"));
    }
    EXPECT_EQ(app().pi, "proof");
    app().pi.clear();
    check.start(web_.address());
    EXPECT_TRUE(requests().empty());
    EXPECT_EQ(app().pi, "proof");
}

}  // namespace
