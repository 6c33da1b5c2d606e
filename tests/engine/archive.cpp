/*
 * Builds zip archives with libzip in a temporary folder, unpacks them with extractArchive and
 * compares the folder's whole listing with what should be there. An empty string from
 * extractArchive means success and other text a refusal, so the tests compare with "". The listing
 * covers the parent of the target too, which shows entries that strayed and remains of a refused
 * archive.
 */
#include "engine/archive.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <zip.h>

#include <vector>

#include "engine/files.h"
#include "fuzz.h"
#include "temporary_folder.h"

namespace {

using engine::extractArchive;

struct Packed {
    std::string name, contents;
    mode_t kind = S_IFREG;
};

std::filesystem::path pack(const std::filesystem::path& path, const std::vector<Packed>& files) {
    zip_t* zip = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& file : files) {
        // The final 0 leaves the buffer with the caller. libzip reads it only in zip_close, so
        // `files` must outlive that call.
        const auto source = zip_source_buffer(zip, file.contents.data(), file.contents.size(), 0);
        const auto index =
            static_cast<zip_uint64_t>(zip_file_add(zip, file.name.c_str(), source, ZIP_FL_ENC_UTF_8));
        // The Unix file mode belongs in the upper 16 bits. With S_IFLNK there, the contents are
        // the link's target, such as "/etc" below.
        zip_file_set_external_attributes(zip, index, 0, ZIP_OPSYS_UNIX, (file.kind | 0644) << 16);
    }
    EXPECT_EQ(zip_close(zip), 0);
    return path;
}

std::vector<std::string> everythingIn(const TemporaryFolder& folder) {
    return engine::Files({}, folder.path).list("");
}

TEST(Archive, UnpacksOverWhatIsThere) {
    const TemporaryFolder folder;
    const std::string large(500'000, 'x');
    const auto archive = pack(folder / "a.zip", {{"res/a", "new"}, {"res/deep/er/b", large}, {"empty", ""}});
    ASSERT_TRUE(engine::Files({}, folder / "to").write("res/a", "old"));
    ASSERT_TRUE(engine::Files({}, folder / "to").write("res/c", "stays"));
    std::uint64_t last = 0, all = 0;
    EXPECT_EQ(extractArchive(archive, folder / "to", [&](auto done, auto of) { last = done, all = of; }), "");
    // Progress counts unpacked bytes: 3 for "new", 500,000 for the large file and none for the
    // empty one, 500,003 together.
    EXPECT_EQ(last, large.size() + 3);
    EXPECT_EQ(all, last);
    EXPECT_EQ(engine::readFile(folder / "to/res/a"), "new");
    EXPECT_EQ(engine::readFile(folder / "to/res/deep/er/b"), large);
    EXPECT_EQ(everythingIn(folder),
              (std::vector<std::string>{"a.zip", "to/empty", "to/res/a", "to/res/c", "to/res/deep/er/b"}));
}

// Each of them begins with a sound file, which must not arrive either.
TEST(Archive, RefusesAHostileOneWhole) {
    // "taken" is a folder in the target and "file" is a file, so two of the names clash with what
    // is there. The bomb packs small but unpacks to 50,000,000 bytes, over the limit of
    // 10,000,000.
    const std::vector<Packed> hostile = {
        {"../out", "x"},  {"/tmp/engine-out", "x"},  {"a/../../out", "x"},
        {"..\\out", "x"}, {"link", "/etc", S_IFLNK}, {"pipe", "", S_IFIFO},
        {"taken", "x"},   {"file/below", "x"},       {"bomb", std::string(50'000'000, '\0')},
    };
    for (const auto& file : hostile) {
        const TemporaryFolder folder;
        const auto archive = pack(folder / "a.zip", {{"good", "x"}, file});
        const engine::Files target({}, folder / "to");
        ASSERT_TRUE(target.write("taken/inside", "stays"));
        ASSERT_TRUE(target.write("file", "stays"));
        EXPECT_NE(extractArchive(archive, folder / "to", {}, {.bytes = 10'000'000}), "") << file.name;
        EXPECT_EQ(everythingIn(folder), (std::vector<std::string>{"a.zip", "to/file", "to/taken/inside"}))
            << file.name;
    }
    const TemporaryFolder folder;
    const auto archive = pack(folder / "a.zip", {{"1", ""}, {"2", ""}, {"3", ""}});
    // Three empty entries hold no bytes at all, so only the limit on their number can refuse them.
    EXPECT_NE(extractArchive(archive, folder / "to", {}, {.files = 2}), "");
    EXPECT_NE(extractArchive(folder / "missing", folder / "to"), "");
}

TEST(Archive, SurvivesDamage) {
    const TemporaryFolder folder;
    const auto archive =
        pack(folder / "a.zip", {{"res/a", "some text that is some text"}, {"b", std::string(5000, 'b')}});
    const auto good = engine::readFile(archive).value();
    int refused = 0;
    fuzz({good}, 200, [&](const std::string& bytes) {
        // Only "to" is cleared between rounds, so a file put elsewhere in the folder by an earlier
        // round is still there for the listing at the end.
        std::filesystem::remove_all(folder / "to");
        ASSERT_TRUE(engine::writeFile(archive, bytes));
        refused += !extractArchive(archive, folder / "to", {}, {.bytes = 1'000'000}).empty();
    });
    EXPECT_GT(refused, 100);
    for (const auto& name : everythingIn(folder))
        EXPECT_TRUE(name == "a.zip" || name.starts_with("to/")) << name;
}

}  // namespace
