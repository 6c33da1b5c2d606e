/*
 * Stores a token, harms the files on disk in several ways and reads it back. The store consists of
 * a file and its key, and a spare of each. Nearly every step makes a new Secrets, so that the
 * answer comes from the disk and not from an object that still remembers it.
 */
#include "engine/secrets.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "log_lines.h"
#include "temporary_folder.h"

namespace {

using engine::Secrets;

TEST(Secrets, AreKeptUnreadable) {
    const TemporaryFolder folder;
    EXPECT_TRUE(Secrets(folder / "secrets").set("token", "open sesame"));
    EXPECT_EQ(Secrets(folder / "secrets").get("token"), "open sesame");
    EXPECT_EQ(engine::readFile(folder / "secrets")->find("sesame"), std::string::npos);
    // Only the owner may read or write the file and its key.
    for (const auto name : {"secrets", "secrets.key"}) {
        EXPECT_EQ(std::filesystem::status(folder / name).permissions(), std::filesystem::perms(0600));
    }
    EXPECT_TRUE(Secrets(folder / "secrets").set("token", ""));
    EXPECT_EQ(Secrets(folder / "secrets").get("token"), "");
}

TEST(Secrets, OutliveTheLossOfAnyFile) {
    // Each of the four files is harmed in turn, in a fresh folder, so one pair is always left
    // whole.
    for (const std::string lost : {"secrets", "secrets.key", "secrets.spare", "secrets.spare.key"}) {
        const TemporaryFolder folder;
        ASSERT_TRUE(Secrets(folder / "secrets").set("token", "open sesame"));
        auto contents = engine::readFile(folder / lost).value();
        // One flipped bit leaves the length as it was, so the damage has to be noticed from the
        // contents.
        contents.back() ^= 1;
        ASSERT_TRUE(engine::writeFile(folder / lost, contents));
        const ErrorLines errors;
        EXPECT_EQ(Secrets(folder / "secrets").get("token"), "open sesame") << lost;
        EXPECT_FALSE(errors.empty());
        // The harmed file is put aside byte for byte under a new name, not thrown away.
        EXPECT_EQ(engine::readFile(folder / (lost + ".damaged1")), contents);
        // Whole again: the next loss is none either.
        std::filesystem::remove(folder / "secrets");
        // The first read must have repaired the spare too, since it alone can answer now; this
        // read puts the main file back.
        EXPECT_EQ(Secrets(folder / "secrets").get("token"), "open sesame") << lost;
        EXPECT_TRUE(std::filesystem::exists(folder / "secrets"));
    }
}

// Nobody can read a folder as a file either.
TEST(Secrets, OfAnotherUserStayAsTheyAre) {
    const TemporaryFolder folder;
    ASSERT_TRUE(Secrets(folder / "secrets").set("token", "open sesame"));
    const std::vector<std::string> keys = {"secrets.key", "secrets.spare.key"};
    for (const auto& key : keys) {
        std::filesystem::rename(folder / key, folder / (key + ".sound"));
        // A folder under the key's name is there but cannot be read, which must not be taken for a
        // missing or damaged key.
        std::filesystem::create_directory(folder / key);
    }
    {
        const ErrorLines errors;
        // Writing with new keys here would make the old secrets unreadable for good, so the call
        // has to report an error and leave the files alone.
        Secrets(folder / "secrets").set("token", "another");
        EXPECT_FALSE(errors.empty());
    }
    for (const auto& key : keys) {
        std::filesystem::remove(folder / key);
        std::filesystem::rename(folder / (key + ".sound"), folder / key);
    }
    // The old keys are back in place and still open the old contents, so "another" was never
    // stored.
    EXPECT_EQ(Secrets(folder / "secrets").get("token"), "open sesame");
}

TEST(Secrets, BeginAnewWhenBothCopiesAreDamaged) {
    const TemporaryFolder folder;
    ASSERT_TRUE(Secrets(folder / "secrets").set("token", "open sesame"));
    // The keys stay sound; only the contents are lost, in both copies.
    for (const char* copy : {"secrets", "secrets.spare"}) engine::writeFile(folder / copy, "garbage");
    const ErrorLines errors;
    Secrets secrets(folder / "secrets");
    // With nothing left to recover, the store is empty but must still take new values.
    EXPECT_EQ(secrets.get("token"), "");
    EXPECT_TRUE(secrets.set("token", "another"));
    EXPECT_EQ(Secrets(folder / "secrets").get("token"), "another");
}

}  // namespace
