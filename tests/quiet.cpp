#include <gtest/gtest.h>

#include <filesystem>
#include <iostream>
#include <sstream>
#include <string>

// Many cases share a program, and most of them make the game complain on purpose: only what a failed case has
// logged is shown. One after which a file is missing has failed.
class Quiet : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        said_.str({});
        errors_ = std::cerr.rdbuf(said_.rdbuf());
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        std::cerr.rdbuf(errors_);
#ifndef FILES_MAY_BE_MISSING
        if (said_.str().find("no such file") != std::string::npos) ADD_FAILURE() << "a file is missing";
#endif
        if (test.result()->Failed()) std::cerr << said_.str();
    }

    std::ostringstream said_;
    std::streambuf* errors_ = nullptr;
};

static const bool listening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new Quiet);
    // The tests name their files from here, wherever they are started.
    std::filesystem::current_path(GAME_BUILD);
    return true;
}();
