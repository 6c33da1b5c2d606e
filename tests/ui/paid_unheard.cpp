/*
 * Buys one thing after another and checks that each shows in the game although its answer was lost
 * or late. A table of deals pairs every purchase with a number that must grow through it. One test
 * cuts the connection once the server has answered and loads the game anew, another lets the line
 * hang and then go on. Both walk through the table in order within a single hospital, so later
 * deals build on earlier ones: shoes are worn before a line is added to them, and a course begins
 * before it is ended. Two shorter tests check that an effect shows as soon as its answer is there.
 */
#include <functional>
#include <string>
#include <vector>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/contests/emergencies.h"
#include "app/daily/daily_login.h"
#include "app/devices/device_mgr.h"
#include "app/events/season_pass.h"
#include "app/facilities/dorm_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/mail/letters.h"
#include "app/offers/sales.h"
#include "app/placing/warehouse.h"
#include "app/progress/accelerate.h"
#include "app/progress/patient_quota.h"
#include "app/progress/research.h"
#include "app/records/patient_limit.h"
#include "app/rooms/room_dialog_target.h"
#include "app/server_link.h"
#include "app/staff/gear_bag.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/vehicles/car_mgr.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "building_game.h"
#include "data/devices.h"
#include "data/items.h"
#include "data/offers.h"
#include "data/patients.h"
#include "data/possessions.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/studies.h"
#include "server/mail.h"

namespace {

using server::Count;
using server::item;

// The server has done what was paid for, and the connection breaks before the game hears of it. Whatever the
// game itself would have done on the answer is lost then.
class PaidUnheard : public BuildingGame {
 protected:
    static constexpr int doctor = 11000, shoes = 63100, pharmacy = 100, rune = 452;
    // Energy and morale of one member added together. tire() leaves 50 + 50 = 100, and from 190 on
    // somebody counts as fresh.
    static constexpr std::int64_t tired = 100, fresh = 190;

    // Prepares what the deals need: rooms, two doctors, and the things they will use up. It has to
    // run before deals are carried out, since room_, study_ and member_ are empty until then.
    void begin() {
        give({{Count::level, 30}, {Count::money, 50'000'000}, {Count::gems, 100'000}});
        // The level given is added to the one the game began with, so the wait is for more than
        // 30.
        ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() > 30; }));
        for (const int room_type : {pharmacy, study_room}) {
            const std::string room = build(room_type, {room_type == pharmacy ? 20 : 32, 30}, Side::front);
            doze(buildTime(room_type));
            play(2);
            ASSERT_TRUE(until([&] { return status(room) == RoomStatus::active; }));
            (room_type == pharmacy ? room_ : study_) = room;
        }
        give({{item(doctor), 2},
              {Count::small_speed_ups, 1},
              {item(60011), 1},
              {item(shoes), 1},
              {item(energy_drink), 1},
              {Count::blue_cards, 99},
              {Count::yellow_cards, 99},
              {Count::purple_cards, 99}});
        ASSERT_TRUE(until([] { return staff().getMembers().size() == 2; }));
        // Stays in the letter box until the deal for a letter's present takes it, far down the
        // list.
        sendLetter(player(), {.words = 10102, .item = rune, .number = 1});
        player().database.run("INSERT INTO film_reward VALUES (?, 1)", player().id);
        // The first of the roster. The dismissal takes the last one, so this member is still there
        // for the book, the shoes and the course.
        member_ = staff().getMembers().begin()->first;
        play(2);
    }

    static StaffRoster& staff() { return StaffRoster::getInstance(); }
    static hospital::Hospital& own() { return *OnShow::getInstance().own(); }
    static Belongings& things() { return Belongings::getInstance(); }
    static void ask(const char* request, const Value& fields = Value::table()) { sendOnce(request, fields); }

    // --- What the game shows of what was paid for.

    static std::int64_t members() { return static_cast<std::int64_t>(staff().getMembers().size()); }
    static std::int64_t students() {
        std::int64_t all = 0;
        for (const auto& person : own().people) all += person.doing == hospital::Doing::studying;
        return all;
    }
    static std::int64_t researched() { return Research::getInstance().line(200)->reached->level; }
    static std::int64_t beds() { return DormMgr::getInstance().getDormData(1).len; }
    // Asks for the batches if the first is still empty and gives 0 until they arrive, so callers
    // have to poll. A place counts when it holds a kind other than the patient its conditions
    // name; the result lies between 0 and 3.
    static std::int64_t unusualEmergencies() {
        auto& emergencies = Emergencies::getInstance();
        if (!emergencies.batches()[0].kind) emergencies.askForBatches();
        std::int64_t unusual = 0;
        for (int place = 1; place <= 3; ++place) {
            const int kind = emergencies.batches()[static_cast<std::size_t>(place) - 1].kind;
            unusual += kind && kind != Emergencies::conditions(place)->patient;
        }
        return unusual;
    }
    // What all of them have left of energy and morale.
    static std::int64_t freshness() {
        std::int64_t sum = 0;
        // Not everybody in the hospital is on the roster, and only members may count, because the
        // sum is compared with a threshold times members().
        for (const auto& person : own().people)
            if (staff().find(OnShow::getInstance().textOf(person.id)))
                sum += own().staff(person.id).hp + own().staff(person.id).morale;
        return sum;
    }
    // Lowers the values in the running game and in the server's table alike. If only the game's
    // were changed, loading anew would bring back the old ones, and a deal that freshens the staff
    // could seem to work without having done anything.
    void tire() {
        for (const auto& person : own().people) {
            if (!person.isStaff()) continue;
            own().staff(person.id).hp = tired / 2;
            own().staff(person.id).morale = tired / 2;
        }
        player().database.run("UPDATE member SET energy = ?1, morale = ?1 WHERE player = ?2", tired / 2,
                              player().id);
    }

    // While the game stands still, it hears nothing.
    void breakOff(const std::function<void()>& buy) {
        // Earlier answers must be in before the counter is read. Otherwise one of them could move
        // it, and the loop below would end before this purchase was dealt with.
        awaitAnswers();
        settle();
        const auto answered = server_.running.answered();
        agreeTo({.money = 1'000'000, .gems = 10'000});
        buy();
        // Updates the server alone, without a frame of the game. It goes on until the counter has
        // moved and nothing is being worked on, so the purchase is done on the server while its
        // answer is still unheard when the link breaks.
        for (Patience patience; server_.running.answered() == answered || server_.running.busy();) {
            ASSERT_FALSE(patience.ends()) << "the server wasn't asked";
            server_.running.update(server_.now);
        }
        ServerLink::getInstance().netBroken();
    }

    // has is called before and after buy and must return more the second time. A yes or no
    // therefore goes from 0 to 1, and a number that shrinks is negated.
    struct Deal {
        const char* what;
        std::function<void()> buy;
        std::function<std::int64_t()> has;
    };
    std::vector<Deal> deals();

    std::string room_, study_, member_;
};

// The functions look things up when they are called, not when the table is made, so each one sees
// what the deals before it have left behind. Many of them hold this, and the table must not
// outlive the fixture.
std::vector<PaidUnheard::Deal> PaidUnheard::deals() {
    const auto research = [] {
        Research::getInstance().updateResearch(*Research::getInstance().line(200)->reached);
    };
    return {
        {"a member of staff",
         [&] {
             ask("get_recruit", {{"id", staff().getRecruitListByType(2).front()->id}});
         },
         members},
        {"a dismissal",
         [&] {
             // The two doctors and the recruit from the deal before make three, so -members()
             // rises from -3 to -2.
             ask("memberfire", {{"id", staff().getMembers().rbegin()->first}});
         },
         [&] { return -members(); }},
        {"a raise",
         [&] {
             // Two members are left here. Tired, they have 200 together, and the raise counts once
             // the sum has reached 240.
             ask("member_place_update", {{"mem_id", member_}, {"salary", 1}});
         },
         [] { return freshness() >= tired * members() + 40; }},
        {"an energy drink", [&] { things().useAtOnce(energy_drink); },
         [] { return freshness() >= fresh * members(); }},
        {"a drink for an hour", [&] { things().startBooster(hour_drink); },
         [] { return freshness() >= fresh * members(); }},
        {"a booster", [] { things().startBooster(451); }, [] { return things().isBoosterOn(451); }},
        {"a book",
         [&] {
             ask("use_expbook", {{"item", 60011}, {"m_id", member_}});
         },
         [&] { return staff().find(member_)->exp; }},
        {"shoes",
         [&] {
             // Places count from 1 in the request but from 0 in equip, so what goes to pos 3 is
             // looked for in equip[2].
             ask("equip_dress",
                 {{"equip", GearBag::getInstance().pieces().front()->id}, {"member", member_}, {"pos", 3}});
         },
         [&] { return !staff().find(member_)->equip[2].empty(); }},
        {"a line of theirs",
         [&] {
             // Needs the shoes from the deal before on the member's feet, for their id is read
             // from equip[2].
             ask("equip_makeholes", {{"equip", staff().find(member_)->equip[2]}, {"pos", 2}});
         },
         [&] { return GearBag::getInstance().find(staff().find(member_)->equip[2])->lines.size(); }},
        {"a course",
         [&] {
             app().record<StudyRequest>() = {study_, member_};
             ask("study", {{"state", "1"},
                           {"room_id", study_},
                           {"m_id", member_},
                           {"time", study_offers[0].seconds},
                           {"study_room_type", std::to_string(pharmacy)}});
         },
         students},
        {"its end",
         [&] {
             // Ends the course begun just before. has is also called ahead of the purchase, so
             // skill_data must have its entry for the pharmacy while the course is still running,
             // only without a level.
             ask("study_cancle_cd", {{"m_id", member_}, {"study_room_type", std::to_string(pharmacy)}});
         },
         [&] { return staff().find(member_)->skill_data.at(pharmacy).level.has_value(); }},
        {"other emergencies",
         [&] {
             ask("use_gem", {{"tp", "2"}, {"num", "20"}});
         },
         unusualEmergencies},
        {"an emergency",
         [] {
             // The first batch must be known by now. It is, because the deal before polled
             // unusualEmergencies(), which asks for the batches and finds something unusual only
             // once they have come.
             auto& emergencies = Emergencies::getInstance();
             emergencies.create(emergencies.batches()[0].kind, false);
         },
         [] { return Emergencies::getInstance().present().has_value(); }},
        {"a day's present", [] { DailyLogin::getInstance().take(1); },
         [] { return DailyLogin::getInstance().isTaken(1); }},
        {"a builder", [&] { ask("add_worker"); }, [] { return builders().getWorkerNum(); }},
        {"a place", [&] { ask("add_storage"); }, [] { return Warehouse::getInstance().capacity(); }},
        {"a wallpaper",
         [&] {
             ask("buy_build_wall", {{"w_id", "481"}});
         },
         [] { return rooms().getWallpapers().size(); }},
        {"a plant",
         [&] {
             DeviceMgr::getInstance().addItem(400, false, Tile{40, 50});
             inHand<DeviceView>().pressed(DeviceButton::confirm);
         },
         [] { return DeviceMgr::getInstance().getAllDevices().size(); }},
        {"a room",
         [&] {
             DeviceMgr::getInstance().dropNew();
             // A second pharmacy, away from the one that begin() put at 20, 30. room_ keeps naming
             // the first, which the next two deals upgrade and finish.
             rooms().createRoom(pharmacy);
             put(inHand(), {20, 44}, Side::front);
         },
         [] { return rooms().getRoomCountByType(pharmacy); }},
        {"an upgrade",
         [&] {
             ask("build_upgrade", {{"bid", room_},
                                   {"tp", std::to_string(pharmacy)},
                                   {"lv", std::to_string(rooms().getLevel(room_))}});
         },
         [&] { return status(room_) == RoomStatus::upgrading; }},
        {"its end", [&] { rooms().killCD(room_); }, [&] { return rooms().getLevel(room_); }},
        {"research", research, [] { return Research::getInstance().getLevel() != nullptr; }},
        {"a book for it",
         [] {
             // Reads the research that is under way without checking for null, so the deal before
             // must have begun one.
             const std::string level = std::to_string(Research::getInstance().getLevel()->id);
             Accelerate::getInstance().read({SpeedUpKind::research, level}, "home_cdx");
         },
         researched},
        {"more research", research, [] { return Research::getInstance().getLevel() != nullptr; }},
        {"the end of it", [] { Research::getInstance().beginForGems(); }, researched},
        {"a dormitory", [] { DormMgr::getInstance().unlock(1); }, beds},
        {"a room in it", [] { DormMgr::getInstance().addRoom(1); }, beds},
        {"a car", [] { CarMgr::getInstance().buy(*VehicleRow::get(1021)); },
         [] { return CarMgr::getInstance().garage().size(); }},
        {"land",
         [&] {
             ask("zone_unlock", {{"z_id", "91"}});
         },
         [] { return TileMgr::getInstance().getUnlockedLands().size(); }},
        {"coins", [] { things().buyMoney(CoinPackRow::all().front().id); },
         [] { return HospitalInfo::getInstance().getCoins(); }},
        {"an offer", [] { Sales::getInstance().buy(*OfferRow::get(1)); },
         [] { return things().inStock(451); }},
        {"a level of the pass", [] { SeasonPass::getInstance().buyLevel(); },
         [] { return SeasonPass::getInstance().level(); }},
        {"the premium pass", [] { SeasonPass::getInstance().buyPremium(); },
         [] { return SeasonPass::getInstance().isPremium(); }},
        {"a name",
         [&] {
             ask("hospital_name", {{"h_name", "Sunrise"}, {"o_name", HospitalInfo::getInstance().getName()}});
         },
         [] { return HospitalInfo::getInstance().getName() == "Sunrise"; }},
        {"more patients", [] { PatientQuota::getInstance().buy(3); },
         [] { return app().record<PatientLimit>().left; }},
        {"a letter's present", [] { Letters::getInstance().take(Letters::getInstance().letters().front()); },
         [] { return things().inStock(rune); }},
        {"a film's ticket",
         [&] {
             ask("ad_gain_reward", {{"pos", 1}});
         },
         [] { return HospitalInfo::getInstance().held(HospitalKey::ad_tickets); }},
        {"the card's gift", [] { Sales::getInstance().takeGift(); },
         [] { return !Sales::getInstance().giftWaits(); }},
    };
}

TEST_F(PaidUnheard, IsThereWhenTheGameIsBack) {
    // The server's answer has to be ready while the game stands still, which doesn't go together
    // with answers that are held back.
    if (late_ > 0) GTEST_SKIP() << "it says itself when the answer comes";
    begin();
    for (const auto& [what, buy, has] : deals()) {
        SCOPED_TRACE(what);
        // Done before every deal, or staff woken by one drink would still be fresh when the next
        // is measured.
        tire();
        const auto before = has();
        breakOff(buy);
        // Read after the server has taken its price. Loading anew must leave the gems exactly so,
        // which shows that nothing is paid a second time; money may have grown meanwhile.
        const auto gems = held(Count::gems), money = held(Count::money);
        loadAnew();
        // Gives the game up to 15 seconds to show it and stops as soon as it does.
        for (int seconds = 0; seconds < 15 && has() <= before; ++seconds) play(1);
        EXPECT_GT(has(), before);
        EXPECT_EQ(held(Count::gems), gems);
        EXPECT_GE(held(Count::money), money);
    }
}

// The connection hangs for so long that nobody waits for the answer any more, and then it comes.
TEST_F(PaidUnheard, IsThereWhenTheAnswerIsLate) {
    playOverLine();
    begin();
    for (const auto& [what, buy, has] : deals()) {
        SCOPED_TRACE(what);
        tire();
        awaitAnswers();
        settle();
        // Read only when everything earlier has arrived, so that a late effect of the last deal
        // isn't taken for one of this deal.
        const auto before = has();
        line_->hang();
        agreeTo({.money = 1'000'000, .gems = 10'000});
        buy();
        // The request stays unanswered for 12 seconds before the line goes on. The game isn't
        // loaded anew here: the same session has to show what was bought and still be connected at
        // the end.
        play(12);
        line_->goOn();
        for (int seconds = 0; seconds < 15 && has() <= before; ++seconds) play(1);
        EXPECT_GT(has(), before);
        EXPECT_TRUE(ServerLink::getInstance().connected());
    }
}

// Whoever leaves before it has arrived on the screen would take their tired staff along.
TEST_F(PaidUnheard, ADrinkForAnHourWakesTheStaffAtOnce) {
    begin();
    tire();
    agreeTo({.gems = 10'000});
    things().startBooster(hour_drink);
    ASSERT_TRUE(until([] { return things().isBoosterOn(hour_drink); }));
    // Checked without playing on: once the booster is on, the two doctors must already have 380
    // together, up from 200.
    EXPECT_GE(freshness(), fresh * members());
}

// The same when the answer comes.
TEST_F(PaidUnheard, ShowsOtherEmergenciesAtOnce) {
    // Does without begin(), as neither rooms nor staff matter here.
    give({{Count::level, 30}, {Count::gems, 100}});
    ASSERT_TRUE(until([] { return HospitalInfo::getInstance().getLevel() > 30; }));
    openWindow(DialogId::emergency);
    play(1);
    const auto gems = held(Count::gems);
    // Must be 0 at first, or the wait below would be over before anything had changed.
    ASSERT_EQ(unusualEmergencies(), 0);
    // Two taps half a second apart may cost only one price: of 100 gems, 80 must be left.
    for (int taps = 0; taps < 2; ++taps) {
        press("refresh");
        play(0.5);
    }
    EXPECT_TRUE(until([] { return unusualEmergencies() > 0; }));
    EXPECT_EQ(held(Count::gems), gems - 20);
}

}  // namespace
