/*
 * Runs the content update against a small web server in the same process and checks which content
 * the game would read afterwards. The fixture's offer puts a version on the server, and start
 * plays one start of the game on a device folder that outlives it, so several calls show what is
 * kept on disk. Tests then break pages, files, hosts or the running process between starts.
 * Whatever goes wrong, a start has to end with whole content or with none. Two further tests cover
 * the error reports of the start and fetching by a known address.
 */
#include "app/update/update.h"

#include <zip.h>

#include <fstream>
#include <memory>
#include <optional>

#include "app/start_reports.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/resolver.h"
#include "engine/store.h"
#include "framework/json.h"
#include "framework/log.h"
#include "killed.h"
#include "patience.h"
#include "shell/desktop.h"
#include "temporary_folder.h"
#include "web_server.h"

namespace {

namespace fs = std::filesystem;

// The checksum also serves as the name, so a test can tell assets apart by one letter.
ManifestAsset asset(const std::string& md5, std::int64_t version = 150000) {
    return {md5 + ".zip", md5, 1, version};
}

TEST(Update, TakesWhatHasChangedAtItsPlace) {
    // The order of archives matters: once b stands before a, a comes again although it is here. Of
    // the versions 140272, 140271 and 0 only the first is high enough. A version of -1 is for the
    // listed users, which anna is not, and counts as changed when the same archive later gets an
    // ordinary version.
    const struct {
        std::string what;
        std::vector<ManifestAsset> here, there;
        std::vector<std::string> changed;
    } cases[] = {
        {"nothing here yet", {}, {asset("a"), asset("b")}, {"a", "b"}},
        {"the same", {asset("a")}, {asset("a")}, {}},
        {"one in front", {asset("a")}, {asset("b"), asset("a")}, {"b", "a"}},
        {"the lowest version", {}, {asset("a", 140272), asset("b", 140271), asset("c", 0)}, {"a"}},
        {"for testers", {}, {asset("a", -1), asset("b")}, {"b"}},
        {"tested, and now for everybody", {asset("a", -1)}, {asset("a")}, {"a"}},
    };
    for (const auto& one : cases) {
        ProjectManifest here, there;
        here.new_assets = one.here;
        there.new_assets = one.there;
        there.users = {"tester"};
        std::vector<std::string> changed;
        for (const auto& found : changedAssets(here, there, "anna")) changed.push_back(found.md5);
        EXPECT_EQ(changed, one.changed) << one.what;
    }
    ProjectManifest tested;
    tested.new_assets = {asset("a", -1), asset("b", 3)};
    tested.users = {"tester"};
    // The tester gets the asset with -1, but version 3 is too low for testers as well.
    EXPECT_EQ(changedAssets({}, tested, "tester").size(), 1u);
}

// Too long for a host: nobody looks for it.
const std::string no_host = std::string(70, 'a') + ".invalid";

// An archive with one file.
std::string zipOf(const std::string& name, const std::string& text) {
    const TemporaryFolder folder;
    const std::string path = folder / "a.zip";
    zip_t* zip = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    // The archive doesn't copy the text. It is read when the archive is closed, so the text has to
    // stay alive until then.
    zip_file_add(zip, name.c_str(), zip_source_buffer(zip, text.data(), text.size(), 0), ZIP_FL_ENC_UTF_8);
    zip_close(zip);
    // The file is read before the temporary folder is destroyed at the end of the function.
    return engine::readFile(path).value();
}

// A device, a web server with an update on it, and as many starts of the game as the test wants.
class UpdateTest : public testing::Test {
 protected:
    // Checksum and size are taken from the archive given, so the offer is consistent in itself.
    // Tests that want a mismatch change the pages afterwards. Pages from earlier offers under
    // other names stay.
    void offer(const std::string& version, const std::string& archive, const std::string& name = "new.zip") {
        const Value there = {
            {"name", name}, {"md5", engine::md5(archive)}, {"size", archive.size()}, {"version", 150000}};
        const Value assets = {{"resnew", Value::list({there})}, {"src32", Value::table()}};
        web_.pages["/version.manifest"] =
            writeJson({{"updateVersion", version}, {"appVersionAndroid", "1.0"}, {"appVersionIOS", "1.0"}});
        web_.pages["/project.manifest"] = writeJson({{"updateVersion", version}, {"newassets", assets}});
        web_.pages["/update/" + name] = archive;
    }

    // Gives the text of the file that updates bring, as the game would read it afterwards.
    std::string start() {
        // Each start has a new engine on the same folder, so only what was written to disk passes
        // from one start to the next. It is declared before the update and therefore outlives it.
        engine::Engine engine({.data = folder_ / device_});
        bool ended = false;
        // Only this count is reset, while the notice and the progress keep their values from the
        // start before.
        offline_ = 0;
        Update update(shell_, hosts_,
                      {.notice = [this](const std::string& json) { notice_ = json; },
                       .progress = [this](int percent) { progress_ = percent; },
                       .offline = [this] { ++offline_; },
                       .ended = [&] { ended = true; }});
        update.start();
        // A start is over when the update says so or when it asks about the missing network, since
        // nobody here would answer that.
        for (Patience patience; !ended && offline_ == 0;) {
            if (patience.ends(engine::resolver().busy())) {
                ADD_FAILURE() << "it never ends";
                break;
            }
            // Server and game take turns in one thread, so neither may block while it waits for
            // the other.
            web_.server.update(0);
            // A turned clock waits for servers, but for those that never answer.
            engine.frame(engine::http().busy() || engine::resolver().busy() ? patience_ : 1);
        }
        in_review_ = update.inReview();
        // Adds the folders as the game does, in the order given, before the file is looked up. An
        // empty result means that no update supplies it.
        for (const auto& folder : update.content()) engine.addContent(folder);
        version_ = update.version();
        return engine::files().read("data/hello.txt").value_or("");
    }

    TemporaryFolder folder_;
    std::string device_ = "data";
    DesktopShell shell_{{}};
    WebServer web_;
    // Needs the server's address, so it has to be declared after the server.
    WebHosts hosts_{web_.address(), web_.address()};
    std::string notice_, version_;
    int progress_ = -1, offline_ = 0;
    bool in_review_ = false;
    // Seconds per frame while a request is open. Above 0 it lets requests to silent servers time
    // out.
    double patience_ = 0;
};

TEST_F(UpdateTest, BringsNewContentOnce) {
    EXPECT_EQ(start(), "");
    web_.pages["/notice.json"] = "words";
    offer("1", zipOf("data/hello.txt", "one"));
    EXPECT_EQ(start(), "one");
    EXPECT_EQ(version_, "1");
    EXPECT_EQ(progress_, 100);
    EXPECT_EQ(notice_, "words");
    EXPECT_EQ(start(), "one");
    // The third start finds version 1 on disk and doesn't download the archive again.
    EXPECT_EQ(web_.asked("/update/new.zip"), 1);

    offer("2", zipOf("data/hello.txt", "two"));
    EXPECT_EQ(start(), "two");
    // What doesn't count any more is gone.
    int archives = 0;
    // Each unpacked archive has a folder of its own here, so a single one means that the first
    // version has been removed.
    for (const auto& entry : fs::directory_iterator(folder_ / "data/update"))
        archives += entry.is_directory();
    EXPECT_EQ(archives, 1);
}

TEST_F(UpdateTest, ThatIsKilledLeavesOneWholeVersion) {
    offer("0", zipOf("data/hello.txt", "0"));
    ASSERT_EQ(start(), "0");
    // What one round leaves behind is the starting point of the next, so the device goes through
    // all the kills without being cleaned in between.
    for (int time = 0, first = 0; time < kills(); ++time) {
        const int safe = killedDuring(
            [&](const auto& report) {
                // Reported before any update, so that a kill during the first one still has a
                // number to compare with.
                report(first);
                for (int number = first + 1;; ++number) {
                    const std::string text = std::to_string(number);
                    offer(text, zipOf("data/hello.txt", text));
                    // A version is reported only after it has been read back, so anything reported
                    // must survive the kill. The loop has no end of its own.
                    if (start() == text) report(number);
                }
            },
            time);
        // Without pages the next start can use only what is on disk.
        web_.pages.clear();
        const std::string left = start();
        // The kill can fall between the completion of an update and its report, so the version
        // after the last reported one is right too.
        EXPECT_TRUE(left == std::to_string(safe) || left == std::to_string(safe + 1)) << left << ", " << safe;
        first = std::atoi(left.c_str());
    }
}

TEST_F(UpdateTest, ThatArrivesBrokenChangesNothing) {
    offer("1", zipOf("data/hello.txt", "one"));
    ASSERT_EQ(start(), "one");
    const std::string good = zipOf("data/hello.txt", "two");
    offer("2", good);
    const auto pages = web_.pages;
    // Each case spoils one page and leaves the others good, so the update fails at that very step.
    // No text at all means that the page is missing.
    const struct {
        std::string page;
        std::optional<std::string> text;
    } cases[] = {
        {"/version.manifest", std::nullopt},
        {"/version.manifest", ""},
        {"/version.manifest", "[]"},
        {"/version.manifest", pages.at("/version.manifest").substr(0, 20)},
        {"/project.manifest", std::nullopt},
        {"/project.manifest", "no JSON"},
        {"/project.manifest", pages.at("/project.manifest").substr(0, 60)},
        {"/update/new.zip", std::nullopt},
        {"/update/new.zip", good.substr(0, good.size() / 2)},
        {"/update/new.zip", "another file"},
    };
    for (const auto& one : cases) {
        web_.pages = pages;
        web_.pages.erase(one.page);
        if (one.text) web_.pages[one.page] = *one.text;
        EXPECT_EQ(start(), "one") << one.page << ": " << one.text.value_or("missing");
        EXPECT_EQ(version_, "1");
    }
    // The archive itself is good here, but its name would lead out of the update folder, so it
    // must be refused.
    for (const std::string name : {"../new.zip", "/etc/new.zip", "a/../../new.zip"}) {
        offer("2", good, name);
        EXPECT_EQ(start(), "one") << name;
    }
    // Announced as they are, and yet no good.
    for (const std::string& archive : {std::string("no archive"), zipOf("../../hello.txt", "out")}) {
        offer("2", archive);
        EXPECT_EQ(start(), "one");
    }
    EXPECT_FALSE(fs::exists(folder_ / "hello.txt"));
    // The failures before must not have marked version 2 as done or bad.
    offer("2", good);
    EXPECT_EQ(start(), "two");
}

TEST_F(UpdateTest, GoesOnWhenNobodyAnswers) {
    offer("1", zipOf("data/hello.txt", "one"));
    patience_ = 0.01;
    for (const std::string page : {"/version.manifest", "/project.manifest", "/update/new.zip"}) {
        // One page is silent at a time while the others answer, so each round gets stuck one step
        // further on.
        web_.silent = {page};
        EXPECT_EQ(start(), "") << page;
    }
}

TEST_F(UpdateTest, AsksThePlayerWithoutANetwork) {
    hosts_ = {"http://" + no_host, "http://" + no_host};
    start();
    EXPECT_EQ(offline_, 1);
    // On this platform the start goes on without asking, so the count stays at 0.
    shell_.answers.platform = "windows";
    start();
    EXPECT_EQ(offline_, 0);
}

TEST_F(UpdateTest, AFullDiskChangesNothing) {
    fs::create_directories(folder_ / "data");
    // A plain file where the folder should be makes writing fail, which stands in for the full
    // disk.
    std::ofstream(folder_ / "data/update") << "in the way";
    offer("1", zipOf("data/hello.txt", "one"));
    EXPECT_EQ(start(), "");
    EXPECT_EQ(version_, "");
    fs::remove(folder_ / "data/update");
    EXPECT_EQ(start(), "one");
}

TEST_F(UpdateTest, ChangedFilesAreNotUsedAndComeAgain) {
    const std::string archive = zipOf("data/hello.txt", "one");
    offer("1", archive);
    ASSERT_EQ(start(), "one");
    // The unpacked archive lies in a folder named after its checksum, so the test can change the
    // file behind the game's back.
    std::ofstream(folder_ / ("data/update/" + engine::md5(archive) + "/data/hello.txt")) << "mine";
    // With the server empty, the start can only refuse the changed file. It must not return the
    // text mine. Once the pages are back, the archive is fetched again.
    const auto pages = std::exchange(web_.pages, {});
    EXPECT_EQ(start(), "");
    web_.pages = pages;
    EXPECT_EQ(start(), "one");
}

TEST_F(UpdateTest, IsForTheAppThatItNames) {
    const struct {
        std::string platform, version;
        bool updates, inReview;
    } cases[] = {
        {"android", "1.0", true, false}, {"android", "1.1", false, false}, {"ios", "1.0", true, false},
        {"ios", "0.9", false, false},    {"ios", "7", false, true},
    };
    for (const auto& one : cases) {
        // A folder for each case, so that content from the case before can't pass for an update.
        device_ = one.platform + one.version;
        offer("1", zipOf("data/hello.txt", "one"));
        shell_.answers.platform = one.platform;
        shell_.answers.version = one.version;
        shell_.answers.build = one.version;
        // Position 1 is just behind the opening brace, so the field becomes the first of the
        // object. Build 7 on iOS is then in review and gets no update, while 0.9 gets none because
        // its version isn't 1.0.
        web_.pages["/version.manifest"].insert(1, R"("reviewIOSbuild":"7",)");
        EXPECT_EQ(start(), one.updates ? "one" : "") << one.platform << " " << one.version;
        EXPECT_EQ(in_review_, one.inReview);
    }
}

TEST_F(UpdateTest, ANewAppBringsTheContentItself) {
    offer("1", zipOf("data/hello.txt", "one"));
    ASSERT_EQ(start(), "one");
    shell_.answers.version = "1.1";
    // The content on disk came for version 1.0 and must not cover what the new app brings along.
    EXPECT_EQ(start(), "");
    // The same is on offer for the new app too.
    std::string& version = web_.pages["/version.manifest"];
    // Changes the first 1.0 in the text and nothing else, so the archive and its checksum stay the
    // same and still have to be accepted again.
    version.replace(version.find("1.0"), 3, "1.1");
    EXPECT_EQ(start(), "one");
}

TEST_F(UpdateTest, ContentStaysWithItsWebServer) {
    hosts_.chosen = "https://a.friend";
    offer("1", zipOf("data/hello.txt", "one"));
    ASSERT_EQ(start(), "one");
    {
        engine::Engine engine({.data = folder_ / device_});
        engine::store().setText(Update::servers_key, "those of a friend");
        // Written out before this engine goes, as the next start reads the store from disk.
        engine::store().flush();
    }
    // The next one has only begun to arrive.
    std::ofstream(folder_ / device_ / "update/0123.zip") << "some";
    hosts_.chosen = "";
    // Without pages, the empty result shows that content of the other web server is no longer
    // used. The block below checks that its stored text and its files have gone too.
    const auto pages = std::exchange(web_.pages, {});
    EXPECT_EQ(start(), "");
    {
        const engine::Engine engine({.data = folder_ / device_});
        EXPECT_EQ(engine::store().text(Update::servers_key), "");
        EXPECT_EQ(engine::files().list("update"), std::vector<std::string>());
    }
    hosts_.chosen = "https://a.friend";
    web_.pages = pages;
    EXPECT_EQ(start(), "one");
    web_.pages.clear();
    // Back at the first server, the content is fetched once more and then serves without a
    // connection.
    EXPECT_EQ(start(), "one");
}

TEST(StartReports, TellWhatGoesWrongBeforeTheLogin) {
    engine::Engine engine({});
    WebServer web;
    StartReports reports(web.address());
    logError("no disk & co");
    // What was logged before the stop is still sent by the loop below, while the later error must
    // not be, so one request arrives.
    reports.stop();
    logError("later");
    for (Patience patience; engine::http().busy() && !patience.ends();) {
        web.server.update(0);
        engine.frame(0);
    }
    ASSERT_EQ(web.requests.size(), 1u);
    // The ampersand is sent as %26, or it would begin another parameter. The space at the end
    // shows that nothing follows the message in the address.
    EXPECT_TRUE(
        web.requests[0].starts_with("GET /qvberrors.php?err=%20%3Cpid%3Anil%3E%3A%20no%20disk%20%26%20co "));
}

// The host's name is unknown to the system, but not to our own telephone book.
TEST(Fetch, AsksAtTheLastKnownAddress) {
    engine::Engine engine({});
    WebServer web;
    web.pages["/list"] = "here";
    engine::Resolver resolver([](const std::string& host) {
        return host == no_host ? engine::Resolver::Addresses{"127.0.0.1"} : engine::Resolver::Addresses{};
    });
    Fetch fetch(resolver);
    // The first name is in the resolver's book and leads to the local server. The second is
    // unknown there as well, and the fetch must still answer, with an empty body.
    const std::pair<std::string, std::string> cases[] = {{no_host, "here"}, {"b" + no_host, ""}};
    for (const auto& [host, expected] : cases) {
        std::optional<engine::HttpResponse> answer;
        fetch.start({.first = "http://" + no_host + "/list", .second = web.address(host) + "/list"},
                    [&](const engine::HttpResponse& response) { answer = response; });
        for (Patience patience; !answer && !patience.ends(engine::resolver().busy());) {
            web.server.update(0);
            // This resolver belongs to the test, so it is updated here by hand next to the
            // engine's own frame.
            resolver.update();
            engine.frame(0);
        }
        ASSERT_TRUE(answer) << host;
        EXPECT_EQ(answer->body, expected) << host;
    }
}

}  // namespace
