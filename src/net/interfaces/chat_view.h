#pragma once

#include <cstdint>
#include <string>

namespace engine {
class Node;
}

namespace interfaces {

// The chat panel at the left edge of the screen.
class ChatView {
 public:
    virtual void init(engine::Node& root) = 0;
    // Slides the panel out; switcher() slides it in or out.
    virtual void hide() = 0;
    virtual void switcher() = 0;
    // Sends a card into a channel: 1 the world, 2 the union.
    virtual void shareArchievement(const std::string& id, int channel, const std::string& date) = 0;
    virtual void shareMedal(const std::string& id, int channel, int points, int rank) = 0;
    // The union's pinned notice, as its server message brings it.
    virtual void union_msg_ontop(const std::string& notice) = 0;
    virtual void updateServerTime(std::int64_t seconds) = 0;

    // Still without its types: personnelAlteration, updateUnionInfo.

 protected:
    ~ChatView() = default;
};

}  // namespace interfaces
