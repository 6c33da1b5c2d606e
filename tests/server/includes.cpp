// Whoever knows others must not be known by them: features that include each other can't be understood, or
// changed, one at a time.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace {

using Includes = std::map<std::string, std::set<std::string>>;

// A header and its source file are one. Names begin below the folder.
Includes includesIn(const std::filesystem::path& folder) {
    const std::string start = "#include \"" + folder.filename().string() + "/";
    Includes all;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (!file.is_regular_file()) continue;
        const std::string name = file.path().lexically_relative(folder).replace_extension();
        std::ifstream text(file.path());
        for (std::string line; std::getline(text, line);) {
            if (!line.starts_with(start)) continue;
            const std::string other = line.substr(start.size(), line.find('.') - start.size());
            if (other != name) all[name].insert(other);
        }
    }
    return all;
}

// The way from a file back to itself, or nothing.
std::string loopIn(const Includes& all) {
    std::set<std::string> done;
    std::string loop;
    std::function<void(const std::string&, const std::string&)> follow = [&](const std::string& name,
                                                                             const std::string& way) {
        if (way.find(" " + name + " ") != std::string::npos) loop = way + name;
        const auto found = all.find(name);
        if (!loop.empty() || found == all.end() || done.contains(name)) return;
        for (const std::string& other : found->second) follow(other, way + name + " ");
        done.insert(name);
    };
    for (const auto& [name, others] : all) follow(name, " ");
    return loop;
}

// Those that lie above all folders belong to none.
std::string folderOf(const std::string& name) {
    return name.substr(0, name.find('/') == std::string::npos ? 0 : name.find('/'));
}

std::set<std::string> reachedFrom(const Includes& all, const std::string& name) {
    std::set<std::string> reached;
    std::vector<std::string> next = {name};
    while (!next.empty()) {
        const auto found = all.find(next.back());
        next.pop_back();
        if (found == all.end()) continue;
        for (const std::string& other : found->second) {
            if (reached.insert(other).second) next.push_back(other);
        }
    }
    return reached;
}

// The includes that lead from a folder to another one from which some way leads back.
std::set<std::string> circlesOfFolders(const Includes& all) {
    Includes folders;
    const auto forEachArrow = [&all](const auto& tell) {
        for (const auto& [name, others] : all) {
            for (const std::string& other : others) {
                const std::string from = folderOf(name), to = folderOf(other);
                if (from != to && !from.empty() && !to.empty()) tell(name, other);
            }
        }
    };
    forEachArrow(
        [&](const auto& name, const auto& other) { folders[folderOf(name)].insert(folderOf(other)); });
    std::set<std::string> circles;
    forEachArrow([&](const auto& name, const auto& other) {
        if (reachedFrom(folders, folderOf(other)).contains(folderOf(name)))
            circles.insert(name + " > " + other);
    });
    return circles;
}

TEST(Includes, HaveNoLoops) {
    EXPECT_EQ(loopIn({{"a", {"b"}}, {"b", {"c"}}, {"c", {"b"}}}), " a b c b");
    const auto all = includesIn(std::filesystem::path(GAME_RESOURCES).parent_path() / "src/server");
    EXPECT_GT(all.size(), 20u);
    EXPECT_EQ(loopIn(all), "");
}

// A feature of the game has a folder, whose files may know each other; two features may not.
TEST(Includes, NoCircleOfTheGameCrossesAFolder) {
    using Names = std::set<std::string>;
    EXPECT_EQ(
        circlesOfFolders({{"a/one", {"a/two", "top"}}, {"a/two", {"a/one", "b/three"}}, {"top", {"a/one"}}}),
        Names{});
    EXPECT_EQ(circlesOfFolders({{"a/one", {"b/two"}}, {"b/three", {"c/four"}}, {"c/five", {"a/six"}}}),
              (Names{"a/one > b/two", "b/three > c/four", "c/five > a/six"}));
    for (const char* const part : {"src/app", "src/ui"}) {
        const auto all = includesIn(std::filesystem::path(GAME_RESOURCES).parent_path() / part);
        EXPECT_GT(all.size(), 100u);
        EXPECT_EQ(circlesOfFolders(all), Names{}) << part;
    }
}

}  // namespace
