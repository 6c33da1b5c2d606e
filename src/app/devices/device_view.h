#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "data/device_types.h"
#include "data/prices.h"
#include "engine/node.h"
#include "engine/sprite.h"

class BalanceCar;
class ButtonsAround;
class DeviceStock;

// What stands around a device while the player does something with it.
enum class DevicePanel {
    none,
    operation,       // remove, store, move
    placing,         // cancel, confirm
    moving,          // confirm
    from_warehouse,  // store back, confirm
    another,         // done, confirm: one has just been bought
};
enum class DeviceButton { remove, honour, store, move, cancel, store_back, confirm };

// The picture of a device. The device tells it what happens, and it says what the player touched. It is a
// node of 32 by 16 points a tile that stands on the middle of its lower edge, as rooms do.
class DeviceView : public engine::Node {
 public:
    // `statue` is the picture of the member of staff whom a statue honours, or empty.
    DeviceView(const ObjectType& type, const std::string& statue);

    std::function<void(DeviceButton)> pressed;
    std::function<void()> repairWanted;

    // All that one sees of it.
    bool hit(engine::Point local) const override;

    // --- While it is placed.

    enum class Fit { none, free, hidden, taken };
    void showFit(Fit fit);
    void showPanel(DevicePanel panel);
    void setButtonEnabled(DeviceButton button, bool enabled);
    // What another one costs.
    void setPrice(const Price& price);
    // An answer is awaited.
    void showWaiting(bool awaited);

    // --- What goes on with it.

    // Of the small plants or heaters in a row, none is quite like the next.
    void takeRoot(Tile tile);
    // Whom a statue honours from now on, or nobody.
    void showStatue(const std::string& statue);
    // Withered or broken.
    void showWorn(bool worn);
    // A bubble asks for the repair of so many things, this one and others around it; of none, it is gone.
    void askForRepair(std::size_t things);
    // What a repair has cost floats away.
    void showCost(int money);
    // Null for those that never run out.
    DeviceStock* stock() const { return stock_; }
    // Null for everything else.
    BalanceCar* balanceCar() const { return car_; }

 private:
    void addPicture(const std::string& statue);
    void showPicture(bool worn);
    std::string_view healthy() const;
    bool isPlant() const;

    const ObjectType& type_;
    // The thing itself, without what is shown around it.
    engine::Node& body_;
    engine::Sprite* picture_ = nullptr;
    bool worn_ = false;
    // By its place, from 0 to 99.
    unsigned nature_ = 0;
    // What its frames are named besides.
    std::string look_;
    DeviceStock* stock_ = nullptr;
    BalanceCar* car_ = nullptr;
    Fit fit_ = Fit::none;
    engine::Handle<> colour_, arrows_, waiting_, failure_, bubble_;
    engine::Handle<ButtonsAround> buttons_;
};
