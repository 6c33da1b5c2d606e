#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "app/config/dialog_id.h"
#include "app/daily/daily_login.h"
#include "app/events/season_pass.h"
#include "app/hospital_time.h"
#include "app/offers/sales.h"
#include "app/progress/daily_bill.h"
#include "app/views/waiting_veil.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/staff.h"
#include "engine/sprite.h"
#include "engine/widgets/scroll.h"
#include "others.h"
#include "server/almanac.h"
#include "server/staff.h"
#include "server/union.h"
#include "ui/all_windows.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/popup.h"
#include "window_reader.h"

namespace {

using server::Count;

// The clock stands still, so that nothing changes but what a test changes.
class OpenWindows : public WindowReader {
 protected:
    OpenWindows() : WindowReader(24) {}
    void SetUp() override {
        if (late_ > 0) GTEST_SKIP() << "late answers take time";
    }

    // Makes it under every page of every window, which must show then what it shows when it opens anew.
    void change(const std::function<void()>& make) {
        play(5);
        for (const WindowRow& row : allWindows()) {
            if (others_.contains(row.id)) continue;
            // The server hears only so much of a game at a time.
            server_.pass(3);
            settle();
            open(row);
            for (int page = 1; turnTo(row, page); ++page) {
                make();
                settle();
                if (!shown(row)) break;
                const std::string before = read(*shown(row));
                close(row);
                open(row);
                if (!turnTo(row, page)) break;
                EXPECT_EQ(before, read(*shown(row))) << row.layout << ", page " << page;
            }
            close(row);
        }
    }
};

// Late, it would close what the player has opened meanwhile.
TEST_F(OpenWindows, CoverTheScreenWhenTheyComeWithAnAnswer) {
    const std::pair<int, std::function<void()>> ways[] = {
        {DialogId::bill, [] { DailyBill::getInstance().open(); }},
        {DialogId::daily_login, [] { DailyLogin::getInstance().visit(); }},
        {DialogId::offers, [] { Sales::getInstance().open(SalesTab::crystals); }},
        {DialogId::season_pass, [] { SeasonPass::getInstance().visit(); }},
    };
    for (const auto& [window, open] : ways) {
        settle();
        open();
        EXPECT_TRUE(WaitingVeil::getInstance().showing()) << window;
        EXPECT_TRUE(until([id = window] { return DialogManager::getInstance().isOpen(id); })) << window;
    }
}

// Patients leave money and things also while somebody reads what they cost.
TEST_F(OpenWindows, KeepUpWithWhatThePlayerHas) {
    change([this] {
        give({{Count::money, 1'000},
              {Count::gems, 10},
              {Count::blue_cards, 1},
              {Count::yellow_cards, 1},
              {Count::purple_cards, 1},
              {Count::crystals, 1},
              {Count::small_speed_ups, 1},
              {server::item(63100), 1},
              {server::item(60011), 1}});
    });
}

// A level is reached, somebody new begins, and it strikes midnight. Nobody new is better than all others:
// where the best one is proposed, who is chosen stays so, and a window that opens anew would propose the
// newcomer.
TEST_F(OpenWindows, KeepUpWithTheHospital) {
    player().database.run("UPDATE member SET star = max(star, 20) WHERE player = ?", player().id);
    openAt(server_.now);
    auto kind = EmployeeRow::all().begin();
    change([&] {
        give({{Count::level, 1}});
        while (server::employs(player(), kind->id)) ++kind;
        server::addMember(player(), *kind++);
        HospitalTime::getInstance().day_began();
    });
}

// Whatever others do, a game that is open knows what the next start will know.
// FUZZ_SEED=2 lets them do something else.
TEST_F(OpenWindows, KeepUpWithWhatOthersDo) {
    const char* const given = std::getenv("FUZZ_SEED");
    const unsigned seed = given ? static_cast<unsigned>(std::atoi(given)) : 1;
    Others others(server_, seed, {player()});
    openAt(server_.now);
    for (int second = 0; second < 30; ++second) {
        others.ask(40);
        play(1);
    }
    const auto before = readAll();
    openAt(server_.now);
    auto after = readAll();
    for (const auto& [page, words] : before) EXPECT_EQ(words, after[page]) << page;
}

// A game left open over the end of an event, a season or a sale shows what the next start shows.
TEST_F(OpenWindows, KeepUpWithTheCalendar) {
    const server::Almanac& almanac = server_.running.world().almanac;
    const auto today = static_cast<std::int64_t>(server_.now);
    std::set<std::int64_t> ends;
    using enum server::Occasion;
    // The other seasons end as Christmas does.
    for (const server::Occasion one : {race, tournament, activity, season_pass, christmas})
        ends.insert(almanac.next(one, today).value().ends);
    for (const std::int64_t end : ends) {
        openAt(static_cast<double>(end) - 5);
        play(15);
        const auto before = readAll();
        openAt(server_.now);
        auto after = readAll();
        for (const auto& [page, words] : before) EXPECT_EQ(words, after[page]) << end << " " << page;
    }
}

// Where everything stands on the screen, but for what can be scrolled.
std::string places(const engine::Node& node) {
    if (!node.visible()) return "";
    const engine::Point corner = node.toScreen({});
    std::string all = node.name() + " " + std::to_string(std::lround(corner.x)) + "," +
                      std::to_string(std::lround(corner.y)) + "\n";
    if (dynamic_cast<const engine::ScrollArea*>(&node)) return all;
    for (const engine::Node* const child : node.children()) all += places(*child);
    return all;
}

TEST_F(OpenWindows, FitAScreenThatGrowsAndShrinks) {
    play(5);
    const auto resize = [](float width) { engine::engine().resize({width, 640}, 1); };
    for (const WindowRow& row : allWindows()) {
        server_.pass(3);
        open(row);
        for (const float width : {1400.f, 960.f}) {
            resize(width);
            settle();
            if (!shown(row)) break;
            const std::string before = places(*shown(row));
            close(row);
            open(row);
            if (!shown(row)) break;
            EXPECT_EQ(before, places(*shown(row))) << row.layout;
        }
        close(row);
    }
}

void arrangeAll(engine::Node& node) {
    for (engine::Node* const child : node.children()) arrangeAll(*child);
    if (auto* const panel = dynamic_cast<engine::Panel*>(&node)) panel->arrange();
}

// A window arranges itself whenever one of its numbers changes. What was put there by hand must not jump.
TEST_F(OpenWindows, StandStillWhenTheyArrangeThemselves) {
    server::foundUnion(player(), "Larks", {}, {});  // for its race
    openAt(server_.now);
    play(5);
    for (const WindowRow& row : allWindows()) {
        server_.pass(3);
        open(row);
        for (int page = 1; turnTo(row, page); ++page) {
            play(1);
            // In between its seconds.
            frame(0.05);
            frame(0.05);
            if (!shown(row)) break;
            const std::string before = places(*shown(row));
            arrangeAll(*find(("ui/ui/" + std::string(row.layout)).c_str()));
            EXPECT_EQ(before, places(*shown(row))) << row.layout << ", page " << page;
        }
        close(row);
    }
}

TEST_F(OpenWindows, WidenOnlyWhatLiesAlongTheEdge) {
    openWindow(DialogId::bag);
    settle();
    auto* const window = dynamic_cast<engine::Panel*>(find("ui/ui/bag_ui.layout"));
    ASSERT_TRUE(window);
    const engine::Node& paper = *addPopup(*window, "ui/ui/banlist_ui.layout").find("paper");
    const float width = paper.size().width;
    engine::engine().resize({1400, 640}, 1);
    EXPECT_EQ(paper.size().width, width);
}

// Buttons and words that stand beyond the screen's edges, but for what can be scrolled.
std::string cutOff(const engine::Node& node) {
    if (!node.visible() || dynamic_cast<const engine::ScrollArea*>(&node)) return "";
    std::string all;
    const auto* const label = dynamic_cast<const engine::Label*>(&node);
    if (dynamic_cast<const engine::Button*>(&node) || (label && !label->text().empty())) {
        constexpr float rim = 10;
        const float left = node.toScreen({}).x, right = node.toScreen({node.size().width, 0}).x;
        if (left < -rim || right > engine::stage().size().width + rim)
            all += (label ? label->text() : node.name()) + " ";
    }
    for (const engine::Node* const child : node.children()) all += cutOff(*child);
    return all;
}

TEST_F(OpenWindows, HaveAllTheirButtonsOnANarrowScreen) {
    play(5);
    engine::engine().resize({800, 640}, 1);
    for (const WindowRow& row : allWindows()) {
        const bool slides_in = row.id == DialogId::chat;
        if (slides_in) continue;
        server_.pass(3);
        open(row);
        settle();
        for (int page = 1; turnTo(row, page); ++page)
            EXPECT_EQ(cutOff(*shown(row)), "") << row.layout << ", page " << page;
        close(row);
    }
}

// What is said about a choice is longer for one than for another.
TEST_F(OpenWindows, KeepTheirWordsInSightWhateverIsChosen) {
    engine::engine().resize({800, 640}, 1);
    openWindow(DialogId::hospital_books);
    settle();
    press("tab4");
    settle();
    for (int choice = 1; choice <= 7; ++choice) {
        press(("speed" + std::to_string(choice)).c_str());
        settle();
        EXPECT_EQ(cutOff(*find("waits")->parent()), "") << choice;
    }
}

TEST_F(OpenWindows, HaveAllTheirButtonsOnANarrowScreenWhereOneLiesOverAnother) {
    give({{server::item(60013), 1}});
    play(5);
    engine::engine().resize({800, 640}, 1);
    openWindow(DialogId::staff);
    settle();
    settle();
    press("read");
    settle();
    const engine::Node* const books = find("ui/ui/oneexp_ui.layout");
    ASSERT_TRUE(books);
    EXPECT_EQ(cutOff(*books), "");
    engine::engine().resize({700, 640}, 1);
    play(0.1);
    EXPECT_EQ(cutOff(*books), "") << "on a screen that has become narrower";
}

// Every caption in each of its languages: a longer line is written smaller. Where several texts are the same
// in English, one that fits will do.
std::string tooSmall(engine::Node& node, const std::multimap<std::string_view, int>& ids) {
    constexpr float smallest = 12;
    if (!node.visible()) return "";
    std::string all;
    if (auto* const label = dynamic_cast<engine::Label*>(&node)) {
        const std::string shown = label->text();
        const auto [first, last] = ids.equal_range(shown);
        for (const std::string_view language : languageCodes()) {
            float size = first == last ? smallest : 0;
            for (auto id = first; id != last; ++id) {
                label->setText(getlang(id->second, language));
                size = std::max(size, label->writtenSize());
            }
            if (size < std::min(smallest, label->style().size))
                all += std::string(language) + ": " + label->text() + " at " + std::to_string(size) + "\n";
        }
        label->setText(shown);
    }
    for (engine::Node* const child : node.children()) all += tooSmall(*child, ids);
    return all;
}

TEST_F(OpenWindows, CanBeReadInEveryLanguage) {
    std::multimap<std::string_view, int> ids;
    for (int id = 500000; id < 700000; ++id) {
        if (hasText(id)) ids.emplace(getlang(id), id);
    }
    play(5);
    for (const WindowRow& row : allWindows()) {
        server_.pass(3);
        open(row);
        for (int page = 1; turnTo(row, page) && shown(row); ++page)
            EXPECT_EQ(tooSmall(const_cast<engine::Node&>(*shown(row)), ids), "")
                << row.layout << ", page " << page;
        close(row);
    }
}

// Somebody new begins while the player drags somebody else.
TEST_F(OpenWindows, LeaveAFingerWhatItHolds) {
    play(5);
    openWindow(DialogId::trade_experience);
    play(1);
    const engine::Node& window = *find("ui/ui/expchange_ui.layout");
    const auto middle = [](const engine::Node& node) {
        return node.toScreen({node.size().width / 2, node.size().height / 2});
    };
    const auto& left = *window.find("left");
    const engine::Point from = middle(*window.find("members")->find("frame")), to = middle(*left.find("box"));
    const auto touch = [](engine::Touch::Phase phase, engine::Point at) {
        engine::stage().touch(0, phase, at);
    };
    touch(engine::Touch::Phase::began, from);
    touch(engine::Touch::Phase::moved, from + engine::Point{0, 20});
    touch(engine::Touch::Phase::moved, to);
    auto kind = EmployeeRow::all().begin();
    while (server::employs(player(), kind->id)) ++kind;
    server::addMember(player(), *kind);
    settle();
    touch(engine::Touch::Phase::ended, to);
    EXPECT_TRUE(left.find("facts")->visible());
}

}  // namespace
