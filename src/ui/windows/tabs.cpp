/*
 * Helpers for turning pages: numbered tab buttons, a pager with arrows, the division of cards into
 * pages, and dots that follow a page view. Tabs count from 1, while pages and dots count from 0.
 */
#include "ui/windows/tabs.h"

#include <utility>

#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"

Tabs::Tabs(engine::Node& window, std::string word, int count, const std::function<void(int tab)>& chosen)
    : window_(window), word_(std::move(word)), count_(count) {
    for (int tab = 1; tab <= count_; ++tab) {
        // Each button keeps its own copy of chosen, which may therefore be a temporary.
        engine::widget<engine::Button>(window_, word_ + std::to_string(tab)).onClick([chosen, tab] {
            chosen(tab);
        });
    }
}

void Tabs::show(int tab) {
    for (int other = 1; other <= count_; ++other) {
        // The open tab can't be pressed again. A number outside 1 to count_ leaves all of them
        // enabled.
        engine::widget<engine::Button>(window_, word_ + std::to_string(other)).setEnabled(other != tab);
    }
}

void showPager(engine::Panel& pager, int page, int count) {
    pager.setVisible(count > 1);
    engine::widget<engine::Button>(pager, "previous").setEnabled(page > 0);
    engine::widget<engine::Button>(pager, "next").setEnabled(page + 1 < count);
    engine::widget<engine::Label>(pager, "page")
        .setText(std::to_string(page + 1) + "/" + std::to_string(count));
}

// Gives each page as its first card and the one after its last. most must be above 0; no cards
// give no pages.
std::vector<std::pair<std::size_t, std::size_t>> pagesOf(std::size_t cards, std::size_t most) {
    std::vector<std::pair<std::size_t, std::size_t>> pages;
    const std::size_t count = (cards + most - 1) / most;
    // The first ones are the fuller ones.
    for (std::size_t page = 0, first = 0; page < count; ++page) {
        // What is left, shared among the pages left and rounded up: 10 cards with most 4 make
        // three pages of 4, 3 and 3, that is 0 to 4, 4 to 7 and 7 to 10.
        const std::size_t here = (cards - first + count - page - 1) / (count - page);
        pages.emplace_back(first, first + here);
        first += here;
    }
    return pages;
}

void showDots(engine::Panel& dots, int lit, int count) {
    dots.removeChildren();
    // A single page gets no dots at all.
    for (int dot = 0; dot < count && count > 1; ++dot)
        dots.add<engine::Sprite>(dot == lit ? "kit/dot_on.png" : "kit/dot_off.png");
}

void addDots(engine::Panel& window, engine::PageView& pages) {
    auto& dots = engine::widget<engine::Panel>(window, "dots");
    const auto follow = [&window, &pages, &dots, shown = std::pair(0, 0)](double) mutable {
        const std::pair now(pages.page(), pages.pageCount());
        // Dots are rebuilt only when the page or the number of pages has changed, not on each
        // frame.
        if (std::exchange(shown, now) == now) return;
        showDots(dots, now.first, now.second);
        window.arrange();
    };
    dots.everyFrame(follow);
}
