#include <vector>

#include "engine/http.h"
#include "engine/socket.h"
#include "engine/store.h"
#include "framework/log.h"
#include "game.h"

namespace {

// Writes down every request and answers it.
class WebServer {
 public:
    WebServer() { EXPECT_TRUE(server.listen(0)); }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(server.port()); }

    std::vector<std::string> requests;
    std::string answer = "{}";
    engine::SocketServer server{{
        .received =
            [this](auto id, std::string_view bytes) {
                requests.emplace_back(bytes);
                server.send(id, "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(answer.size()) +
                                    "\r\nConnection: close\r\n\r\n" + answer);
                server.close(id);
            },
    }};
};

class DiagnosticsTest : public GameTest {
 protected:
    DiagnosticsTest() : GameTest({.channel = "offical"}) { application_.diagnostics.start(web_.address()); }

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

TEST_F(DiagnosticsTest, ReportsEachErrorOnceAndEveryEvent) {
    for (int time = 0; time < 50; ++time) logError("no room");
    auto sent = requests();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_TRUE(sent[0].starts_with("POST /qvberrors/qvberrors.php?pid=nil HTTP"));
    EXPECT_TRUE(sent[0].ends_with("msg=" + engine::encodeUrl(R"({"cmd":2,"err":"[android]no room"})")))
        << sent[0];

    app().player_id = "7&x=1";
    logError("no room");
    application_.diagnostics.qvbevents("lost");
    application_.diagnostics.qvbevents("lost");
    sent = requests();
    ASSERT_EQ(sent.size(), 3u);
    for (const auto& request : sent)
        EXPECT_TRUE(request.starts_with("POST /qvberrors/qvberrors.php?pid=7%26x%3D1 "));
}

TEST_F(DiagnosticsTest, PassesOnTheLogOfTheDevice) {
    app().player_id = "42";
    shell_.logLines("a/b c");
    const auto sent = requests();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_TRUE(sent[0].starts_with("GET /qvblog.php?log=pid%3A42-%3Ea%2Fb%20c "));
}

TEST_F(DiagnosticsTest, AsksForTheIdentityUntilItIsKnown) {
    engine::store().setText("pelmoragame-qvb-account", "anna b");
    IdentityCheck check;
    for (const std::string answer : {"no JSON", R"({"code":1})", R"({"pi":"proof"})"}) {
        web_.answer = answer;
        EXPECT_EQ(app().pi, "");
        check.start(web_.address());
        const auto sent = requests();
        ASSERT_EQ(sent.size(), 1u);
        EXPECT_TRUE(sent[0].starts_with("GET /isauthcn.php?id=anna%20b "));
    }
    EXPECT_EQ(app().pi, "proof");
    app().pi.clear();
    check.start(web_.address());
    EXPECT_TRUE(requests().empty());
    EXPECT_EQ(app().pi, "proof");
}

}  // namespace
