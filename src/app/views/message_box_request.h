#pragma once

#include <functional>
#include <optional>
#include <string>

// What the message box (DialogId::question) is to say: the first extra of ShowWindow.
//
//     askPlayer(MessageBoxRequest::gemShortage(12));
struct MessageBoxRequest {
    std::string title, content;
    // The player confirms; else they close the box.
    std::function<void()> callBack;

    // What confirming costs in gems stands on the button, unless it has words of its own.
    std::optional<int> needGems;
    std::string confirmText;
    // How many coins are missing.
    std::optional<std::int64_t> needMoney;
    // Says again and again what is so by now, for as long as the question is open: it costs less, or nothing
    // is missing any more (`goOn`).
    std::function<void(MessageBoxRequest& now)> keepUp = {};

    // The player has too few gems, or coins: it says how many are missing, and where they come from.
    static MessageBoxRequest gemShortage(std::int64_t missing);
    static MessageBoxRequest coinShortage(std::int64_t missing);
    // Coins are missing, but gems can make up for them.
    static MessageBoxRequest moneyShortage(std::int64_t missing, int gems, std::function<void()> pay);
    // What the player was to pay for isn't in the way any more: a yes is enough.
    void goOn();
};
