#pragma once

#include <cstdint>
#include <string>

#include "app/records.h"
#include "engine/node.h"
#include "engine/signal.h"

class Shell;

// What starts afresh with every game session.
struct SessionState {
    // The scene on show.
    engine::Handle<> cur_scene;
    // The login was accepted, and the hospital loads.
    bool login = false;
    // The question whether to leave the game is open.
    bool isShowExitApp = false;

    // The own hospital is on show, not that of another player.
    bool isMyCity = true;
    // The own hospital is being built again after a visit.
    bool fromOtherCity = false;
    // The layout editor is open.
    bool isModify = false;
};

// What the features share: who plays, on which server, and what is going on. Everybody reads and writes it by
// name: app().player_id. An empty text is one that is not known.
//
// What a single feature remembers from one game session to the next is a struct of its own, in a header of
// its own, which also says when it starts afresh:
//
//     struct RunningStage {
//         static constexpr Reset reset = Reset::game;
//         int cur_step = 0;
//     };
//     app().record<RunningStage>().cur_step
struct MyApp : SessionState {
    // --- Who plays. Set by the login.

    std::string player_id;
    std::string account;
    std::string nickname;
    std::string picture;
    // How the player logged in: wx, ysdk, guest or the name of a shop.
    std::string login_channel;
    std::string mac;
    std::string country_code;
    // The proof that the player's identity was checked.
    std::string pi;

    // --- The game server.

    // A host name or an address.
    std::string server_ip;
    std::uint16_t server_port = 52718;
    // The game's own server listens on another port, 0 without one.
    static constexpr const char* own_server = "127.0.0.1";
    std::uint16_t own_server_port = 0;
    // False when it can't keep what the player does: then it hangs up.
    bool own_server_stores = true;
    std::string server_name;
    int server_id = 0;
    // Its clock, in seconds since 1970; -1 while it hasn't told the time. HospitalTime keeps it going.
    std::int64_t server_time = -1;

    // --- The build.

    std::string channel;
    std::string version;
    std::string build_number;
    std::string data_version = "1";
    // The account of a desktop build, which also stands for its device.
    std::string PC_ACCOUNT_FROM_DEVICES;
    bool analyticsOpen = true;
    // The platform's own shop is looking at this build before it goes out.
    bool g_review = false;

    // --- What goes on.

    // A game session has been reloaded.
    bool reload = false;
    // The player starts over: the next game session shows a new hospital. It ends once that one has loaded.
    bool starts_over = false;
    // The hospital has been on show.
    bool inMainScene = false;
    // A lost connection asks the player; otherwise the game reloads by itself.
    bool is_open_network_tips = true;
    // The map's zoom.
    float MapScale = 1;
    // A notice for the end of the loading: the text's id, or 0.
    int ts_tips = 0;

    // Another hospital comes on show, or the own one again: isMyCity tells which. What stood on the map has
    // gone, and what will stand there has not come yet. Who shows something of the own hospital on it hides
    // that, or shows it again.
    engine::Signal<> hospital_changed;
    // The player chose another language: who shows texts sets them again.
    engine::Signal<> language_changed;
    // Back from the background: for how many seconds the game stood still. Countdowns add them.
    engine::Signal<double> background_time;

    template <class Record>
    Record& record() {
        return records_.get<Record>();
    }

    // At the end of a game session.
    void resetData() {
        static_cast<SessionState&>(*this) = {};
        records_.resetData(starts_over);
    }
    // What went on in the last hospital means nothing in this one.
    void forgetHospital() {
        records_.resetData(true);
        ts_tips = 0;
    }

 private:
    Records records_;
};

// The state and the device of the running game.
MyApp& app();
Shell& shell();
