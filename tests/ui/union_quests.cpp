#include "app/unions/union_quests.h"
#include "app/agreement.h"
#include "app/contests/busy.h"
#include "app/life/on_show.h"
#include "app/unions/union_gifts.h"
#include "app/unions/union_mgr.h"
#include "data/unions.h"
#include "hospital_game.h"
#include "server/deeds.h"

namespace {

int firstTask(UnionQuestKind kind) {
    for (const auto& task : UnionQuestRow::all()) {
        if (task.kind() == kind) return task.id;
    }
    return 0;
}

// A member of a union that takes part in the race of the week.
class UnionQuestGame : public HospitalGame {
 protected:
    UnionQuestGame() : HospitalGame(30) {
        agreeTo({.money = union_founding_price});
        unions().create("Night Owls", {}, {});
        until([] { return !quests().board().empty(); });
    }

    static UnionMgr& unions() { return UnionMgr::getInstance(); }
    static UnionQuests& quests() { return UnionQuests::getInstance(); }

    // The first place on the board offers this one.
    void take(int task) {
        player().database.run("UPDATE union_slot SET task = ?, traits = '' WHERE place = 1", task);
        quests().refresh();
        ASSERT_TRUE(until([&] { return quests().board().at(1).id == task; }));
        quests().take(quests().board().at(1));
        ASSERT_TRUE(until([&] { return quests().own() && unions().getUnionInfo().race.taken; }));
    }
};

TEST_F(UnionQuestGame, BringsItsPatientsUntilItIsOver) {
    take(firstTask(UnionQuestKind::patients));
    EXPECT_TRUE(goesOn(Busy::union_quest));
    const auto here = [] {
        int patients = 0;
        const auto& hospital = *OnShow::getInstance().own();
        for (const auto& person : hospital.people)
            patients +=
                person.isPatient() && hospital.patient(person.id).event == hospital::Event::union_quest;
        return patients;
    };
    play(60);
    EXPECT_GT(here(), 0);

    // Whoever gives it up has lost the try, and its patients leave.
    const int left = unions().getUnionInfo().race.questsLeft();
    quests().giveUp();
    ASSERT_TRUE(until([&] { return !quests().own() && !quests().log().empty(); }));
    EXPECT_FALSE(goesOn(Busy::union_quest));
    EXPECT_EQ(unions().getUnionInfo().race.questsLeft(), left);
    play(60);
    EXPECT_EQ(here(), 0);
}

TEST_F(UnionQuestGame, EarnsMedalsAndContribution) {
    const int task = firstTask(UnionQuestKind::cure);
    take(task);
    EXPECT_FALSE(goesOn(Busy::union_quest)) << "it brings nobody";
    const auto& row = *UnionQuestRow::get(task);
    did(player(), server::Deed::cured, row.goal());
    ASSERT_TRUE(until([] { return quests().own()->isDone(); }));
    const int medals = unions().getUnionInfo().race.medals;
    quests().handIn();
    ASSERT_TRUE(until([] { return !quests().own(); }));
    EXPECT_GE(unions().getUnionInfo().race.medals, medals + row.score());
    EXPECT_EQ(unions().getUnionInfo().race.points, row.score());
    EXPECT_EQ(unions().getUnionInfo().race.taken, 1);

    // The first quest of a day earns a key.
    int earned = 0;
    const auto listening = UnionGifts::getInstance().key_earned.listen([&](int key) { earned = key; });
    UnionGifts::getInstance().collectKeys();
    EXPECT_TRUE(until([&] { return earned == 1 && UnionGifts::keysFor(1) == 1; }));
}

}  // namespace
