#include "data/season_pass.h"
#include "framework/serialize.h"
#include "server/hospital.h"
#include "server/why.h"
#include "test_server.h"

namespace {

using namespace server;

class Refusals : public testing::Test {
 protected:
    Refusals() {
        game.agreed = {10000000, 10000000};
        game.logIn();
        game.give({{Count::level, 29}, {Count::gems, 100}});
        game.hearAll();
    }
    // What the player reads in the end; nothing when it was done.
    std::optional<Why> whyNot(const char* request, const Value& fields) {
        game.hearAll();
        game.send(request, fields);
        std::optional<Why> why;
        for (const auto& [message, answer] : game.hearAll()) {
            if (message == "refused") why = Why{answer["why"].whole()};
        }
        return why;
    }

    TestServer server;
    TestGame game{server};
};

TEST_F(Refusals, SayWhatIsInTheWay) {
    TestGame ben(server);
    ben.logIn("the long id of Ben");
    const char* const unreadable = "\u0986\u09ae\u09b0\u09be";
    const Value rules = {{"name", "Night Owls"}, {"des", unreadable}, {"type", 1},
                         {"level_limit", 1},     {"lang", 1},         {"icon", 1},
                         {"icon_bg", 1},         {"icon_color", 1}};
    game.visit(ben.player);
    game.ask("set_person_saygood", {}, "set_person_saygood_resp");
    const struct {
        const char* request;
        Value fields;
        Why why;
    } late[] = {
        {"buy_supperpass", {{"season", 1}}, Why::season_is_over},
        {"competion_accept_quest", {{"pos", 1}}, Why::tournament_is_over},
        {"get_recruit", {{"id", 11000}}, Why::applicants_have_changed},
        {"use_carbox", Value::table(), Why::has_too_little},
        {"gold_convert_money", {{"num", 69005}}, Why::too_few_gems},
        {"get_sys_reward", {{"id", "7"}}, Why::has_changed},
        {"hospital_name", {{"h_name", "\n"}}, Why::is_named_badly},
        {"quit_union", Value::table(), Why::is_in_no_union},
        {"complete_quest", Value::table(), Why::is_in_no_union},
        {"reply_msg", {{"m_id", ben.player}, {"msg", "Where are you?"}}, Why::has_changed},
        {"reply_msg", {{"m_id", ben.player}, {"msg", unreadable}}, Why::is_unreadable},
        {"create_union", {{"info", serialize(rules)}}, Why::is_unreadable},
        {"set_person_saygood", Value::table(), Why::likes_it_already},
    };
    for (const auto& [request, fields, why] : late) EXPECT_EQ(whyNot(request, fields), why) << request;
}

// Without a ticket it costs gems: then nothing was in the way.
TEST_F(Refusals, AreForgottenWhereItIsDoneAfterAll) {
    constexpr int other_emergencies = 2;
    game.give({{server::Count::level, 8}});
    EXPECT_EQ(whyNot("use_gem", {{"tp", other_emergencies}}), std::nullopt);
}

}  // namespace
