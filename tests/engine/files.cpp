/*
 * Writes small trees of files into a temporary folder and checks how Files finds, changes and
 * protects them. Reading goes through a list of folders in order, while writing, renaming and
 * removing touch only the one writable folder given as the second argument. Failures come back as
 * false, and two tests also count the lines that they log.
 */
#include "engine/files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "log_lines.h"
#include "temporary_folder.h"

namespace {

using engine::Files;

TEST(Files, FindsAnyEndingOfAKindAndDownloadedContentFirst) {
    const TemporaryFolder folder;
    const Files everything({}, folder.path);
    for (const auto name : {"packaged/img/gift.png", "packaged/img/bed.svg", "packaged/sound/door.ogg",
                            "packaged/ui/shop.layout", "packaged/effect/walk.sheet",
                            "downloaded/img/gift.svg", "downloaded/ui/bag.json"}) {
        // Each file contains its own path, so what `read` returns tells which file was found.
        ASSERT_TRUE(everything.write(name, name));
    }
    Files files({folder / "packaged"}, folder / "data");
    EXPECT_EQ(files.read("img/gift.png"), "packaged/img/gift.png");
    files.addInFront(folder / "downloaded");
    // The folder in front wins even with another ending: its gift.svg comes before the exact
    // gift.png in the packaged one.
    EXPECT_EQ(files.read("img/gift.png"), "downloaded/img/gift.svg");
    EXPECT_EQ(files.read("img/bed.png"), "packaged/img/bed.svg");
    EXPECT_EQ(files.read("sound/door.mp3"), "packaged/sound/door.ogg");
    EXPECT_EQ(files.read("ui/shop.layout"), "packaged/ui/shop.layout");
    // Endings do not stand in for each other both ways: a .json is found for a .layout, but not
    // the reverse.
    EXPECT_FALSE(files.exists("ui/shop.json"));
    EXPECT_EQ(files.read("ui/bag.layout"), "downloaded/ui/bag.json");
    EXPECT_EQ(files.read("effect/walk.plist"), "packaged/effect/walk.sheet");
    // A leading "res/" is dropped when nothing lies under that name.
    EXPECT_EQ(files.read("res/effect/walk.plist"), "packaged/effect/walk.sheet");
    // A picture does not stand in for a sound, and a folder does not count as a file.
    EXPECT_FALSE(files.exists("img/bed.mp3"));
    EXPECT_FALSE(files.exists("img"));
}

TEST(Files, RefusesNamesThatLeadOutside) {
    const TemporaryFolder folder;
    ASSERT_TRUE(Files({}, folder.path).write("secret", "x"));
    const Files files({folder / "inside"}, folder / "inside");
    const std::string absolute = folder / "secret";
    for (const std::string& name :
         {std::string("../secret"), std::string("a/../../secret"), absolute, std::string(), std::string("."),
          std::string("a\\..\\..\\secret"), std::string("a\0b", 3)}) {
        EXPECT_FALSE(files.exists(name)) << name;
        EXPECT_FALSE(files.write(name, "y")) << name;
        EXPECT_FALSE(files.remove(name)) << name;
        EXPECT_FALSE(files.rename("a", name)) << name;
    }
    // The file lies just outside the folder that `files` may use, so a name that got through would
    // have changed or removed it.
    EXPECT_EQ(engine::readFile(folder / "secret"), "x");
}

TEST(Files, ChangesOnlyTheWritableFolder) {
    const TemporaryFolder folder;
    const Files files({}, folder.path);
    const std::string large(300'000, 'x');
    ASSERT_TRUE(files.write("res/a/b", large));
    ASSERT_TRUE(files.write("res/c.upd", "new"));
    ASSERT_TRUE(files.write("res/c", "old"));
    // The target exists already and is replaced.
    ASSERT_TRUE(files.rename("res/c.upd", "res/c"));
    EXPECT_EQ(files.list("res"), (std::vector<std::string>{"res/a/b", "res/c"}));
    EXPECT_EQ(engine::readFile(files.stored("res/a/b")), large);
    EXPECT_EQ(engine::readFile(files.stored("res/c")), "new");
    EXPECT_TRUE(files.remove("res"));
    // Removing what is not there counts as success, so the call can be repeated.
    EXPECT_TRUE(files.remove("res"));
    EXPECT_TRUE(files.list("res").empty());

    ErrorLines errors;
    // Nobody can create folders in /proc, not even root, so this fails whoever runs the test.
    EXPECT_FALSE(Files({}, "/proc/none").write("a", "b"));
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_FALSE(Files({}).write("a", "b"));
}

// The old contents stay until the new ones are whole; a remainder of an earlier crash is no hindrance.
TEST(Files, KeepTheirContentsWhenWritingFails) {
    const TemporaryFolder folder;
    const auto path = folder / "settings";
    ASSERT_TRUE(engine::writeFile(path, "old"));
    // writeFile first writes to the name with ".new" added. A folder that is not empty blocks that
    // name, so the write fails before it touches the old file.
    std::filesystem::create_directories(folder / "settings.new/in the way");
    ErrorLines errors;
    EXPECT_FALSE(engine::writeFile(path, "new"));
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_EQ(engine::readFile(path), "old");
    std::filesystem::remove_all(folder / "settings.new");
    // A plain file left under that name is simply overwritten.
    ASSERT_TRUE(engine::writeFile(folder / "settings.new", "half a wri"));
    // With true as the third argument only the owner may read and write the file, hence the mode
    // 0600 below.
    EXPECT_TRUE(engine::writeFile(path, "new", true));
    EXPECT_EQ(engine::readFile(path), "new");
    struct stat about {};
    ASSERT_EQ(::stat(path.c_str(), &about), 0);
    EXPECT_EQ(about.st_mode & 0777, 0600u);
}

}  // namespace
