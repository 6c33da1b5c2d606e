/*
 * Checks MD5 sums in hexadecimal against known values and a file's sum against that of the same
 * text. A missing file or a folder gives an empty string.
 */
#include "engine/digest.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "temporary_folder.h"

namespace {

TEST(Digest, OfATextAndOfAFile) {
    EXPECT_EQ(engine::md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(engine::md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    const TemporaryFolder folder;
    const std::string large(200'000, 'z');
    ASSERT_TRUE(engine::writeFile(folder / "large", large));
    EXPECT_EQ(engine::md5File(folder / "large"), engine::md5(large));
    EXPECT_EQ(engine::md5File(folder / "missing"), "");
    EXPECT_EQ(engine::md5File(folder.path), "");
}

TEST(Digest, RandomTextsDiffer) {
    // Each byte becomes two digits, so 16 bytes give 32.
    EXPECT_EQ(engine::randomHex(16).size(), 32u);
    EXPECT_NE(engine::randomHex(16), engine::randomHex(16));
}

}  // namespace
