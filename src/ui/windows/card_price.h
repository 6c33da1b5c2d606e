#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "app/views/second_tap.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/value.h"

// What costs cards of the three colours: how many the player has of each, and for how many gems the missing
// ones come. The window's layout has a `card_price` for each colour, named by its letter on the wire: "b",
// "y" and "p".
class CardPrice {
 public:
    struct Need {
        int item = 0, number = 0;
    };
    using Needs = std::array<Need, 3>;

    // `request` buys cards. Whenever the player has others, `changed` shows them: patients bring some, too.
    CardPrice(engine::Panel& window, std::string request, const std::function<void()>& changed);

    // True when the player has them all.
    bool show(const Needs& needs);

 private:
    void buy(std::size_t colour);
    void received(const Value& answer);

    engine::Panel& window_;
    const std::string request_;
    Needs needs_{};
    SecondTap second_tap_;
    std::vector<engine::Registration> listening_;
};
