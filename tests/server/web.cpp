/*
 * Asks the web server over real connections, and its pages and request reader directly, and checks
 * the answers. The fixture turns server and client by hand in one thread, so a question goes
 * forward only while ask or tell loops over both. The server's time is the number now_: ask leaves
 * it alone and tell adds a millisecond a round, so time limits pass without real waiting. Tests of
 * WebPages hand over a finished request and need no socket.
 */
#include "server/web.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <deque>
#include <fstream>

#include "data/lang.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/socket.h"
#include "framework/json.h"
#include "framework/text.h"
#include "fuzz.h"
#include "patience.h"
#include "temporary_folder.h"

namespace {

using server::WebRequestReader;

class WebTest : public testing::Test {
 protected:
    // Runs after the members are made, so the server is already there when its documents are
    // written. What is served is web; secret lies one level above it.
    WebTest() {
        std::filesystem::create_directories(folder_ / "web/update");
        std::ofstream(folder_ / "secret") << "mine";
        std::ofstream(folder_ / "web/notice.json") << "words";
        std::ofstream(folder_ / "web/update/large.zip") << std::string(3'000'000, 'x');
    }

    engine::HttpResponse ask(const std::string& path) {
        engine::Http http;
        std::optional<engine::HttpResponse> answer;
        const std::string url = "http://127.0.0.1:" + std::to_string(web_.port()) + path;
        const auto asked = http.send({.url = url, .sizeLimit = 4u << 20},
                                     [&](const engine::HttpResponse& response) { answer = response; });
        while (!answer) {
            web_.update(now_);
            http.update(0);
        }
        return *answer;
    }
    Value askJson(const std::string& path) { return parseJson(ask(path).body); }

    // What it says to these bytes before it ends the connection.
    std::string tell(const std::string& bytes) {
        engine::Socket socket;
        socket.connect("127.0.0.1", web_.port());
        socket.send(bytes);
        std::string heard;
        Patience patience;
        while (socket.state() != engine::Socket::State::closed && !patience.ends()) {
            web_.update(now_ += 0.001);
            socket.update();
            heard += socket.receive();
        }
        // The status line, up to the first carriage return. If nothing came, find gives npos and
        // the result is empty.
        return heard.substr(0, heard.find('\r'));
    }

    TemporaryFolder folder_;
    double now_ = 0;
    // Stays below folder_, because members are made in their order of declaration and this one
    // takes its paths from that folder.
    server::Web web_{{.documents = folder_ / "web", .pages = {.data = folder_.path}}};
};

TEST_F(WebTest, ServesDocumentsOfItsFolderAlone) {
    // An empty text stands for a 404. Dots and slash also come percent-encoded, as %2e and %2F,
    // since a check before decoding would miss them. /update is a folder, not a document.
    const std::pair<std::string, std::string> cases[] = {
        {"/notice.json", "words"}, {"/notice.json?a=b", "words"},
        {"/../secret", ""},        {"/%2e%2e/secret", ""},
        {"/..%2Fsecret", ""},      {"//secret", ""},
        {"/update", ""},           {"/", ""},
        {"/missing", ""}};
    for (const auto& [path, text] : cases) {
        const auto answer = ask(path);
        EXPECT_EQ(answer.body, text) << path;
        EXPECT_EQ(answer.status, text.empty() ? 404 : 200) << path;
    }
    EXPECT_EQ(ask("/update/large.zip").body.size(), 3'000'000u);
}

TEST_F(WebTest, RefusesWhatItDoesNotUnderstand) {
    // The announced 99,999,999 bytes never follow, so 413 has to come from the header alone. The
    // last request has 40,005 bytes and no end of line, so 431 has to come before the header is
    // complete.
    const std::pair<std::string, std::string> cases[] = {
        {"hello\r\n\r\n", "400"},
        {"GET notice.json HTTP/1.1\r\n\r\n", "400"},
        {"DELETE /notice.json HTTP/1.1\r\n\r\n", "405"},
        {"POST / HTTP/1.1\r\nContent-Length: many\r\n\r\n", "400"},
        {"POST / HTTP/1.1\r\nContent-Length: 99999999\r\n\r\n", "413"},
        {"POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", "501"},
        {"GET /" + std::string(40'000, 'a'), "431"},
    };
    for (const auto& [request, status] : cases)
        EXPECT_TRUE(tell(request).starts_with("HTTP/1.1 " + status)) << request.substr(0, 60);
    // Whoever says nothing in time is sent away.
    EXPECT_EQ(tell("GET /notice"), "");
    EXPECT_GE(now_, 10);
}

// All of them may come from one address, that of the server in front.
TEST_F(WebTest, HasAPlaceForWhoeverAsks) {
    // Both ends of a connection are in this process, so 600 of them take 1,200 handles, more than
    // the soft limit of 1,024 that is common on Linux. A process may raise its soft limit as far
    // as the hard one.
    rlimit handles{};
    ::getrlimit(RLIMIT_NOFILE, &handles);
    handles.rlim_cur = handles.rlim_max;
    ::setrlimit(RLIMIT_NOFILE, &handles);
    std::deque<engine::Socket> idle(600);
    for (engine::Socket& one : idle) {
        one.connect("127.0.0.1", web_.port());
        // 600 rounds make 0.6 seconds, so the idle connections are still within their time when
        // the next one asks.
        web_.update(now_ += 0.001);
    }
    EXPECT_EQ(ask("/notice.json").body, "words");
    EXPECT_LT(now_, 10);
}

TEST_F(WebTest, OffersTheMachineThatWasAsked) {
    // The shell makes it before curl asks for what is to stand there.
    std::filesystem::create_directories(folder_ / "web");
    // Creates the file empty: the server has to make up the answer although a document of that
    // name exists.
    std::ofstream(folder_ / "web/server_list.json").flush();
    const Value list = askJson("/server_list.json");
    EXPECT_EQ(list["latest"]["ip"], Value("127.0.0.1"));
    EXPECT_EQ(list["server"][1]["list"][1]["ip"], Value("127.0.0.1"));
}

TEST(WebPages, NamesThePortOfItsGameServer) {
    server::WebPages pages({.game_port = 21836});
    const auto offered = [&](const std::string& host) {
        const auto list = pages.answer({.path = "/server_list.json", .host = host}, 0);
        return parseJson(list.value())["latest"]["ip"].text();
    };
    EXPECT_EQ(offered("play.example.org"), "play.example.org:21836");
    EXPECT_EQ(offered("::1"), "[::1]:21836");
}

TEST_F(WebTest, HasNoticesUntilSomebodyWritesOthers) {
    loadTexts(std::filesystem::path(GAME_RESOURCES) / "data/lang");
    const Value welcome = askJson("/vexa_notice/notice.json");
    EXPECT_FALSE(welcome["title"]["cn"].text().empty());
    EXPECT_FALSE(welcome["content"]["en"].text().empty());
    EXPECT_EQ(askJson("/vexa_notice/maintain.json")["state"], Value("0"));
    std::filesystem::create_directories(folder_ / "web/vexa_notice");
    std::ofstream(folder_ / "web/vexa_notice/notice.json") << "mine";
    EXPECT_EQ(ask("/vexa_notice/notice.json").body, "mine");
}

TEST_F(WebTest, KeepsTheHospitalsOfEachAccount) {
    // The account travels in hexadecimal, the whole as JSON in the query. The field ip is the
    // record's key within its account.
    const auto submit = [&](const std::string& account, const std::string& key, const std::string& record) {
        const Value all = {{"account", stringToHex(account)}, {"ip", key}, {"record", record}};
        return askJson("/vexa_submit_record.cgi?" + engine::encodeUrl(writeJson(all)))["ret"].boolean();
    };
    const auto records = [&](const std::string& account) {
        return askJson("/vexa_request_record.cgi?" + stringToHex(account));
    };
    EXPECT_TRUE(submit("anna", "last", "one"));
    // Same account and key, so this record replaces the first. Its quotes would end a string in a
    // statement pasted together from text; they must come back as they went in.
    EXPECT_TRUE(submit("anna", "last", "{[\"name\"]=\"' OR 1\",}"));
    EXPECT_EQ(records("anna"), (Value{{"last", "{[\"name\"]=\"' OR 1\",}"}}));
    EXPECT_EQ(records("ben").size(), 0u);
    EXPECT_FALSE(submit("anna", "last", std::string(2001, 'x')));
    EXPECT_FALSE(submit("", "last", "one"));
    // 120 new keys and "last" make 121, of which 100 stay.
    for (int i = 0; i < 120; ++i) submit("anna", std::to_string(i), "one");
    EXPECT_EQ(records("anna").size(), 100u);
    EXPECT_EQ(ask("/vexa_submit_record.cgi?{{{").status, 200);
}

TEST(WebPages, TheNewestMakeTheOldestGo) {
    const TemporaryFolder folder;
    server::WebPages pages({.data = folder.path, .most_records = 10, .longest_reports = 1000});
    const auto ask = [&](const std::string& path, const std::string& body) {
        return pages.answer({.path = path, .body = body}, 0).value();
    };
    // Twenty accounts, 10 to 29, where ten records may stay: 19 is the newest to go and 20 the
    // oldest to stay. The letter differs in each round, from k for 10 to j for 29, so a row of j
    // can only be the last report.
    for (int i = 10; i < 30; ++i) {
        const Value record = {{"account", stringToHex(std::to_string(i))}, {"ip", "last"}, {"record", "one"}};
        EXPECT_EQ(ask("/vexa_submit_record.cgi", engine::encodeUrl(writeJson(record))), R"({"ret":true})");
        ask("/qvblog.php", "log=" + std::string(100, 'a' + i % 20));
    }
    EXPECT_EQ(ask("/vexa_request_record.cgi", stringToHex("19")), "{}");
    EXPECT_EQ(ask("/vexa_request_record.cgi", stringToHex("20")), R"({"last":"one"})");
    const auto reports = engine::readFile(folder / "reports.log").value();
    EXPECT_NE(reports.find(std::string(100, 'a' + 29 % 20)), std::string::npos);
    // file_size throws where a file is missing, so both must exist: the newer reports and those
    // set aside before them.
    for (const char* file : {"reports.log", "reports.old.log"})
        EXPECT_LE(std::filesystem::file_size(folder / file), 1000u);
}

TEST_F(WebTest, KnowsIdentityNumbersByTheirLastDigit) {
    const auto check = [&](const std::string& number) {
        return askJson("/realName/idcardcn.php?name=a&card=" + number + "&id=anna&ac=1&bt=0");
    };
    // A wrong check digit, a thirteenth month, too few digits, and nothing. For 11010519491231002X
    // the weighted sum of the first seventeen digits is 167, and 167 % 11 = 2 calls for X at the
    // end, not 1.
    for (const std::string number : {"110105194912310021", "11010519491331002X", "1101051949", ""}) {
        EXPECT_EQ(check(number)["errcode"], Value(2001)) << number;
    }
    EXPECT_FALSE(askJson("/isauthcn.php?id=anna")["pi"].exists());
    const Value proof = check("11010519491231002X")["data"]["result"]["pi"];
    EXPECT_EQ(askJson("/isauthcn.php?id=anna")["pi"], proof);
    EXPECT_FALSE(askJson("/isauthcn.php?id=ben")["pi"].exists());
}

TEST(WebRequest, SurvivesEverything) {
    const std::vector<std::string> seeds = {
        "GET /a%20b?x=1&y=%C3%A9+z HTTP/1.1\r\nHost: [::1]:80\r\n\r\n",
        "POST /r?pid=7 HTTP/1.1\r\nhost:game\r\ncontent-length: 5\r\n\r\nmsg=a"};
    fuzz(seeds, 20'000, [](const std::string& text) {
        WebRequestReader reader;
        if (reader.add(text) == WebRequestReader::complete) reader.request().field("msg");
    });
    WebRequestReader reader;
    ASSERT_EQ(reader.add(seeds[0]), WebRequestReader::complete);
    // The path has %20 decoded, the host has lost its brackets and port, and the + in the query
    // has become a space.
    EXPECT_EQ(reader.request().path, "/a b");
    EXPECT_EQ(reader.request().host, "::1");
    EXPECT_EQ(reader.request().field("y"), "é z");
}

}  // namespace
