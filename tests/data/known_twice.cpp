// What game and server both know stands in src/data. A price that each has for itself is changed on one side
// only, and then its button never works again.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <string>

namespace {

// The constants that stand in a folder with a number, and where. Names of one word are left out: two places
// may well have a "price", or count to a "most" of their own. So is how long a minute and an hour are.
std::map<std::string, std::string> numbersIn(const std::filesystem::path& folder) {
    std::map<std::string, std::string> found;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (!file.is_regular_file()) continue;
        std::ifstream stream(file.path());
        const std::string text(std::istreambuf_iterator<char>(stream), {});
        for (auto at = text.find("constexpr "); at != std::string::npos;
             at = text.find("constexpr ", at + 1)) {
            const auto end = text.find(';', at);
            for (auto is = text.find(" = ", at); is < end; is = text.find(" = ", is + 1)) {
                const auto start = text.find_last_of(" \n", is - 1) + 1;
                const std::string name = text.substr(start, is - start),
                                  number = text.substr(is + 3, text.find_first_of(",;", is) - is - 3);
                if (name.find('_') != std::string::npos && number != "60" && number != "3600" &&
                    number.find_first_not_of("-.'0123456789") == std::string::npos)
                    found.emplace(name + " = " + number, file.path().filename());
            }
        }
    }
    return found;
}

TEST(Numbers, OfGameAndServerStandInOnePlace) {
    const auto source = std::filesystem::path(GAME_RESOURCES).parent_path() / "src";
    const auto server = numbersIn(source / "server");
    EXPECT_GT(server.size(), 100u);
    std::string twice;
    for (const char* const part : {"app", "ui"}) {
        for (const auto& [constant, file] : numbersIn(source / part)) {
            const auto same = server.find(constant);
            if (same != server.end()) twice += constant + " in " + file + " and " + same->second + "\n";
        }
    }
    EXPECT_EQ(twice, "");
}

}  // namespace
