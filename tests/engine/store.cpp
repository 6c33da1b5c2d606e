/*
 * Checks that a Store gets its values back from disk, even when the file is cut, the disk refuses
 * or the process is killed. What was stored is read through a second Store on the same path,
 * because the one that wrote would answer from what it still holds in memory. Log lines are
 * counted as well, so that a failure is told once and not over and over.
 */
#include "engine/store.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/files.h"
#include "engine/secrets.h"
#include "killed.h"
#include "log_lines.h"
#include "temporary_folder.h"

namespace {

using engine::Store;

TEST(Store, RemembersFromOneStartToTheNext) {
    const TemporaryFolder folder;
    // The length is given because the text has a zero byte inside, where a plain literal would
    // end. Tab, backslash, line break and equals sign could each be mistaken for part of the
    // file's own format.
    const std::string text("a\tb\\n\n=中\0c", 12);
    {
        Store store(folder / "data/store");
        store.setText(text, text);
        store.setInteger("largest", std::numeric_limits<std::int64_t>::max());
        store.setBoolean("on", true);
        store.setBoolean("gone", true);
        store.remove("gone");
        EXPECT_TRUE(store.flush());
    }
    const Store store(folder / "data/store");
    EXPECT_EQ(store.text(text), text);
    EXPECT_EQ(store.integer("largest"), std::numeric_limits<std::int64_t>::max());
    EXPECT_TRUE(store.boolean("on"));
    EXPECT_FALSE(store.has("gone"));
    // A value of another type counts as missing: "on" holds a boolean, so the fallback 5 comes
    // back.
    EXPECT_EQ(store.integer("on", 5), 5);
    EXPECT_EQ(store.text("missing", "none"), "none");
}

// Wherever a file was cut, every whole entry before that place is kept, and so is the file.
TEST(Store, KeepsWhatItCanOfADamagedFile) {
    const TemporaryFolder folder;
    Store whole(folder / "store");
    for (int i = 0; i < 10; ++i) whole.setInteger("key" + std::to_string(i), 1000 + i);
    ASSERT_TRUE(whole.flush());
    const auto contents = engine::readFile(folder / "store").value();
    for (std::size_t length = 0; length < contents.size(); length += 7) {
        const auto path = folder / ("cut" + std::to_string(length));
        const auto cut = contents.substr(0, length);
        ASSERT_TRUE(engine::writeFile(path, cut));
        ErrorLines errors;
        {
            const Store store(path);
            EXPECT_EQ(errors.size(), 1u);
            // Each entry ends with a line break, so the breaks in the cut count the whole entries.
            // With three of them, key0 to key2 give 1000 to 1002 and the rest give 0.
            const auto lines = std::count(cut.begin(), cut.end(), '\n');
            for (int i = 0; i < 10; ++i) {
                EXPECT_EQ(store.integer("key" + std::to_string(i)), i < lines ? 1000 + i : 0);
            }
        }
        EXPECT_EQ(engine::readFile(path.string() + ".damaged1"), cut);
        // The damaged file was set aside by the first start, so a second start has nothing more to
        // report.
        const Store again(path);
        EXPECT_EQ(errors.size(), 1u);
    }
}

TEST(Store, KeepsWhatIsNewerThanWhatIsStillBeingWritten) {
    const TemporaryFolder folder;
    Store store(folder / "store");
    for (int number = 1; number <= 3; ++number) {
        // Ten megabytes keep the write beside the game busy while the newer, tiny state is
        // flushed. If the older write came to its end last, "long" would be back in the file.
        store.setText("long", std::string(10 << 20, static_cast<char>('0' + number)));
        store.flushBeside();
        store.remove("long");
        store.setInteger("number", number);
        EXPECT_TRUE(store.flush());
        const Store stored(folder / "store");
        EXPECT_EQ(stored.integer("number"), number);
        EXPECT_FALSE(stored.has("long"));
    }
}

// The game would report it over the web, from two threads at once.
TEST(Store, LeavesTheGameAloneWhenNothingCanBeWrittenBesideIt) {
    const TemporaryFolder folder;
    // A plain file stands where the store needs a folder, so no write can succeed.
    ASSERT_TRUE(engine::writeFile(folder / "file", ""));
    const ErrorLines errors;
    Store store(folder / "file/store");
    store.setInteger("number", 1);
    store.flushBeside();
    EXPECT_FALSE(store.flush());
    EXPECT_EQ(errors.size(), 1u) << "what the game itself has tried";
}

// Settings and secrets: whatever was written before stays readable, and nothing that was safe is lost.
TEST(Store, OutlivesAGameThatIsKilled) {
    const TemporaryFolder folder;
    const ErrorLines errors;
    for (int time = 0, first = 0; time < kills(); ++time) {
        const int safe = killedDuring(
            [&](const auto& report) {
                Store store(folder / "store");
                engine::Secrets secrets(folder / "secrets");
                // Reported before anything is written, so that a kill during the start still gives
                // a number to compare with.
                report(first);
                for (int number = first + 1;; ++number) {
                    store.setInteger("number", number);
                    if (store.flush() && secrets.set("number", std::to_string(number))) report(number);
                }
            },
            time);
        const auto stored = Store(folder / "store").integer("number");
        const std::string secret = engine::Secrets(folder / "secrets").get("number");
        // A kill between the flush and the report leaves the file one number ahead of what was
        // reported.
        EXPECT_TRUE(stored == safe || stored == safe + 1) << stored << " for " << safe;
        // The secret is set after the flush and can lag behind. Killed between the two at 6, the
        // store has 6 and the secret 5; if the next round reports nothing new, that 5 is still
        // right.
        EXPECT_TRUE(safe == first || secret == std::to_string(safe) || secret == std::to_string(safe + 1))
            << secret << " for " << safe;
        first = static_cast<int>(stored);
    }
    EXPECT_TRUE(errors.empty()) << errors.front();
}

}  // namespace
