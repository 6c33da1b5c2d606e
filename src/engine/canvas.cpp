#include "engine/canvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace engine {

namespace {

// In pixels: a hitch that nobody sees.
constexpr int fittedInAFrame = 400'000;
// For so many pictures in a row, images may come to their size while nothing else changes.
constexpr int longestFinish = 30;

// The pixel edge next to a place. Places halfway between two are common, so the doubtful case is put where
// none are: neighbours then agree on the edge that they share.
int snapped(float place) {
    // In this order, a place that is no number becomes one.
    constexpr float farAway = 1e6f;
    return static_cast<int>(std::floor(std::min(farAway, std::max(-farAway, place)) + 0.504f));
}

// Neither turned nor slanted, as far as one can see over this size.
bool upright(const Transform& t, float width, float height) {
    return std::abs(t.b) * width < 0.1f && std::abs(t.c) * height < 0.1f;
}

// The pixels of a rectangle: whole ones where it stands upright, all that it touches where it is turned.
PixelBox covered(const Transform& toDevice, Rect rect) {
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    const Point a = toDevice({rect.x, rect.y}), b = toDevice({right, top});
    const Point c = toDevice({right, rect.y}), d = toDevice({rect.x, top});
    const auto [left, farRight] = std::minmax({a.x, b.x, c.x, d.x});
    const auto [upper, lower] = std::minmax({a.y, b.y, c.y, d.y});
    const float margin = upright(toDevice, rect.width, rect.height) ? 0 : 0.5f;
    return {snapped(left - margin), snapped(upper - margin), snapped(farRight + margin),
            snapped(lower + margin)};
}

Rect rectOf(const PixelBox& box) {
    return {static_cast<float>(box.left), static_cast<float>(box.top), static_cast<float>(box.width()),
            static_cast<float>(box.height())};
}

// Places along a row of pixels, in 65536ths.
std::int64_t fixed(float place) {
    return static_cast<std::int64_t>(place * 65536);
}

bool keepsSize(float factor, float length) {
    return std::abs(std::abs(factor) - 1) * length < 0.25f;
}

Transform mirrored(const Transform& world, Size size, const Paint& paint) {
    return world * Transform{paint.flippedX ? -1.f : 1.f,
                             0,
                             0,
                             paint.flippedY ? -1.f : 1.f,
                             paint.flippedX ? size.width : 0.f,
                             paint.flippedY ? size.height : 0.f};
}

// What either of two rows shows.
std::pair<int, int> bothRows(const Image::Row& one, const Image::Row& other) {
    if (one.end == 0) return {other.begin, other.end};
    if (other.end == 0) return {one.begin, one.end};
    return {std::min(one.begin, other.begin), std::max(one.end, other.end)};
}

// Some pixels of a row. Where it leaves empty ones out, they are put together in `room`.
const std::uint32_t* stretchOf(const Image::Row& row, int begin, int end, std::vector<std::uint32_t>& room) {
    if (row.begin <= begin && end <= row.end) return row.from(begin);
    room.resize(end - begin);
    const int first = std::clamp(row.begin, begin, end), last = std::clamp(row.end, first, end);
    std::fill(room.data(), room.data() + first - begin, 0);
    if (first < last) std::copy_n(row.from(first), last - first, room.data() + first - begin);
    std::fill(room.data() + last - begin, room.data() + end - begin, 0);
    return room.data();
}

Shade shadeOf(const Paint& paint) {
    const float opacity = std::clamp(paint.opacity, 0.f, 1.f) * static_cast<float>(paint.tint.a) / 255;
    const auto alpha = static_cast<std::uint8_t>(opacity * 255 + 0.5f);
    return {premultiplied(Color{paint.tint.r, paint.tint.g, paint.tint.b, alpha}), paint.gray};
}

bool visible(const Paint& paint) {
    return shadeOf(paint).factors >> 24 != 0;
}

Look lookOf(const Transform& world, const Image& image, const Paint& paint) {
    const std::uint64_t filter = paint.gray << 2 | paint.flippedX << 1 | int{paint.flippedY};
    return Look(image.id()).add(world).add(filter << 32 | shadeOf(paint).factors);
}

// For what a filter spreads, and for copies that end on other pixels.
PixelBox wider(const PixelBox& box) {
    constexpr int more = 2;
    return {box.left - more, box.top - more, box.right + more, box.bottom + more};
}

// A stretch of a row.
struct Span {
    float begin, end;

    // Leaves only the places x where start + step * x is not below 0.
    void keep(float start, float step) {
        if (step > 0) {
            begin = std::max(begin, -start / step);
        } else if (step < 0) {
            end = std::min(end, -start / step);
        } else if (start < 0) {
            end = begin - 1;
        }
    }
    int first() const { return static_cast<int>(std::ceil(begin)); }
    int last() const { return static_cast<int>(std::floor(end)); }
};

// Which columns of a stretched image are read for those of the canvas, counted from the left of a box there.
struct Columns {
    int begin, end, width;
    std::int64_t start, step;

    Columns(const Transform& toDevice, const PixelBox& part, const PixelBox& box)
        : width(box.width()), step(fixed(1 / toDevice.a)) {
        const auto place = [&](int x) {
            return (static_cast<float>(x) + 0.5f - toDevice.tx) / toDevice.a - 0.5f;
        };
        const auto column = [&](float at) {
            return static_cast<int>(
                std::clamp(at, static_cast<float>(part.left), static_cast<float>(part.right - 1)));
        };
        const auto [first, last] = std::minmax({place(box.left), place(box.right - 1)});
        begin = column(first), end = column(last + 1) + 1;
        start = fixed(place(box.left) - static_cast<float>(begin));
    }

    // Where those in a range are seen, and how many columns wide: most pictures are empty to the left and
    // right.
    std::pair<int, int> reached(std::pair<int, int> range) const {
        if (range.first >= range.second) return {0, 0};
        const auto at = [&](int column) {
            return static_cast<double>((std::int64_t{column - begin} << 16) - start) /
                   static_cast<double>(step);
        };
        const auto [low, high] = std::minmax({at(range.first - 1), at(range.second)});
        const int left = std::clamp(static_cast<int>(std::ceil(low)), 0, width);
        return {left, std::clamp(static_cast<int>(std::floor(high)) + 1, 0, width) - left};
    }
};

}  // namespace

void Canvas::begin(int width, int height, float scale, Color background) {
    if (width != pixels_.width || height != pixels_.height) pixels_ = Pixels(width, height);
    std::fill(pixels_.data.begin(), pixels_.data.end(), premultiplied(background));
    scale_ = scale;
    clips_ = {{0, 0, width, height}};
    fades_.clear();
    fitting_ = fittedInAFrame;
    row_.resize(width);
}

const std::vector<PixelBox>& Canvas::update(int width, int height, float scale,
                                            const std::function<void()>& draw) {
    if (width != pixels_.width || height != pixels_.height || scale != scale_) {
        begin(width, height, scale);
        changes_ = {};
    }
    purpose_ = Purpose::lookOnly;
    clips_ = {{0, 0, width, height}};
    fades_.clear();
    changes_.begin(width, height);
    draw();

    // Two that want one image in different sizes would go on for ever.
    onlyUnfinished_ = changes_.compare() ? 0 : onlyUnfinished_ + 1;
    if (onlyUnfinished_ < longestFinish)
        std::ranges::for_each(unfinished_, [&](auto& box) { changes_.demand(box); });
    unfinished_.clear();
    parts_ = changes_.parts();
    fitting_ = fittedInAFrame;
    purpose_ = Purpose::parts;
    nextFade_ = 0;
    for (const PixelBox& part : parts_) {
        for (int y = part.top; y < part.bottom; ++y)
            std::fill_n(pixels_.row(y) + part.left, part.width(), premultiplied({0, 0, 0, 255}));
    }
    if (!parts_.empty()) draw();
    purpose_ = Purpose::whole;
    return parts_;
}

template <class Work>
void Canvas::drawn(const PixelBox& place, Look look, const Work& work) {
    if (purpose_ == Purpose::whole) return work();
    const PixelBox seen = clips_.back().common(place);
    if (seen.empty()) return;
    if (purpose_ == Purpose::lookOnly) {
        for (const std::size_t fade : fading_) {
            look.add(fades_[fade].opacity, 0);
            fades_[fade].place = fades_[fade].place.with(seen);
        }
        return changes_.add(look.add(seen).value(), seen);
    }
    for (const PixelBox& part : parts_) {
        if (part.top >= seen.bottom) break;
        const PixelBox within = seen.common(part);
        if (within.empty()) continue;
        clips_.push_back(within);
        work();
        clips_.pop_back();
    }
}

Transform Canvas::toDevice(const Transform& world) const {
    return Transform{scale_, 0, 0, -scale_, 0, static_cast<float>(pixels_.height)} * world;
}

template <class Work>
void Canvas::eachRow(const PixelBox& place, const Work& work) {
    const PixelBox whole{0, 0, width(), height()};
    const auto parts = purpose_ == Purpose::whole ? std::span(&whole, 1) : std::span<const PixelBox>(parts_);
    for (const PixelBox& part : parts) {
        const PixelBox box = part.common(place);
        for (int y = box.top; y < box.bottom && box.left < box.right; ++y)
            work(pixels_.row(y) + box.left, box.width());
    }
}

void Canvas::beginFade(float opacity) {
    if (purpose_ == Purpose::parts) {
        fading_.push_back(nextFade_++);
    } else {
        fading_.push_back(fades_.size());
        fades_.push_back({opacity, purpose_ == Purpose::whole ? clips_.back() : PixelBox()});
    }
    if (purpose_ == Purpose::lookOnly) return;
    eachRow(fades_[fading_.back()].place,
            [this](const std::uint32_t* row, int count) { behind_.insert(behind_.end(), row, row + count); });
}

void Canvas::endFade() {
    const Fade fade = fades_[fading_.back()];
    fading_.pop_back();
    if (purpose_ == Purpose::lookOnly) return;
    std::size_t pixels = 0;
    eachRow(fade.place, [&](auto*, int count) { pixels += static_cast<std::size_t>(count); });
    const std::uint32_t* before = behind_.data() + behind_.size() - pixels;
    const int share = static_cast<int>(std::lround(std::clamp(fade.opacity, 0.f, 1.f) * 256));
    eachRow(fade.place, [&](std::uint32_t* row, int count) {
        mixRows(row, before, row, share, count);
        before += count;
    });
    behind_.resize(behind_.size() - pixels);
}

void Canvas::pushClip(const Transform& world, Rect rect) {
    clips_.push_back(clips_.back().common(covered(toDevice(world), rect)));
}

void Canvas::popClip() {
    if (clips_.size() > 1) clips_.pop_back();
}

bool Canvas::shows(const Transform& world, Rect rect) const {
    return !clips_.back().common(covered(toDevice(world), rect)).empty();
}

// --- Images

namespace {

float pixelsPerPoint(const Transform& toDevice) {
    return std::max(std::hypot(toDevice.a, toDevice.b), std::hypot(toDevice.c, toDevice.d));
}

const Image& halved(const Image& image, float pixelsWanted) {
    const Image* shown = &image;
    while (pixelsWanted < shown->scale() * 0.51f && shown->width() + shown->height() > 2) {
        shown = &shown->half();
    }
    return *shown;
}

// Whether there is anything of it to draw. What has waited for being seen is read now.
bool isSeen(const Canvas& canvas, const Transform& world, const Image& image, Size size) {
    if (image.empty() && canvas.shows(world, {0, 0, size.width, size.height})) image.bring();
    return !image.empty();
}

}  // namespace

const Image& Canvas::copyFor(const Transform& world, const Image& image) {
    const float pixelsWanted = pixelsPerPoint(toDevice(world));
    if (!std::isfinite(pixelsWanted)) return image;
    const Image& shown = halved(image, pixelsWanted);
    // What stays smaller for a while is drawn from a copy of that size.
    if (pixelsWanted >= shown.scale() * 0.99f || pixelsWanted <= shown.scale() * 0.5f) return shown;
    if (const Image* fitted = shown.fitted(pixelsWanted, fitting_)) return *fitted;
    if (purpose_ == Purpose::parts) unfinished_.push_back(clips_.back());
    return shown;
}

void Canvas::draw(const Transform& world, const Image& copy, const Rect* part, const Paint& paint) {
    const Shade shade = shadeOf(paint);
    if (shade.factors >> 24 == 0) return;
    const Transform pointsToDevice = toDevice(mirrored(world, copy.size(), paint));
    const float scale = copy.scale();
    const Point corner = copy.corner();
    PixelBox box{0, 0, copy.width(), copy.height()};
    if (part) {
        const Transform toPixels{scale, 0, 0, -scale, -corner.x, copy.size().height * scale - corner.y};
        box = box.common(covered(toPixels, *part));
    }
    if (box.empty()) return;

    const Transform toPoints{
        1 / scale, 0, 0, -1 / scale, corner.x / scale, copy.size().height - corner.y / scale};
    Transform toDevice = pointsToDevice * toPoints;
    const auto width = static_cast<float>(copy.width());
    const auto height = static_cast<float>(copy.height());
    if (!upright(toDevice, width, height)) return turn(toDevice, copy, box, shade);

    // What is as large as it was made stays sharp only on whole pixels.
    const PixelBox place = covered(toDevice, rectOf(box));
    const bool keepsWidth = keepsSize(toDevice.a, width) && place.width() == box.width();
    const bool keepsHeight = keepsSize(toDevice.d, height) && place.height() == box.height();
    if (keepsWidth) toDevice.tx = static_cast<float>(snapped(toDevice.tx));
    if (keepsHeight) toDevice.ty = static_cast<float>(snapped(toDevice.ty));
    if (keepsWidth && keepsHeight) return Canvas::copy(toDevice, copy, box, shade);
    stretch(toDevice, copy, box, shade);
}

void Canvas::copy(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade) {
    const PixelBox& clip = clips_.back();
    const int x = snapped(toDevice.tx), y = snapped(toDevice.ty);
    const bool mirrored = toDevice.a < 0, upsideDown = toDevice.d < 0;
    const int leftOut = mirrored ? x - clip.right : clip.left - x;
    const int rightOut = mirrored ? x - clip.left : clip.right - x;
    const int firstRow = std::max(part.top, upsideDown ? y - clip.bottom : clip.top - y);
    const int endOfRows = std::min(part.bottom, upsideDown ? y - clip.top : clip.bottom - y);
    for (int fromY = firstRow; fromY < endOfRows; ++fromY) {
        std::uint32_t* const to = pixels_.row(upsideDown ? y - 1 - fromY : y + fromY) + x;
        const Image::Row row = image.row(fromY);
        for (const Image::Run& run : image.runs(fromY)) {
            const int begin = std::max({int{run.begin}, part.left, leftOut});
            const int end = std::min({int{run.end}, part.right, rightOut});
            if (begin >= end) continue;
            copyRun(to + (mirrored ? -end : begin), row.from(begin), end - begin, mirrored, run.solid, shade);
        }
    }
}

void Canvas::copyRun(std::uint32_t* to, const std::uint32_t* from, int count, bool mirrored, bool solid,
                     Shade shade) {
    const bool plain = shade.changesNothing();
    // What is solid hides all behind it, so it needs no mixing.
    std::uint32_t* const on = solid && plain ? to : row_.data();
    if (mirrored) {
        mirrorRow(on, from, count);
        from = on;
    } else if (on == to || !plain) {
        std::copy_n(from, count, on);
        from = on;
    }
    if (on == to) return;
    if (!plain) shadeRow(row_.data(), count, shade);
    blendRow(to, from, count);
}

// It ends at whole pixels, so that its neighbours join it.
void Canvas::stretch(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade) {
    const PixelBox box = clips_.back().common(covered(toDevice, rectOf(part)));
    if (box.empty()) return;
    const Columns columns(toDevice, part, box);
    mixed_.resize(columns.end - columns.begin + 1);
    std::vector<std::uint32_t> last;
    int lastLeft = 0, lastCount = 0;

    for (int y = box.top; y < box.bottom; ++y) {
        const float place = (static_cast<float>(y) + 0.5f - toDevice.ty) / toDevice.d - 0.5f;
        const float inside =
            std::clamp(place, static_cast<float>(part.top), static_cast<float>(part.bottom - 1));
        const int above = static_cast<int>(inside), below = std::min(above + 1, part.bottom - 1);
        const int down = static_cast<int>((inside - static_cast<float>(above)) * 256);
        const Image::Row upper = image.row(above), lower = image.row(below);
        const auto shown = bothRows(upper, lower);
        const auto [left, count] = columns.reached(shown);
        // With an empty pixel on either side, towards which it fades.
        const int begin = std::max(columns.begin, shown.first - 1);
        const int end = std::min(columns.end, shown.second + 1);
        if (count <= 0 || begin >= end) continue;

        mixRows(mixed_.data() + begin - columns.begin, stretchOf(upper, begin, end, above_),
                stretchOf(lower, begin, end, below_), down, end - begin);
        mixed_.back() = mixed_[mixed_.size() - 2];
        // The paper of a window is the same in row after row.
        if (left != lastLeft || count != lastCount || mixed_ != last) {
            stretchRow(row_.data(), count, mixed_.data(), columns.end - columns.begin - 1,
                       columns.start + columns.step * left, columns.step);
            if (!shade.changesNothing()) shadeRow(row_.data(), count, shade);
            lastLeft = left;
            lastCount = count;
            last = mixed_;
        }
        blendRow(pixels_.row(y) + box.left + left, row_.data(), count);
    }
}

// It fades at its edges.
void Canvas::turn(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade) {
    // Scaled to next to nothing, there is nothing to see.
    if (!(std::abs(toDevice.a * toDevice.d - toDevice.b * toDevice.c) > 1e-6f)) return;
    const Rect rect = rectOf(part);
    const PixelBox box = clips_.back().common(covered(toDevice, rect));
    const Transform back = toDevice.inverse();
    std::vector<Image::Row> rows(part.bottom);
    for (int y = part.top; y < part.bottom; ++y) {
        const Image::Row row = image.row(y);
        const int left = std::max(row.begin, part.left), right = std::min(row.end, part.right);
        if (left < right) rows[y] = {left, right, row.from(left)};
    }
    for (int y = box.top; y < box.bottom; ++y) {
        const Point start = back({0.5f, static_cast<float>(y) + 0.5f}) - Point{0.5f, 0.5f};
        Span span{static_cast<float>(box.left), static_cast<float>(box.right - 1)};
        span.keep(start.x - rect.x + 1, back.a);
        span.keep(rect.x + rect.width - start.x, -back.a);
        span.keep(start.y - rect.y + 1, back.b);
        span.keep(rect.y + rect.height - start.y, -back.b);
        const int x = span.first(), count = span.last() - x + 1;
        if (count <= 0) continue;
        const Point at = start + Point{back.a, back.b} * static_cast<float>(x);
        turnRow(row_.data(), count, rows, {fixed(at.x), fixed(at.y), fixed(back.a), fixed(back.b)});
        if (!shade.changesNothing()) shadeRow(row_.data(), count, shade);
        blendRow(pixels_.row(y) + x, row_.data(), count);
    }
}

PixelBox Canvas::placeOf(const Transform& world, const Image& image) const {
    const float scale = image.scale();
    const Size size{static_cast<float>(image.width()) / scale, static_cast<float>(image.height()) / scale};
    const Rect pixels{image.corner().x / scale, image.size().height - image.corner().y / scale - size.height,
                      size.width, size.height};
    return wider(covered(toDevice(world), pixels));
}

Paint Canvas::lit(Paint paint) const {
    paint.tint = inLight(lights_.back(), paint.tint);
    return paint;
}

void Canvas::image(const Transform& world, const Image& image, const Paint& own) {
    const Paint paint = lit(own);
    if (!visible(paint) || !isSeen(*this, world, image, image.size())) return;
    drawn(placeOf(mirrored(world, image.size(), paint), image), lookOf(world, image, paint),
          [&] { draw(world, copyFor(world, image), nullptr, paint); });
}

void Canvas::imagePart(const Transform& world, const Image& image, Rect part, const Paint& own) {
    const Paint paint = lit(own);
    if (!visible(paint) || !isSeen(*this, world, image, image.size())) return;
    drawn(placeOf(mirrored(world, image.size(), paint), image), lookOf(world, image, paint).add(part),
          [&] { draw(world, copyFor(world, image), &part, paint); });
}

namespace {

// Where an image is cut in one direction, always between two of its pixels, and where the cuts come to lie in
// the stretched one. The outer edges lie beyond the last pixels, so that none of those is lost.
struct Cuts {
    std::array<float, 4> from, to;

    Cuts(float length, float wanted, float first, float second) {
        const float before = first, after = length - second;
        const float squeeze = before + after > wanted ? wanted / (before + after) : 1;
        from = {-1, first, second, length + 1};
        to = {-squeeze, before * squeeze, wanted - after * squeeze, wanted + squeeze};
    }
    bool has(int i) const { return from[i + 1] > from[i] && to[i + 1] > to[i]; }
    float factor(int i) const { return (to[i + 1] - to[i]) / (from[i + 1] - from[i]); }
};

}  // namespace

void Canvas::nineSlice(const Transform& world, const Image& image, Size size, Borders borders,
                       const Paint& own) {
    const Paint paint = lit(own);
    if (!(size.width > 0 && size.height > 0) || !visible(paint) || !isSeen(*this, world, image, size)) return;
    const Look look = lookOf(world, image, paint)
                          .add(size.width, size.height)
                          .add(borders.left, borders.top)
                          .add(borders.right, borders.bottom);
    drawn(wider(covered(toDevice(world), {-1, -1, size.width + 2, size.height + 2})), look,
          [&] { drawStretched(world, image, size, borders, paint); });
}

void Canvas::drawStretched(const Transform& world, const Image& image, Size size, Borders borders,
                           const Paint& paint) {
    // Nine turned parts would show the seams between them: they are put together first.
    if (!upright(toDevice(world), size.width, size.height)) {
        const float scale = image.scale();
        // Sizes come from files too.
        constexpr float largest = 8192;
        if (!(std::max(size.width, size.height) * scale <= largest)) return;
        Canvas flat;
        flat.begin(static_cast<int>(std::ceil(size.width * scale)),
                   static_cast<int>(std::ceil(size.height * scale)), scale, {0, 0, 0, 0});
        flat.nineSlice({}, image, size, borders);
        const Image whole(std::move(flat.pixels_), scale);
        return draw(world, halved(whole, pixelsPerPoint(toDevice(world))), nullptr, paint);
    }
    // All nine come from the same copy, cut between two of its pixels: neighbours fit together.
    const Image& copy = copyFor(world, image);
    const Transform whole = mirrored(world, size, paint);
    Paint plain = paint;
    plain.flippedX = plain.flippedY = false;
    const Size own = copy.size();
    const auto pixelEdge = [&](float place) { return std::round(place * copy.scale()) / copy.scale(); };
    const Cuts x(own.width, size.width, pixelEdge(borders.left), pixelEdge(own.width - borders.right));
    const Cuts y(own.height, size.height, own.height - pixelEdge(own.height - borders.bottom),
                 own.height - pixelEdge(borders.top));
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            if (!x.has(column) || !y.has(row)) continue;
            const float wider = x.factor(column), higher = y.factor(row);
            const Transform place{
                wider, 0, 0, higher, x.to[column] - x.from[column] * wider, y.to[row] - y.from[row] * higher};
            const Rect part{x.from[column], y.from[row], x.from[column + 1] - x.from[column],
                            y.from[row + 1] - y.from[row]};
            draw(whole * place, copy, &part, plain);
        }
    }
}

void Canvas::bar(const Transform& world, const Image& image, float percent, Fill fill, const Paint& paint) {
    if (!(percent > 0)) return;
    if (percent >= 100) return Canvas::image(world, image, paint);
    const Size size = image.size();
    const float full = percent / 100;
    // One point more on every side, for pixels that reach beyond the edge.
    Rect part{-1, -1, size.width + 2, size.height + 2};
    switch (fill) {
        case Fill::leftToRight:
            part.width = size.width * full + 1;
            break;
        case Fill::rightToLeft:
            part.x = size.width * (1 - full);
            break;
        case Fill::bottomToTop:
            part.height = size.height * full + 1;
            break;
        case Fill::topToBottom:
            part.y = size.height * (1 - full);
            break;
    }
    imagePart(world, image, part, paint);
}

void Canvas::radial(const Transform& world, const Image& image, float percent, const Paint& own) {
    if (percent >= 100) return Canvas::image(world, image, own);
    const Paint paint = lit(own);
    if (!(percent > 0) || !visible(paint) || !isSeen(*this, world, image, image.size())) return;
    drawn(placeOf(mirrored(world, image.size(), paint), image), lookOf(world, image, paint).add(percent, 0),
          [&] { drawSector(world, image, percent, paint); });
}

void Canvas::drawSector(const Transform& world, const Image& image, float percent, const Paint& paint) {
    const float angle = percent / 100 * 2 * std::numbers::pi_v<float>;
    const Point hand{std::sin(angle), std::cos(angle)};
    const Point middle =
        Point{image.size().width, image.size().height} * (image.scale() / 2) - image.corner();

    Pixels sector = image.pixels();
    for (int y = 0; y < sector.height; ++y) {
        const float up = middle.y - static_cast<float>(y) - 0.5f;
        for (int x = 0; x < sector.width; ++x) {
            const float right = static_cast<float>(x) + 0.5f - middle.x;
            const float beforeHand = hand.x * up - hand.y * right;
            const float inside = percent <= 50 ? std::min(right, beforeHand) : std::max(right, beforeHand);
            std::uint32_t& pixel = sector.row(y)[x];
            blendPart(pixel, std::exchange(pixel, 0), inside + 0.5f);
        }
    }
    const Image shown(std::move(sector), image.scale(), image.size(), image.corner());
    draw(world, halved(shown, pixelsPerPoint(toDevice(world))), nullptr, paint);
}

// --- Plain shapes

void Canvas::rectangle(const Transform& world, Rect rect, Color color) {
    if (!upright(toDevice(world), rect.width, rect.height)) {
        const float right = rect.x + rect.width, top = rect.y + rect.height;
        return quad(world, {{{rect.x, rect.y}, {right, rect.y}, {right, top}, {rect.x, top}}}, color);
    }
    const PixelBox place = covered(toDevice(world), rect);
    drawn(place, Look(packed(color)).add(place), [&] {
        const PixelBox box = clips_.back().common(place);
        if (box.empty()) return;
        const std::uint32_t pixel = premultiplied(color);
        for (int y = box.top; y < box.bottom; ++y) blendColor(pixels_.row(y) + box.left, pixel, box.width());
    });
}

namespace {

// How far the middle of a pixel lies inside an edge: start + x * perX + y * perY.
struct Edge {
    float start = 1e6f, perX = 0, perY = 0;

    float inside(int x, int y) const {
        return start + static_cast<float>(x) * perX + static_cast<float>(y) * perY;
    }
};

float cross(Point a, Point b) {
    return a.x * b.y - a.y * b.x;
}

// What lies within four corners, in pixels.
class Quad {
 public:
    // Corners that coincide leave an edge that everything lies inside of.
    explicit Quad(const std::array<Point, 4>& corners) {
        const float area = cross(corners[2] - corners[0], corners[3] - corners[1]);
        for (int i = 0; i < 4; ++i) {
            const Point from = corners[i], along = corners[(i + 1) % 4] - from;
            const float length = std::copysign(std::hypot(along.x, along.y), area);
            if (length == 0) continue;
            edges_[i] = {cross(along, Point{0.5f, 0.5f} - from) / length, -along.y / length,
                         along.x / length};
        }
    }

    // The pixels of a row that it touches, and those that it fills.
    Span touched(int y, const PixelBox& clip) const { return within(y, clip, 0.5f); }
    Span full(int y, const PixelBox& clip) const { return within(y, clip, -0.5f); }
    // How much of a pixel it covers.
    float part(int x, int y) const {
        float part = 1;
        for (const Edge& edge : edges_) part *= std::clamp(edge.inside(x, y) + 0.5f, 0.f, 1.f);
        return part;
    }

 private:
    Span within(int y, const PixelBox& clip, float margin) const {
        Span span{static_cast<float>(clip.left), static_cast<float>(clip.right - 1)};
        for (const Edge& edge : edges_) span.keep(edge.inside(0, y) + margin, edge.perX);
        return span;
    }

    std::array<Edge, 4> edges_;
};

}  // namespace

void Canvas::quad(const Transform& world, const std::array<Point, 4>& corners, Color color) {
    std::array<Point, 4> at;
    std::transform(corners.begin(), corners.end(), at.begin(), toDevice(world));
    if (cross(at[2] - at[0], at[3] - at[1]) == 0) return;
    const auto [left, right] = std::minmax({at[0].x, at[1].x, at[2].x, at[3].x});
    const auto [highest, lowest] = std::minmax({at[0].y, at[1].y, at[2].y, at[3].y});
    Look look(packed(color));
    for (const Point corner : at) look.add(corner.x, corner.y);
    drawn(wider({snapped(left), snapped(highest), snapped(right), snapped(lowest)}), look,
          [&] { fillQuad(at, color); });
}

void Canvas::fillQuad(const std::array<Point, 4>& at, Color color) {
    const Quad quad(at);
    const auto [highest, lowest] = std::minmax({at[0].y, at[1].y, at[2].y, at[3].y});
    const PixelBox& clip = clips_.back();
    const int top = std::max(clip.top, snapped(highest - 1)),
              bottom = std::min(clip.bottom, snapped(lowest + 1));
    const std::uint32_t pixel = premultiplied(color);
    for (int y = top; y < bottom; ++y) {
        const Span touched = quad.touched(y, clip), full = quad.full(y, clip);
        for (int x = touched.first(); x <= touched.last(); ++x) {
            if (x == full.first() && full.last() >= x) {
                blendColor(pixels_.row(y) + x, pixel, full.last() - x + 1);
                x = full.last();
                continue;
            }
            blendPart(pixels_.row(y)[x], pixel, quad.part(x, y));
        }
    }
}

void Canvas::tint(const Transform& world, Rect rect, std::span<const std::array<Point, 4>> spared,
                  Color color) {
    const PixelBox place = covered(toDevice(world), rect);
    Look look(packed(color));
    std::vector<Quad> quads;
    for (std::array<Point, 4> corners : spared) {
        std::ranges::transform(corners, corners.begin(), toDevice(world));
        for (const Point corner : corners) look.add(corner.x, corner.y);
        quads.emplace_back(corners);
    }
    // Of a pixel on an edge, only a part is tinted.
    const auto tinted = [&](int x, int y) {
        float part = 1;
        for (const Quad& quad : quads) part += quad.part(x, y) * (1 - 2 * part);
        const auto factor = [&](int full) {
            return static_cast<std::uint8_t>(255.5f - static_cast<float>(255 - full) * part);
        };
        return Shade{packed({factor(color.r), factor(color.g), factor(color.b), 255})};
    };
    drawn(place, look, [&] {
        const PixelBox box = clips_.back().common(place);
        std::vector<std::pair<int, int>> edges;
        for (int y = box.top; y < box.bottom && !box.empty(); ++y) {
            edges.clear();
            for (const Quad& quad : quads) {
                const Span touched = quad.touched(y, box), full = quad.full(y, box);
                const int end = touched.last() + 1;
                if (touched.first() >= end) continue;
                const bool has_middle = full.first() <= full.last();
                edges.emplace_back(touched.first(), has_middle ? full.first() : end);
                edges.emplace_back(has_middle ? full.last() + 1 : end, end);
            }
            std::ranges::sort(edges);
            std::uint32_t* const row = pixels_.row(y);
            int x = box.left;
            bool outside = true;
            for (const auto& [begin, end] : edges) {
                if (outside && begin > x) shadeRow(row + x, begin - x, tinted(x, y));
                for (x = std::max(x, begin); x < end; ++x) shadeRow(row + x, 1, tinted(x, y));
                outside = !outside;
            }
            if (outside) shadeRow(row + x, box.right - x, tinted(x, y));
        }
    });
}

void Canvas::line(const Transform& world, Point from, Point to, float width, Color color) {
    const Point along = to - from;
    const float length = std::hypot(along.x, along.y);
    const float pixel = 1 / (scale_ * std::max(std::hypot(world.a, world.b), 1e-6f));
    const float half = std::max(width, pixel) / 2;
    if (length == 0) return;
    if (along.x == 0)
        return rectangle(world, {from.x - half, std::min(from.y, to.y), half * 2, length}, color);
    if (along.y == 0)
        return rectangle(world, {std::min(from.x, to.x), from.y - half, length, half * 2}, color);
    const Point side = Point{-along.y, along.x} * (half / length);
    quad(world, {from + side, to + side, to - side, from - side}, color);
}

void Canvas::roundedRectangle(const Transform& world, Rect rect, float radius, Color color) {
    drawn(wider(covered(toDevice(world), rect)), Look(packed(color)).add(world).add(rect).add(radius, 0),
          [&] { fillRounded(world, rect, radius, color); });
}

void Canvas::fillRounded(const Transform& world, Rect rect, float radius, Color color) {
    radius = std::min({radius, rect.width / 2, rect.height / 2});
    Transform shape = toDevice(world);
    const bool isUpright = upright(shape, rect.width, rect.height);
    if (isUpright) {
        radius *= std::hypot(shape.a, shape.b);
        rect = rectOf(covered(shape, rect));
        shape = {};
    }
    const Transform back = shape.inverse();
    const float pixelsToUnit = std::hypot(shape.a, shape.b);
    const Point middle{rect.x + rect.width / 2, rect.y + rect.height / 2};
    const Size straight{rect.width / 2 - radius, rect.height / 2 - radius};
    const std::uint32_t pixel = premultiplied(color);
    const PixelBox box = clips_.back().common(covered(shape, rect));
    for (int y = box.top; y < box.bottom && !box.empty(); ++y) {
        const Point start =
            back({static_cast<float>(box.left) + 0.5f, static_cast<float>(y) + 0.5f}) - middle;
        if (isUpright && std::abs(start.y) <= straight.height) {
            blendColor(pixels_.row(y) + box.left, pixel, box.width());
            continue;
        }
        for (int x = box.left; x < box.right; ++x) {
            const Point at = start + Point{back.a, back.b} * static_cast<float>(x - box.left);
            const float beyondX = std::abs(at.x) - straight.width, beyondY = std::abs(at.y) - straight.height;
            const float outside =
                beyondX > 0 && beyondY > 0 ? std::hypot(beyondX, beyondY) : std::max(beyondX, beyondY);
            blendPart(pixels_.row(y)[x], pixel, (radius - outside) * pixelsToUnit + 0.5f);
        }
    }
}

// --- The finished picture

Color Canvas::at(int x, int y) const {
    return unmultiplied(pixels_.row(y)[x]);
}

bool Canvas::savePng(const std::string& path) const {
    return engine::savePng(pixels_, path);
}

}  // namespace engine
