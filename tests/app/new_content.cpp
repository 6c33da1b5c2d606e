#include "app/update/new_content.h"

#include <algorithm>

#include "engine/files.h"
#include "game.h"
#include "log_lines.h"
#include "temporary_folder.h"

namespace {

class NewContentTest : public GameTest {
 protected:
    void bring(const std::string& file, const std::string& text) {
        ASSERT_TRUE(engine::writeFile(folder_ / file, text));
    }
    // Whether a start uses it.
    bool start() {
        NewContent(GAME_RESOURCES "/data", {folder_.path}).works();
        return engine::files().searchPaths().front() == folder_.path;
    }
    // What a start uses where it was added to earlier content, and whether that start comes to the login.
    std::filesystem::path used(bool ends_well) {
        NewContent content(GAME_RESOURCES "/data", {earlier_.path, folder_.path});
        if (ends_well) content.works();
        return engine::files().searchPaths().front();
    }

    TemporaryFolder folder_, earlier_;
};

// What comes with the game, before anything new does: the lines name what is missing, and the layout.
TEST_F(NewContentTest, FindsNoFaultInThePackagedLayouts) {
    const ErrorLines faults;
    EXPECT_TRUE(layoutsAreSound());
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(NewContentTest, IsUsedOnlyWhenAllOfItCanBeShown) {
    std::filesystem::create_directories(folder_ / "ui/ui");
    std::filesystem::create_directories(folder_ / "data");
    const std::string sound = "panel size=10x10\n  button play\ndefine row\n  label name text=1\n";
    bring("ui/ui/new.layout", sound);
    EXPECT_TRUE(start());

    for (const char* const word : {"button", "label"}) {
        std::string misspelt = sound;
        misspelt.erase(misspelt.find(word) + 1, 1);
        bring("ui/ui/new.layout", misspelt);
        EXPECT_FALSE(start()) << misspelt;
    }
    bring("ui/ui/new.layout", sound);
    bring("data/land.tsv", "no table");
    EXPECT_FALSE(start());
    bring("data/land.tsv", *engine::readFile(GAME_RESOURCES "/data/land.tsv"));
    EXPECT_TRUE(start());
}

TEST_F(NewContentTest, LosesOnlyThePartWithWhichTwoStartsNeverCameToTheLogin) {
    for (int falls = 0; falls < 2; ++falls) EXPECT_EQ(used(false), folder_.path);
    EXPECT_EQ(used(true), earlier_.path);
    EXPECT_EQ(used(true), earlier_.path);
}

// The power fails, or the player kills the game.
TEST_F(NewContentTest, KeepsWhatHasStoodWhateverEndsLaterStarts) {
    EXPECT_EQ(used(false), folder_.path);
    EXPECT_EQ(used(true), folder_.path);
    for (int falls = 0; falls < 3; ++falls) EXPECT_EQ(used(false), folder_.path);
}

// Two parts arrive together, and the earlier one is to blame.
TEST_F(NewContentTest, KeepsTheSoundOneOfTwo) {
    ASSERT_TRUE(std::filesystem::create_directories(earlier_.path / "data"));
    ASSERT_TRUE(engine::writeFile(earlier_.path / "data/land.tsv", "no table"));
    EXPECT_EQ(used(true), folder_.path);
    EXPECT_EQ(std::ranges::count(engine::files().searchPaths(), earlier_.path), 0);

    std::filesystem::remove(earlier_.path / "data/land.tsv");
    for (const auto& in_use : {folder_.path, earlier_.path}) {
        for (int falls = 0; falls < 2; ++falls) EXPECT_EQ(used(false), in_use);
    }
    used(true);
    EXPECT_EQ(used(true), folder_.path);
    EXPECT_EQ(std::ranges::count(engine::files().searchPaths(), earlier_.path), 0);
}

}  // namespace
