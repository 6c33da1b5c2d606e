#pragma once

#include <string>

namespace interfaces {

// The chat panel at the left edge of the screen.
class ChatView {
 public:
    // Slides the panel in or out.
    virtual void switcher() = 0;
    // Sends a card into a channel: 1 the world, 2 the union.
    virtual void shareArchievement(const std::string& id, int channel, const std::string& date) = 0;
    virtual void shareMedal(const std::string& id, int channel, int points, int rank) = 0;

 protected:
    ~ChatView() = default;
};

}  // namespace interfaces
