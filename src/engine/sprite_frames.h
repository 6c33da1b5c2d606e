#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/builders.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/sheet.h"

namespace engine {

// The frames of sprite sheets, by name, whatever its ending. A sheet says where its frames lie; their
// pictures are read when they are needed, and let go when nobody has shown them for a while. `Frames` gives
// those of an animation without holding up the game.
class SpriteFrameCache {
 public:
    SpriteFrameCache(FindFile find, float scale);

    // By the name that the game has for it: "effect/walk.plist" is the file "effect/walk.sheet". What is
    // wrong with it is logged; its good frames are there all the same.
    void load(const std::string& sheet);
    bool loaded(const std::string& sheet) const;
    // Loads it when it isn't yet.
    const Sheet& sheet(const std::string& name);

    // Null when no loaded sheet has that frame.
    ImagePtr find(const std::string& frame);
    // A plate with the name on it when no loaded sheet has that frame, and logged once.
    ImagePtr get(const std::string& frame);

    // Forgets its frames, though what shows one goes on showing it.
    void drop(const std::string& sheet);
    void dropAll();

    // Whether its frames are in memory, at the size they are shown. If not, they are read beside the game.
    bool there(const SheetPicturePtr& picture);
    // Takes over what has been read meanwhile, and lets go what isn't needed. Once a frame.
    void update();
    // Waits for all that is being read. False when there was nothing to wait for.
    bool finish();
    // Lets go all that nobody shows, however lately.
    void dropUnused() { keepUnused(0); }
    // What the frames in memory take.
    std::size_t bytes() const;

    // Every picture is read anew when it is needed next.
    void setScale(float scale);
    float scale() const { return scale_; }

 private:
    void take(const SheetPicturePtr& picture, SheetPicture::Read read);
    void keepUnused(std::size_t bytes);

    FindFile find_;
    float scale_;
    std::map<std::string, std::shared_ptr<const Sheet>> sheets_;
    // For the first part of a frame's name, the sheets that have such frames.
    std::unordered_map<std::string, std::set<std::string>> index_;
    std::vector<SheetPicturePtr> inMemory_, coming_;
    std::uint64_t calls_ = 0, round_ = 0;
    std::unordered_map<std::string, ImagePtr> standIns_;
    Worker reader_;
};

}  // namespace engine
