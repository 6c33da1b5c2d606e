#pragma once

#include <vector>

#include "engine/sprite.h"

// A device from which patients take something: coffee, water, tea. It holds a few portions, which one sees,
// and gets one back every five minutes.
class DeviceStock final : public engine::Node {
 public:
    // Whether devices of this type have one.
    static bool has(int type);
    explicit DeviceStock(int type);

    // The portions that are left.
    int energy() const { return energy_; }
    // Somebody takes one.
    void removeItem();

 protected:
    void entered() override;

 private:
    void show();

    const int type_;
    int energy_;
    engine::Sprite* level_ = nullptr;
    std::vector<engine::Sprite*> cups_;
};
