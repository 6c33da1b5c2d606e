/*
 * Exercises the stored list of recently used runes through its public calls: uses are recorded
 * with updateRuneUsed, and list() gives the order. A freshly constructed RecentRuneRecord stands
 * for the next session, since all it can share with the earlier object is the store. The damage
 * cases write raw text under the device's key first and then construct a record to read it.
 */
#include "ui/rooms/recent_runes.h"

#include <string>
#include <string_view>
#include <vector>

#include "app/device.h"
#include "app/game.h"
#include "data/table.h"
#include "engine/store.h"
#include "framework/text.h"

namespace {

using Runes = std::vector<int>;

// What the menu of the next session finds.
class RecentRunes : public GameTest {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }

    static std::string key() { return "rune_" + getDeviceID(); }
    // Overwrites the record before constructing, so the list returned comes from this text alone.
    static Runes stored(std::string_view record) {
        engine::store().setText(key(), record);
        return RecentRuneRecord().list();
    }
};

TEST_F(RecentRunes, TheMostUsedComesFirstAndOfTwoTheLatest) {
    RecentRuneRecord record;
    // Counts become 450: 2, 451: 1, 452: 1; 452 precedes 451 because its single use is later.
    for (const int rune : {450, 451, 450, 452}) record.updateRuneUsed(rune);
    EXPECT_EQ(record.list(), (Runes{450, 452, 451}));
    record.updateRuneUsed(451);
    record.updateRuneUsed(451);
    EXPECT_EQ(record.list(), (Runes{451, 450, 452}));
    EXPECT_EQ(RecentRuneRecord().list(), record.list()) << "and the next session knows it";
}

TEST_F(RecentRunes, OnlyTenAreRemembered) {
    RecentRuneRecord record;
    for (int rune = 450; rune < 460; ++rune) record.updateRuneUsed(rune);
    // An eleventh rune with one use, like the rest, so age decides and 450 drops out.
    record.updateRuneUsed(460);
    EXPECT_EQ(record.list().size(), 10U);
    EXPECT_EQ(record.list().front(), 460);
    EXPECT_EQ(record.list().back(), 451) << "the one not used for longest is gone";

    for (const int rune : record.list()) record.updateRuneUsed(rune);
    const Runes before = record.list();
    record.updateRuneUsed(450);
    EXPECT_EQ(record.list(), before) << "used once, it comes behind ten that were used twice";
}

TEST_F(RecentRunes, ADamagedRecordCostsOnlyWhatIsDamaged) {
    // 451 stands second in the list while its map entry says index 3, so it alone is dropped.
    const std::string sound = R"({["list"]={[1]=450,[2]=451,[3]=452},["map"]={[450]={["index"]=1,["num"]=3},)"
                              R"([451]={["index"]=3,["num"]=2},[452]={["index"]=3,["num"]=1}}})";
    EXPECT_EQ(stored(stringToHex(sound)), (Runes{450, 452})) << "one has another place in the map";
    EXPECT_EQ(RecentRuneRecord().list(), (Runes{450, 452})) << "what was left has been stored again";
    EXPECT_EQ(stored(sound), (Runes{450, 452})) << "plain text is read too";
    for (const char* nonsense :
         {"", "7b", "garbage", "{}", R"({["list"]={[1]=450}})", R"({["list"]=7,["map"]={}})"})
        EXPECT_EQ(stored(nonsense), Runes()) << nonsense;
}

}  // namespace
