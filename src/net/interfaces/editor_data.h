#pragma once

#include <optional>
#include <string>

#include "data/map/tile.h"
#include "net/interfaces/packed_items.h"

namespace interfaces {

// What lies in the layout editor's tray, and how everything stood before.
class EditorData {
 public:
    virtual void add(ItemType type, int item_type, const std::string& id, int level) = 0;
    // Takes one out of the tray again, of a room of any level without one.
    virtual void remove(ItemType type, int item_type, std::optional<int> level) = 0;
    virtual void recommend(int device_type, Tile start) = 0;
    // Keeps how an item stood; false when something is missing.
    virtual bool packSource(const PackedRoom& room) = 0;
    virtual bool packSource(const PackedDevice& device) = 0;
    virtual bool ispacked(ItemType type, const std::string& id) = 0;
    // Whether the new layout may be saved.
    virtual bool iscleared() = 0;
    virtual bool placeAll() = 0;
    virtual void rebuild() = 0;
    virtual void isover() = 0;
    virtual void towarehouse() = 0;
    virtual void clear() = 0;

    // Still without its types: get.

 protected:
    ~EditorData() = default;
};

}  // namespace interfaces
