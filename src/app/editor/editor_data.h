#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/map/tile.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "net/interfaces/packed_items.h"

// What lies in the tray of the layout editor, and how every room and device stood before it was touched. From
// that the old layout comes back when the player leaves, and by that the server hears of the new one.
class EditorData : public SessionModule<EditorData> {
 public:
    using ItemType = interfaces::ItemType;
    // The ids by type and level, in the order in which they were put away. Devices have level 0.
    using Tray = std::map<int, std::map<int, std::vector<std::string>>>;

    EditorData();
    ~EditorData();

    // The layout on which the last game session ended, before it was saved: whether there is one, and
    // everything goes to where it was in it.
    static bool isUnsaved();
    void goOn();

    // --- The tray.

    const Tray& get(ItemType kind) const { return kind == ItemType::room ? rooms_ : devices_; }
    // Puts the last one back on the map, into the player's hand: of the highest level unless one is named.
    // What came out of the tray before it and isn't put down yet goes back there. Tells which it is.
    std::string remove(ItemType kind, int type, std::optional<int> level = {});

    // --- The end.

    // What speaks against saving. Devices that are left in the tray go into the warehouse, rooms don't.
    enum class Obstacle { none, unplaced, warehouse_full };
    Obstacle obstacle() const;
    // Tells the server where everything stands now. `saved` hears whether it agrees: to all of it, or to
    // nothing.
    void placeAll();
    engine::Signal<bool> saved;
    // Everything is where it was.
    void rebuild();
    void clear();

 private:
    void add(ItemType kind, int type, const std::string& id, int level = 0);
    void offerNext(int device_type, Tile placed);
    void answered(bool agreed);
    Tray& tray(ItemType kind) { return kind == ItemType::room ? rooms_ : devices_; }
    bool isInTray(const std::string& device) const;
    std::string takeOut(ItemType kind, int type, std::optional<int> level);
    void putBack();

    Tray rooms_, devices_;
    // The last one that was taken out.
    struct Out {
        ItemType kind;
        std::string id;
    };
    std::optional<Out> out_;
    // Where the last device was put down that led on to the next.
    std::optional<Tile> row_;
    // How things stood. The first word counts: later ones come from within the same edit.
    interfaces::PackedRooms room_sources_;
    interfaces::PackedDevices device_sources_;
    std::vector<engine::Registration> listening_;
};
