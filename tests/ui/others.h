/*
 * Keeps two more games logged in to a test server and lets them send made-up requests from within
 * one union. The constructor sets up the accounts, their riches and the union; after that, ask
 * draws requests from the seeded Liar, spreads them over both games and returns what these have
 * heard.
 */
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/liar.h"
#include "server/union.h"
#include "test_server.h"

// Two rich ones, who ask for everything there is, in the same union as others.
class Others {
 public:
    Others(TestServer& server, unsigned seed, std::vector<server::Player> with = {})
        : games_{TestGame(server), TestGame(server)}, players_(std::move(with)), asks_(seed) {
        for (std::size_t number = 0; number < games_.size(); ++number) {
            TestGame& game = games_[number];
            game.logIn("the long id of number " + std::to_string(number));
            game.give({{server::Count::money, 1'000'000'000}, {server::Count::gems, 1'000'000}});
            players_.push_back(server.player(game.player));
        }
        // The last player is the second game's own, so the union is never founded by one of those
        // passed in.
        const server::Player& founder = players_.back();
        if (!server::unionOf(founder)) server::foundUnion(founder, "Larks", {}, {});
        for (const server::Player& one : players_) server::enter(one, server::unionOf(founder)->id);
        asks_.look(players_);
    }

    // So often, and what they have heard by then.
    std::deque<std::pair<std::string, Value>> ask(int times) {
        static const std::set<std::string_view> ends = {"reset_game", "quit_union", "dismiss_union"};
        // A request that is left out still uses up its turn, so ask(40) sends at most 40.
        while (times-- > 0) {
            const auto [request, fields] = asks_.next();
            if (!ends.contains(request)) games_[asks_.chance(3)].send(request, fields);
        }
        std::deque<std::pair<std::string, Value>> heard;
        // Sorted by game and not by time: all the first has heard comes before the second's.
        for (TestGame& game : games_) {
            for (auto& told : game.hearAll()) heard.push_back(std::move(told));
        }
        return heard;
    }

 private:
    std::array<TestGame, 2> games_;
    std::vector<server::Player> players_;
    Liar asks_;
};
