#include "engine/image.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

namespace {

Image::Row shown(const std::uint32_t* pixels, int width) {
    const auto visible = [](std::uint32_t pixel) { return pixel != 0; };
    const auto* end = pixels + width;
    const auto* first = std::find_if(pixels, end, visible);
    if (first == end) return {};
    while (end[-1] == 0) --end;
    const bool opaque = std::all_of(first, end, [](std::uint32_t pixel) { return pixel >= 0xff000000; });
    return {static_cast<int>(first - pixels), static_cast<int>(end - pixels), opaque};
}

// The old pixels, in a row or a column, that flow together into a new one, and how much of each.
struct Source {
    int first = 0;
    std::vector<float> parts;
};

// `corner` is where the `count` old pixels begin, `full` how many the whole picture would have; `ratio` is
// new pixels to old ones, and `begin` the first new one. What lies beside the old pixels but inside the
// picture is empty and thins out the edge.
std::vector<Source> sources(float corner, int count, float full, float ratio, int& begin) {
    constexpr float hair = 1e-3f;
    begin = static_cast<int>(std::floor(corner * ratio + hair));
    const float last = corner + static_cast<float>(count);
    const int end = std::max(begin + 1, static_cast<int>(std::ceil(last * ratio - hair)));
    const float pictureBegin = std::min(0.f, corner), pictureEnd = std::max(full, last);

    std::vector<Source> all(end - begin);
    for (int i = begin; i < end; ++i) {
        const float from = static_cast<float>(i) / ratio, to = static_cast<float>(i + 1) / ratio;
        const float whole = std::min(to, pictureEnd) - std::max(from, pictureBegin);
        Source& source = all[i - begin];
        source.first = std::clamp(static_cast<int>(from - corner), 0, count - 1);
        for (int pixel = source.first; pixel < count && corner + static_cast<float>(pixel) < to; ++pixel) {
            const float pixelBegin = corner + static_cast<float>(pixel);
            const float part = std::min(to, pixelBegin + 1) - std::max(from, pixelBegin);
            source.parts.push_back(whole > 0 ? std::max(part, 0.f) / whole : 0);
        }
    }
    return all;
}

using Channels = float __attribute__((vector_size(16)));
using Bytes = std::uint8_t __attribute__((vector_size(4)));

Channels channels(std::uint32_t pixel) {
    Bytes bytes;
    std::memcpy(&bytes, &pixel, sizeof bytes);
    return __builtin_convertvector(bytes, Channels);
}

std::uint32_t pixel(Channels channels) {
    const Bytes bytes = __builtin_convertvector(channels + 0.5f, Bytes);
    std::uint32_t pixel;
    std::memcpy(&pixel, &bytes, sizeof pixel);
    return pixel;
}

}  // namespace

Image::Image(Pixels pixels, float scale) : Image(std::move(pixels), scale, {}, {}) {
    size_ = {static_cast<float>(pixels_.width) / scale, static_cast<float>(pixels_.height) / scale};
}

Image::Image(Pixels pixels, float scale, Size size, Point corner)
    : pixels_(std::move(pixels)), scale_(scale), size_(size), corner_(corner) {
    rows_.reserve(pixels_.height);
    for (int y = 0; y < pixels_.height; ++y) rows_.push_back(shown(pixels_.row(y), pixels_.width));
}

Image Image::reduced(float scale) const {
    const float ratio = scale / scale_;
    int left = 0, top = 0;
    const auto columns = sources(corner_.x, pixels_.width, size_.width * scale_, ratio, left);
    const auto rows = sources(corner_.y, pixels_.height, size_.height * scale_, ratio, top);

    Pixels result(static_cast<int>(columns.size()), static_cast<int>(rows.size()));
    std::vector<Channels> sums(pixels_.width);
    for (int y = 0; y < result.height; ++y) {
        std::fill(sums.begin(), sums.end(), Channels{});
        for (std::size_t i = 0; i < rows[y].parts.size(); ++i) {
            const std::uint32_t* from = pixels_.row(rows[y].first + static_cast<int>(i));
            for (int x = 0; x < pixels_.width; ++x) sums[x] += channels(from[x]) * rows[y].parts[i];
        }
        for (int x = 0; x < result.width; ++x) {
            Channels sum{};
            for (std::size_t i = 0; i < columns[x].parts.size(); ++i) {
                sum += sums[columns[x].first + i] * columns[x].parts[i];
            }
            result.row(y)[x] = pixel(sum);
        }
    }
    return Image(std::move(result), scale, size_, {static_cast<float>(left), static_cast<float>(top)});
}

const Image& Image::half() const {
    if (!half_) half_ = std::make_unique<Image>(reduced(scale_ / 2));
    return *half_;
}

}  // namespace engine
