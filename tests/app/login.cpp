/*
 * Plays the start of the game from the login scene to the choice of a server, against a small web
 * server and a shell that answers for the shops. A test sets the answers, enters the scene for a
 * platform and a channel, presses buttons and lets everything settle; then it looks at the visible
 * widgets, the account in the app and the server selected. Other tests leave the scene out and
 * drive LoginData directly, where clean() followed by begin() stands for a new start. What the
 * device has stored outlasts both, and several tests rest on that.
 */
#include <array>
#include <utility>

#include "app/scenes/channel_login.h"
#include "app/scenes/identity_form.h"
#include "app/scenes/login_data.h"
#include "app/scenes/login_scene.h"
#include "app/scenes/server_address.h"
#include "app/server_link.h"
#include "app/stored_login.h"
#include "engine/http.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"
#include "framework/json.h"
#include "framework/serialize.h"
#include "framework/text.h"
#include "game.h"
#include "web_server.h"

namespace {

using interfaces::ServerRecord;

// The name is plain text here, while other entries have a table with a name for each language;
// both forms must be read.
Value entry(const std::string& ip) {
    return {{"ip", ip}, {"name", "the " + ip}, {"location", "here"}};
}

// Two servers for China, one for elsewhere, and the newest. Two have their names in one language alone.
Value serverList() {
    // Of the two for China "young" stands last, and it is the one that a player from there is
    // offered without records.
    const Value china = {{"area", Value::list({"CN", "HK"})},
                         {"list", Value::list({entry("old"), entry("young")})}};
    const Value other = {{"area", Value::list({"US"})},
                         {"list", Value::list({Value{{"ip", "far"}, {"name", {{"gr", "Ferne"}}}}})}};
    return {{"server", Value::list({china, other})},
            {"latest", {{"ip", "newest"}, {"name", {{"en", "Newest"}}}}},
            {"versionAndroid", "1.0"},
            {"versionIOS", "1.0"}};
}

// Bases are built in the order in which they are named. The web server has to come first, since
// GameTest is given its address, and it is also the last to go.
struct WebOfTest {
    WebServer web_;
};

// A start of the game, up to the moment when nothing more happens by itself.
class LoginTest : public WebOfTest, public GameTest {
 protected:
    // The shops pack an account into one text, each in its own way: WeChat and the store put four
    // dollar signs between the parts, the aggregator a single one. The first part is a token or a
    // number for the former two, whereas the aggregator begins with the account.
    LoginTest()
        : GameTest({.vendorId = "vendor",
                    .guest = "guest",
                    .mac = "mac",
                    .weChat = "token$$$$anna$$$$Anna$$$$url",
                    .store = "1$$$$ben$$$$Ben$$$$url",
                    .aggregator = "cleo$Cleo$device$77"},
                   web_.address()) {
        app().record<LoginData>();
        web_.pages["/server_list.json"] = writeJson(serverList());
    }

    // Can be called again within a test, as a second start: the scene is new, but the app's record
    // and the stored login stay.
    void enter(const std::string& platform, const std::string& channel) {
        shell_.answers.platform = platform;
        app().channel = channel;
        app().cur_scene = {};
        auto scene = engine::make<LoginScene>();
        app().cur_scene = *scene;
        engine::stage().setScene(std::move(scene));
        settle();
    }
    // Shops and servers answer a little later.
    void settle() {
        // One answer may lead to the next request, so a single round wouldn't do. Each of the five
        // frames waits until no request is under way, and the web server is updated by hand
        // meanwhile, as it shares this thread.
        for (int frame = 0; frame < 5; ++frame) {
            engine_.frame(0.1);
            EXPECT_TRUE(until([&] {
                web_.server.update(0);
                return !engine::http().busy();
            }));
        }
    }
    // Calls the button directly, without a touch, so it also works when something lies above it.
    void press(const char* button) {
        engine::widget<engine::Button>(engine::stage().scene(), button).click();
        settle();
    }
    // Before the list of servers has arrived.
    void hurry() {
        // Nothing settles between the two clicks, so no answer can come in before "play".
        for (const char* button : {"guest", "play"})
            engine::widget<engine::Button>(engine::stage().scene(), button).click();
    }
    // A widget that isn't there counts as not seen, just like a hidden one.
    bool sees(const char* widget) {
        const engine::Node* node = engine::stage().scene().find(widget);
        return node && node->shown();
    }
    std::string selected() {
        const auto server = app().record<LoginData>().getServerSelected();
        return server ? server->ip : "none";
    }
};

TEST_F(LoginTest, AGuestClicksOnceAndLaterNever) {
    enter("android", "demo");
    EXPECT_TRUE(sees("guest"));
    EXPECT_FALSE(sees("play"));
    press("guest");
    EXPECT_EQ(app().account, "guest");
    EXPECT_EQ(app().login_channel, "guest");
    EXPECT_TRUE(sees("play"));
    EXPECT_EQ(app().server_ip, "young");
    // The second start finds the guest's stored login and needs no click.
    enter("android", "demo");
    EXPECT_TRUE(sees("play"));
    // Whoever logs out is asked again.
    press("account_button");
    EXPECT_TRUE(sees("guest"));
    EXPECT_EQ(selected(), "none");
    // Logging out has cleared what was stored, so a new start doesn't bring the guest back.
    enter("android", "demo");
    EXPECT_TRUE(sees("guest"));
}

TEST_F(LoginTest, WhoIsFasterThanTheListOfServersPlaysOnceItIsHere) {
    enter("android", "demo");
    hurry();
    EXPECT_TRUE(sees("play"));
    // The back key comes while the game still waits for the list. It must not leave the question
    // about leaving marked as open, as the scene that would show it is gone after settling.
    engine_.backKey();
    settle();
    EXPECT_FALSE(sees("play"));
    EXPECT_FALSE(app().isShowExitApp) << "the next scene couldn't ask";
    // But nobody gets past the question who they are.
    StoredLogin().save();
    enter("ios", "offical");
    hurry();
    settle();
    EXPECT_TRUE(sees("authreal"));
}

TEST_F(LoginTest, WhoeverClicksTwiceStillSeesOnWhichServerTheyWillPlay) {
    enter("android", "demo");
    settle();
    // Goes through the stage with a real touch at the middle of the button, unlike press(), so
    // whatever keeps touches away from the button counts here.
    const auto click = [](const char* button) {
        const engine::Node& node = *engine::stage().scene().find(button);
        const auto place = node.toScreen({node.size().width / 2, node.size().height / 2});
        for (const auto phase : {engine::Touch::Phase::began, engine::Touch::Phase::ended})
            engine::stage().touch(0, phase, place);
    };
    click("guest");
    // Only frames, without the web server: "play" has appeared, but less than half a second has
    // passed since the click on "guest".
    for (int frame = 0; frame < 4; ++frame) engine_.frame(0.1);
    ASSERT_TRUE(sees("play"));
    // This touch comes too early to start the game, even after everything has settled; the one
    // after it does so at once.
    click("play");
    settle();
    ASSERT_TRUE(sees("play"));
    click("play");
    EXPECT_FALSE(sees("play"));
}

TEST_F(LoginTest, NobodyChoosesFromAListOfServersThatIsStillToCome) {
    enter("android", "demo");
    // The list isn't here when "change_server" is clicked. That click is lost, and it doesn't open
    // the servers later either; a new one is needed.
    for (const char* button : {"guest", "change_server"})
        engine::widget<engine::Button>(engine::stage().scene(), button).click();
    settle();
    EXPECT_FALSE(sees("servers")) << "it would stay empty";
    press("change_server");
    EXPECT_TRUE(sees("servers"));
}

TEST_F(LoginTest, ALoginThatIsToldTwiceLeavesNoWaitBehind) {
    enter("android", "ysdk");
    press("qq");
    const auto parts = engine::stage().scene().childCount();
    // The shop reports the same login a second time. Had this put up another sign of waiting, the
    // scene would have one child more than before.
    shell_.onStoreSdkLogin(*shell_.answers.store);
    settle();
    EXPECT_EQ(engine::stage().scene().childCount(), parts);
}

TEST_F(LoginTest, EachShopHasItsOwnWay) {
    const struct {
        std::string platform, channel;
        const char* button;
        // Account, name, picture and device. The device is the "mac" on Android and the vendor's
        // on iOS, while the aggregator brings its own.
        std::array<std::string, 4> player;
        // For the aggregator this is the name of the shop behind it, not the channel "quicksdk".
        std::string login_channel;
    } cases[] = {
        {"android", "offical", "wechat", {"anna", "Anna", "url", "mac"}, "wx"},
        {"ios", "offical", "wechat", {"anna", "Anna", "url", "vendor"}, "wx"},
        {"android", "ysdk", "qq", {"ben", "Ben", "url", "mac"}, "ysdk"},
        {"android", "quicksdk", nullptr, {"cleo", "Cleo", "", "device"}, "迅雷"},
    };
    // The identity form sets this after a proof. Set beforehand, it keeps the form from standing
    // in the way of "play".
    app().pi = "known";
    app().record<AggregatorAccount>();
    for (const auto& one : cases) {
        app().account.clear();
        enter(one.platform, one.channel);
        // The aggregator has no button here: its login comes without a click.
        if (one.button) press(one.button);
        EXPECT_EQ((std::array{app().account, app().nickname, app().picture, app().mac}), one.player)
            << one.channel;
        EXPECT_EQ(app().login_channel, one.login_channel);
        EXPECT_TRUE(sees("play"));
        // Only the app's account is cleared, not the stored login. If the account is back after
        // entering, the shop or the device has brought it.
        app().account.clear();
        enter(one.platform, one.channel);
        EXPECT_EQ(app().account, one.player[0]) << "comes in by itself: " << one.channel;
        press("account_button");
        EXPECT_FALSE(sees("play"));
    }
    EXPECT_EQ(StoredLogin::load().account, "");
    // A shop that refuses leaves the choice open.
    shell_.answers.store.reset();
    enter("android", "ysdk");
    press("qq");
    EXPECT_TRUE(sees("qq"));
}

TEST_F(LoginTest, ShopsHaveTheNamesThatTheServerKnows) {
    // The names go to the server as they are, so the space at the end of the one for "53" belongs
    // to it. An empty code gives the aggregator's own name.
    const std::pair<std::string, std::string> cases[] = {{"9", "UC"},         {"298", "迅雷"},
                                                         {"52", "果盘"},      {"39", "XY助手"},
                                                         {"53", "联通小沃 "}, {"", "quicksdk"}};
    for (const auto& [code, name] : cases) EXPECT_EQ(shopName(code), name);
}

TEST_F(LoginTest, OffersTheServerThatIsMeant) {
    const auto records = [](const Value& all) {
        Value answer = Value::table();
        for (const auto& [key, ip] : all) {
            // Each record is a serialized table inside the JSON text, with the name in hexadecimal
            // digits.
            answer.set(key, serialize({{"ip", ip}, {"lv", 3}, {"name", stringToHex("阳光")}}));
        }
        return writeJson(answer);
    };
    const struct {
        // The server played last wins over the country: "far" is offered to a player in China. If
        // the last is in no list any more, another one with a record follows, here "old". Without
        // usable records the country decides, and a country in no area gets the newest. Records
        // that can't be read, as a whole or one by one, count as none.
        std::string what, country, records, selected;
    } cases[] = {
        {"of the country", "CN", "{}", "young"},
        {"of no country", "FR", "{}", "newest"},
        {"played last", "CN", records({{"last", "far"}, {"far", "far"}, {"old", "old"}}), "far"},
        {"played once, the last is gone", "CN", records({{"last", "gone"}, {"old", "old"}}), "old"},
        {"no records", "CN", "[[", "young"},
        {"records of nothing", "CN", R"({"old":"{","far":"7","last":"x"})", "young"},
    };
    app().account = "anna";
    for (const auto& one : cases) {
        // Without this the server chosen in the case before would still be there.
        app().record<LoginData>().clean();
        shell_.answers.country = one.country;
        web_.pages["/vexa_request_record.cgi"] = one.records;
        app().record<LoginData>().begin();
        settle();
        EXPECT_EQ(selected(), one.selected) << one.what;
    }
    EXPECT_EQ(app().record<LoginData>().getServerList().size(), 3u);
}

TEST_F(LoginTest, KeepsTheLastGoodList) {
    app().account = "anna";
    auto& data = app().record<LoginData>();
    // Three copies of the good list, each of them spoilt in one place below.
    Value outdated = serverList(), no_latest = serverList(), nameless = serverList();
    outdated.set("versionAndroid", "2.0");
    no_latest.set("latest", Value());
    const Value china = {{"area", Value::list({"CN"})},
                         {"list", Value::list({entry("young"), Value{{"ip", "nameless"}}})}};
    nameless.set("server", Value::list({china}));
    const std::string good = writeJson(serverList());
    // The good list is loaded anew before each bad one, so every case starts with a fresh copy on
    // the device.
    for (const std::string& bad : {std::string("no JSON"), std::string("[1,2"), writeJson(no_latest),
                                   writeJson(nameless), std::string()}) {
        web_.pages["/server_list.json"] = good;
        data.clean();
        data.begin();
        settle();
        ASSERT_EQ(selected(), "young");
        web_.pages["/server_list.json"] = bad;
        // The empty case stands for a server without any pages, not for an empty page.
        if (bad.empty()) web_.pages.clear();
        data.clean();
        data.begin();
        settle();
        EXPECT_EQ(selected(), "young") << bad;
    }
    // This list can be read, but it asks for version 2.0. It isn't replaced by the one kept
    // before: the player gets no server at all.
    web_.pages["/server_list.json"] = writeJson(outdated);
    data.clean();
    data.begin();
    settle();
    EXPECT_EQ(selected(), "none");
}

// Also when it is from before the last update, or can't be read, and to whoever is new.
TEST_F(LoginTest, AListForOthersLeavesThePlayerTheirOwnServer) {
    app().account = "anna";
    // A port other than 0 means that the player runs a server of their own, and that one is
    // selected whatever the list says.
    app().own_server_port = 1;
    Value outdated = serverList();
    outdated.set("versionAndroid", "0.9");
    auto& data = app().record<LoginData>();
    for (const std::string& list : {std::string("no JSON"), writeJson(outdated), writeJson(serverList())}) {
        web_.pages["/server_list.json"] = list;
        data.clean();
        data.begin();
        settle();
        EXPECT_EQ(selected(), MyApp::own_server) << list;
    }
}

TEST_F(LoginTest, ABuildInReviewSeesOneServer) {
    Value list = serverList();
    // The list for everyone names 0.9, the one for review names 1.0. The build that matches the
    // latter is given "serverReview" instead of the server for its country.
    list.set("versionAndroid", "0.9");
    list.set("versionReviewAndroid", "1.0");
    list.set("serverReview", entry("review"));
    web_.pages["/server_list.json"] = writeJson(list);
    app().account = "anna";
    app().record<LoginData>().begin();
    settle();
    EXPECT_EQ(selected(), "review");

    // Named only by half, it is the one that the game knows.
    list.set("serverReview", Value{{"ip", "review"}});
    web_.pages["/server_list.json"] = writeJson(list);
    app().record<LoginData>().clean();
    app().record<LoginData>().begin();
    settle();
    EXPECT_EQ(selected(), application_.settings().review_server);
}

TEST_F(LoginTest, AReviewerPlaysAtOnceAndNobodyLosesAnAccount) {
    // With this flag the guest is logged in without a click, and there is no button for changing
    // the account.
    app().g_review = true;
    enter("ios", "offical");
    EXPECT_EQ(app().login_channel, "guest");
    EXPECT_TRUE(sees("play"));
    EXPECT_FALSE(sees("account_button"));

    StoredLogin{"anna", "wx", "token"}.save();
    // Takes the answer away, so the stored login can't be renewed. Even then the guest must not be
    // written over it: the kind stays "wx".
    const auto answer = std::exchange(shell_.answers.weChat, std::nullopt);
    enter("ios", "offical");
    EXPECT_EQ(StoredLogin::load().kind, "wx");
    shell_.answers.weChat = answer;
    press("wechat");
    EXPECT_TRUE(sees("play"));
    EXPECT_FALSE(sees("account_button"));
}

TEST_F(LoginTest, AsksAgainWhereNobodyAnswers) {
    web_.pages.clear();
    enter("android", "demo");
    press("guest");
    EXPECT_EQ(selected(), "none");
    // Without a server "play" doesn't leave the scene but opens a question, whose "ok" asks for
    // the list again.
    press("play");
    EXPECT_TRUE(sees("play"));
    web_.pages["/server_list.json"] = writeJson(serverList());
    press("ok");
    EXPECT_EQ(selected(), "young");
}

// What the device has kept of the servers names the version before.
TEST_F(LoginTest, ANewAppThatFindsNobodyAsksAgainAndNotForAnUpdate) {
    enter("android", "demo");
    press("guest");
    ASSERT_EQ(selected(), "young");
    web_.pages.clear();
    shell_.answers.version = "1.1";
    // Clears the list in memory only. The one on the device stays, but it names 1.0 and so isn't
    // used by version 1.1.
    app().record<LoginData>().clean();
    enter("android", "demo");
    EXPECT_EQ(selected(), "none");
    Value list = serverList();
    // The list now fits the new version, so "ok" leads to a server and not to an update.
    list.set("versionAndroid", "1.1");
    web_.pages["/server_list.json"] = writeJson(list);
    press("ok");
    EXPECT_EQ(selected(), "young");
}

TEST_F(LoginTest, NotesTheHospitalForTheNextStart) {
    app().account = "anna";
    auto& data = app().record<LoginData>();
    // The name has an "&" in it, which would cut the form's field short if it weren't encoded.
    data.updateRecordList({"far", 5, "阳光 & Co"});
    data.updateRecordList({"old", 2, "旧"});
    settle();
    EXPECT_EQ(web_.asked("/vexa_submit_record.cgi"), 4);
    // No page with records is served here, so "old", the one noted last, comes from what the game
    // has kept itself.
    data.begin();
    settle();
    EXPECT_EQ(selected(), "old");
    EXPECT_EQ(data.getRecordList().at("far").name, "阳光 & Co");
    // Somebody else on this device has hospitals elsewhere.
    app().account = "ben";
    // Records belong to an account: for "ben" none are found, and the country decides again.
    data.clean();
    data.begin();
    settle();
    EXPECT_EQ(selected(), "young");
}

TEST_F(LoginTest, WhoMustProveWhoTheyAreCantPassTheForm) {
    enter("ios", "offical");
    press("guest");
    ASSERT_TRUE(sees("authreal"));
    setServerIP("young");
    auto& form = dynamic_cast<IdentityForm&>(*engine::stage().scene().find("authreal"));
    // Gives the number of requests that this one commit has caused, as the earlier ones are
    // cleared first. 0 means that the form itself has refused the input.
    const auto fill = [&](const std::string& name, const std::string& number) {
        engine::widget<engine::TextField>(form, "name").setText(name);
        engine::widget<engine::TextField>(form, "number").setText(number);
        web_.requests.clear();
        press("commit");
        return web_.asked("/realName/idcardcn.php");
    };
    const std::string number = "11010519491231002X";
    // Refused without asking: a name of one character, a number with 17 places, and an X before
    // the last place, where only the check character may be one.
    EXPECT_EQ(fill("王", number), 0);
    EXPECT_EQ(fill("王小明", number.substr(1)), 0);
    EXPECT_EQ(fill("王小明", "1101051949123100XX"), 0);
    // No answer, no JSON, an error code and a status other than 0 all leave the form open.
    for (const std::string answer :
         {"", "no", R"({"errcode":2001})", R"({"errcode":0,"data":{"result":{"status":2}}})"}) {
        web_.pages["/realName/idcardcn.php"] = answer;
        EXPECT_EQ(fill("王&小=明", number), 1);
        EXPECT_TRUE(sees("authreal")) << answer;
    }
    // Compares the whole body, from the empty line after the headers. The "&" and "=" of the name
    // have to be encoded, or they would read as further fields.
    EXPECT_TRUE(web_.requests[0].ends_with("\r\n\r\nname=" + engine::encodeUrl("王&小=明") +
                                           "&card=" + number + "&id=vendor&ac=1&bt=0"));
    web_.pages["/realName/idcardcn.php"] = R"({"errcode":0,"data":{"result":{"status":0,"pi":"proof"}}})";
    fill("王小明", number);
    EXPECT_FALSE(sees("authreal"));
    EXPECT_EQ(app().pi, "proof");
    // The proof is kept in the app, so another server doesn't bring the form back.
    setServerIP("old");
    EXPECT_FALSE(sees("authreal"));
}

}  // namespace
