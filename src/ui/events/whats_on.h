#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/seasons.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"

// What comes round again and again for everybody: the events of the year, the tournament, the race of the
// unions and the season pass. The player hears once of each that has begun, and of an event that is over
// while something is left to spend.
class WhatsOn : public SessionModule<WhatsOn> {
 public:
    void begin();

    struct Occasion {
        std::string name{};     // by which the device remembers that the player knows
        std::string edition{};  // of this time
        int title = 0;
        // The window where it goes on.
        int window = 0;
        std::function<void()> open{};
        std::string picture{};
        // When it ends, or, of one that is still to come, when it begins.
        std::int64_t until = 0;
        // An event has a card of its own; all others open their window.
        std::function<void()> greet{};
    };
    // Those that are open to the player.
    static std::vector<Occasion> today();
    // One that is still to come, by the almanac's name for it; nothing when it won't be for this player.
    static std::optional<Occasion> later(std::string_view name, std::int64_t begins);
    // Others are on now, or another bonus runs: whoever shows what is on shows it anew.
    engine::Signal<> changed;

    void showCard(Season season);

 private:
    void tell();
    void found(int window);

    std::vector<std::string> on_, news_;
    engine::Handle<> card_;
    std::vector<engine::Registration> listening_;
};
