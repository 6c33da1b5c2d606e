/*
 * Draws images whole, in part, stretched with borders or as a sector. A call joins the paint with
 * the light, leaves if nothing would be seen, and hands on the box it may touch, a look that tells
 * this drawing from another, and the work itself. The work picks a copy of suitable size and ends
 * in draw, which chooses by the transform: plain copying, upright stretching or turning. Rows that
 * need mixing are put together in buffers shared by the whole canvas, so one row has to be blended
 * before the next is built.
 */
#include "engine/canvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/canvas_places.h"

namespace engine {

namespace {

// Places along a row of pixels, in 65536ths.
std::int64_t fixed(float place) {
    // One pixel is 65536, so 1.5 becomes 98304. The cast cuts towards zero.
    return static_cast<std::int64_t>(place * 65536);
}

bool keepsSize(float factor, float length) {
    // The far edge may stray by less than a quarter of a pixel: a factor of 1.002 passes over 100
    // pixels, where it makes 0.2, but not over 200, where it makes 0.4. The sign is left out, so
    // mirrored images pass too.
    return std::abs(std::abs(factor) - 1) * length < 0.25f;
}

Transform mirrored(const Transform& world, Size size, const Paint& paint) {
    // A flip happens within the image's own box, before world is applied: in an image 40 points
    // wide, x = 10 goes to 30.
    return world * Transform{paint.flippedX ? -1.f : 1.f,
                             0,
                             0,
                             paint.flippedY ? -1.f : 1.f,
                             paint.flippedX ? size.width : 0.f,
                             paint.flippedY ? size.height : 0.f};
}

// What either of two rows shows.
std::pair<int, int> bothRows(const Image::Row& one, const Image::Row& other) {
    // An end of 0 marks an empty row, whose begin must not widen the range.
    if (one.end == 0) return {other.begin, other.end};
    if (other.end == 0) return {one.begin, one.end};
    return {std::min(one.begin, other.begin), std::max(one.end, other.end)};
}

// Some pixels of a row. Where it leaves empty ones out, they are put together in `room`.
const std::uint32_t* stretchOf(const Image::Row& row, int begin, int end, std::vector<std::uint32_t>& room) {
    // The result points into the image or into `room`, so it holds until that room is filled
    // again. Two rows needed at the same time need a room each.
    if (row.begin <= begin && end <= row.end) return row.from(begin);
    room.resize(end - begin);
    // Clamped, so that a row lying wholly outside copies nothing: for 10 to 20 and a row from 2 to
    // 5, both become 10 and zeros fill the rest. A row from 12 to 30 gives two zeros and eight
    // pixels.
    const int first = std::clamp(row.begin, begin, end), last = std::clamp(row.end, first, end);
    std::fill(room.data(), room.data() + first - begin, 0);
    if (first < last) std::copy_n(row.from(first), last - first, room.data() + first - begin);
    std::fill(room.data() + last - begin, room.data() + end - begin, 0);
    return room.data();
}

Shade shadeOf(const Paint& paint) {
    // The opacity and the tint's alpha become one alpha: 0.5 with an alpha of 128 gives 0.251,
    // which is stored as 64.
    const float opacity = std::clamp(paint.opacity, 0.f, 1.f) * static_cast<float>(paint.tint.a) / 255;
    const auto alpha = static_cast<std::uint8_t>(opacity * 255 + 0.5f);
    return {premultiplied(Color{paint.tint.r, paint.tint.g, paint.tint.b, alpha}), paint.gray};
}

bool visible(const Paint& paint) {
    // The top byte is the alpha. With an opaque tint, an opacity below 1/510 rounds to 0 and
    // counts as unseen.
    return shadeOf(paint).factors >> 24 != 0;
}

Look lookOf(const Transform& world, const Image& image, const Paint& paint) {
    // The three switches lie above the 32 bits of the factors, so that a flip or a change to gray
    // alters the look as a new colour does.
    const std::uint64_t filter = paint.gray << 2 | paint.flippedX << 1 | int{paint.flippedY};
    return Look(image.id()).add(world).add(filter << 32 | shadeOf(paint).factors);
}

// Which columns of a stretched image are read for those of the canvas, counted from the left of a box there.
struct Columns {
    int begin, end, width;
    std::int64_t start, step;

    // Goes from pixel centre to pixel centre, hence the halves. At double width with tx = 0,
    // canvas pixel 0 reads at -0.25 and pixel 1 at 0.25, and the step is half a column.
    Columns(const Transform& toDevice, const PixelBox& part, const PixelBox& box)
        : width(box.width()), step(fixed(1 / toDevice.a)) {
        const auto place = [&](int x) {
            return (static_cast<float>(x) + 0.5f - toDevice.tx) / toDevice.a - 0.5f;
        };
        const auto column = [&](float at) {
            return static_cast<int>(
                std::clamp(at, static_cast<float>(part.left), static_cast<float>(part.right - 1)));
        };
        // In a mirrored image the left side of the box reads the higher columns, so the two ends
        // are sorted.
        const auto [first, last] = std::minmax({place(box.left), place(box.right - 1)});
        // Takes in the right neighbour of the last place as well, for mixing; `column` keeps both
        // ends within the part.
        begin = column(first), end = column(last + 1) + 1;
        // Counted from `begin`, and negative where the box starts before the first pixel's centre:
        // -0.25 is stored as -16384.
        start = fixed(place(box.left) - static_cast<float>(begin));
    }

    // Where those in a range are seen, and how many columns wide: most pictures are empty to the left and
    // right.
    std::pair<int, int> reached(std::pair<int, int> range) const {
        // Runs the mapping backwards, from the empty column before the range to the one after it,
        // since pixels between those still fade. At double width with begin 0 and start -16384,
        // columns 2 and 3 give 2.5 and 8.5: six pixels are seen, from 3 to 8.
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

float pixelsPerPoint(const Transform& toDevice) {
    // The direction that is enlarged more decides, so that the copy isn't too coarse for it.
    return std::max(std::hypot(toDevice.a, toDevice.b), std::hypot(toDevice.c, toDevice.d));
}

const Image& halved(const Image& image, float pixelsWanted) {
    const Image* shown = &image;
    // With a scale of 2 and 1 wanted, 1 is below 1.02 and the half is taken; the margin above 0.5
    // forgives rounding. The test of the size stops at a single pixel, even when 0 is wanted.
    while (pixelsWanted < shown->scale() * 0.51f && shown->width() + shown->height() > 2) {
        shown = &shown->half();
    }
    return *shown;
}

// Whether there is anything of it to draw. What has waited for being seen is read now.
bool isSeen(const Canvas& canvas, const Transform& world, const Image& image, Size size) {
    if (image.empty() && canvas.shows(world, {0, 0, size.width, size.height})) image.bring();
    // Asked again after bring: if the image is still empty, the callers draw nothing.
    return !image.empty();
}

}  // namespace

const Image& Canvas::copyFor(const Transform& world, const Image& image) {
    const float pixelsWanted = pixelsPerPoint(toDevice(world));
    // NaN would pass both comparisons below and be asked for as a size.
    if (!std::isfinite(pixelsWanted)) return image;
    const Image& shown = halved(image, pixelsWanted);
    // What stays smaller for a while is drawn from a copy of that size.
    if (pixelsWanted >= shown.scale() * 0.99f || pixelsWanted <= shown.scale() * 0.5f) return shown;
    // `fitting_` limits how much is brought to size in one frame. When no fitted copy is to be
    // had, the halved one is stretched instead, and the second run of update notes the place to be
    // drawn again.
    if (const Image* fitted = shown.fitted(pixelsWanted, fitting_)) return *fitted;
    if (purpose_ == Purpose::parts) unfinished_.push_back(clips_.back());
    return shown;
}

void Canvas::draw(const Transform& world, const Image& copy, const Rect* part, const Paint& paint) {
    const Shade shade = shadeOf(paint);
    if (shade.factors >> 24 == 0) return;
    // The flips are laid within the size of the whole image, not of the pixels that the copy
    // holds, so that empty margins change sides with it.
    const Transform pointsToDevice = toDevice(mirrored(world, copy.size(), paint));
    const float scale = copy.scale();
    const Point corner = copy.corner();
    PixelBox box{0, 0, copy.width(), copy.height()};
    if (part) {
        // Points count upwards from the lower left, pixels downwards from the upper left, and
        // `corner` is where the copy's first pixel lies in the whole image. At scale 2, 50 points
        // high and with a corner of (4, 6), the point (10, 40) is pixel (16, 14).
        const Transform toPixels{scale, 0, 0, -scale, -corner.x, copy.size().height * scale - corner.y};
        box = box.common(covered(toPixels, *part));
    }
    if (box.empty()) return;

    // The way back: pixel (16, 14) of that example gives the point (10, 40) again.
    const Transform toPoints{
        1 / scale, 0, 0, -1 / scale, corner.x / scale, copy.size().height - corner.y / scale};
    Transform toDevice = pointsToDevice * toPoints;
    const auto width = static_cast<float>(copy.width());
    const auto height = static_cast<float>(copy.height());
    if (!upright(toDevice, width, height)) return turn(toDevice, copy, box, shade);

    // What is as large as it was made stays sharp only on whole pixels.
    const PixelBox place = covered(toDevice, rectOf(box));
    // Besides the size, the number of covered pixels has to agree. A direction can keep its size
    // while the other is stretched; its offset is still put on a whole pixel, so that it stays
    // sharp.
    const bool keepsWidth = keepsSize(toDevice.a, width) && place.width() == box.width();
    const bool keepsHeight = keepsSize(toDevice.d, height) && place.height() == box.height();
    if (keepsWidth) toDevice.tx = static_cast<float>(snapped(toDevice.tx));
    if (keepsHeight) toDevice.ty = static_cast<float>(snapped(toDevice.ty));
    // The class is named because the parameter `copy` hides the method.
    if (keepsWidth && keepsHeight) return Canvas::copy(toDevice, copy, box, shade);
    stretch(toDevice, copy, box, shade);
}

void Canvas::copy(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade) {
    const PixelBox& clip = clips_.back();
    const int x = snapped(toDevice.tx), y = snapped(toDevice.ty);
    const bool mirrored = toDevice.a < 0, upsideDown = toDevice.d < 0;
    // Puts the clip into columns of the image. Column c lands on x + c, or mirrored on x - 1 - c,
    // where the clip's right side cuts off the low columns. Mirrored with x = 100 and a clip from
    // 90 to 98, columns 2 to 9 are left, landing on 97 down to 90.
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
            // Mirrored, the last column of the run lands leftmost, on x - end, so writing starts
            // there.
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
        // The run fits into row_: copy has cut it to the clip, which is no wider than the canvas
        // that row_ was sized for.
        mirrorRow(on, from, count);
        from = on;
    } else if (on == to || !plain) {
        // Shading writes into the row, so it needs a copy of the image's pixels. A plain run that
        // isn't solid skips this and is blended straight from the image.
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
    // One place more than there are columns: it repeats the last one, as a right neighbour at the
    // edge.
    mixed_.resize(columns.end - columns.begin + 1);
    std::vector<std::uint32_t> last;
    int lastLeft = 0, lastCount = 0;

    for (int y = box.top; y < box.bottom; ++y) {
        const float place = (static_cast<float>(y) + 0.5f - toDevice.ty) / toDevice.d - 0.5f;
        // Kept within the part, so that rows beyond a cut don't mix into this one; past the edge
        // the outermost row is repeated.
        const float inside =
            std::clamp(place, static_cast<float>(part.top), static_cast<float>(part.bottom - 1));
        const int above = static_cast<int>(inside), below = std::min(above + 1, part.bottom - 1);
        // The lower row's share in 256ths: at 4.25, rows 4 and 5 are mixed with 64 for row 5.
        const int down = static_cast<int>((inside - static_cast<float>(above)) * 256);
        const Image::Row upper = image.row(above), lower = image.row(below);
        const auto shown = bothRows(upper, lower);
        const auto [left, count] = columns.reached(shown);
        // With an empty pixel on either side, towards which it fades.
        const int begin = std::max(columns.begin, shown.first - 1);
        const int end = std::min(columns.end, shown.second + 1);
        if (count <= 0 || begin >= end) continue;

        // Fills just the range that shows something. What lies outside it in mixed_ may stem from
        // another row, but `reached` leaves out the canvas pixels that would read it.
        mixRows(mixed_.data() + begin - columns.begin, stretchOf(upper, begin, end, above_),
                stretchOf(lower, begin, end, below_), down, end - begin);
        mixed_.back() = mixed_[mixed_.size() - 2];
        // The paper of a window is the same in row after row.
        if (left != lastLeft || count != lastCount || mixed_ != last) {
            // Starts `left` steps further on, because the empty pixels before it are skipped.
            stretchRow(row_.data(), count, mixed_.data(), columns.end - columns.begin - 1,
                       columns.start + columns.step * left, columns.step);
            if (!shade.changesNothing()) shadeRow(row_.data(), count, shade);
            lastLeft = left;
            lastCount = count;
            // While the mixed row and its place stay the same, row_ still holds the finished,
            // shaded pixels and needs no more than blending. Nothing else in this loop may write
            // to it.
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
    // The test above leaves a determinant that can be divided by; being negated, it turns NaN away
    // too.
    const Transform back = toDevice.inverse();
    // Indexed by the image's own row numbers. Rows above the part keep their default and the
    // others are cut to its columns, so that mixing at the edge doesn't take in pixels from beyond
    // a cut.
    std::vector<Image::Row> rows(part.bottom);
    for (int y = part.top; y < part.bottom; ++y) {
        const Image::Row row = image.row(y);
        const int left = std::max(row.begin, part.left), right = std::min(row.end, part.right);
        if (left < right) rows[y] = {left, right, row.from(left)};
    }
    for (int y = box.top; y < box.bottom; ++y) {
        // The place in the image that belongs to canvas column 0 of this row; a step to the right
        // adds (back.a, back.b).
        const Point start = back({0.5f, static_cast<float>(y) + 0.5f}) - Point{0.5f, 0.5f};
        Span span{static_cast<float>(box.left), static_cast<float>(box.right - 1)};
        // Four edges narrow the columns to those whose place lies between one pixel before the
        // part and its far side, where mixing can still find some of it. With rect.x = 0, start.x
        // = -3 and back.a = 0.5, this one is -2 + 0.5x, which is positive beyond x = 4.
        span.keep(start.x - rect.x + 1, back.a);
        span.keep(rect.x + rect.width - start.x, -back.a);
        span.keep(start.y - rect.y + 1, back.b);
        span.keep(rect.y + rect.height - start.y, -back.b);
        const int x = span.first(), count = span.last() - x + 1;
        if (count <= 0) continue;
        const Point at = start + Point{back.a, back.b} * static_cast<float>(x);
        // The fixed steps start afresh from the exact place in each row, so their rounding adds up
        // along one row but not from row to row.
        turnRow(row_.data(), count, rows, {fixed(at.x), fixed(at.y), fixed(back.a), fixed(back.b)});
        if (!shade.changesNothing()) shadeRow(row_.data(), count, shade);
        blendRow(pixels_.row(y) + x, row_.data(), count);
    }
}

PixelBox Canvas::placeOf(const Transform& world, const Image& image) const {
    const float scale = image.scale();
    const Size size{static_cast<float>(image.width()) / scale, static_cast<float>(image.height()) / scale};
    // The lower edge of the pixels, in points: with a height of 50, scale 2, corner.y = 6 and 80
    // rows, it is 50 - 3 - 40 = 7.
    const Rect pixels{image.corner().x / scale, image.size().height - image.corner().y / scale - size.height,
                      size.width, size.height};
    return wider(covered(toDevice(world), pixels));
}

Paint Canvas::lit(Paint paint) const {
    // The light goes into the tint before the look is made, so that another light counts as
    // another drawing. It must be laid on once: what is lit here goes to draw, not back to a
    // public call.
    paint.tint = inLight(lights_.back(), paint.tint);
    return paint;
}

void Canvas::image(const Transform& world, const Image& image, const Paint& own) {
    const Paint paint = lit(own);
    if (!visible(paint) || !isSeen(*this, world, image, image.size())) return;
    // The box needs the mirrored transform, as empty margins can differ from side to side. The
    // work gets the plain one, because draw does the mirroring itself.
    drawn(placeOf(mirrored(world, image.size(), paint), image), lookOf(world, image, paint),
          [&] { draw(world, copyFor(world, image), nullptr, paint); });
}

void Canvas::imagePart(const Transform& world, const Image& image, Rect part, const Paint& own) {
    const Paint paint = lit(own);
    if (!visible(paint) || !isSeen(*this, world, image, image.size())) return;
    // The box stays that of the whole image; the part goes into the look, so that a bar that moves
    // is noticed although image and transform are the same.
    drawn(placeOf(mirrored(world, image.size(), paint), image), lookOf(world, image, paint).add(part),
          [&] { draw(world, copyFor(world, image), &part, paint); });
}

namespace {

// Where an image is cut in one direction, always between two of its pixels, and where the cuts come to lie in
// the stretched one. The outer edges lie beyond the last pixels, so that none of those is lost.
struct Cuts {
    std::array<float, 4> from, to;

    // `first` and `second` are both measured from the start. Borders too long for the wanted
    // length shrink by one factor: two of 30 in a length of 40 shrink to two thirds, both cuts
    // come to 20, and nothing is left for the middle.
    Cuts(float length, float wanted, float first, float second) {
        const float before = first, after = length - second;
        const float squeeze = before + after > wanted ? wanted / (before + after) : 1;
        from = {-1, first, second, length + 1};
        // The extra point outside shrinks with its border, so an outer part has the squeeze as its
        // factor, which is 1 when there is room enough.
        to = {-squeeze, before * squeeze, wanted - after * squeeze, wanted + squeeze};
    }
    // Parts without extent are left out, which also keeps `factor` from dividing by 0.
    bool has(int i) const { return from[i + 1] > from[i] && to[i + 1] > to[i]; }
    float factor(int i) const { return (to[i + 1] - to[i]) / (from[i + 1] - from[i]); }
};

}  // namespace

void Canvas::nineSlice(const Transform& world, const Image& image, Size size, Borders borders,
                       const Paint& own) {
    const Paint paint = lit(own);
    // Negated, so that a size of NaN leaves here as well.
    if (!(size.width > 0 && size.height > 0) || !visible(paint) || !isSeen(*this, world, image, size)) return;
    const Look look = lookOf(world, image, paint)
                          .add(size.width, size.height)
                          .add(borders.left, borders.top)
                          .add(borders.right, borders.bottom);
    // The box is one point larger on every side, as far as the outer edges of Cuts reach.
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
        // Upright on its own canvas, this call takes the way through the nine parts below and
        // doesn't come back here. It gets no paint: tint, opacity and flips are laid on once, when
        // the whole is drawn.
        flat.nineSlice({}, image, size, borders);
        const Image whole(std::move(flat.pixels_), scale);
        return draw(world, halved(whole, pixelsPerPoint(toDevice(world))), nullptr, paint);
    }
    // All nine come from the same copy, cut between two of its pixels: neighbours fit together.
    const Image& copy = copyFor(world, image);
    const Transform whole = mirrored(world, size, paint);
    Paint plain = paint;
    // The flips are already in `whole`, across the stretched size. If they stayed in the paint,
    // draw would flip the parts once more.
    plain.flippedX = plain.flippedY = false;
    const Size own = copy.size();
    // Moves a cut to the nearest edge between pixels: at scale 2, 10.3 becomes 10.5.
    const auto pixelEdge = [&](float place) { return std::round(place * copy.scale()) / copy.scale(); };
    const Cuts x(own.width, size.width, pixelEdge(borders.left), pixelEdge(own.width - borders.right));
    // Cuts count from the bottom here, but pixel rows start at the top. So the distance from the
    // top is rounded and then turned round, which hits a pixel edge even if the height isn't a
    // whole number of pixels.
    const Cuts y(own.height, size.height, own.height - pixelEdge(own.height - borders.bottom),
                 own.height - pixelEdge(borders.top));
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            if (!x.has(column) || !y.has(row)) continue;
            const float wider = x.factor(column), higher = y.factor(row);
            // Takes `from` to `to`: a middle from 10 to 30 that is to reach from 10 to 90 gets the
            // factor 4 and the offset -30, so 10 stays and 30 goes to 90.
            const Transform place{
                wider, 0, 0, higher, x.to[column] - x.from[column] * wider, y.to[row] - y.from[row] * higher};
            const Rect part{x.from[column], y.from[row], x.from[column + 1] - x.from[column],
                            y.from[row + 1] - y.from[row]};
            draw(whole * place, copy, &part, plain);
        }
    }
}

void Canvas::bar(const Transform& world, const Image& image, float percent, Fill fill, const Paint& paint) {
    // NaN draws nothing either.
    if (!(percent > 0)) return;
    if (percent >= 100) return Canvas::image(world, image, paint);
    const Size size = image.size();
    const float full = percent / 100;
    // One point more on every side, for pixels that reach beyond the edge.
    Rect part{-1, -1, size.width + 2, size.height + 2};
    switch (fill) {
        case Fill::leftToRight:
            // The part starts at -1, so the 1 is added to end at the right place: 25 percent of
            // 200 is 51 wide and ends at 50.
            part.width = size.width * full + 1;
            break;
        case Fill::rightToLeft:
            // The width stays as it is and reaches past the right edge; draw cuts off what is too
            // much.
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
    // Passes on the paint as it came, since image lays the light on itself.
    if (percent >= 100) return Canvas::image(world, image, own);
    const Paint paint = lit(own);
    if (!(percent > 0) || !visible(paint) || !isSeen(*this, world, image, image.size())) return;
    drawn(placeOf(mirrored(world, image.size(), paint), image), lookOf(world, image, paint).add(percent, 0),
          [&] { drawSector(world, image, percent, paint); });
}

void Canvas::drawSector(const Transform& world, const Image& image, float percent, const Paint& paint) {
    const float angle = percent / 100 * 2 * std::numbers::pi_v<float>;
    // A direction of length 1, clockwise from the top: 25 percent gives (1, 0), straight to the
    // right.
    const Point hand{std::sin(angle), std::cos(angle)};
    // The middle of the whole image, in pixels from the upper left one that is stored.
    const Point middle =
        Point{image.size().width, image.size().height} * (image.scale() / 2) - image.corner();

    // Works on a copy, because the pixels outside the sector are wiped out.
    Pixels sector = image.pixels();
    for (int y = 0; y < sector.height; ++y) {
        const float up = middle.y - static_cast<float>(y) - 0.5f;
        for (int x = 0; x < sector.width; ++x) {
            const float right = static_cast<float>(x) + 0.5f - middle.x;
            // How far the pixel lies before the hand, in pixels. Up to half a turn it must also
            // lie in the right half, so the smaller distance counts. Beyond that either is enough:
            // at 75 percent the hand points left, and the right half together with the lower half
            // makes three quarters.
            const float beforeHand = hand.x * up - hand.y * right;
            const float inside = percent <= 50 ? std::min(right, beforeHand) : std::max(right, beforeHand);
            std::uint32_t& pixel = sector.row(y)[x];
            // The pixel is emptied and its old colour laid back by its share. On the edge itself
            // that is 0.5, so the edge is softened over about one pixel.
            blendPart(pixel, std::exchange(pixel, 0), inside + 0.5f);
        }
    }
    const Image shown(std::move(sector), image.scale(), image.size(), image.corner());
    // Halved but not fitted: a fitted copy would be lost with this image at the end of the call.
    draw(world, halved(shown, pixelsPerPoint(toDevice(world))), nullptr, paint);
}

}  // namespace engine
