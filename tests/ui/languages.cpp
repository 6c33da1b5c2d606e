#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <string>

#include "app/application.h"
#include "app/language.h"
#include "data/devices.h"
#include "data/expansions.h"
#include "data/hospital_name.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "data/stages.h"
#include "data/table.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/unseen.h"
#include "shell/desktop.h"
#include "ui/rooms/build_card.h"
#include "ui/widget_sheet.h"

namespace {

// Lines that are too long for their place are written smaller. Those that nobody can read any more.
void findTiny(const engine::Node& node, std::string& found) {
    constexpr float smallest = 12;
    if (!node.visible()) return;
    const auto* label = dynamic_cast<const engine::Label*>(&node);
    if (label && !label->text().empty() && label->writtenSize() < std::min(smallest, label->style().size)) {
        char size[32];
        std::snprintf(size, sizeof size, " at %.1f points; ", static_cast<double>(label->writtenSize()));
        found += label->text() + size;
    }
    for (const engine::Node* child : node.children()) findTiny(*child, found);
}

class LanguageTest : public testing::TestWithParam<LanguageName> {
 protected:
    static void SetUpTestSuite() {
        loadTables(GAME_RESOURCES "/data");
        loadTexts(GAME_RESOURCES "/data/lang");
    }
    ~LanguageTest() override { selectLanguage("en"); }

    // In a game of its own.
    std::string tinyTextsOf(const std::string& window) {
        Application application(shell_, {.messages = *Protocol::load(GAME_RESOURCES)});
        setLanguage(GetParam().code, false);
        engine::stage().setScene(makeWidgetSheet(window));
        for (int frames = 0; frames < 2; ++frames) engine_.frame(0.1);
        std::string found;
        findTiny(engine::stage().scene(), found);
        return found;
    }

    // With the pictures as large as they are stored: nobody has to make them smaller.
    engine::Engine engine_{{.scale = 2, .resources = {GAME_RESOURCES, GAME_ART}, .date = 1'700'000'000}};
    DesktopShell shell_{{}};
    // Nobody looks at the pictures.
    engine::Unseen pictures_;
};

TEST_P(LanguageTest, EveryWindowCanBeRead) {
    for (const std::string& window : widgetSheets()) EXPECT_EQ(tinyTextsOf(window), "") << window;
}

// Newcomers only tap: what the game proposes, the sign must have room for.
TEST_P(LanguageTest, TheProposedNameFitsTheSign) {
    constexpr int my_hospital = 600200;
    const std::string proposed = std::string(getlang(my_hospital, GetParam().code)) + " 99999";
    EXPECT_EQ(hospitalNameLength(proposed), NameLength::fits) << proposed;
}

// What a room, a device or a rune is for has its place on the back of its card.
TEST_P(LanguageTest, EveryCardOfTheBuildMenuHoldsItsWords) {
    Application application(shell_, {.messages = *Protocol::load(GAME_RESOURCES)});
    setLanguage(GetParam().code, false);
    const auto check = [](BuildTab tab, int id) {
        BuildCard card(tab, id);
        EXPECT_GE(card.find("words")->frame().y, 10)
            << id << ": " << engine::widget<engine::Label>(card, "description").text();
    };
    for (const auto& room : RoomTypeRow::all()) {
        if (roomPrice(room.id, 0)) check(static_cast<BuildTab>(room.tp), room.id);
    }
    for (const auto& device : DeviceRow::all()) {
        if (device.tp == static_cast<int>(BuildTab::devices)) check(BuildTab::devices, device.id);
    }
    for (const auto& rune : RuneRow::all()) check(BuildTab::runes, rune.id);
}

// What has to be achieved for a face, and how far that is, stands above the button that chooses it.
TEST_P(LanguageTest, EveryFaceHasRoomForItsWords) {
    Application application(shell_, {.messages = *Protocol::load(GAME_RESOURCES)});
    setLanguage(GetParam().code, false);
    engine::Panel& window = engine::loadLayout(engine::stage().scene(), "ui/ui/avatar_ui.layout");
    const engine::Node& button = *window.find("choose");
    for (const auto& step : AchievementRow::all()) {
        if (!step.avatar_img) continue;
        engine::widget<engine::Label>(window, "name").setText(getlang(step.name));
        engine::widget<engine::Label>(window, "description").setText(step.description());
        window.arrange();
        EXPECT_GE(window.find("progress")->toScreen({}).y, button.toScreen({0, button.size().height}).y)
            << step.description();
    }
}

// What a challenge is about stands above what it asks for.
TEST_P(LanguageTest, EveryChallengeHasRoomForItsWords) {
    Application application(shell_, {.messages = *Protocol::load(GAME_RESOURCES)});
    setLanguage(GetParam().code, false);
    engine::Panel& window = engine::loadLayout(engine::stage().scene(), "ui/ui/challenge_ui.layout");
    auto& description = engine::widget<engine::Label>(window, "description");
    const engine::Node& goals = *window.find("goals");
    for (const StageRow& stage : StageRow::all()) {
        description.setText(getlang(stage.desc));
        window.find("sleepers")->setVisible(stage.nods > 0);
        window.arrange();
        EXPECT_GE(description.toScreen({}).y, goals.toScreen({0, goals.size().height}).y)
            << description.text();
    }
}

// What is in a box, and what a scene is like, stands above its price.
TEST_P(LanguageTest, EveryBoxAndSceneHasRoomForItsWords) {
    Application application(shell_, {.messages = *Protocol::load(GAME_RESOURCES)});
    setLanguage(GetParam().code, false);
    engine::stage().scene().adopt(engine::makeFromLayout("ui/ui/expansion_ui.layout", "expansion"));
    auto& card = static_cast<engine::Panel&>(*engine::stage().scene().children().back());
    auto& description = engine::widget<engine::Label>(card, "desc");
    const engine::Node& price = *card.find("buy");
    for (const ExpansionRow& expansion : ExpansionRow::all()) {
        const ExpansionKind kind = kindOf(expansion);
        if (kind != ExpansionKind::scene && kind != ExpansionKind::goods) continue;
        description.setText(getlang(expansion.desc));
        card.arrange();
        EXPECT_GE(description.toScreen({}).y, price.toScreen({0, price.size().height}).y)
            << description.text();
    }
}

// Who comes in an emergency stands above the button that takes them in.
TEST_P(LanguageTest, EveryEmergencyHasRoomForItsWords) {
    constexpr int a_crowd = 20;
    Application application(shell_, {.messages = *Protocol::load(GAME_RESOURCES)});
    setLanguage(GetParam().code, false);
    engine::stage().scene().adopt(engine::makeFromLayout("ui/ui/emergencyselect_ui.layout", "batch"));
    auto& card = static_cast<engine::Panel&>(*engine::stage().scene().children().back());
    auto& description = engine::widget<engine::Label>(card, "words");
    const engine::Node& button = *card.find("accept");
    for (const PatientRow& kind : PatientRow::all()) {
        if (!kind.txt) continue;
        description.setText(fillText(kind.txt, a_crowd));
        card.arrange();
        EXPECT_GE(description.toScreen({}).y, button.toScreen({0, button.size().height}).y)
            << description.text();
    }
}

INSTANTIATE_TEST_SUITE_P(EveryOne, LanguageTest, testing::ValuesIn(languages),
                         [](const auto& language) { return std::string(language.param.code); });

}  // namespace
