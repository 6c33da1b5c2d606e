#include <gtest/gtest.h>

#include <map>

#include "app/advisor/strategy_mgr.h"
#include "app/people/role_manger.h"
#include "hospital_game.h"

namespace {

class Phone : public HospitalGame {
 protected:
    static const std::vector<StrategyEvent>& calls() { return StrategyMgr::getInstance().events(); }
};

}  // namespace

TEST_F(Phone, APatientWithTraitsWaitsForAnAnswerAndThenComes) {
    const std::map<int, int> traits = {{1000, 2}, {1003, 1}};
    RoleManger::getInstance().happened({hospital::Offer{307800, traits}});
    ASSERT_TRUE(until([] { return calls().size() == 1; }));

    // Tomorrow it is still on the phone.
    close();
    open();
    ASSERT_TRUE(until([] { return calls().size() == 1; }));
    EXPECT_EQ(calls()[0].affixes, traits);

    auto& phone = StrategyMgr::getInstance();
    const int id = calls()[0].id;
    phone.answerPatient(id + 1, true);
    EXPECT_EQ(calls().size(), 1u);
    phone.answerPatient(id, true);
    phone.answerPatient(id, true);
    EXPECT_TRUE(calls().empty());
    int here = 0;
    for (const hospital::Person& person : RoleManger::getInstance().hospital()->people)
        here +=
            person.isPatient() && RoleManger::getInstance().hospital()->patient(person.id).affixes == traits;
    EXPECT_EQ(here, 1);

    play(1);
    close();
    open();
    play(2);
    EXPECT_TRUE(calls().empty());
}
