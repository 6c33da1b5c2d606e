// Somebody taps whatever can be tapped. However that goes, the game shows what the server has: asked once
// more, it answers nothing new.
#include <map>
#include <string>
#include <vector>

#include "app/config/dialog_id.h"
#include "app/daily/daily_quests.h"
#include "app/daily/lucky_wheel.h"
#include "app/dataModel/hospital_info.h"
#include "app/dataModel/staff_roster.h"
#include "app/map/entry_building.h"
#include "app/map/map_mgr.h"
#include "app/progress/disease_record.h"
#include "app/progress/main_quests.h"
#include "app/progress/research.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/things/belongings.h"
#include "data/items.h"
#include "data/progress.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "hospital_game.h"
#include "server/rooms.h"
#include "server/staff.h"
#include "ui/windows/dialog_manager.h"

namespace {

using engine::Button;
using engine::Node;
using server::Count;

class RandomPlayer : public HospitalGame {
 protected:
    RandomPlayer() : HospitalGame(24) {}

    // Those that a finger reaches.
    static void findButtons(Node& node, std::vector<Button*>& found) {
        if (!node.visible()) return;
        auto* const button = dynamic_cast<Button*>(&node);
        if (button && button->enabled()) {
            const engine::Size size = button->size();
            const Node* const front =
                engine::stage().touchable(button->toScreen({size.width / 2, size.height / 2}));
            if (front && (front == button || front->isBelow(*button))) found.push_back(button);
        }
        for (Node* const child : node.children()) findButtons(*child, found);
    }
    void tapAnything() {
        // There one could begin anew, or leave.
        if (DialogManager::getInstance().isOpen(DialogId::settings))
            DialogManager::getInstance().hideDialog();
        std::vector<Button*> buttons;
        findButtons(engine::stage().scene(), buttons);
        if (buttons.empty()) return;
        Button& button = *chance_.oneOf(buttons);
        way_ += " " + std::string(button.parent()->name()) + "/" + std::string(button.name());
        button.click();
    }
    void enterAnything() {
        std::vector<EntryBuilding*> buildings;
        for (Node* const node : MapMgr::getInstance().getMap()->children()) {
            if (auto* const building = dynamic_cast<EntryBuilding*>(node)) buildings.push_back(building);
        }
        EntryBuilding& building = *chance_.oneOf(buildings);
        way_ += " " + std::string(building.type().group);
        building.enter();
    }

    void awaitServer() {
        bool heard = false;
        ServerLink::getInstance().whenAnswered([&heard] { heard = true; });
        ASSERT_TRUE(until([&heard] { return heard; }));
    }

    using Figures = std::map<std::string, std::vector<std::int64_t>>;
    static Figures shown() {
        Figures all;
        for (int place = 1; place <= DailyQuests::places; ++place) {
            if (const DailyQuest* const quest = DailyQuests::getInstance().quest(place))
                all["board"].insert(all["board"].end(),
                                    {quest->kind->id, quest->tally.now, quest->tally.needed});
        }
        const auto& wheel = LuckyWheel::getInstance();
        if (!wheel.isBusy()) all["wheel"] = {wheel.isFree(), wheel.isFree() ? 0 : wheel.price()};
        const auto& quests = MainQuests::getInstance();
        all["quest"] = {quests.quest()->id, quests.tally().now, quests.isDone()};
        const auto* const research = Research::getInstance().getLevel();
        all["research"] = {research ? research->id : 0};
        for (const auto& [room_type, level] : Research::getInstance().getLines())
            all["research"].push_back(level);
        for (const auto& rune : RuneRow::all())
            all["boosters"].push_back(Belongings::getInstance().inStock(rune.id));
        for (const auto& [disease, count] : DiseaseRecord::getInstance().diseases())
            all["diseases"].insert(all["diseases"].end(), {disease, count.gone, count.cured});
        return all;
    }
    void compare() {
        awaitAnswers();
        awaitServer();
        const auto& record = HospitalInfo::getInstance();
        for (const Count count :
             {Count::money, Count::gems, Count::level, Count::experience, Count::crystals, Count::blue_cards})
            EXPECT_EQ(record.held(count), held(count)) << static_cast<int>(count);
        const auto& rooms = RoomMgr::getInstance();
        EXPECT_EQ(
            rooms.getAllRooms().size() + rooms.underConstruction().size() + rooms.getStoredBuildings().size(),
            server::roomsOf(player()).size());
        EXPECT_EQ(StaffRoster::getInstance().getMembers().size(), server::staffOf(player()).size());

        const Figures before = shown();
        for (const char* const question : {"daily_quest_list", "get_gamble_state", "get_questsystem_info",
                                           "tech_info", "get_item_stock", "get_disease_count"})
            ServerLink::getInstance().send(question);
        awaitServer();
        EXPECT_EQ(shown(), before);
    }

    engine::Random chance_{1};
    std::string way_;
};

TEST_F(RandomPlayer, SeesWhatTheServerHas) {
    give({{Count::money, 30'000'000}, {Count::gems, 20'000}, {Count::spin_tickets, 9}});
    constexpr int rounds = 4, taps = 25;
    for (int round = 0; round < rounds && !HasFailure(); ++round) {
        for (int tap = 0; tap < taps; ++tap) {
            chance_.between(1, 6) == 1 ? enterAnything() : tapAnything();
            play(0.25 * chance_.between(1, 8));
        }
        doze(60 * chance_.between(1, 300));
        play(2);
        SCOPED_TRACE(way_);
        compare();
    }
}

}  // namespace
