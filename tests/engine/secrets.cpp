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
    for (const auto name : {"secrets", "secrets.key"}) {
        EXPECT_EQ(std::filesystem::status(folder / name).permissions(), std::filesystem::perms(0600));
    }
    EXPECT_TRUE(Secrets(folder / "secrets").set("token", ""));
    EXPECT_EQ(Secrets(folder / "secrets").get("token"), "");
}

TEST(Secrets, WithoutTheirKeyOrChangedAreKeptAside) {
    for (const std::string damaged : {"secrets", "secrets.key"}) {
        const TemporaryFolder folder;
        ASSERT_TRUE(Secrets(folder / "secrets").set("token", "open sesame"));
        auto contents = engine::readFile(folder / damaged).value();
        contents.back() ^= 1;
        ASSERT_TRUE(engine::writeFile(folder / damaged, contents));
        ErrorLines errors;
        Secrets secrets(folder / "secrets");
        EXPECT_FALSE(errors.empty());
        EXPECT_EQ(secrets.get("token"), "");
        EXPECT_TRUE(secrets.set("token", "another"));
        EXPECT_EQ(Secrets(folder / "secrets").get("token"), "another");
        EXPECT_EQ(engine::readFile(folder / (damaged + ".damaged1")), contents);
    }
}

}  // namespace
