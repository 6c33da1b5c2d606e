/*
 * Hands out blank pictures that know their size and scale, and fills each in place when it is
 * read, so that whoever holds one sees the change. The table of readers lives as long as the one
 * Unseen; it holds pictures weakly and keeps none of them alive.
 */
#include "engine/unseen.h"

#include <stdexcept>
#include <unordered_map>
#include <utility>

namespace engine {

namespace {

struct Waiting {
    std::weak_ptr<Image> image;
    std::function<ImagePtr()> read;
};
using AllWaiting = std::unordered_map<const Image*, Waiting>;
std::unique_ptr<AllWaiting> waiting;
// Those that nobody has any more are forgotten now and then.
std::size_t most = 0;

// Sweeps only when the table has reached the limit, then sets a new one: with 500 left, the next
// sweep comes at 2000 entries.
void forgetLost() {
    constexpr std::size_t few = 1000;
    if (waiting->size() < most) return;
    std::erase_if(*waiting, [](const auto& one) { return one.second.image.expired(); });
    most = 2 * waiting->size() + few;
}

}  // namespace

Unseen::Unseen() {
    if (waiting) throw std::logic_error("pictures wait to be seen already");
    waiting = std::make_unique<AllWaiting>();
    most = 0;
}

Unseen::~Unseen() {
    waiting.reset();
}

bool Unseen::exists() {
    return waiting != nullptr;
}

ImagePtr Unseen::picture(Size size, float scale, std::function<ImagePtr()> read) {
    forgetLost();
    auto image = std::make_shared<Image>(Pixels(), scale, size, Point{});
    (*waiting)[image.get()] = {image, std::move(read)};
    return image;
}

void Unseen::read(const Image& image) {
    if (!waiting) return;
    // Taking the entry out first means that a picture is read once at most, and that its reader
    // may change the table.
    const auto found = waiting->extract(&image);
    const auto blank = found ? found.mapped().image.lock() : nullptr;
    if (!blank) return;
    const ImagePtr seen = found.mapped().read();
    *blank = Image(seen->pixels(), seen->scale(), seen->size(), seen->corner());
}

}  // namespace engine
