/*
 * Sends the union's own rank as a server message and checks the place, the gems for each member
 * and whether the prize has been claimed.
 */
#include "app/unions/union_match.h"

#include "framework/serialize.h"
#include "game.h"
#include "net/server_messages.h"

namespace {

class UnionMatchTest : public GameTest {
 protected:
    // The own rank travels as serialized text inside the message, and the place is read back from
    // the shared race.
    UnionMatch::OwnPlace placed(const Value& own) {
        auto& race = UnionMatch::getInstance();
        ServerMessages::getInstance().dispatch("get_union_rank_resp", {{"my_rank", serialize(own)}});
        return race.ownPlace();
    }
};

// The members divide what their union's place wins, and nobody gets less than a share.
TEST_F(UnionMatchTest, SharesWhatThePlaceWins) {
    // The first four prizes belong to one place each, 24 to places 5 and 6, and 12 to places 7 to
    // 10. Shares are rounded up: 100 for 3 members gives 34, and 12 for 5 gives 3. Without active
    // members the prize stays undivided.
    const Value prizes = Value::list({100, 80, 60, 40, 24, 12});
    struct {
        int place, members, gems;
    } cases[] = {{1, 3, 34}, {4, 1, 40}, {5, 3, 8}, {6, 3, 8}, {7, 5, 3}, {10, 5, 3}, {11, 5, 0}, {2, 0, 80}};
    for (const auto& one : cases) {
        // The message counts places from 0.
        const auto own = placed({{"my_rank", one.place - 1},
                                 {"reward_list", prizes},
                                 {"active_num", one.members},
                                 {"reward", 1}});
        EXPECT_EQ(own.place, one.place);
        EXPECT_EQ(own.gems, one.gems) << one.place;
        EXPECT_TRUE(own.is_claimed);
    }
    // An empty rank gives place 0, which means no place.
    EXPECT_FALSE(placed(Value::table()).place);
}

}  // namespace
