// A server may be anybody's. Whatever it says, the game goes on.
#include <cstdlib>
#include <iostream>
#include <iterator>
#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "app/config/dialog_id.h"
#include "app/views/windows.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "net/server_messages.h"
#include "server/liar.h"
#include "server/union.h"
#include "ui/all_windows.h"

namespace {

class LyingServer : public HospitalGame {
 protected:
    LyingServer() : HospitalGame(45) { hearTheTruth(); }

    // As somebody hears it who asks for everything there is.
    void hearTheTruth() {
        TestGame ben(server_);
        ben.logIn("the long id of Ben");
        ben.give({{server::Count::money, 1'000'000'000}, {server::Count::gems, 1'000'000}});
        const server::Player owner = server_.player(ben.player);
        server::enter(player(), *server::foundUnion(owner, "Larks", {}, {}));
        Liar asks(1);
        asks.look({owner});
        for (int time = 1; time <= 1000; ++time) {
            const auto [request, fields] = asks.next();
            if (request != "reset_game") ben.send(request, fields);
            if (time % 40) continue;
            for (auto& [name, told] : ben.hearAll()) {
                if (told.size()) truths_[name].push_back(std::move(told));
            }
            server_.pass(1);
        }
    }

    template <class Things>
    const auto& any(const Things& all) {
        return *std::next(std::begin(all), static_cast<std::ptrdiff_t>(random_() % std::size(all)));
    }

    // In one place, however deep.
    Value spoilt(const Value& value) {
        // Nothing breaks when a sum of larger ones is wrong, but the sanitizer ends the test.
        static const Value edges[] = {0,     -1,  1,  1'000'000'000, -1'000'000'000, 9007199254740992.,
                                      99999, 0.5, "", "x",           "{{",           Value::table(),
                                      true};
        if (!value.size() || random_() % 8 == 0) return any(edges);
        Value changed = value;
        const auto& [key, part] = any(value);
        changed.set(key, spoilt(part));
        return changed;
    }

    void lie() {
        const auto& [name, truths] = any(truths_);
        Value told = any(truths);
        const auto [field, text] = any(told);
        const Value table = text.kind() == Value::Kind::text ? unserialize(text) : Value();
        told.set(field, table.isTable() ? Value(serialize(spoilt(table))) : spoilt(text));
        ServerMessages::getInstance().dispatch(name, told);
    }

    std::map<std::string, std::vector<Value>> truths_;
    std::mt19937 random_{1};
};

// Lies name pictures that nobody has drawn.
class Unheard {
 public:
    ~Unheard() { std::cerr.rdbuf(errors_); }

 private:
    std::streambuf* const errors_ = std::cerr.rdbuf(nullptr);
};

// FUZZ_RUNS=400 FUZZ_SEED=2 tells others, and more of them in each window.
TEST_F(LyingServer, EndsNoGame) {
    const char *const other_seed = std::getenv("FUZZ_SEED"), *const other_runs = std::getenv("FUZZ_RUNS");
    if (other_seed) random_.seed(static_cast<unsigned>(std::atoi(other_seed)));
    const int lies = other_runs ? std::atoi(other_runs) : 20;
    const Unheard complaints;
    const std::set<int> about_somebody = {DialogId::verdict, DialogId::caught};
    for (const WindowRow& row : allWindows()) {
        if (about_somebody.contains(row.id)) continue;
        openWindow(row.id);
        play(0.3);
        for (int time = 0; time < lies; ++time) lie();
        play(0.5);
        closeWindow(row.id);
    }
}

}  // namespace
