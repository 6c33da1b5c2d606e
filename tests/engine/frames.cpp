#include "engine/frames.h"

#include <gtest/gtest.h>

#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "log_lines.h"
#include "temporary_folder.h"

using namespace engine;

namespace {

class FramesTest : public testing::Test {
 protected:
    // Returns a value only so that it can initialise a member, which makes it run before the
    // engine is built. The sheet names the second frame first, so the tests also show that frames
    // are ordered by name.
    static bool picture(const TemporaryFolder& folder) {
        Pixels pixels(8, 8);
        std::fill(pixels.data.begin(), pixels.data.end(), 0xffff0000);
        savePng(pixels, (folder / "run.png").string());
        writeFile(folder / "person.sheet",
                  "image run.png\nrun_a_0002 4 0 4 4 0 4 8 8\nrun_a_0001 0 0 4 4 0 4 8 8\n");
        return true;
    }

    TemporaryFolder folder_;
    ErrorLines errors_;
    // Has to stay between the folder and the engine: it writes into the one, and the other finds
    // the files there.
    bool drawn_ = picture(folder_);
    Engine engine_{{.scale = 2, .resources = {folder_.path}}};
};

TEST_F(FramesTest, AreShadowsUntilTheyHaveBeenRead) {
    const Frames run("person", "run_a");
    ASSERT_EQ(run.count(), 2);
    EXPECT_EQ(run.size(), (Size{4, 4}));
    const ImagePtr shadow = run.at(1);
    ASSERT_TRUE(shadow);
    EXPECT_EQ(shadow->size(), run.size());
    spriteFrames().finish();
    EXPECT_TRUE(run.there());
    EXPECT_EQ(run.at(0), spriteFrames().find("run_a_0001"));
    EXPECT_EQ(run.at(1), spriteFrames().find("run_a_0002"));

    // They follow the size of the screen.
    engine_.resize({960, 640}, 1);
    // The picture at the old scale remains in use until the new one has been read.
    EXPECT_EQ(run.at(0)->scale(), 2);
    spriteFrames().finish();
    EXPECT_EQ(run.at(0)->scale(), 1);
}

TEST_F(FramesTest, StayWhileTheyAreShown) {
    const Frames run("person", "run_a");
    run.there();
    spriteFrames().finish();
    ImagePtr shown = run.at(0);
    for (int second = 0; second < 3; ++second) {
        spriteFrames().dropUnused();
        // Asking for the frame in each round is what keeps it from being dropped.
        EXPECT_EQ(run.at(0), shown);
    }
    // Something else still shows one of them.
    spriteFrames().dropUnused();
    spriteFrames().dropUnused();
    EXPECT_EQ(run.at(0), shown);
    shown.reset();
    // The frame was asked for just above, so it takes a second round without use until it goes.
    spriteFrames().dropUnused();
    spriteFrames().dropUnused();
    EXPECT_EQ(spriteFrames().bytes(), 0u);
}

TEST_F(FramesTest, AnAnimationKeepsTheOldPictureAndWaits) {
    Sprite& person = stage().scene().add<Sprite>(std::make_shared<Image>(Pixels(1, 1)));
    const ImagePtr before = person.image();
    bool done = false;
    person.run(sequence(animate(Frames("person", "run_a"), 0.1), call([&] { done = true; })));
    // Five seconds are far more than the animation's two frames of 0.1, yet it neither changes the
    // picture nor ends.
    stage().advanceActions(5);
    EXPECT_EQ(person.image(), before);
    EXPECT_FALSE(done);
    spriteFrames().finish();
    // The time spent waiting counts, so a hundredth of a second is enough to reach the last
    // picture and the call after it.
    engine_.frame(0.01);
    EXPECT_EQ(person.image(), spriteFrames().find("run_a_0002"));
    EXPECT_TRUE(done);
}

TEST_F(FramesTest, AnotherSheetHasItsOwnOfNearlyThatName) {
    writeFile(folder_ / "bubble.sheet", "image run.png\nrun_a_1 0 0 8 8 0 0 8 8\n");
    spriteFrames().load("bubble");
    spriteFrames().load("person");
    // The names differ only in their zeros, and both sheets are loaded. Each name must lead to its
    // own picture.
    EXPECT_EQ(spriteFrames().find("run_a_1")->size(), (Size{4, 4}));
    EXPECT_NE(spriteFrames().find("run_a_0001"), spriteFrames().find("run_a_1"));
}

TEST_F(FramesTest, MissingOnesAreNone) {
    EXPECT_FALSE(Frames("person", "fly"));
    EXPECT_TRUE(errors_.empty());
    EXPECT_FALSE(Frames("nobody", "run_a"));
    EXPECT_FALSE(Frames("nobody", "run_a"));
    // A missing frame in a sheet that exists is not an error. A missing sheet is one, but is
    // reported only once for two requests.
    EXPECT_EQ(errors_.size(), 1u);
}

}  // namespace
