/*
 * Buys, parks and drives cars through requests to a test server, then checks the replies, the
 * player's balance and the trip log. A bought car waits in the garage, parking moves it to a
 * numbered place, and a trip report names that place, so the tests buy, then park, then drive. The
 * fixture is built anew for every test, and server.pass moves the clock on so that a car's rest
 * can run out.
 */
#include "data/vehicles.h"
#include "server/deeds.h"
#include "test_server.h"

namespace {

using namespace server;

constexpr int bubble_van = 1021, gift = 1011;
constexpr int cold = 200000, patient = 300000;

class VehiclesTest : public testing::Test {
 protected:
    VehiclesTest() {
        game.logIn();
        // Enough for the two cars that one test buys at 720 each, 1440 in all.
        exchange(player(), {{Count::gems, 2000}}, Reason::granted);
    }

    Player player() { return server.player(game.player); }
    std::string buy(int car) {
        return game.ask("buy_car", {{"id", std::to_string(car)}}, "buy_car_resp")["ret"].text();
    }
    std::string park(int car, int place) {
        return game.ask("addtoparking", {{"id", car}, {"pos", place}}, "addtoparking_resp")["ret"].text();
    }
    Value parked(int place) {
        // The list arrives serialised and its entries are serialised once more, so reading a place
        // takes two steps.
        const Value list =
            unserialize(game.ask("get_parking", {{"pid", game.player}}, "get_parking_resp")["rt"]);
        return unserialize(list[place]);
    }
    void drive(int place, Ride ride, const Value& report = {}) {
        // The money claimed here must not decide the payout: the tests expect the tip worked out
        // from the model instead.
        game.send("car_trip_report", {{"pos", place},
                                      {"event", static_cast<int>(ride)},
                                      {"carid", bubble_van},
                                      {"model", patient},
                                      {"money", 1000000},
                                      {"report", report}});
    }
    Value log() { return unserialize(game.ask("car_log_lst", Value::table(), "car_log_lst_resp")["rt"]); }

    TestServer server;
    TestGame game{server};
};

// The sale is over, and the button still says so much.
TEST_F(VehiclesTest, CostNoMoreThanTheirBuyerHasRead) {
    const auto gems = held(player(), Count::gems);
    // The price is 720, so 576 is four fifths of it, and a negative reading must be refused as
    // well.
    for (const int read : {576, 0, -720}) {
        game.agreed.gems = read;
        EXPECT_EQ(buy(bubble_van), "0") << read;
        EXPECT_TRUE(game.hears("refused"));
        game.hearAll();
    }
    EXPECT_EQ(held(player(), Count::gems), gems);
    game.agreed.gems = 720;
    EXPECT_EQ(buy(bubble_van), "1");
    EXPECT_FALSE(game.hears("refused"));
}

TEST_F(VehiclesTest, ACarIsBoughtParkedAndBroughtBack) {
    const auto gems = held(player(), Count::gems);
    EXPECT_EQ(buy(gift), "0");
    EXPECT_EQ(buy(7), "0");
    EXPECT_EQ(buy(bubble_van), "1");
    // Only one price is gone, so the two refused purchases have cost nothing.
    EXPECT_EQ(held(player(), Count::gems), gems - 720);
    EXPECT_EQ(unserialize(game.ask("get_garage", Value::table(), "get_garage_resp")["rt"]),
              (Value{{std::to_string(bubble_van), 1}}));

    for (const int nowhere : {0, 11}) EXPECT_EQ(park(bubble_van, nowhere), "0");
    EXPECT_EQ(park(bubble_van, 3), "1");
    EXPECT_EQ(park(bubble_van, 4), "0");  // there was only one
    EXPECT_EQ(parked(3)["id"], Value(bubble_van));
    // With a second car in the garage, the taken place is the only reason left for the next
    // refusal.
    EXPECT_EQ(buy(bubble_van), "1");
    EXPECT_EQ(park(bubble_van, 3), "0");  // the place is taken

    const auto set = [&](Duty duty) {
        return game.ask("update_parking", {{"policy", static_cast<int>(duty)}, {"pos", 3}},
                        "update_parking_resp");
    };
    set(Duty::uncured);
    EXPECT_EQ(parked(3)["policy"], Value(3));
    set(Duty::garage);
    EXPECT_FALSE(parked(3).exists());
    // The car sent back joins the spare one, so two places can be filled.
    EXPECT_EQ(park(bubble_van, 1), "1");
    EXPECT_EQ(park(bubble_van, 2), "1");
}

TEST_F(VehiclesTest, OnlyWhoHasBeenCuredLeavesATip) {
    buy(bubble_van);
    park(bubble_van, 1);
    const auto money = held(player(), Count::money);
    drive(1, Ride::cured);
    // The trip counts in the log even though no cure was on record and no tip was paid.
    EXPECT_EQ(log()["cured"], Value(1));
    EXPECT_EQ(held(player(), Count::money), money);

    // While it rests, it drives nobody and stays where it is.
    did(player(), Deed::cured, 1, cold);
    drive(1, Ride::cured);
    game.send("update_parking", {{"policy", 5}, {"pos", 1}});
    EXPECT_EQ(log()["cured"], Value(1));
    EXPECT_TRUE(parked(1)["cd"].exists());

    server.pass(560);
    drive(1, Ride::cured);
    const auto tip = tipOf(*VehicleRow::get(bubble_van), patient);
    // Without this, a tip of zero would let the two checks below pass with nothing paid.
    EXPECT_GT(tip, 0);
    const Value last = unserialize(log()["log"][2]);
    EXPECT_EQ(last["money"], Value(tip));
    EXPECT_EQ(held(player(), Count::money), money + tip);
}

// The server hears of it when the player is back.
TEST_F(VehiclesTest, ACarRestsFromWhenItHasLeft) {
    buy(bubble_van);
    park(bubble_van, 1);
    const auto lost = static_cast<std::int64_t>(server.now);
    server.pass(1200);
    // The report puts the trip 5 after the start, in thousandths, so 1195 of the 1200 have already
    // gone towards the rest. Counted from the arrival of the report, the rest would only be
    // starting.
    drive(1, Ride::cured, (lost + 5) * 1000);
    EXPECT_EQ(log()["cured"], Value(1));
    EXPECT_FALSE(parked(1)["cd"].exists());
}

TEST_F(VehiclesTest, TheLogKeepsTheLastTenTrips) {
    buy(bubble_van);
    park(bubble_van, 1);
    for (int i = 0; i < 12; ++i) {
        drive(1, Ride::uncured);
        game.ask("setcarcd", {{"pos", 1}, {"cdtype", 2}, {"id", bubble_van}}, "setcarcd_resp");
        server.pass(4000);
    }
    // The counter goes on past the ten entries that the log keeps, and it would fall short if a
    // resting car had missed a trip.
    EXPECT_EQ(log()["failed"], Value(12));
    EXPECT_EQ(log()["log"].size(), 10u);
}

}  // namespace
