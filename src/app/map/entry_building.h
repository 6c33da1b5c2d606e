#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/new_functions.h"
#include "engine/registration.h"
#include "engine/sprite.h"

// A building that leads to a feature: how it stands on the grounds, and what a tap does until the feature
// takes it over.
struct EntryType {
    // In the map's plan.
    std::string_view group;
    // What stands over it while the player looks around; 0 for nothing.
    int name = 0;
    std::string_view picture;
    engine::Point anchor{0.5f, 0.5f};
    // From the middle of its tile.
    engine::Point offset{};
    // Of who isn't always there, it lies below the picture and around it. The ground has those of all others.
    std::string_view shadow{};
    // What moves by itself, and where it stands, from the middle of its tile.
    std::string_view door{};
    engine::Point door_place{};
    // 0 for that of its tile.
    int z = 0;
    // Only this part of its picture takes taps, counted as a share of it.
    engine::Rect tapped{0, 0, 1, 1};
    // How far it grows for a moment when it is tapped; 1 for not at all.
    float pulse = 1.1f;
    // It also answers while the player rearranges the hospital.
    bool while_editing = false;

    // The window that it opens, and the one in another player's hospital.
    int dialog = 0;
    int visitors_dialog = 0;
    // What it says until its function opens, and from when on it is seen.
    int too_early = 0;
    enum class Seen { always, from_its_level, by_feature } seen = Seen::always;
    // A bubble introduces it there.
    NewFunction function = NewFunction::none;
    // Something else than a window that it opens.
    void (*open)() = nullptr;
};

std::span<const EntryType> entryTypes();
// A shop or a device may have no use for it.
bool isOpenHere(const EntryType& type);

// It claims taps without keeping them: the map can be dragged from here too.
class EntryBuilding final : public engine::Sprite {
 public:
    explicit EntryBuilding(const EntryType& type);

    // As it looks in the scene that the hospital wears.
    void setImage(const std::string& picture);

    // What a tap does from now on, in the player's own hospital and outside the layout editor.
    void onTap(std::function<void()> open) { open_ = std::move(open); }
    // As if it had been tapped.
    void enter() { tap({}); }
    // In another player's.
    void onVisitorsTap(std::function<void()> open) { visitors_open_ = std::move(open); }

    // Floats over it with its tip there, and is as good as the building to tap, or opens something of its
    // own.
    Sprite& addSign(const char* picture, engine::Point tip, std::function<void()> opens = {});

    void showName(bool shown);
    // It is as large on the screen however near the map is, and gone while it would lie on what is taken
    // there; else it takes its own place.
    void keepNameClear(std::vector<engine::Rect>& taken);
    // There is a frame around it: all that lies inside is as good to tap as its picture.
    void setFramed(bool framed) { framed_ = framed; }

    const EntryType& type() const { return type_; }
    bool touched(const engine::Touch& touch) override;
    // Its picture, not the empty corners around it, and its name.
    bool hit(engine::Point local) const override;

 private:
    // It, or a sign over it.
    bool touched(const engine::Touch& touch, const std::function<void()>& opens);
    void tap(const std::function<void()>& opens);

    const EntryType& type_;
    std::string picture_;
    engine::Registration scenes_;
    std::function<void()> open_, visitors_open_;
    engine::Handle<> name_;
    bool framed_ = false;
};
