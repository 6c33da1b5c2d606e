// A server may be anybody's. Whatever it says, the game goes on.
#include <cstdlib>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/events/season_pass.h"
#include "app/staff/staff_roster.h"
#include "app/views/windows.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "lies.h"
#include "net/server_messages.h"
#include "others.h"
#include "ui/all_windows.h"

namespace {

class LyingServer : public HospitalGame {
 protected:
    LyingServer() : HospitalGame(45) { hearTheTruth(); }

    // As two hear it who ask for everything there is, in the same union: here, and elsewhere all year round.
    void hearTheTruth() {
        listenIn(server_, 2000);
        TestServer elsewhere;
        elsewhere.running.world().first_level = 45;
        constexpr int times = 8;
        for (int time = 0; time < times; ++time) {
            listenIn(elsewhere, 400);
            elsewhere.pass(365. / times * seconds_a_day);
        }
        inventTheRest();
    }
    // What was never said holds something that was said elsewhere.
    void inventTheRest() {
        std::vector<Value> words;
        for (const auto& [name, truths] : truths_) {
            for (const auto& [field, text] : truths.front()) words.push_back(text);
        }
        for (const auto& message : TestServer::protocol().s2c.messages()) {
            auto& truths = truths_[message.name];
            for (int time = truths.empty() ? 0 : 10; time < 10; ++time) {
                Value told = Value::table();
                for (const RecordField& field : message.fields.fields())
                    told.set(field.name, lies_.any(words));
                truths.push_back(std::move(told));
            }
        }
    }
    void listenIn(TestServer& server, int questions) {
        std::vector<server::Player> with;
        if (&server == &server_) with.push_back(player());
        Others others(server, static_cast<unsigned>(lies_.random()), with);
        constexpr int at_a_time = 40;
        for (; questions > 0; questions -= at_a_time) {
            for (auto& [name, told] : others.ask(at_a_time)) {
                if (told.size()) truths_[name].push_back(std::move(told));
            }
            server.pass(1);
        }
    }

    void lie() {
        const auto& [name, truths] = lies_.any(truths_);
        ServerMessages::getInstance().dispatch(name, lies_.about(lies_.any(truths)));
    }

    std::map<std::string, std::vector<Value>> truths_;
    Lies lies_;
};

// FUZZ_RUNS=400 FUZZ_SEED=2 tells others, and more of them in each window.
TEST_F(LyingServer, EndsNoGame) {
    const char *const other_seed = std::getenv("FUZZ_SEED"), *const other_runs = std::getenv("FUZZ_RUNS");
    if (other_seed) lies_.random.seed(static_cast<unsigned>(std::atoi(other_seed)));
    const int lies = other_runs ? std::atoi(other_runs) : 20;
    const Unheard complaints;
    const std::set<int> about_somebody = {DialogId::verdict, DialogId::caught};
    for (const WindowRow& row : allWindows()) {
        if (about_somebody.contains(row.id)) continue;
        openWindow(row.id);
        play(0.3);
        for (int time = 0; time < lies; ++time) lie();
        play(0.5);
        closeWindow(row.id);
    }
}

// What it says may have no end. That holds nobody up, and the device remembers nothing of it for good.
class EndlessServer : public HospitalGame {
 protected:
    EndlessServer() : HospitalGame(20) {}

    static constexpr int many = 1200;
    // So many of the same, each with a number of its own.
    static std::string listOf(Value one, const char* number) {
        Value all = Value::table();
        for (int i = 1; i <= many; ++i) {
            if (number) one.set(number, i);
            all.set(std::to_string(i), one);
        }
        return serialize(all);
    }
    static void say(const char* message, const Value& fields) {
        ServerMessages::getInstance().dispatch(message, fields);
    }
};

TEST_F(EndlessServer, HoldsNobodyUp) {
    say("get_memberlist_resp", {{"rt", listOf({{"id", 11000}}, nullptr)}});
    EXPECT_LT(StaffRoster::getInstance().getMembers().size(), many);
    const int quest = PassQuestRow::all().front().id;
    say("get_pass_match_resp", {{"quest_list", listOf({{"id", quest}}, nullptr)}});
    EXPECT_FALSE(SeasonPass::getInstance().quests().empty());
    EXPECT_LT(SeasonPass::getInstance().quests().size(), many);

    say("get_carnival_list_resp", {{"rs", listOf({{"stop_time", server_.now + 1000}}, "id")}});
    EXPECT_FALSE(engine::store().has("active_" + std::to_string(many)));
    say("login_response", {{"login_state", "90005"}, {"login_pid", "somebody who is no player"}});
    EXPECT_EQ(app().player_id, "");
}

}  // namespace
