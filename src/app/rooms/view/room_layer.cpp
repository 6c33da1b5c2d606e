#include "app/rooms/view/room_layer.h"

#include <utility>

#include "engine/canvas.h"
#include "engine/engine.h"

using namespace engine;

RoomLayer::RoomLayer() {
    setAnchor({0, 0});
}

void RoomLayer::show(std::vector<std::string> frames) {
    frames_ = std::move(frames);
    images_.clear();
    for (const std::string& frame : frames_) images_.push_back(spriteFrames().get(frame));
    if (!images_.empty()) setSize(images_.front()->size());
}

void RoomLayer::rescaled() {
    show(std::exchange(frames_, {}));
}

void RoomLayer::draw(Canvas& canvas, const Transform& world, float opacity) const {
    const Paint paint{.opacity = opacity, .tint = tint()};
    const float width = size().width, height = size().height;
    for (const ImagePtr& image : images_) {
        float from = 0;
        for (const auto& [begin, end] : gaps) {
            canvas.imagePart(world, *image, {from, 0, begin - from, height}, paint);
            from = end;
        }
        canvas.imagePart(world, *image, {from, 0, width - from, height}, paint);
    }
}
