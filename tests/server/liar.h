#pragma once

#include <iterator>
#include <map>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "server/feature.h"
#include "test_server.h"

// Who answers a request.
const server::Handler& handlerOf(std::string_view request);

// Asks for whatever there is. It knows what an honest game sends, and what every hospital has, its own or a
// stranger's: it mixes these, changes what has worked before, and leaves out, repeats or spoils the rest.
class Liar {
 public:
    explicit Liar(unsigned seed);

    // What belongs to these players now, as far as a request can name it.
    void look(const std::vector<server::Player>& players);

    struct Request {
        std::string_view name;
        Value fields;
        // The game tells it again when its connection was lost.
        bool isReport() const;
    };
    Request next();
    // It has changed something.
    void remember(const Request& request);

    // What it can't lie about: a request has neither an example nor a place among the mere questions, or
    // both.
    std::vector<std::string_view> withoutExample() const;

    bool chance(int one_in) { return random_() % static_cast<unsigned>(one_in) == 0; }
    template <class Things>
    const auto& any(const Things& all) {
        return all[random_() % std::size(all)];
    }

 private:
    using Names = std::vector<std::string>;

    Value read(std::string_view words);
    Value readOne(std::string_view words);
    Value spoil(const Value& value);
    Request honest(std::string_view name);

    std::mt19937 random_;
    std::vector<std::string_view> requests_;
    std::map<std::string, Names, std::less<>> known_;
    std::map<std::string_view, std::vector<Value>> worked_;
};
