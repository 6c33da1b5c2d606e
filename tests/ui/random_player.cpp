// Somebody taps whatever can be tapped, over a line that is slow, hangs or breaks. However that goes, all can
// be closed again, and the game shows what the server has: asked once more, it answers nothing new.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <iterator>
#include <map>
#include <string>
#include <vector>

#include "app/advisor/phone_calls.h"
#include "app/agreement.h"
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "app/contests/tournament_mgr.h"
#include "app/daily/daily_login.h"
#include "app/daily/daily_quests.h"
#include "app/daily/lucky_wheel.h"
#include "app/events/event_purse.h"
#include "app/events/gift_pile.h"
#include "app/events/season_pass.h"
#include "app/events/seasons.h"
#include "app/events/summer_run.h"
#include "app/facilities/dorm_mgr.h"
#include "app/facilities/safes.h"
#include "app/friends/friends.h"
#include "app/hospital_info.h"
#include "app/mail/letters.h"
#include "app/mail/system_gifts.h"
#include "app/map/entry_building.h"
#include "app/map/map_mgr.h"
#include "app/offers/sales.h"
#include "app/placing/hand.h"
#include "app/placing/warehouse.h"
#include "app/progress/disease_record.h"
#include "app/progress/goals.h"
#include "app/progress/main_quests.h"
#include "app/progress/research.h"
#include "app/records/patient_limit.h"
#include "app/rooms/builders.h"
#include "app/rooms/countdown_panel.h"
#include "app/rooms/room_mgr.h"
#include "app/rooms/upgrades.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/unions/union_match.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/vehicles/car_mgr.h"
#include "app/views/attention.h"
#include "app/visits/visit_mgr.h"
#include "data/goals.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/progress.h"
#include "data/unions.h"
#include "engine/keyboard.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "lies.h"
#include "log_lines.h"
#include "server/estate.h"
#include "server/mail.h"
#include "server/records.h"
#include "server/rooms.h"
#include "server/staff.h"
#include "server/system_rewards.h"
#include "temporary_folder.h"
#include "ui/windows/dialog_manager.h"
#include "window_reader.h"

namespace {

using engine::Button;
using engine::Node;
using server::Count;

// Plays the whole game against a test server with random taps, drags, purchases and lost
// connections, then checks that the game and the server agree. Both the tests and the player
// behind them draw on one seed, so a run can be repeated. A round acts for a while and then closes
// what is open. After that it holds the game's state against the server's records, against a
// second round of answers, or against what a fresh start displays. A second kind of player also
// gets altered, doubled or swallowed messages, and must find the true state once the line is
// honest again. The seed and the number of rounds come from the environment.
int given(const char* name, int otherwise) {
    const char* const value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}
// Each seed is another player, in another hospital and on another day of four years.
const int seed = given("FUZZ_SEED", 1), rounds = given("FUZZ_RUNS", 4);
// Seeds count from 1, since the index is the seed less one: seed 1 plays at level 24, seed 2 at
// level 8, and seed 8 begins the list anew with 24.
constexpr int levels[] = {24, 8, 12, 16, 20, 30, 40};
// The quarter in 13.25 days moves the time of day as well as the date, so four seeds in a row
// start at four different hours. The sum wraps after 1461 days, which is four years with their
// leap day: seed 111 starts 1457.5 days in, seed 112 only 9.75.
constexpr double first_day = 1'700'000'000, between_days = 13.25 * 86'400, four_years = 1461 * 86'400.;

// Holds the single moves of a player and the comparisons that follow them. The moves share one
// source of chance and one written trail, which the tests attach to their failures and empty after
// each round.
class RandomPlayer : public WindowReader {
 protected:
    RandomPlayer()
        : WindowReader(levels[(seed - 1) % std::ssize(levels)],
                       first_day + std::fmod(between_days * (seed - 1), four_years)) {
        loadTexts(GAME_RESOURCES "/data/lang");
        data_ = phone_.path;
        playOverLine();
    }
    // This body runs before the members are destroyed, so the game is closed while the folders it
    // writes to still exist.
    ~RandomPlayer() override { close(); }

    // Those that a finger reaches.
    static void findButtons(Node& node, std::vector<Button*>& found) {
        // A hidden node ends the search for everything beneath it, even for children that count as
        // visible themselves.
        if (!node.visible()) return;
        auto* const button = dynamic_cast<Button*>(&node);
        if (button && button->enabled()) {
            // Asks the stage what would get the touch at this very place. A button covered by
            // another window is left out, because the answer is then a node of that window. A
            // picture or label inside the button may be the one in front, and this still counts as
            // the button.
            const Node* const front = engine::stage().touchable(fingerOn(*button));
            if (front && (front == button || front->isBelow(*button))) found.push_back(button);
        }
        // The children of a button that is disabled or covered are searched all the same, as they
        // may hold buttons of their own.
        for (Node* const child : node.children()) findButtons(*child, found);
    }
    void tapAnything() {
        // There one could begin anew, or leave.
        for (const int dialog : {DialogId::settings, DialogId::accounts})
            if (DialogManager::getInstance().isOpen(dialog)) DialogManager::getInstance().hideDialog();
        std::vector<Button*> buttons;
        findButtons(engine::stage().scene(), buttons);
        if (buttons.empty()) return;
        Button& button = *chance_.oneOf(buttons);
        // The name and the place are taken before the tap, because the tap may close the window
        // and destroy the button. From here on only the place is used.
        way_ += " " + std::string(button.parent()->name()) + "/" + std::string(button.name());
        const engine::Point place = fingerOn(button);
        // What takes the screen away, such as a call, takes the finger, too.
        if (chance_.happens(5)) {
            // The touch begins but never ends: it is cancelled after a tenth of a second, so the
            // button sees a press without a release.
            engine::stage().touch(0, engine::Touch::Phase::began, place);
            play(0.1);
            return engine::stage().cancelTouches();
        }
        tap(place);
        if (!chance_.happens(10)) return;
        way_ += " twice";
        // The second tap goes to the same place, not to the same button. Whatever the first one
        // has opened there gets it.
        tap(place);
    }
    // Goes into a building by calling it directly, without a finger, so the view need not be moved
    // there first. This works in the player's own hospital only, and while the hospital is what
    // one sees.
    void enterAnything() {
        if (!app().isMyCity || !Attention::getInstance().seesHospital()) return;
        std::vector<EntryBuilding*> buildings;
        for (Node* const node : MapMgr::getInstance().getMap()->children()) {
            if (auto* const building = dynamic_cast<EntryBuilding*>(node)) buildings.push_back(building);
        }
        if (buildings.empty()) return;
        EntryBuilding& building = *chance_.oneOf(buildings);
        way_ += " " + std::string(building.type().group);
        building.enter();
    }
    engine::Point anywhere() {
        const engine::Size screen = engine::stage().size();
        // Braces evaluate from left to right, so the width gets the first draw and the height the
        // second. As arguments of a call their order would be open, and one seed could give
        // different points.
        return {screen.width * static_cast<float>(chance_.fraction()),
                screen.height * static_cast<float>(chance_.fraction())};
    }
    void dragAnywhere() {
        using enum engine::Touch::Phase;
        way_ += " drag";
        const engine::Point from = anywhere(), to = anywhere();
        engine::stage().touch(0, began, from);
        // From (100, 100) to (300, 200) the finger passes (120, 110) and (200, 150) and then
        // reaches the end. The last move is already at the place where the touch ends, so the
        // release adds no distance.
        for (const float share : {0.1f, 0.5f, 1.f}) {
            engine::stage().touch(0, moved, from + (to - from) * share);
            play(0.1);
        }
        engine::stage().touch(0, ended, to);
    }
    // What has patients of its own, and an end.
    void beginContest() {
        using enum Busy;
        // One contest at a time, only at home, not while the layout is being changed, and with
        // nothing in the hand. Otherwise the round goes on without a new one.
        if (!app().isMyCity || app().isModify || goesOn(stage) || goesOn(emergency) || goesOn(tournament) ||
            goesOn(summer) || !Hand::getInstance().isEmpty())
            return;
        auto& emergencies = Emergencies::getInstance();
        auto& arena = TournamentMgr::getInstance();
        // A door of 0 means that there is none to fight behind, and the tournament is then passed
        // over.
        const int door = arena.getTournamentInfo().next_door;
        // The branches are tried in this order, and a failed throw of the dice falls through to
        // the next. So a running tournament doesn't keep the later kinds from being started.
        if (arena.getIsMatchBegin() && door && chance_.happens(70)) {
            way_ += " tournament";
            arena.accept(door);
        } else if (Seasons::getInstance().runs(Season::summer) && chance_.happens(70)) {
            way_ += " summer";
            SummerRun::getInstance().start();
        } else if (emergencies.batches()[0].kind && chance_.happens(50)) {
            way_ += " emergency";
            emergencies.create(emergencies.batches()[0].kind, false);
        } else if (StageMgr::getInstance().triesLeft() && HospitalInfo::getInstance().getLevel() > 9) {
            // Stages are left to hospitals above level 9. A player who starts at level 8, as with
            // seed 2, has to grow first. The stage begun is the one after the highest reached.
            way_ += " stage";
            StageMgr::getInstance().startStage(StageMgr::getInstance().highest() + 1);
        }
    }
    // Founds one after the other, and does the quests of its race faster than anybody else.
    void runWithUnion() {
        auto& quests = UnionQuests::getInstance();
        way_ += " union";
        // Each call takes one step and returns, and the next call goes on from whatever state it
        // finds: found a union, take a quest, finish it, hand it in. After quitting, the next call
        // founds a new one.
        if (!UnionMgr::getInstance().getUnionInfo().exists()) {
            agreeTo({.money = union_founding_price});
            return UnionMgr::getInstance().create("Larks", {}, {});
        }
        if (chance_.happens(10)) return UnionMgr::getInstance().quit();
        if (chance_.happens(20)) return UnionMatch::getInstance().claimPlace();
        const auto& board = quests.board();
        if (board.empty()) return;
        if (!quests.own()) {
            // The board is walked by position because its keys need not be consecutive. Both ends
            // of the draw are possible, hence the size less one: three quests give 0, 1 or 2. The
            // check for an empty board above keeps the upper end from being -1.
            const int place = chance_.between(0, static_cast<int>(board.size()) - 1);
            return quests.take(std::next(board.begin(), place)->second);
        }
        if (quests.own()->isDone()) return quests.handIn();
        if (chance_.happens(20)) return quests.giveUp();
        // The work itself is skipped: both counts are set to the quest's goal directly in the
        // server's database. The game learns of it through the refresh that follows, so a later
        // call can find the quest done and hand it in.
        player().database.run("UPDATE union_quest SET finished = ?1, cured = ?1 WHERE player = ?2",
                              quests.own()->row().goal(), player().id);
        quests.refresh();
    }
    // A sign that stands for a number or a name is nothing to read.
    static void expectWords(const Node& node) {
        // A hidden label may still hold its bare pattern, so hidden nodes are passed over together
        // with all that is beneath them.
        if (!node.visible()) return;
        if (const auto* const label = dynamic_cast<const engine::Label*>(&node)) {
            for (const char* const sign : {"%d", "%s"})
                EXPECT_EQ(label->text().find(sign), std::string::npos) << label->text();
        }
        for (const Node* const child : node.children()) expectWords(*child);
    }
    // Somebody goes to bed, or gets up.
    void sendToBed() {
        auto& dormitories = DormMgr::getInstance();
        const auto& staff = StaffRoster::getInstance().getMembers();
        if (!app().isMyCity || app().isModify || staff.empty()) return;
        way_ += " bed";
        // Opening the first dormitory takes up the whole call. Somebody can be put to bed there
        // only in a later one, when the game knows that it is open.
        if (!dormitories.isOpen(1)) {
            agreeTo({.gems = dormitory_price});
            return dormitories.unlock(1);
        }
        const auto& beds = dormitories.getDormData(1).members;
        // Wakes whoever lies in the first taken bed. If the throw fails, or nobody sleeps,
        // somebody from the staff is sent there instead, by one of the two ways the game has for
        // it.
        if (!beds.empty() && chance_.happens(50)) return dormitories.endReset(beds.begin()->second.role_id);
        const auto who = std::next(staff.begin(), chance_.between(0, static_cast<int>(staff.size()) - 1));
        chance_.happens(50) ? dormitories.sendToBed(who->first) : dormitories.dragRole(who->first, 1);
    }
    // As with the player's speed-ups: whatever is worked on is ready in a second.
    void shortenCountdowns() {
        for (const server::Room& room : server::roomsOf(player())) {
            const std::string id = std::to_string(room.id);
            // The server shortens the time first, and the game is then given what the server
            // returned, so the two agree. With 10 seconds left 9 are taken off and 1 remains.
            // Rooms at 1 or 0 are left alone.
            if (const int left = RoomMgr::getInstance().getCD(id); left > 1)
                RoomMgr::getInstance().updateCD(id, server::shorten(player(), room, left - 1));
        }
    }
    // The same few rooms again and again.
    void orderBuilders() {
        auto& rooms = RoomMgr::getInstance();
        if (!app().isMyCity || app().isModify) return;
        std::vector<CountdownPanel*> countdowns;
        for (Node* const node : MapMgr::getInstance().getMap()->children()) {
            if (auto* const countdown = dynamic_cast<CountdownPanel*>(node)) countdowns.push_back(countdown);
        }
        // While something is being built, most calls meddle with it and the others order one more
        // upgrade. So running countdowns and new orders overlap.
        if (!countdowns.empty() && chance_.happens(60)) {
            // The word drawn is also the name of the widget to click, for skip and cancel.
            // Shortening has no such button here and is applied to every room at once.
            const std::string deed = chance_.oneOf(std::array{"shorten", "skip", "cancel"});
            way_ += " " + deed;
            if (deed == "shorten") return shortenCountdowns();
            return engine::widget<Button>(*chance_.oneOf(countdowns), deed).click();
        }
        std::vector<std::string> offered;
        for (const auto& [id, room] : rooms.getAllRooms()) {
            // Only the first three rooms that can be upgraded are offered, in the order of the
            // list. With ten of them the same three come up until one can't be upgraded any more,
            // and then the next takes its place.
            if (canBeUpgraded(*room) && offered.size() < 3) offered.push_back(id);
        }
        if (offered.empty()) return;
        const std::string room = chance_.oneOf(offered);
        way_ += " upgrade " + room;
        rooms.upgrade(room);
    }
    // By others and the host; and by the player what takes many gems, or leads to others.
    void doWhatIsRare() {
        const server::Player me = player();
        // Whoever was misled may take themselves for somebody who isn't there.
        if (!me.find(app().player_id)) return;
        way_ += " rare";
        // The numbers 1 to 6 have their cases, and 7 falls to the default. Cases 1 to 4 are done
        // on the server's side, so the game has to learn of them by itself.
        switch (chance_.between(1, 7)) {
            case 1:
                return server::sendLetter(me, {10102, chance_.happens(50) ? 60000 : 0, 3});
            case 2:
                return server::sendLetterToAll(me.world, {"a", "b", "c", "d", chance_.happens(50) ? 452 : 0,
                                                          1, me.now + chance_.between(100, 100000)});
            case 3:
                return server::giveToAll(me.world, {10101, 60000, 2});
            case 4:
                return server::giveToAll(me.world, {10101, 63102, 1});
            case 5: {
                auto& pass = SeasonPass::getInstance();
                if (!SeasonPass::isOpen()) return;
                agreeTo({.gems = season_pass::premium_price});
                // Climbs by one step with each visit: first the premium pass, then single levels
                // until the last is reached, then all the rewards. The price is agreed to before
                // each purchase. For the rewards the last of the pass's staff is named, or 0 if
                // there is none.
                if (!pass.isPremium()) return pass.buyPremium();
                agreeTo({.gems = season_pass::level_price});
                if (pass.level() < season_pass::levels) return pass.buyLevel();
                return pass.claimAll(pass.staff().empty() ? 0 : pass.staff().back());
            }
            case 6: {
                const auto& guests = Friends::getInstance().guests();
                // Asks before it looks, so that a list that is still empty can be filled for a
                // later call.
                Friends::getInstance().askForGuests();
                if (guests.empty() || app().isModify || goesOn(Busy::stage) || goesOn(Busy::tournament))
                    return;
                way_ += " visits";
                // A copy, as the list belongs to the friends and may be rebuilt once the visit
                // begins, while the id and the name are still needed.
                const auto guest = guests.front();
                return VisitMgr::getInstance().visitOtherPlayer(guest.pid, guest.name);
            }
            default: {
                auto& arena = TournamentMgr::getInstance();
                if (!arena.getIsMatchBegin()) return;
                way_ += " retry";
                agreeTo({.gems = 5});
                return arena.retry(1);
            }
        }
    }
    void doAnything() {
        if (chance_.happens(12)) return doWhatIsRare();
        // Of twenty faces, 1 is for bed, 2 and 3 for a building, 4 for a tap anywhere, 5 for a
        // drag, and 6 closes the front window. The other fourteen tap a button. While a stage is
        // played, 19 and 20 start it anew instead.
        const int dice = chance_.between(1, 20);
        // An open keyboard gets its text before anything else is done. The text has a digit, a
        // blank and a letter beyond ASCII, so that fields must cope with characters of more than
        // one byte.
        if (engine::keyboard().isOpen()) engine::keyboard().typed("9 Äpfel");
        if (StageMgr::getInstance().isPlay() && dice > 18) {
            way_ += " stage anew";
            return StageMgr::getInstance().restart();
        }
        if (dice == 1) return sendToBed();
        if (dice <= 3) return enterAnything();
        if (dice == 4) return tap(anywhere());
        if (dice == 5) return dragAnywhere();
        if (dice == 6) return static_cast<void>(engine::closeFrontWindow());
        tapAnything();
    }
    // As phones do: the game has no word in it.
    void killInBackground() {
        // A sibling of the data folder, so that renaming it at the end stays within one file
        // system.
        const std::filesystem::path kept = data_.string() + "-kept";
        engine_->toBackground();
        // The order is what matters: the copy is made after the game went to the background and
        // before it is closed. Whatever closing still writes is thrown away with the old folder,
        // and the next start finds only what had been saved by then.
        std::filesystem::copy(data_, kept, std::filesystem::copy_options::recursive);
        close();
        // The old folder has to go first, since a folder can't be renamed onto one that has
        // something in it.
        std::filesystem::remove_all(data_);
        std::filesystem::rename(kept, data_);
    }
    // Adds up the cured of all diseases. The sum is compared across a restart, where it must not
    // have become smaller.
    static int cured() {
        int all = 0;
        for (const auto& [disease, count] : DiseaseRecord::getInstance().diseases()) all += count.cured;
        return all;
    }
    // There, or on another device. Whoever was cured before counts.
    void startAgain(int cured_before) {
        const bool goes_elsewhere = chance_.happens(30);
        // Switches to whichever folder isn't in use: from the phone to the tablet, and the next
        // time back again. It must be settled before the game opens, as that is when the folder is
        // read.
        if (goes_elsewhere) data_ = data_ == phone_.path ? tablet_.path : phone_.path;
        open();
        play(2);
        // On the same device nobody who was cured may be forgotten. On the other one there is no
        // such lower bound, because its folder knows nothing of what was kept here.
        EXPECT_GE(cured(), goes_elsewhere ? 0 : cured_before) << way_;
    }
    // What was tapped last may never arrive. The player comes back at once, or whenever they find the time;
    // until then the device lies there with its question, or sleeps.
    void loseConnection() {
        way_ += " lost";
        // The line hangs before the deed, so what the deed sends gets stuck. The line is cut only
        // later, and it stays open whether the server ever heard of it.
        line_->hang();
        doAnything();
        play(chance_.happens(50) ? 0.1 : chance_.between(1, 10));
        const bool closes = chance_.happens(50);
        // Has to be read now, while the game is still running: closing it takes the record along.
        const int cured_before = cured();
        // The game is closed before the line is cut, so in this case it doesn't get to see the
        // loss and can't ask its question.
        if (closes) killInBackground();
        line_->cut();
        // In seconds, from nothing to 31 days. Nothing stands there twice, so that coming back at
        // once is drawn in two of nine cases.
        static constexpr std::array<double, 9> waits = {0,        0,     20,        400,       1000,
                                                        5 * 3600, 86400, 3 * 86400, 31 * 86400};
        const double wait = chance_.oneOf(waits);
        way_ += (closes ? " closed for " : " for ") + std::to_string(wait);
        if (closes) {
            // The server's clock moves on before the game starts again, so the start already meets
            // the later time.
            server_.pass(wait);
            return startAgain(cured_before);
        }
        // Half the time the device sleeps through the wait and its engine is told so, otherwise
        // only the server's time passes. The game must manage with both.
        if (chance_.happens(50)) engine_->sleptFor(wait);
        server_.pass(wait);
        tryAgain();
        loadAnew();
    }
    // As a finger does, wherever the last tap was.
    void tryAgain() {
        const auto question = [] { return find("ui/ui/system_network.layout"); };
        // The game may have begun to load by itself, in which case there is no question to answer.
        // Either one is enough to go on.
        ASSERT_TRUE(until([&] { return application().reloading() || question(); })) << way_;
        if (!application().reloading()) {
            tap(*question()->find("ok"));
            play(0.2);
        }
        EXPECT_TRUE(until([&] { return application().reloading(); })) << "\"Try again\" does nothing" << way_;
    }
    // The next day begins while the player taps on, or something ends for everybody.
    double nextHour() {
        // For a time of 1,700,000,000 the day is 80,000 seconds old, so midnight comes 6,400
        // seconds later. Exactly at midnight the remainder is 0, and the result is the midnight
        // after, a whole day ahead.
        const double midnight = server_.now + 86400 - std::fmod(server_.now, 86400);
        const auto occasion = static_cast<server::Occasion>(
            chance_.between(0, static_cast<int>(server::occasion_names.size()) - 1));
        const auto edition =
            server_.running.world().almanac.next(occasion, static_cast<std::int64_t>(server_.now));
        // Not every occasion has an edition to come. Without one, and in half of the other cases,
        // it is midnight.
        if (!edition || chance_.happens(50)) return midnight;
        way_ += " end of " + std::to_string(static_cast<int>(occasion));
        return static_cast<double>(edition->ends);
    }
    // Whatever is open can be closed, or asks for one of its buttons.
    void closeAll() {
        auto& windows = DialogManager::getInstance();
        const auto isCovered = [&windows] { return windows.isAnyOpen() || windows.card(); };
        for (int tries = 0; tries < 30 && isCovered(); ++tries) {
            // A window that refuses to be closed wants one of its buttons, so any button within
            // reach is tapped until one of them lets go. Such a tap may open something new, hence
            // the limit of 30 tries.
            if (!engine::closeFrontWindow()) tapAnything();
            // An answer still on its way could open or close a window, so it is waited for before
            // the loop looks again.
            awaitAnswers();
            play(0.7);
        }
        EXPECT_FALSE(isCovered());
    }

    // Nobody is still on the way out of a room that waits for its builder, and none is about to be ready.
    static bool buildersAreSettled() {
        const auto& rooms = RoomMgr::getInstance();
        const auto is_settled = [](const auto& entry) {
            const Room& room = *entry.second;
            // A room with 3 seconds left counts as settled, one with 2 doesn't: it could become
            // ready between the question and the comparison.
            return room.getRoomStatus() == RoomStatus::active || room.getSecondsLeft() > 2;
        };
        return std::ranges::all_of(rooms.getAllRooms(), is_settled) &&
               std::ranges::all_of(rooms.underConstruction(), is_settled);
    }
    void compareRooms() {
        const auto& rooms = RoomMgr::getInstance();
        const auto known = server::roomsOf(player());
        // In the game a room is in one of three lists, whereas the server has a single one. A room
        // that was lost or counted twice on its way between the lists shows up here.
        EXPECT_EQ(
            rooms.getAllRooms().size() + rooms.underConstruction().size() + rooms.getStoredBuildings().size(),
            known.size());
        int idle = server::builders(player());
        for (const server::Room& room : known) {
            // Takes off one builder for each room whose later date, built or upgraded, is still to
            // come. With two builders and one room ready in 60 seconds, one is idle. A room counts
            // once, even if both dates lie ahead.
            idle -= std::max(room.built, room.upgraded) > player().now;
            const Room* const there = rooms.find(std::to_string(room.id));
            // Rooms that aren't found here have no level to compare. The sizes above already cover
            // whether one is missing.
            if (!there) continue;
            EXPECT_EQ(there->getRoomLevel(), room.level) << room.id;
        }
        EXPECT_EQ(Builders::getInstance().getIdleNum(), idle);
    }

    using Figures = std::map<std::string, std::vector<std::int64_t>>;
    // Gathers what the game believes at this moment, without asking the server. Called before and
    // after the questions, it gives two pictures that must be equal. A new figure belongs here
    // together with the question that fetches it, or both pictures will show the same old value.
    static Figures shown() {
        Figures all;
        for (int place = 1; place <= DailyQuests::places; ++place) {
            if (const DailyQuest* const quest = DailyQuests::getInstance().quest(place))
                all["board"].insert(all["board"].end(),
                                    {quest->kind->id, quest->tally.now, quest->tally.needed});
        }
        const auto& wheel = LuckyWheel::getInstance();
        // While the wheel is turning its state is in between, so it isn't recorded. A free spin
        // puts 0 for the price, so that a price which doesn't apply can't make a difference.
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
        const auto& pass = SeasonPass::getInstance();
        all["pass"] = {pass.level(), pass.points().now, pass.isPremium(), pass.claimable()};
        for (const auto& [car, number] : CarMgr::getInstance().garage())
            all["garage"].insert(all["garage"].end(), {car, number});
        for (const auto& quest : pass.quests())
            all["pass quest " + std::to_string(quest.kind->id)] = {quest.tally.now, quest.is_finished,
                                                                   quest.is_hidden};
        for (const int colleague : pass.staff()) all["pass staff"].push_back(colleague);
        // The place in the list tells level and track: all tracks of level 1, then all of level 2,
        // and so on. Every level adds its entries, claimed or not, so two lists can be compared
        // place by place.
        for (int level = 1; level <= season_pass::levels; ++level)
            for (const auto track : season_pass::tracks)
                all["pass claims"].push_back(pass.isClaimed(track, level));
        // The ids are text that must begin with a number, since std::stoll throws on anything
        // else. The same goes for the boxes, the packets, the union and the sleepers below.
        for (const auto& letter : Letters::getInstance().letters())
            all["letters"].insert(all["letters"].end(), {std::stoll(letter.id), letter.item, letter.num,
                                                         Letters::getInstance().isRead(letter)});
        for (const auto& gift : SystemGifts::getInstance().gifts())
            all["gifts"].insert(all["gifts"].end(), {gift.item, gift.number, gift.letter});
        all["likes"] = {VisitMgr::getInstance().getLikeData().like,
                        VisitMgr::getInstance().getLikeData().like_num};
        for (const auto& batch : Emergencies::getInstance().batches())
            all["batches"].insert(all["batches"].end(), {batch.kind, batch.taken});
        all["emergency"] = {Emergencies::getInstance().present() ? Emergencies::getInstance().present()->d_id
                                                                 : 0};
        for (const auto& box : TraitBoxes::getInstance().waiting())
            all["boxes"].push_back(std::stoll(box.id));
        for (const auto& box : RedPackets::getInstance().waiting())
            all["packets"].push_back(std::stoll(box.id));
        for (const auto season : all_seasons) {
            const auto has = EventPurse::getInstance().has(season);
            all["purse"].insert(all["purse"].end(), has.begin(), has.end());
        }
        const auto& stages = StageMgr::getInstance();
        all["stages"] = {stages.triesLeft(), stages.highest(), stages.present().attempt};
        const auto& calendar = DailyLogin::getInstance();
        all["calendar"] = {calendar.day(), calendar.waiting()};
        all["card"] = {static_cast<int>(Sales::getInstance().card().card), Sales::getInstance().card().days,
                       Sales::getInstance().giftWaits()};
        all["quota"] = {app().record<PatientLimit>().left};
        all["summer"] = {SummerRun::getInstance().runsLeft(), SummerRun::getInstance().record().star};
        const auto& arena = TournamentMgr::getInstance();
        all["arena"] = {arena.getIsMatchBegin(),
                        arena.getTournamentInfo().score,
                        arena.getTournamentInfo().next_door,
                        arena.getQuestInfo().has_value(),
                        arena.getTournamentInfo().tier,
                        arena.getTournamentInfo().last_tier,
                        arena.getTournamentInfo().has_fought};
        for (const auto& door : arena.getTournamentInfo().doors)
            all["arena"].insert(all["arena"].end(), {door.played, door.score, door.paid});
        const UnionRecord& home = UnionMgr::getInstance().getUnionInfo();
        const UnionRace& race = home.race;
        // Without a union there is no entry at all. Leaving one between the two pictures is
        // therefore noticed as a list that has become empty.
        if (home.exists())
            all["union"] = {std::stoll(home.union_id),
                            home.level,
                            home.cur_exp,
                            home.cur_gold,
                            race.runs,
                            race.medals,
                            race.taken,
                            race.bought,
                            race.resets,
                            race.super_quests,
                            race.place_waits,
                            race.rewards_wait};
        // One that ran out stays until somebody looks.
        if (const auto& quest = UnionQuests::getInstance().own(); quest && quest->secondsLeft())
            all["union quest"] = {quest->id, quest->finished, quest->cured, quest->score};
        all["praises"] = {PhoneCalls::getInstance().praises()};
        // What the server only marks as done, the game counts by itself.
        const auto& goals = Goals::getInstance();
        all["goal"] = {goals.current() ? goals.current()->id : 0};
        for (const Goals::Part& part : goals.parts())
            all["goal"].push_back(part.kind && isCounted(part.kind->measure) ? part.now : part.done);
        // For each dormitory its size comes first, then each bed that is taken with whoever lies
        // in it. An empty dormitory still leaves its size.
        for (int number = 1; number <= dormitories; ++number) {
            const auto& dormitory = DormMgr::getInstance().getDormData(number);
            all["beds"].push_back(dormitory.len);
            for (const auto& [bed, sleeper] : dormitory.members)
                all["beds"].insert(all["beds"].end(), {bed, std::stoll(sleeper.role_id)});
        }
        for (const BagItem& item : Belongings::getInstance().inBag(Belongings::List::everything))
            all["bag"].insert(all["bag"].end(), {item.model, item.num});
        for (const Safe safe : {Safe::box, Safe::cabinet})
            all["safes"].push_back(Safes::getInstance().info(safe).Level);
        all["warehouse"] = {Warehouse::getInstance().capacity(),
                            Warehouse::getInstance().getRemainingSpace()};
        return all;
    }
    // Compares in two ways. First the game's rooms, staff and counts are held against the server's
    // own records. Then the game's picture of everything else is taken, the server is asked for
    // all of it, and the picture is taken again. A difference means that the game had missed or
    // miscounted something.
    void compare() {
        // Waits up to 300 seconds for builders who are about to finish, one second at a time, as a
        // room that becomes ready halfway would differ for no fault of the game.
        for (int seconds = 0; seconds < 300 && !buildersAreSettled(); ++seconds) play(1);
        EXPECT_TRUE(buildersAreSettled());
        awaitAnswers();
        // What comes by itself each minute is here.
        ServerLink::getInstance().send("refresh_time");
        Emergencies::getInstance().askForBatches();
        awaitServer();
        awaitServer();
        const auto& record = HospitalInfo::getInstance();
        for (const Count count :
             {Count::money, Count::gems, Count::level, Count::experience, Count::crystals, Count::blue_cards})
            EXPECT_EQ(record.held(count), held(count)) << static_cast<int>(count);
        compareRooms();
        const auto staff = server::staffOf(player());
        EXPECT_EQ(StaffRoster::getInstance().getMembers().size(), staff.size());
        for (const server::Member& member : staff) {
            const auto* const known = StaffRoster::getInstance().find(std::to_string(member.id));
            if (!known) continue;
            EXPECT_EQ(known->star, member.star);
            EXPECT_EQ(known->exp, member.experience);
            EXPECT_EQ(known->salary, member.salary);
        }
        EXPECT_EQ(record.getPrestige(), server::measured(player(), server::Standing::score));

        // Must be taken before the questions go out, for the answers overwrite what the game
        // believed until then.
        Figures before = shown();
        for (const char* const question : {"daily_quest_list",
                                           "get_gamble_state",
                                           "get_questsystem_info",
                                           "tech_info",
                                           "get_item_stock",
                                           "get_disease_count",
                                           "get_pass_match",
                                           "get_garage",
                                           "get_storage",
                                           "get_stage_info",
                                           "daily_login",
                                           "get_monthly_purchase",
                                           "get_limit_data",
                                           "summer_update",
                                           "competion_info",
                                           "get_praise_num",
                                           "get_target_rate",
                                           "get_dorm_info",
                                           "get_bag_list",
                                           "get_safe_over",
                                           "get_union_info",
                                           "get_sys_reward_lst",
                                           "get_system_reward_list",
                                           "get_person_like",
                                           "get_urgent_help",
                                           "get_special_reward_lst",
                                           "red_package"})
            ServerLink::getInstance().send(question);
        awaitServer();
        // What is older than the player's last deed is asked for once more.
        awaitServer();
        // A list that is empty has no figures.
        Figures after = shown();
        // Gives an empty list to names that turned up only with the answers. Without it, letters
        // that the game didn't know of would have no entry in the first picture, and the loop
        // below would pass them by.
        for (const auto& [name, now] : after) before.try_emplace(name);
        for (const auto& [name, was] : before) EXPECT_EQ(after[name], was) << name;
    }

    // Two devices with a folder each. The player moves between them, and each keeps what was last
    // stored on it.
    const TemporaryFolder phone_, tablet_;
    // Every choice of the player comes from here. One more draw anywhere shifts all that follow,
    // so a seed that once showed a failure then plays another game.
    engine::Random chance_{static_cast<std::uint64_t>(seed)};
    // What was done in this round, in order. It is the only account of the random moves, so each
    // new move should add its word.
    std::string way_;
};

// FUZZ_RUNS=100 FUZZ_SEED=2 is somebody else, who plays for longer.
TEST_F(RandomPlayer, SeesWhatTheServerHas) {
    const ErrorLines errors;
    give({{Count::money, 30'000'000}, {Count::gems, 20'000}, {Count::spin_tickets, 9}});
    constexpr int taps = 25;
    // Stops after the first round that fails, as the later ones would start from a state that is
    // already wrong.
    for (int round = 0; round < rounds && !HasFailure(); ++round) {
        // Even rounds have a quick line, odd ones a delay of 2 seconds.
        line_->delay = round % 2 ? 2 : 0;
        Emergencies::getInstance().askForBatches();
        play(1);
        beginContest();
        for (int tap = 0; tap < taps; ++tap) {
            // Hanging and going on are drawn separately, so the line may hang for several taps and
            // their messages pile up, to be delivered together once it goes on.
            if (chance_.happens(10)) line_->hang();
            chance_.happens(15) ? runWithUnion() : doAnything();
            play(0.25 * chance_.between(1, 8));
            expectWords(engine::stage().scene());
            if (chance_.happens(30)) line_->goOn();
            if (chance_.happens(3)) loseConnection();
        }
        // The line is put in order before anything is closed, because windows may wait for answers
        // that are still held back.
        line_->goOn();
        line_->delay = 0;
        play(3);
        // The trace takes its text here, when the way of this round is complete, and is attached
        // to every failure until the round ends. Moves that are made while closing come too late
        // for it.
        SCOPED_TRACE(way_);
        closeAll();
        // From one minute to five hours, in which countdowns run out and things come by
        // themselves. This may open windows, so all is closed a second time afterwards.
        doze(60 * chance_.between(1, 300));
        play(3);
        closeAll();
        // Away from home, in the middle of a new layout or with something in the hand, the game
        // rightly differs from the records, so the comparison waits until the scene is loaded
        // anew.
        if (app().isMyCity && !app().isModify && Hand::getInstance().isEmpty()) compare();
        // What was in the hand, and whom the player has visited, is left behind; an unsaved layout isn't.
        application_->replaceScene();
        loadAnew();
        if (!app().isModify) compare();
        for (const std::string& line : errors) ADD_FAILURE() << line;
        way_.clear();
        // Opens 15 seconds before the change, so that it falls into the next round, while the game
        // is running.
        openAt(nextHour() - 15);
    }
}

// Each tap comes before the answer to the last one.
TEST_F(RandomPlayer, HasQuickThumbs) {
    const ErrorLines errors;
    give({{Count::level, 60}, {Count::money, 30'000'000}, {Count::gems, 20'000}});
    // What the level opens is there from the start.
    close();
    open();
    // A quarter of the rounds, rounded up: 4 give 1, 5 give 2, and 100 give 25.
    for (int round = 0; round < (rounds + 3) / 4 && !HasFailure(); ++round) {
        // Answers take from 0.2 to 0.5 seconds and the pauses between taps from 0.1 to 0.6, so
        // many a tap overtakes the answer to the one before.
        line_->delay = 0.1 * chance_.between(2, 5);
        for (int tap = 0; tap < 60; ++tap) {
            // Orders go out only while no dialog is open. An open one has to be dealt with first,
            // by any button within reach.
            DialogManager::getInstance().isAnyOpen() ? tapAnything() : orderBuilders();
            play(0.1 * chance_.between(1, 6));
        }
        line_->delay = 0;
        play(3);
        SCOPED_TRACE(way_);
        closeAll();
        if (app().isMyCity && !app().isModify && Hand::getInstance().isEmpty()) compare();
        for (const std::string& line : errors) ADD_FAILURE() << line;
        way_.clear();
    }
}

// Whatever was done, the game shows what the next start will show.
TEST_F(RandomPlayer, ReadsWhatAFreshStartShows) {
    give({{Count::money, 30'000'000}, {Count::gems, 20'000}, {Count::spin_tickets, 9}});
    for (int round = 0; round < (rounds + 3) / 4 && !HasFailure(); ++round) {
        line_->delay = round % 2 ? 2 : 0;
        beginContest();
        for (int tap = 0; tap < 25; ++tap) {
            chance_.happens(15) ? runWithUnion() : doAnything();
            play(0.25 * chance_.between(1, 8));
        }
        line_->delay = 0;
        play(3);
        closeAll();
        SCOPED_TRACE(way_);
        if (app().isMyCity && !app().isModify && Hand::getInstance().isEmpty()) {
            // Builders should be settled before the pages are read, or a room could become ready
            // during the restart and change the words.
            for (int seconds = 0; seconds < 300 && !buildersAreSettled(); ++seconds) play(1);
            const auto before = readAll();
            openAt(server_.now + loading_);
            auto after = readAll();
            // A page that the fresh start lacks is read as an empty one here, and so differs from
            // a page that had words.
            for (const auto& [page, words] : before) EXPECT_EQ(words, after[page]) << page;
        } else {
            // When there is nothing to compare, the round still ends with a new start, so the next
            // one doesn't begin away from home or with a full hand.
            openAt(server_.now + 60);
        }
        way_.clear();
    }
}

// Now and then the server says something else, the same twice, or nothing.
class MisledPlayer : public RandomPlayer {
 protected:
    // The lies have a chance of their own, seeded alike. So they are repeated with the seed
    // without taking draws from the player's moves.
    MisledPlayer() { lies_.random.seed(static_cast<unsigned>(seed)); }

    // The first time, and then every so many times, for each kind of message: so none is always true.
    void mislead(int every) {
        line_->retell = [this, every](auto connection, const std::string& said) {
            // Each connection keeps its reader, because a message may arrive in pieces, and the
            // first piece has to wait for the rest. For a connection already known, try_emplace
            // returns the reader it has.
            FrameReader& reader = readers_.try_emplace(connection, Sender::server).first->second;
            reader.add(said);
            std::string told;
            while (const auto packed = reader.next()) told += retold(*packed, every);
            // Only whole messages are passed on. If the bytes didn't complete one, the result is
            // empty and the game gets nothing yet.
            return told;
        };
    }
    std::string retold(const std::string& packed, int every) {
        const Schema& schema = TestServer::protocol().s2c;
        const std::string truth = ::frame(Sender::server, packed).value();
        const auto heard = schema.decode(packed);
        // What the schema can't decode has no fields to alter, so it goes on as it was and isn't
        // counted.
        if (!heard) return truth;
        const std::string& name = heard->message->name;
        // Noted before any lie is told, so that each lie starts from the latest true fields and
        // not from an earlier lie.
        truths_[name] = heard->fields;
        const int times = times_[name]++;
        // With every third message, numbers 0, 3, 6 and so on of each kind are tampered with and
        // the others arrive as they are.
        if (times % every) return truth;
        const auto lieAbout = [&](const std::string& message) {
            const auto lie = schema.encode(message, lies_.about(truths_[message]));
            // A lie that can't be encoded or framed is replaced by the truth, so the stream always
            // consists of well-formed messages.
            return lie ? ::frame(Sender::server, *lie).value_or(truth) : truth;
        };
        // Goes through five ways in turn. With every third message, number 0 is a lie, 3 is
        // swallowed, 6 comes twice, 9 is true but followed by a lie about any kind heard so far,
        // and 12 is a lie again. Number 15 begins anew.
        switch (times / every % 5) {
            case 1:
                return "";
            case 2:
                return truth + truth;
            case 3:
                // There is at least one kind to choose from, since this very message was entered
                // above.
                return truth + lieAbout(lies_.any(truths_).first);
            default:
                return lieAbout(name);
        }
    }
    void beMisled(int every) {
        const Unheard complaints;
        mislead(every);
        play(20);
        for (int tap = 0; tap < 40; ++tap) {
            // Once in the middle the scene is loaded anew, so that the game also has to start up
            // on answers that are wrong.
            if (tap == 25 && !application().reloading()) application_->replaceScene();
            // Outside the main scene the hospital's own moves have nothing to act on, so only the
            // buttons that are there are tapped.
            app().inMainScene ? doAnything() : tapAnything();
            play(0.25 * chance_.between(1, 12));
        }
        // The lies end before the line is cut, so the next connection hears the truth from its
        // first message. The readers go as well, for half a message from an old connection belongs
        // to no other.
        line_->retell = nullptr;
        line_->cut();
        readers_.clear();
    }
    void findTheTruth() {
        // Errors are collected only from here on. Complaints about messages that were wrong are to
        // be expected, but after the truth is back there should be none.
        const ErrorLines errors;
        play(3);
        closeAll();
        if (app().isMyCity && !app().isModify) compare();
        for (const std::string& line : errors) ADD_FAILURE() << line;
    }

    Lies lies_;
    std::map<engine::SocketServer::Id, FrameReader> readers_;
    // The latest true fields of each kind of message, by its name. They are kept from round to
    // round, so a later lie may repeat what was true long ago.
    std::map<std::string, Value> truths_;
    // Counts each kind by itself and isn't reset between rounds. So the first message of a later
    // round need not be a lie.
    std::map<std::string, int> times_;
};

// Whatever it was, the next connection is like any other, and so is the next start.
TEST_F(MisledPlayer, FindsTheTruthAgain) {
    give({{Count::money, 30'000'000}, {Count::gems, 20'000}, {Count::spin_tickets, 9}});
    for (int round = 0; round < (rounds + 3) / 4 && !HasFailure(); ++round) {
        lies_.always = round;
        // Lies come densely at first, then more rarely: every 3rd message, every 10th, every 30th.
        // All three need at least 9 rounds in FUZZ_RUNS, while the usual 4 play only the first.
        beMisled(std::array{3, 10, 30}[static_cast<std::size_t>(round) % 3]);
        SCOPED_TRACE(way_);
        // Cutting the line may already have made the game load again. Only if it hasn't is the
        // scene replaced, so that loading isn't begun twice.
        if (!application().reloading()) application_->replaceScene();
        // If loading fails there is nothing to compare, so the test ends here instead of adding
        // failures that only follow from it.
        ASSERT_NO_FATAL_FAILURE(loadAnew());
        findTheTruth();
        // The second look comes after a full restart. It finds whatever wrong answers were stored
        // on the device and would come back with the next start.
        close();
        open();
        findTheTruth();
        way_.clear();
    }
}

}  // namespace
