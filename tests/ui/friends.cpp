/*
 * Shows the window of friends with lists made up by the test and looks at the strip in it. One
 * test serves two pictures from a small web server of its own and expects each friend to get
 * theirs; the other closes the window and expects the strip to be where it was. Both have to wait
 * for the strip to be filled before they read from it.
 */
#include <filesystem>

#include "app/config/dialog_id.h"
#include "engine/image_cache.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/scroll.h"
#include "hospital_game.h"
#include "server/web.h"
#include "temporary_folder.h"
#include "ui/windows/dialog_manager.h"

namespace {

using FriendsOfThePlayer = HospitalGame;

// Names are no help: there are many Annas.
TEST_F(FriendsOfThePlayer, HaveFacesOfTheirOwn) {
    // Made before the web server that serves from it, and so removed after that has gone.
    const TemporaryFolder folder;
    const std::filesystem::path art = GAME_ART;
    std::filesystem::copy_file(art / "emoji/hi.png", folder / "one.png");
    std::filesystem::copy_file(art / "emoji/yes.png", folder / "two.png");
    server::Web web({.documents = folder.path});
    // The port is known only once the server runs, so the friends' pictures get their address
    // after that.
    const std::string host = "http://127.0.0.1:" + std::to_string(web.port());
    shell_.answers.friends = {{"1", "Anna", host + "/one.png"}, {"2", "Anna", host + "/two.png"}};

    DialogManager::getInstance().showWindow(DialogId::friends, true);
    ASSERT_TRUE(until([] { return find("strip"); }));
    press("tab2");
    auto& strip = engine::widget<engine::UIPageView>(engine::stage().scene(), "strip");
    // Compares the images by id, which tells two pictures apart where the names are alike.
    const auto picture = [&](std::size_t place) {
        return engine::widget<engine::Sprite>(*strip.content().children()[place], "picture").image()->id();
    };
    ASSERT_TRUE(until([&] { return strip.content().childCount() == 2; }));
    const auto nobody = engine::images().get("friend/friend_default.png")->id();
    // The web server is driven from within the wait, as nothing else updates it here. Both
    // pictures have to differ from the default one first: with one still missing, the two would
    // differ as well and prove nothing.
    EXPECT_TRUE(until([&] {
        web.update(server_.now);
        return picture(0) != nobody && picture(1) != nobody;
    }));
    EXPECT_NE(picture(0), picture(1));
}

TEST_F(FriendsOfThePlayer, StandWhereThePlayerHasLeftThem) {
    constexpr std::size_t many = 20;
    // Twenty entries make the strip longer than its window. The check that it was scrolled beyond
    // 0 makes sure of that.
    shell_.answers.friends = std::vector<Shell::Friend>(many, {"1", "Anna", ""});
    const auto open = [&]() -> engine::UIPageView& {
        DialogManager::getInstance().showWindow(DialogId::friends, true);
        return engine::widget<engine::UIPageView>(engine::stage().scene(), "strip");
    };
    auto& strip = open();
    press("tab2");
    ASSERT_TRUE(until([&] { return strip.content().childCount() == many; }));
    strip.scrollTo(strip.reach());
    // Kept as a number, since the strip belongs to a window that is about to be closed.
    const float end = strip.scrolled().x;
    EXPECT_GT(end, 0);
    DialogManager::getInstance().showWindow(DialogId::friends, false);
    auto& again = open();
    // The place is read only when all are back, because a strip with few entries has nowhere to
    // scroll to.
    ASSERT_TRUE(until([&] { return again.content().childCount() == many; }));
    EXPECT_EQ(again.scrolled().x, end);
}

}  // namespace
