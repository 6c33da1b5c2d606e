/*
 * Finds images by frame name and keeps the memory for them within bounds. load() enters a sheet's
 * series in index_, and find() goes from there to the sheet, the frame and its picture. A picture
 * is ready when its scale equals scale_; otherwise find() reads it on the spot, while there() has
 * it read in the background and update() takes it over. Each round of keepUnused() frees what has
 * gone unseen longest, so update() must be called regularly.
 */
#include "engine/sprite_frames.h"

#include <SDL_image.h>

#include <algorithm>
#include <chrono>

#include "engine/log.h"
#include "engine/stand_in.h"
#include "engine/unseen.h"

namespace engine {

namespace {

// Calls of update() between two rounds of tidying: about a second.
constexpr std::uint64_t callsBetweenRounds = 60;
// What nobody shows may take so much memory: most of it will be shown again soon.
constexpr std::size_t keptInReserve = 16'000'000;

// "effect/walk.plist" and "effect/walk.pvr.ccz" without what follows the first dot of the last part.
std::string stem(const std::string& name) {
    const auto folder = name.rfind('/');
    // Searching from the last slash on leaves dots in folders alone: "v1.2/walk.plist" becomes
    // "v1.2/walk".
    return name.substr(0, name.find('.', folder == std::string::npos ? 0 : folder));
}

// The first frame that somebody sees has all of them read.
SheetPicture::Read readWhenSeen(const SheetPicture& picture, float scale) {
    struct Frames {
        std::string path;
        std::vector<FrameBox> boxes;
        float scale;
        std::vector<ImagePtr> images = {};

        std::unique_ptr<Image> read(std::size_t box) {
            if (images.empty()) {
                SheetPicture::Read read = readFrames(path, boxes, scale);
                if (!read.fault.empty()) logError("picture " + path + ": " + read.fault);
                images = std::move(read.images);
            }
            if (!images[box]) return std::make_unique<Image>(Pixels(1, 1), scale);
            const Image& image = *images[box];
            // The caller gets an image of its own, as the shared list must still serve the other
            // frames.
            return std::make_unique<Image>(image.pixels(), image.scale(), image.size(), image.corner());
        }
    };
    // All the closures share this, so one reading serves them all. Path and boxes are copied,
    // which leaves them independent of the picture.
    const auto frames = std::make_shared<Frames>(picture.path, picture.boxes, scale);
    SheetPicture::Read read{{}, scale, {}};
    for (std::size_t box = 0; box < picture.boxes.size(); ++box) {
        const Size size{static_cast<float>(picture.boxes[box].fullWidth) / storedScale,
                        static_cast<float>(picture.boxes[box].fullHeight) / storedScale};
        read.images.push_back(Image::later(size, scale, [frames, box] { return frames->read(box); }));
    }
    return read;
}

SheetPicture::Read readNow(const SheetPicture& picture, float scale) {
    return Unseen::exists() ? readWhenSeen(picture, scale) : readFrames(picture.path, picture.boxes, scale);
}

}  // namespace

SpriteFrameCache::SpriteFrameCache(FindFile find, float scale) : find_(std::move(find)), scale_(scale) {
    // It sets itself up when it is first used, which two threads must not do at once.
    IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
}

// --- Names

void SpriteFrameCache::load(const std::string& name) {
    const std::string sheetName = stem(name);
    if (sheets_.contains(sheetName)) return;
    std::vector<std::string> faults;
    const auto sheet = std::make_shared<const Sheet>(find_(sheetName + ".sheet"), faults);
    for (const std::string& fault : faults) logError("sheet " + sheetName + ": " + fault);
    for (const auto& [series, _] : sheet->all()) index_[series].insert(sheetName);
    // A sheet with faults is entered as well, so they are logged once and not at each call;
    // loaded() tells whether there is anything in it.
    sheets_[sheetName] = sheet;
}

const Sheet& SpriteFrameCache::sheet(const std::string& name) {
    load(name);
    return *sheets_.at(stem(name));
}

bool SpriteFrameCache::loaded(const std::string& sheet) const {
    const auto known = sheets_.find(stem(sheet));
    return known != sheets_.end() && !known->second->all().empty();
}

void SpriteFrameCache::drop(const std::string& name) {
    const auto dropped = sheets_.extract(stem(name));
    if (!dropped) return;
    for (const auto& [series, _] : dropped.mapped()->all()) {
        // load() has entered each series of this sheet, so the search can't fail. Pictures already
        // read stay in inMemory_ until keepUnused() frees them.
        const auto place = index_.find(series);
        place->second.erase(dropped.key());
        if (place->second.empty()) index_.erase(place);
    }
}

void SpriteFrameCache::dropAll() {
    sheets_.clear();
    index_.clear();
}

ImagePtr SpriteFrameCache::find(const std::string& frame) {
    const std::string name = stem(frame);
    const FrameName parts(name);
    const auto sheets = index_.find(std::string(parts.series));
    if (sheets == index_.end()) return nullptr;
    for (const std::string& sheet : sheets->second) {
        const Sheet::Series& series = *sheets_.at(sheet)->series(parts.series);
        // The search by halves relies on a series being sorted by number.
        const auto found = std::lower_bound(series.begin(), series.end(), parts.number,
                                            [](const auto& one, int number) { return one.number < number; });
        // "walk_1" is another frame than "walk_0001", which another sheet may have.
        if (found == series.end() || found->number != parts.number || found->digits != parts.digits) continue;
        const SheetPicturePtr& picture = found->picture;
        // get() waits for the reading to end and leaves the future invalid, by which update()
        // knows that it was taken. It may have been begun for an older scale, so the next line
        // still checks.
        if (picture->coming.valid()) take(picture, picture->coming.get());
        if (picture->scale != scale_) take(picture, readNow(*picture, scale_));
        return picture->images[found->box];
    }
    return nullptr;
}

ImagePtr SpriteFrameCache::get(const std::string& frame) {
    if (auto found = find(frame)) return found;
    // One per name, so a missing frame is logged once until setScale() empties the map. A sheet
    // loaded later still wins, since find() comes first.
    ImagePtr& image = standIns_[frame];
    if (!image) {
        logError("frame " + frame + ": no loaded sheet has it");
        image = standIn(frame, scale_);
    }
    return image;
}

// --- Pictures

bool SpriteFrameCache::there(const SheetPicturePtr& picture) {
    // Counts for the round to come: asked for in round 7 it gets 8, and the next keepUnused(),
    // which makes it round 8, spares it.
    picture->lastShown = round_ + 1;
    if (picture->scale == scale_) return true;
    // If this one is for an older scale, a call after it has been taken over orders the right one.
    if (picture->coming.valid()) return false;
    if (Unseen::exists()) {
        take(picture, readNow(*picture, scale_));
        return true;
    }
    // The work has its own copy of what it needs: nobody waits for it when the game ends.
    const auto work = std::make_shared<std::packaged_task<SheetPicture::Read()>>(
        [path = picture->path, boxes = picture->boxes, scale = scale_] {
            return readFrames(path, boxes, scale);
        });
    picture->coming = work->get_future();
    coming_.push_back(picture);
    // The task works on its copies and hands over its result through the future, so the picture
    // itself is touched on this side alone.
    reader_.add([work] { (*work)(); });
    return false;
}

void SpriteFrameCache::take(const SheetPicturePtr& picture, SheetPicture::Read read) {
    if (!read.fault.empty()) logError("picture " + picture->path + ": " + read.fault);
    // A picture read again at another scale still has its old images and is in the list already.
    if (picture->images.empty()) inMemory_.push_back(picture);
    picture->images = std::move(read.images);
    picture->scale = read.scale;
    // The larger one, so that the round_ + 1 from there() isn't lost.
    picture->lastShown = std::max(picture->lastShown, round_);
}

void SpriteFrameCache::update() {
    std::erase_if(coming_, [this](const SheetPicturePtr& picture) {
        // Somebody who couldn't wait may have taken it over already.
        if (!picture->coming.valid()) return true;
        if (picture->coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
        take(picture, picture->coming.get());
        return true;
    });
    if (++calls_ % callsBetweenRounds == 0) keepUnused(keptInReserve);
}

bool SpriteFrameCache::finish() {
    for (const SheetPicturePtr& picture : coming_) {
        if (picture->coming.valid()) picture->coming.wait();
    }
    // Asked before update(), which empties the list.
    const bool waited = !coming_.empty();
    update();
    return waited;
}

// Whoever has asked for one since the last round shows it.
void SpriteFrameCache::keepUnused(std::size_t bytes) {
    ++round_;
    for (const SheetPicturePtr& picture : inMemory_) {
        if (picture->shown()) picture->lastShown = round_;
    }
    std::stable_sort(inMemory_.begin(), inMemory_.end(),
                     [](const auto& a, const auto& b) { return a->lastShown > b->lastShown; });
    std::size_t unused = 0;
    std::erase_if(inMemory_, [&](const SheetPicturePtr& picture) {
        // The latest shown come first, so the reserve goes to them. With room for 16 MB, unused
        // pictures of 10, 4 and 8 MB add up to 10, 14 and 22: the third goes, and so does every
        // unused one after it, as the sum doesn't shrink.
        if (picture->lastShown == round_ || (unused += picture->bytes()) <= bytes) return false;
        picture->images.clear();
        // No longer equal to scale_, so the next request reads it again.
        picture->scale = 0;
        return true;
    });
}

std::size_t SpriteFrameCache::bytes() const {
    std::size_t sum = 0;
    for (const SheetPicturePtr& picture : inMemory_) sum += picture->bytes();
    return sum;
}

void SpriteFrameCache::setScale(float scale) {
    if (scale == scale_) return;
    // Pictures are not read again here: each follows when it is next asked for, as its scale no
    // longer matches.
    scale_ = scale;
    standIns_.clear();
}

}  // namespace engine
