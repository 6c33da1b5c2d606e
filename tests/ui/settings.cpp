/*
 * Covers consent to the terms, the rating popup and the hints on where to get an item. The two
 * popups are driven by taps on the bare stage, and their outcome is read from engine::store(); the
 * hints need only the data tables.
 */
#include <string>

#include "app/app.h"
#include "app/game.h"
#include "app/views/privacy_view.h"
#include "app/views/ui_layers.h"
#include "data/table.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "log_lines.h"
#include "ui/help/ways_to_item.h"
#include "ui/settings/rate_view.h"

namespace {

// The layers must be set up before a popup is shown. The player id becomes part of a stored key:
// "7" gives "7_never_show_rate".
class Popups : public GameTest {
 protected:
    Popups() {
        UILayers::getInstance().initLayer(engine::stage().scene());
        app().player_id = "7";
    }
    static bool shown(const char* name) { return engine::stage().scene().find(name); }
    void click(const char* name) { press(engine::widget<engine::Button>(engine::stage().scene(), name)); }
    static std::string consent() { return engine::store().text("pelmoragame-qvb-pravicy"); }
};

TEST_F(Popups, ReadingTheTermsIsNoConsentButAcceptingThemIs) {
    auto& terms = PrivacyView::getInstance();
    const std::string document = R"({"content":{"cn":"条款","en":"Terms"}})";
    const ErrorLines errors;
    // No JSON at all, JSON without content, and content without the English text. Each has to log
    // one error and show no button, hence three lines in total.
    for (const char* broken : {"<html>", "{}", R"({"content":{"cn":"条款"}})"}) {
        terms.noticeResponse(broken, true);
        EXPECT_FALSE(shown("accept")) << broken;
    }
    EXPECT_EQ(errors.size(), 3);

    // The refusing round comes first: once "1" is stored, an accept that stores nothing could no
    // longer be told apart.
    terms.noticeResponse(document, false);
    click("accept");
    EXPECT_EQ(consent(), "");
    terms.noticeResponse(document, true);
    click("accept");
    EXPECT_EQ(consent(), "1");
}

TEST_F(Popups, TheRatingIsDeclinedForGoodWithTheBoxTickedWhateverButtonFollows) {
    const auto declined = [] { return engine::store().boolean("7_never_show_rate"); };
    const auto tick = [this] {
        // 40 frames of 1/60 are about two thirds of a second, which the popup gets before its box
        // is tapped.
        for (int i = 0; i < 40; ++i) engine_.frame(1.0 / 60);
        tap(*engine::stage().scene().find("never"));
    };
    for (const char* const button : {"later", "rate"}) {
        RateView::getInstance().show();
        click(button);
        EXPECT_FALSE(declined()) << button;
        RateView::getInstance().show();
        tick();
        click(button);
        EXPECT_TRUE(declined()) << button;
        EXPECT_FALSE(shown("rate")) << button;
        // Taken back, or the second button would start out as declined already.
        engine::store().setBoolean("7_never_show_rate", false);
    }
}

TEST(HowToGet, WhereAnItemCanBeHad) {
    loadTables(std::filesystem::path(GAME_RESOURCES) / "data");
    struct Case {
        int item;
        bool patients, wheel, boxes;
    };
    constexpr int land_card = 60001, book = 60011, black_shoes = 63105, money = 60005, gloves = 63403;
    // Every way occurs both as present and as absent, and the book has none, so waysTo() must also
    // cope with an item that has nothing to list.
    for (const Case& c : {Case{land_card, true, true, false}, Case{gloves, true, true, false},
                          Case{black_shoes, false, false, true}, Case{money, false, true, false},
                          Case{book, false, false, false}}) {
        const ItemWays ways = waysTo(c.item);
        EXPECT_EQ(!ways.patient.empty(), c.patients) << c.item;
        EXPECT_EQ(ways.spin, c.wheel) << c.item;
        EXPECT_EQ(ways.box, c.boxes) << c.item;
    }
}

}  // namespace
