/*
 * Turns a sheet's text into frames grouped by series, and cuts these frames out of their pictures
 * when they are wanted. The constructor goes through the text in order: an image line sets the
 * picture to which the frame lines below it belong. A frame holds that picture and an index into
 * its boxes; no pixels are loaded yet, only the PNG's size is read. readFrames() gives its images
 * in the order of the boxes, so that the same index finds both.
 */
#include "engine/sheet.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>

#include "engine/picture_file.h"
#include "engine/png_size.h"

namespace engine {

// A use count above one means that somebody besides this list holds the image.
bool SheetPicture::shown() const {
    return std::any_of(images.begin(), images.end(),
                       [](const ImagePtr& image) { return image && image.use_count() > 1; });
}

std::size_t SheetPicture::bytes() const {
    std::size_t sum = 0;
    for (const ImagePtr& image : images) sum += image ? image->bytes() : 0;
    return sum;
}

// The series looks into the caller's text, which must outlive it. Eight digits at most keep the
// number within an int: "a123456789" gives "a1" and 23456789.
FrameName::FrameName(std::string_view name) {
    constexpr std::size_t mostDigits = 8;
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    series = name;
    while (name.size() - series.size() < mostDigits && !series.empty() && isDigit(series.back()))
        series.remove_suffix(1);
    digits = static_cast<int>(name.size() - series.size());
    std::from_chars(name.data() + series.size(), name.data() + name.size(), number);
}

// --- Its text

namespace {

bool read(const std::string& line, PngSize picture, std::string& name, FrameBox& box) {
    const char *at = line.data() + std::min(line.find(' '), line.size()), *end = line.data() + line.size();
    name.assign(line.data(), at);
    bool whole = true;
    for (int* number :
         {&box.x, &box.y, &box.width, &box.height, &box.left, &box.top, &box.fullWidth, &box.fullHeight}) {
        while (at != end && *at == ' ') ++at;
        const auto [next, error] = std::from_chars(at, end, *number);
        whole = whole && error == std::errc();
        at = next;
    }
    const auto within = [](int begin, int length, int whole) {
        // Compared with a difference, as begin + length could overflow: in a width of 100, a frame
        // 30 wide may begin at 70 at most.
        return begin >= 0 && length > 0 && whole <= 1 << 14 && begin <= whole - length;
    };
    return whole && !name.empty() && within(box.x, box.width, picture.width) &&
           within(box.y, box.height, picture.height) && within(box.left, box.width, box.fullWidth) &&
           within(box.top, box.height, box.fullHeight);
}

// Boxes are only appended here, so a place given out earlier stays right.
int placeOf(const FrameBox& box, std::vector<FrameBox>& boxes) {
    const auto known = std::find(boxes.begin(), boxes.end(), box);
    const auto place = static_cast<int>(known - boxes.begin());
    if (known == boxes.end()) boxes.push_back(box);
    return place;
}

}  // namespace

Sheet::Sheet(const std::string& path, std::vector<std::string>& faults) {
    std::ifstream lines(path);
    SheetPicturePtr picture;
    PngSize size;
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        const auto fault = [&](const std::string& expected) {
            faults.push_back("line " + std::to_string(number) + ": expected " + expected + ", found \"" +
                             line + "\"");
        };
        if (constexpr std::string_view word = "image "; line.starts_with(word)) {
            const auto file = std::filesystem::path(path).parent_path() / line.substr(word.size());
            picture = std::make_shared<SheetPicture>();
            picture->path = file.string();
            size = sizeOfPng(picture->path);
            if (size.width == 0) fault("\"image\" and a PNG file beside the sheet");
            continue;
        }
        // Without this end, a file that is no sheet would give a fault for each of its lines.
        if (!picture) {
            fault("\"image <file>\"");
            break;
        }
        // The picture's own fault is enough; its frames add none.
        if (size.width == 0) continue;
        std::string name;
        FrameBox box;
        if (!read(line, size, name, box)) {
            fault("a name and eight numbers that lie inside the picture");
            continue;
        }
        // "walk_0012.png" becomes number 12 of "walk_": what follows the first dot doesn't count.
        const FrameName parts(std::string_view(name).substr(0, name.find('.')));
        series_[std::string(parts.series)].push_back(
            {parts.number, parts.digits, picture, placeOf(box, picture->boxes)});
    }
    if (!picture && faults.empty()) faults.emplace_back(path.empty() ? "no such file" : "it is empty");
    for (auto& [_, frames] : series_) {
        // Equal numbers, as in "walk_1" and "walk_01", keep the order of the text.
        std::stable_sort(frames.begin(), frames.end(),
                         [](const Frame& a, const Frame& b) { return a.number < b.number; });
    }
}

const Sheet::Series* Sheet::series(std::string_view name) const {
    const auto found = series_.find(std::string(name));
    return found == series_.end() ? nullptr : &found->second;
}

// --- Its pictures

namespace {

ImagePtr cut(const Pixels& picture, const FrameBox& box, float scale) {
    Pixels part(box.width, box.height);
    for (int y = 0; y < part.height; ++y)
        std::copy_n(picture.row(box.y + y) + box.x, part.width, part.row(y));
    // Taken from the full size, so that the margin cut away still counts; the corner tells where
    // the kept part lies in it.
    const Size size{static_cast<float>(box.fullWidth) / storedScale,
                    static_cast<float>(box.fullHeight) / storedScale};
    const Point corner{static_cast<float>(box.left), static_cast<float>(box.top)};
    Image image(std::move(part), storedScale, size, corner);
    // Pixels are only reduced: at the stored scale or above, they stay as they are.
    return std::make_shared<Image>(scale < storedScale ? image.reduced(scale) : std::move(image));
}

}  // namespace

SheetPicture::Read readFrames(const std::string& path, const std::vector<FrameBox>& boxes, float scale) {
    // Starts with a null for each box, so the list has its full length even when loading fails.
    SheetPicture::Read read{std::vector<ImagePtr>(boxes.size()), scale, {}};
    const Pixels picture = loadPixels(path, read.fault);
    if (picture.data.empty()) return read;
    std::transform(boxes.begin(), boxes.end(), read.images.begin(), [&](const FrameBox& box) {
        // The file may have been replaced since its size was read.
        const bool inside = box.x + box.width <= picture.width && box.y + box.height <= picture.height;
        return inside ? cut(picture, box, scale) : nullptr;
    });
    return read;
}

}  // namespace engine
