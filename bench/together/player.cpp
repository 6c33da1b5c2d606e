/*
 * Runs a whole game without a window for one player of the evening. playTogether sets up the
 * engine and the application, then has Sitting::play() called as the engine runs. A Sitting lasts
 * for one connection, while Game keeps what has to outlive it, such as the journal and the time
 * played. While awake, a Sitting lets the company and the newcomer play and breaks the connection
 * now and then. At bedtime it comes home, sleeps, waits for the others and writes "knows"; on a
 * later connection it writes "finds" and quits.
 */
#include "together/player.h"

#include <arpa/inet.h>
#include <sys/socket.h>

#include <algorithm>
#include <filesystem>
#include <optional>
#include <ranges>
#include <sstream>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "app/application.h"
#include "app/chat/chat_mgr.h"
#include "app/contests/tournament_mgr.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/unions/union_letters.h"
#include "app/unions/union_mgr.h"
#include "app/views/waiting_veil.h"
#include "data/lang.h"
#include "data/table.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "engine/unseen.h"
#include "engine/widgets/button.h"
#include "evening/newcomer.h"
#include "figure.h"
#include "hospital/departures.h"
#include "shell/desktop.h"
#include "together/company.h"
#include "together/journal.h"
#include "ui/scenes.h"

namespace {

// Lives on the stack of playTogether and is reached through the pointer below, from callbacks too,
// so it has to stay until the engine has stopped.
struct Game {
    const Together& evening;
    const int number;
    Journal journal;
    Diary diary;
    // On all connections together, by its own clock.
    double played = 0;
    // Taken from the Stopwatch and not from the evening's clock, so the limit in playTogether
    // doesn't shrink when the evening goes faster.
    std::optional<Stopwatch::time_point> bedtime = {};
    // Stays set over a new connection, so a game that is in bed doesn't begin its bedtime again.
    bool is_in_bed = false;
    // In bed the game says what it knows. Then the server is killed once more, and the game says what it
    // finds.
    bool has_told = false;
    // The connection, the next time.
    double breaks_at = 0;
};
Game* game = nullptr;

// What stays as it is while nobody does anything.
void tell(const char* verb) {
    // Joins the values into one word of the journal, each with a space behind it. checkPlayer
    // compares them as text, so "knows" and "finds" have to be written in exactly the same form.
    const auto line = [&](const std::string& what, const auto&... values) {
        std::ostringstream text;
        ((text << values << ' '), ...);
        game->journal.write(verb, what, text.str());
    };
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers())
        line("member " + id, member.kind->id, member.star, member.rename);
    // One that is being built may be finished meanwhile.
    const auto& rooms = RoomMgr::getInstance();
    // Both lists give the same name and value, so a room that moves from one to the other looks
    // unchanged.
    for (const auto* const some : {&rooms.getAllRooms(), &rooms.underConstruction()}) {
        for (const auto& [id, room] : *some) line("room " + id, room->getRoomType());
    }
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices())
        line("device " + id, device->getDeviceType());
    // The space after the model lets one "changes" line cover each item of that model, whatever
    // its id.
    for (const BagItem& item : Belongings::getInstance().inBag(Belongings::List::everything))
        line("item " + std::to_string(item.model) + " " + item.id, item.num);
    const UnionRecord& home = UnionMgr::getInstance().getUnionInfo();
    line("union", home.name);
    for (const auto& [id, member] : home.member_list)
        line("colleague " + id, member.score, member.q_num, member.unspent_contribution);
    for (const auto channel : {ChatChannel::world, ChatChannel::members}) {
        // Older ones may be forgotten, and somebody of the town may take a patient in.
        constexpr int last = 20;
        const auto stays = [](const ChatLine& said) {
            return said.kind != ChatLine::Kind::patient && said.kind != ChatLine::Kind::taken;
        };
        // Goes from the newest line back and filters before it counts, so offers of patients don't
        // use up any of the 20.
        for (const ChatLine& said : ChatMgr::getInstance().lines(channel) | std::views::reverse |
                                        std::views::filter(stays) | std::views::take(last))
            line("chat " + std::to_string(static_cast<int>(channel)) + " " + said.pid + " " + said.text,
                 static_cast<int>(said.kind));
    }
    for (const auto& [id, letter] : UnionLetters::getInstance().getMsg())
        line("letter " + std::to_string(id), letter.sender);
    const TournamentInfo& match = TournamentMgr::getInstance().getTournamentInfo();
    line("tournament", match.score, match.next_door);
}

// How many patients of others are here.
int guests() {
    // Needs the own hospital on show, which goToBed makes sure of before it calls lookRound.
    int guests = 0;
    for (const hospital::Person& person : OnShow::getInstance().own()->people)
        guests += person.isPatient() && !hasLeft(person) &&
                  OnShow::getInstance().own()->patient(person.id).event == hospital::Event::transferred;
    return guests;
}

// What the patients and the staff do, whatever the player does.
void note(const hospital::Happening& happening) {
    // The words stand in the order in which checkPatients reads them: ending, event, number. A
    // possessed patient counts as two, but as one when handed over.
    if (const auto* const left = std::get_if<hospital::Left>(&happening); left && !left->saved)
        game->journal.write("left", static_cast<int>(left->ending), static_cast<int>(left->event),
                            left->possessed && left->ending != hospital::handed_over ? 2 : 1);
    // The space at the end keeps a drop of item 12 from excusing item 123 as well.
    if (const auto* const drop = std::get_if<hospital::Drop>(&happening))
        game->journal.write("changes", "item " + std::to_string(drop->item) + " ");
    if (const auto* const left = std::get_if<hospital::StaffLeft>(&happening))
        game->journal.write("changes", "member " + OnShow::getInstance().textOf(left->who));
}

// From this side, as it happens on the way: the server may have heard all of the last request, or half of it.
void breakConnection() {
    // Each entry is named by the number of an open descriptor. getpeername fails for files and for
    // sockets without a peer, and of the rest the port picks those that lead to the server.
    for (const auto& file : std::filesystem::directory_iterator("/proc/self/fd")) {
        const int socket = std::stoi(file.path().filename());
        sockaddr_in peer{};
        socklen_t size = sizeof peer;
        if (::getpeername(socket, reinterpret_cast<sockaddr*>(&peer), &size) != 0 ||
            peer.sin_family != AF_INET || ntohs(peer.sin_port) != game->evening.port)
            continue;
        // The length is given because the text begins with a zero byte, where the view would
        // otherwise end at once.
        constexpr std::string_view half_a_request("\0\x20half", 6);
        // About every second time, the server is left with a request that has no end. Without
        // MSG_NOSIGNAL, sending on a connection that is already gone would end the process with a
        // signal.
        if (engine::random().between(0, 1))
            ::send(socket, half_a_request.data(), half_a_request.size(), MSG_NOSIGNAL);
        ::shutdown(socket, SHUT_RDWR);
        // The socket is shut down but not closed: the descriptor still belongs to the game's
        // connection, which has to notice the loss by itself.
        game->journal.write("breaks");
    }
}

// One connection's worth of playing: after a loss, the game begins the next one by itself.
class Sitting : public SessionModule<Sitting> {
 public:
    Sitting() {
        // Makes play() wait until the new connection has brought the player into the main scene.
        app().inMainScene = false;
        // Comes before the listeners, because checkPlayer excuses jumps in the values told after
        // this line.
        game->journal.write("connects", game->evening.now());
        for (int key = 0; key < static_cast<int>(HospitalKey::number_of_keys); ++key) {
            listening_.push_back(
                HospitalInfo::getInstance().listen(HospitalKey{key}, [key](std::int64_t value, int reason) {
                    game->journal.write("told", keyOf(HospitalKey{key}), value, reason);
                }));
        }
        // What happens while the own hospital isn't on show is dropped, since checkPatients counts
        // this player's patients.
        listening_.push_back(OnShow::getInstance().happened.listen([](const auto& happenings) {
            if (!OnShow::getInstance().own()) return;
            for (const auto& happening : happenings) note(happening);
        }));
    }

    void play() {
        if (!app().inMainScene) return;
        // Done once for each connection, in its first frame in the main scene. seen_ is set here,
        // so the time spent loading doesn't count as played.
        if (!newcomer_) {
            game->journal.write("plays", game->evening.now(), app().player_id);
            game->evening.reach(game->number, Together::plays);
            seen_ = engine::clock().now();
            // To others' hospitals the company goes.
            newcomer_.emplace(game->diary, 1e9, Habits{.hurries = game->number % 2 == 1, .goes_out = false});
            company_.emplace(game->journal, game->number, game->evening.seconds);
        }
        // seen_ moves on in the same step that reads it, so no time is counted twice.
        const double passed = engine::clock().now() - std::exchange(seen_, engine::clock().now());
        // The point is reached in the one frame that crosses the line: of 600 seconds, 598 are
        // played, and 3 more make 601. As the sum lies in Game, a lost connection doesn't set it
        // back.
        if (game->played < game->evening.seconds && (game->played += passed) >= game->evening.seconds)
            game->evening.reach(game->number, Together::has_played);
        // From here on neither the company nor the newcomer plays, and this game no longer breaks
        // its connection.
        if (game->bedtime) return goToBed();
        // Whoever comes home sees everything in its place before they tap.
        if (company_->play() && OnShow::getInstance().own()) newcomer_->play();
        // While something is being asked for.
        if (WaitingVeil::getInstance().showing() && game->evening.now() > game->breaks_at) {
            game->breaks_at = game->evening.now() + engine::random().between(100, 500);
            breakConnection();
        }
        // About every 10 seconds of the evening, notes how long it takes until whenAnswered calls
        // back.
        if (const double now = game->evening.now(); now > next_question_) {
            next_question_ = now + 10;
            ServerLink::getInstance().whenAnswered(
                [start = Stopwatch::now()] { game->journal.write("answered", milliseconds(start)); });
        }
    }

 private:
    // Whoever has come home and has nothing left to do says so. Once all have, nobody changes anything.
    void goToBed() {
        // Called in each frame, so coming home, giving up and locking are tried until they have
        // worked. After that come two stages: the first answer puts the game to bed, and once each
        // game has reached "sleeps", lookRound follows.
        auto& arena = TournamentMgr::getInstance();
        company_->comeHome();
        if (arena.getQuestInfo()) arena.giveUp();
        lockTheDoor();
        const bool is_ready = OnShow::getInstance().own() && !arena.getQuestInfo();
        if (asked_ || !is_ready || (game->is_in_bed && !game->evening.allHaveReached(Together::sleeps)))
            return;
        // Keeps later frames from asking again. The first answer clears it, but lookRound leaves
        // it set and so runs once in a Sitting; its second run needs the Sitting of the next
        // connection.
        asked_ = true;
        if (game->is_in_bed) return lookRound();
        // The others go on by this mark, so it is made with the answer. Made with the question, it
        // could let them look round while a change is still on its way.
        ServerLink::getInstance().whenAnswered([this] {
            asked_ = false;
            game->is_in_bed = true;
            game->evening.reach(game->number, Together::sleeps);
        });
    }

    // Otherwise somebody of the town moves into the union while all sleep.
    static void lockTheDoor() {
        const UnionRecord& home = UnionMgr::getInstance().getUnionInfo();
        UnionRules rules = home.rules;
        // Members who don't lead the union leave its door alone, and once it is closed nothing
        // more is sent, although this runs in each frame.
        if (home.title != UnionTitle::leader || rules.door == UnionDoor::closed) return;
        rules.door = UnionDoor::closed;
        UnionMgr::getInstance().edit(home, rules, home.badge);
    }

    void lookRound() {
        // The others' last deeds may have changed the union and the letters, so both are asked for
        // before tell writes them down.
        UnionMgr::getInstance().askAgain();
        UnionLetters::getInstance().update();
        // Whoever leaves later, the server may not hear of any more.
        game->journal.write("cares for", guests());
        ServerLink::getInstance().whenAnswered([] {
            tell(game->has_told ? "finds" : "knows");
            // The first time this is false, and the game stays until the server has gone and come
            // back. The second time it is true, and the game is done.
            if (std::exchange(game->has_told, true)) return engine::engine().quit();
            game->evening.reach(game->number, Together::has_told);
        });
    }

    std::vector<engine::Registration> listening_;
    std::optional<Newcomer> newcomer_;
    std::optional<Company> company_;
    double next_question_ = 0, seen_ = 0;
    bool asked_ = false;
};

// Without a connection, the game asks whether to try again.
void tryAgain() {
    // dynamic_cast gives null for a missing node as well as for one that isn't a button, so
    // neither is clicked.
    engine::Node* const ok = engine::stage().scene().find("ok");
    if (auto* const button = dynamic_cast<engine::Button*>(ok); button && button->shown()) button->click();
}

}  // namespace

void playTogether(const Together& evening, int number) {
    const auto folder = evening.folderOf(number);
    // Has to come before the Journal, which opens a file in this folder but doesn't make the
    // folder.
    std::filesystem::create_directories(folder);
    Game own{evening, number, Journal(folder), {}};
    game = &own;
    // Listens before the engine is made, so errors while loading count too. checkPlayer makes a
    // fault of each such line.
    const auto complains = engine::logLines().listen([&](engine::LogLevel level, std::string_view line) {
        if (level == engine::LogLevel::error) own.journal.write("fault", line);
    });

    const engine::Unseen pictures;
    // The seed is 1 for player 0, 2 for player 1 and so on, so the players differ from each other
    // but get the same seed in each run. The date comes from the clock the games share.
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART},
                           .data = folder,
                           .date = static_cast<std::int64_t>(evening.date()),
                           .seed = static_cast<std::uint64_t>(number) + 1});
    loadTables(GAME_RESOURCES "/data");
    loadTexts(GAME_RESOURCES "/data/lang");
    selectLanguage("en");
    DesktopShell shell({.platform = "android"});
    Application application(shell, {.messages = *Protocol::load(GAME_RESOURCES), .scenes = allScenes()});
    app().account = app().mac = "the long id of player " + std::to_string(number);
    app().channel = "demo";
    app().server_ip = "127.0.0.1";
    app().server_port = evening.port;
    application.enterScene("GameScene");

    engine::RunSettings run;
    run.headless = true;
    // Holds the engine back while its clock is ahead of the evening's, so that no game runs away
    // from the others.
    run.waits = [&] { return engine::clock().date() > evening.date(); };
    run.beside = [&] {
        // Set by the first frame that sees the call and then left alone, because the limit below
        // counts from it.
        if (!own.bedtime && evening.isBedtime()) own.bedtime = Stopwatch::now();
        // Counts in milliseconds: with a patience of 300 seconds the limit is 600,000, which is
        // twice the patience, or ten minutes.
        if (own.bedtime && milliseconds(*own.bedtime) > 2000 * Together::patience) {
            own.journal.write("fault", "the game can't go on");
            return engine::engine().quit();
        }
        Sitting::getInstance().play();
        if (!ServerLink::getInstance().connected()) tryAgain();
    };
    engine::run(engine, run);
    // Written however the run ended, so it doesn't show that the game got to bed; checkPlayer goes
    // by the "finds" lines for that.
    own.journal.write("sleeps", own.diary.cured());
}
