#pragma once

#include <cstddef>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"

struct AffixBox;
struct RedPacket;
namespace engine {
class Panel;
}

// What cured patients have left, beside the hospital's card, until the player opens it. A new box is shown to
// everybody first; a red packet rises from whoever gives it.
class GiftPiles {
 public:
    explicit GiftPiles(engine::Panel& hud);

 private:
    void show();
    void showPile(const char* pile, std::size_t gifts);
    void present(const AffixBox& box);
    void present(const RedPacket& packet);

    engine::Handle<engine::Panel> hud_;
    engine::Handle<> presented_;
    std::vector<engine::Registration> listening_;
};
