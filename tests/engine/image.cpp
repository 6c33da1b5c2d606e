#include "engine/image_cache.h"
#include "engine/sprite_frames.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/canvas.h"
#include "engine/files.h"
#include "engine/unseen.h"
#include "fuzz.h"
#include "log_lines.h"
#include "temporary_folder.h"

using namespace engine;

namespace {

// Pixels have their alpha in the top byte and are premultiplied: white that covers half of a pixel
// is 0x80 in all four bytes, not 0x80ffffff.
constexpr std::uint32_t white = 0xffffffff, red = 0xffff0000, half = 0x80808080, quarter = 0x40404040;

Pixels filled(int width, int height, std::uint32_t pixel) {
    Pixels pixels(width, height);
    std::fill(pixels.data.begin(), pixels.data.end(), pixel);
    return pixels;
}

class Pictures : public testing::Test {
 protected:
    // An empty string is the answer for a file that isn't there.
    FindFile find = [this](const std::string& name) {
        const auto path = folder_ / name;
        return std::filesystem::exists(path) ? path.string() : std::string();
    };
    void save(const std::string& name, const Pixels& pixels) { savePng(pixels, (folder_ / name).string()); }
    void save(const std::string& name, std::string_view text) { writeFile(folder_ / name, text); }
    std::string saved(const std::string& name) { return *readFile(folder_ / name); }

    TemporaryFolder folder_;
    ErrorLines errors_;
};

TEST_F(Pictures, AreKeptAtTheSizeTheyAreShown) {
    save("gem.png", filled(9, 6, red));
    for (const float scale : {1.f, 1.6875f, 2.f, 3.f}) {
        const ImagePtr gem = ImageCache(find, scale).get("gem.png");
        EXPECT_EQ(gem->size(), (Size{4.5f, 3}));
        // The file has two pixels for each point, so a scale above 2 adds nothing: 4.5 points take
        // 5 pixels at scale 1, 8 at 1.6875 (7.59 rounded up), and 9 at both 2 and 3.
        EXPECT_EQ(gem->pixels().width, std::ceil(4.5f * std::min(scale, 2.f)));
        // No edge is thinned out, though the last pixel is covered by half.
        for (const std::uint32_t pixel : gem->pixels().data) EXPECT_EQ(pixel, red);
    }
}

TEST_F(Pictures, ShownLargerThanTheyAreHaveMorePixels) {
    save("gem.png", filled(8, 8, red));
    save("face.png", filled(8, 8, red));
    save("face_large.png", filled(20, 20, white));
    ImageCache images(find, 1);
    // Puts the small picture into the cache first, so that getLarge below must not answer with it.
    EXPECT_EQ(images.get("face.png")->pixels().width, 4);
    // Without a _large file the picture's own 8 pixels are used in full; with one, its 20 are. The
    // size in points stays that of the plain picture.
    for (const auto& [name, pixels] : {std::pair{"gem.png", 8}, {"face.png", 20}}) {
        const ImagePtr large = images.getLarge(name);
        EXPECT_EQ(large->pixels().width, pixels);
        EXPECT_EQ(large->size(), (Size{4, 4}));
    }
}

TEST_F(Pictures, DrawnInLinesHaveTheirSizeInPoints) {
    save(
        "star.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="4"><rect width="8" height="4"/></svg>)");
    const ImagePtr star = ImageCache(find, 3).get("star.svg");
    EXPECT_EQ(star->size(), (Size{8, 4}));
    // Lines can be drawn at any scale, so 3 isn't cut down to 2 as for a PNG.
    EXPECT_EQ(star->pixels().width, 24);
}

TEST_F(Pictures, ComeOverTheNetworkToo) {
    save("head.png", filled(40, 40, red));
    std::string fault;
    const auto head = readImage(saved("head.png"), 2, fault);
    ASSERT_TRUE(head) << fault;
    EXPECT_EQ(head->size(), (Size{20, 20}));
    EXPECT_FALSE(readImage("<html>", 2, fault));
    EXPECT_FALSE(readImage("", 2, fault));
    EXPECT_NE(fault, "");
}

TEST_F(Pictures, MissingOrBrokenAreToldOnceAndStoodInFor) {
    save("whole.png", filled(40, 40, red));
    // The first 33 bytes of a PNG are its signature and header, so 60 still tell the size but not
    // all the pixels.
    save("cut.png", saved("whole.png").substr(0, 60));
    save("empty.png", "");
    ImageCache images(find, 1);
    for (const std::string name : {"missing.png", "cut.png", "empty.png"}) {
        errors_.clear();
        const ImagePtr first = images.get(name);
        EXPECT_EQ(images.get(name), first);
        first->bring();
        EXPECT_GT(first->size().width, 50);
        ASSERT_EQ(errors_.size(), 1u);
        EXPECT_NE(errors_[0].find(name), std::string::npos);
    }
}

TEST_F(Pictures, WithoutAScreenAreReadOnceTheyAreDrawn) {
    save("gem.png", filled(9, 6, red));
    save("cut.png", saved("gem.png").substr(0, 60));
    save("walk.png", filled(20, 10, white));
    save("walk.sheet", "image walk.png\na 0 0 4 4 3 0 12 8\nb 4 0 4 4 0 0 4 4\n");
    ImageCache usual(find, 1), images(find, 1);
    SpriteFrameCache usualFrames(find, 1), frames(find, 1);
    usualFrames.load("walk");
    frames.load("walk");
    const ImagePtr gem = usual.get("gem.png"), step = usualFrames.get("a");
    // From here to the end of the test, pictures are handed out with their size but without
    // pixels. Those to compare with were fetched before.
    const Unseen unseen;
    for (const auto& [later, now] : {std::pair(images.get("gem.png"), gem), {frames.get("a"), step}}) {
        EXPECT_EQ(later->size(), now->size());
        EXPECT_TRUE(later->empty());
        Canvas canvas;
        canvas.begin(20, 20, 1);
        // Moved 50 to the right on a canvas 20 wide: what can't be seen must not cause a read.
        canvas.image({1, 0, 0, 1, 50, 0}, *later);
        EXPECT_TRUE(later->empty()) << "beside the screen";
        canvas.image({}, *later);
        EXPECT_EQ(later->pixels().data, now->pixels().data);
        EXPECT_EQ(later->corner(), now->corner());
    }
    // The header is whole, so get finds no fault; bring reaches the cut and logs it.
    const ImagePtr cut = images.get("cut.png");
    EXPECT_TRUE(errors_.empty());
    cut->bring();
    EXPECT_GT(cut->pixels().width, 50) << "a plate stands in for it";
    EXPECT_EQ(errors_.size(), 1u);
}

TEST_F(Pictures, UnusedOnesAreDropped) {
    save("a.png", filled(4, 4, red));
    save("b.png", filled(4, 4, red));
    ImageCache images(find, 1);
    const ImagePtr a = images.get("a.png");
    // Held weakly, so the cache alone owns b, while a has an owner outside too.
    const std::weak_ptr b = images.get("b.png");
    images.dropUnused();
    EXPECT_TRUE(b.expired());
    EXPECT_EQ(images.get("a.png"), a);
    // Forgets even what is in use. The old picture lives on in a, so the new one can't have got
    // its address.
    images.dropAll();
    EXPECT_NE(images.get("a.png"), a);
}

TEST_F(Pictures, FramesComeFromTheirSheetByName) {
    save("effect.png", filled(20, 10, white));
    // A line gives a frame's name, its place and size in the picture, where that piece lies in the
    // whole frame, and the size of the whole: smoke_0001 is 4x4 at 0,0 and lies at 3,0 in a frame
    // of 12x8.
    save("effect.sheet",
         "image effect.png\nsmoke_0001.png 0 0 4 4 3 0 12 8\nsmoke_0002.png 10 0 10 10 0 0 10 10\n");
    SpriteFrameCache frames(find, 1);
    // The ending makes no difference, neither for sheets nor for frames.
    frames.load("effect.plist");
    EXPECT_TRUE(frames.loaded("effect.pvr.ccz"));
    const ImagePtr smoke = frames.find("smoke_0001.pvr.ccz");
    ASSERT_TRUE(smoke);
    EXPECT_EQ(smoke->size(), (Size{6, 4}));
    // Its pixels lie from 3 to 7 in the whole frame: they begin and end in the middle of a new one.
    EXPECT_EQ(smoke->corner(), (Point{1, 0}));
    // Halved, columns 3 to 7 become 1.5 to 3.5: three new pixels, the outer two covered by half.
    // Four rows become two.
    EXPECT_EQ(smoke->pixels().data, (PixelList{half, white, half, half, white, half}));

    frames.setScale(2);
    ASSERT_TRUE(frames.find("smoke_0002"));
    EXPECT_EQ(frames.find("smoke_0002")->pixels().width, 10);
    frames.drop("effect.plist");
    EXPECT_FALSE(frames.find("smoke_0002"));
    EXPECT_TRUE(errors_.empty());
    EXPECT_TRUE(frames.get("smoke_0002"));
    EXPECT_EQ(errors_.size(), 1u);
}

TEST_F(Pictures, FramesAreInMemoryWhileSomethingShowsThem) {
    save("walk.png", filled(20, 10, white));
    save("rest.png", filled(4, 4, red));
    save("person.sheet",
         "image walk.png\na 0 0 4 4 0 0 4 4\nb 0 0 4 4 0 0 4 4\nc 0 0 4 4 2 0 8 4\n"
         "image rest.png\nd 0 0 4 4 0 0 4 4\n");
    SpriteFrameCache frames(find, 2);
    frames.load("person");
    // Loading a sheet reads where its frames are, not their pixels.
    EXPECT_EQ(frames.bytes(), 0u);
    // Those that look alike share their pixels.
    EXPECT_EQ(frames.find("a"), frames.find("b"));
    // c has the same pixels but another place in a larger frame, so it can't share the picture.
    EXPECT_NE(frames.find("a"), frames.find("c"));
    const ImagePtr shown = frames.find("d");
    // a with b, then c, then d, each 4 * 4 pixels of 4 bytes. The margin of c takes no memory.
    EXPECT_EQ(frames.bytes(), 3 * 64u);
    frames.dropUnused();
    EXPECT_EQ(frames.bytes(), 64u);
    EXPECT_EQ(frames.find("d"), shown);
    EXPECT_TRUE(frames.find("a"));
}

TEST_F(Pictures, TheFirstSheetByNameAnswersForAFrameThatSeveralHave) {
    // The frame is as wide as its sheet's number. The later name is loaded first, so the order of
    // loading can't be what decides.
    for (const std::string scene : {"2", "1"}) {
        save(scene + ".png", filled(8, 8, red));
        save("scene" + scene + ".sheet", "image " + scene + ".png\nchair_1 0 0 " + scene + " 2 0 0 8 8\n");
    }
    SpriteFrameCache frames(find, 2);
    frames.load("scene2");
    frames.load("scene1");
    EXPECT_EQ(frames.find("chair_1")->pixels().width, 1);
    frames.drop("scene1");
    EXPECT_EQ(frames.find("chair_1")->pixels().width, 2);
}

TEST_F(Pictures, ASheetTellsItsFaultsAndKeepsItsGoodFrames) {
    save("a.png", filled(8, 8, red));
    struct Case {
        const char* text;
        std::size_t errors;
        bool hasFrame;
    };
    // In order: a good sheet; a frame that reaches to 9 in a picture 8 wide; a line cut short, a
    // negative place and a size of zero; a huge whole and a piece that ends at 12 in a whole of 8;
    // a picture that isn't there; a frame before any image line; an empty file.
    const Case cases[] = {
        {"image a.png\ngood 0 0 8 8 0 0 8 8\n", 0, true},
        {"image a.png\ngood 0 0 8 8 0 0 8 8\nbeyond 1 0 8 8 0 0 9 9\n", 1, true},
        {"image a.png\ngood 0 0 8 8 0 0 8 8\ncut 0 0 4\nnegative -1 0 4 4 0 0 4 4\nflat 0 0 0 0 0 0 4 4", 3,
         true},
        {"image a.png\nhuge 0 0 8 8 0 0 2000000000 8\nlarger 0 0 8 8 4 0 8 8", 2, false},
        {"image b.png\ngood 0 0 8 8 0 0 8 8\n", 1, false},
        {"good 0 0 8 8 0 0 8 8\n", 1, false},
        {"", 1, false},
    };
    for (const auto& [text, errors, hasFrame] : cases) {
        errors_.clear();
        save("a.sheet", text);
        SpriteFrameCache frames(find, 1);
        frames.load("a");
        EXPECT_EQ(errors_.size(), errors) << text;
        EXPECT_EQ(frames.find("good") != nullptr, hasFrame) << text;
    }
}

TEST_F(Pictures, GarbledFilesAreRefusedOrShown) {
    save("a.png", filled(8, 8, red));
    const std::string sheet = "image a.png\none 0 0 4 4 1 2 8 8\ntwo 4 4 4 4 0 0 4 4\n";
    fuzz({sheet}, 300, [&](const std::string& text) {
        save("b.sheet", text);
        // There is nothing to compare: whatever the sheet says, load and find must come back.
        SpriteFrameCache frames(find, 1);
        frames.load("b");
        frames.find("one");
    });
    fuzz({saved("a.png")}, 300, [&](const std::string& bytes) {
        save("b.png", bytes);
        std::string fault;
        EXPECT_TRUE(loadImage((folder_ / "b.png").string(), 1, fault) || !fault.empty());
    });
}

TEST(Image, ThinsOutOnlyTowardsItsEmptyMargins) {
    // One pixel with nothing around it makes up a quarter of the new one.
    const Image image(filled(1, 1, white), 2, {4, 4}, {1, 1});
    EXPECT_EQ(image.half().pixels().data, (PixelList{quarter}));
    EXPECT_EQ(image.half().size(), image.size());
}

}  // namespace
