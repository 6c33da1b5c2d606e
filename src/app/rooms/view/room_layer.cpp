/*
 * Draws room-sized images in list order, leaving out vertical strips so that what lies behind
 * shows through at the doors.
 */
#include "app/rooms/view/room_layer.h"

#include <utility>

#include "engine/engine.h"

using namespace engine;

RoomLayer::RoomLayer() {
    setAnchor({0, 0});
}

void RoomLayer::show(std::vector<Frame> frames) {
    frames_ = std::move(frames);
    images_.clear();
    for (const Frame& frame : frames_) images_.push_back(spriteFrames().get(frame.name));
    if (!images_.empty()) setSize(images_.front()->size());
}

void RoomLayer::rescaled() {
    show(std::exchange(frames_, {}));
}

void RoomLayer::draw(Canvas& canvas, const Transform& world, float opacity) const {
    const float width = size().width, height = size().height;
    for (std::size_t i = 0; i < images_.size(); ++i) {
        const Paint paint{.opacity = opacity, .tint = frames_[i].dye};
        float from = 0;
        // The gaps must be sorted: with {100, 148} in a width of 300, 0 to 100 and 148 to 300 are
        // drawn.
        for (const auto& [begin, end] : gaps) {
            canvas.imagePart(world, *images_[i], {from, 0, begin - from, height}, paint);
            from = end;
        }
        canvas.imagePart(world, *images_[i], {from, 0, width - from, height}, paint);
    }
}
