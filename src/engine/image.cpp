/*
 * Turns plain pixels into images that store, for each row, only the span from the first visible
 * pixel to the last, along with runs that say which parts are solid. The constructor finds the
 * runs first and then packs the pixels, so that both can be reached through one table of lines.
 * Smaller versions are averaged from those rows by area, first down the columns and then across,
 * and become images with runs of their own. An image made by later() is an empty shell that
 * bring() overwrites with the real one.
 */
#include "engine/image.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <utility>

#include "engine/picture_file.h"

namespace engine {

namespace {

// Images are made on several threads.
std::uint64_t nextId() {
    static std::atomic<std::uint64_t> last{0};
    return ++last;
}

// Shorter ones are not worth a turn of their own.
constexpr int shortestGap = 32, shortestSolid = 64;
// Farther right than any screen reaches.
constexpr int widest = 65'535;

// Gives the first place whose pixel lies outside the range, or `from` itself if that one already
// does; callers compare the two to see whether there was a stretch at all. Whole pixels can be
// compared because alpha is the highest byte.
int endOf(const std::uint32_t* pixels, int from, int width, std::uint32_t lowest, std::uint32_t highest) {
    while (from < width && pixels[from] >= lowest && pixels[from] <= highest) ++from;
    return from;
}

// Short gaps and short solid stretches stay inside a run that isn't solid. In a row of 100 with
// visible, translucent pixels at 10 to 30 and 40 to 60, the gap of 10 is kept and the one of 40
// ends the run, which leaves a single run from 10 to 60.
void addRuns(const std::uint32_t* pixels, int width, std::vector<Image::Run>& runs) {
    constexpr std::uint32_t opaque = 0xff000000, most = 0xffffffff;
    const auto add = [&](int begin, int end, bool solid) {
        if (begin < end)
            runs.push_back({static_cast<std::uint16_t>(begin), static_cast<std::uint16_t>(end), solid});
    };
    // A run stores its ends in 16 bits.
    width = std::min(width, widest);
    // From `open` on, nothing has been added yet, and up to `seen` it isn't empty.
    int open = endOf(pixels, 0, width, 0, 0), seen = open;
    for (int x = open; x < width;) {
        if (const int gap = endOf(pixels, x, width, 0, 0); gap > x) {
            if (gap - x >= shortestGap || gap == width) add(open, seen, false), open = gap;
            x = gap;
        } else if (const int solid = endOf(pixels, x, width, opaque, most); solid > x) {
            if (solid - x >= shortestSolid) add(open, x, false), add(x, solid, true), open = solid;
            x = seen = solid;
        } else {
            seen = ++x;
        }
    }
    add(open, seen, false);
}

// Which old pixels, along a row or a column, flow together into each new one, and how much of it each makes
// up, in 256ths. What lies beside the old pixels but inside the picture is empty and thins out the edge.
struct Flow {
    int begin = 0;          // the first new pixel, counted from the edge of the picture
    std::vector<int> from;  // for each new pixel its first old one
    int most;               // how many it may have
    std::vector<std::uint16_t> parts;

    // The `count` old pixels begin at `corner` of a picture with `full`; `ratio` is new ones to old ones.
    Flow(float corner, int count, float full, float ratio)
        : most(static_cast<int>(std::ceil(1 / ratio)) + 1) {
        constexpr float hair = 1e-3f;
        const float last = corner + static_cast<float>(count);
        // The hair keeps a float error from adding a pixel or moving the start: 2.9999 counts as
        // 3.
        begin = static_cast<int>(std::floor(corner * ratio + hair));
        const int end = std::max(begin + 1, static_cast<int>(std::ceil(last * ratio - hair)));
        for (int i = begin; i < end; ++i) {
            const float low = std::max(static_cast<float>(i) / ratio, std::min(0.f, corner));
            const float high = std::min(static_cast<float>(i + 1) / ratio, std::max(full, last));
            // Places are rounded, not widths, so the parts of a fully covered pixel add up to
            // exactly 256: three equal thirds become 85, 86 and 85.
            const auto share = [&](float place) {
                return static_cast<int>(
                    std::lround((std::clamp(place, low, high) - low) / (high - low) * 256));
            };
            // With 3 old pixels and a ratio of 0.5, the second new pixel begins at old pixel 2.
            // The places behind it, 3 and 4, don't exist and get a part of 0, but they still take
            // up room in `parts`.
            from.push_back(std::clamp(static_cast<int>(low - corner + hair), 0, count - 1));
            for (int pixel = from.back(); pixel < from.back() + most; ++pixel) {
                const float place = corner + static_cast<float>(pixel);
                parts.push_back(
                    static_cast<std::uint16_t>(pixel < count ? share(place + 1) - share(place) : 0));
            }
        }
    }
    int size() const { return static_cast<int>(from.size()); }
    const std::uint16_t* partsOf(int i) const { return parts.data() + std::ptrdiff_t(i) * most; }
};

// Half of what is lost when the 256ths are taken away.
constexpr std::uint16_t rounding = 128;

// The parts for one new row add up to 256 at most, so a sum reaches no more than 255 * 256 + 128 =
// 65408 and fits into 16 bits.
void addRow(std::uint16_t* sums, const std::uint32_t* row, std::uint16_t part, int count) {
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(row);
    for (int i = 0; i < 4 * count; ++i) sums[i] = static_cast<std::uint16_t>(sums[i] + bytes[i] * part);
}

std::uint32_t mixed(const std::uint16_t* sums, const std::uint16_t* parts, int most) {
    std::uint32_t channels[4] = {rounding, rounding, rounding, rounding};
    for (int i = 0; i < most; ++i) {
        for (int channel = 0; channel < 4; ++channel)
            channels[channel] += (sums[4 * i + channel] >> 8) * parts[i];
    }
    return channels[0] >> 8 | (channels[1] >> 8) << 8 | (channels[2] >> 8) << 16 | (channels[3] >> 8) << 24;
}

// Of each channel, rounded up.
std::uint32_t mean(std::uint32_t a, std::uint32_t b) {
    // Works on four channels at once; the mask drops the bits that the shift moves in from the
    // neighbouring channel. For 5 and 2 it is 7 - 3 = 4.
    return (a | b) - ((a ^ b) >> 1 & 0x7f7f7f7f);
}

}  // namespace

Pixels::Pixels(int width, int height) : width(width), height(height), data(std::size_t(width) * height) {}

Image::Image(Pixels pixels, float scale) : Image(std::move(pixels), scale, {}, {}) {
    size_ = {static_cast<float>(width_) / scale, static_cast<float>(height_) / scale};
}

Image::Image(Pixels pixels, float scale, Size size, Point corner)
    : id_(nextId()),
      width_(pixels.width),
      height_(pixels.height),
      scale_(scale),
      size_(size),
      corner_(corner),
      lines_(height_ + 1) {
    std::size_t seen = 0;
    for (int y = 0; y < height_; ++y) {
        addRuns(pixels.row(y), width_, runs_);
        // The end of this row is the start of the next, so row(y) already knows its begin and end
        // in the next line. Its pixel pointer means nothing until the second pass.
        lines_[y + 1].runs = static_cast<std::uint32_t>(runs_.size());
        seen += row(y).end - row(y).begin;
    }
    runs_.shrink_to_fit();

    // For a few corners, the others aren't moved.
    const bool isFull = seen >= pixels.data.size() / 8 * 7;
    if (!isFull) shown_.reserve(seen);
    for (int y = 0; y < height_; ++y) {
        const Row shown = row(y);
        const std::size_t before = isFull ? std::size_t(y) * width_ + shown.begin : shown_.size();
        lines_[y].pixels = static_cast<std::uint32_t>(before);
        if (!isFull) shown_.insert(shown_.end(), pixels.row(y) + shown.begin, pixels.row(y) + shown.end);
    }
    if (isFull) shown_ = std::move(pixels.data);
}

std::shared_ptr<const Image> Image::later(Size size, float scale,
                                          std::function<std::unique_ptr<Image>()> read) {
    const auto image = std::make_shared<Image>(Pixels(), scale, size, Point{});
    // Holds a plain pointer, as a shared one would keep the image alive forever. The assignment
    // replaces everything, the id too.
    image->bring_ = [own = image.get(), read = std::move(read)] { *own = std::move(*read()); };
    return image;
}

void Image::bring() const {
    // Taken out before it is called, because the assignment inside overwrites `bring_` and would
    // destroy the function while it runs.
    if (bring_) std::exchange(bring_, nullptr)();
}

Pixels Image::pixels() const {
    bring();
    Pixels all(width_, height_);
    for (int y = 0; y < height_; ++y) {
        const Row shown = row(y);
        std::copy_n(shown.pixels, shown.end - shown.begin, all.row(y) + shown.begin);
    }
    return all;
}

// An odd last row or column is dropped: 5 pixels become 2.
Pixels halfOf(const Pixels& pixels) {
    Pixels result(pixels.width / 2, pixels.height / 2);
    for (int y = 0; y < result.height; ++y) {
        const std::uint32_t *upper = pixels.row(2 * y), *lower = pixels.row(2 * y + 1);
        std::uint32_t* const row = result.row(y);
        for (int x = 0; x < result.width; ++x)
            row[x] = mean(mean(upper[2 * x], lower[2 * x]), mean(upper[2 * x + 1], lower[2 * x + 1]));
    }
    return result;
}

// The pixels must be there already, since this doesn't bring them. The size in points stays the
// same, while the corner is counted in new pixels.
Image Image::reduced(float scale) const {
    const float ratio = scale / scale_;
    const Flow columns(corner_.x, width_, size_.width * scale_, ratio);
    const Flow rows(corner_.y, height_, size_.height * scale_, ratio);
    Pixels result(columns.size(), rows.size());
    // Some columns more than the image has, because mixed() reads `most` entries even from the
    // last one.
    std::vector<std::uint16_t> sums(4 * std::size_t(width_ + columns.most));
    for (int y = 0; y < result.height; ++y) {
        std::fill(sums.begin(), sums.end(), rounding);
        for (int i = 0; i < rows.most; ++i) {
            const std::uint16_t part = rows.partsOf(y)[i];
            // More than a shortcut: such a row may lie below the last one of the image.
            if (part == 0) continue;
            const Row from = row(rows.from[y] + i);
            addRow(sums.data() + 4 * from.begin, from.pixels, part, from.end - from.begin);
        }
        for (int x = 0; x < result.width; ++x) {
            result.row(y)[x] = mixed(sums.data() + 4 * columns.from[x], columns.partsOf(x), columns.most);
        }
    }
    const Point corner{static_cast<float>(columns.begin), static_cast<float>(rows.begin)};
    return Image(std::move(result), scale, size_, corner);
}

const Image& Image::half() const {
    if (!half_) half_ = std::make_unique<Image>(reduced(scale_ / 2));
    return *half_;
}

const Image* Image::fitted(float scale, int& pixels) const {
    if (fittedScale_ != scale) {
        fittedScale_ = scale;
        fitted_ = nullptr;
    } else if (!fitted_ && pixels > 0) {
        // The cost is the size of the original and may take the budget below zero: 1000 left and
        // an image of 200 by 100 give -19000. Further images then get null and try again when they
        // are next drawn with budget left.
        pixels -= width_ * height_;
        fitted_ = std::make_unique<Image>(reduced(scale));
    }
    return fitted_.get();
}

}  // namespace engine
