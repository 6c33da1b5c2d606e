#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace engine {
class Node;
class PageView;
class Panel;
}  // namespace engine

// Buttons of which one is chosen: in the window's layout they are "tab1", "tab2" and so on, or begin with
// another word. The chosen one can't be tapped.
class Tabs {
 public:
    // `chosen` is called when the player taps another one, and then shows it.
    Tabs(engine::Node& window, std::string word, int count, const std::function<void(int tab)>& chosen);

    void show(int tab);

 private:
    engine::Node& window_;
    const std::string word_;
    const int count_;
};

// Fills a `pager` of the kit, which isn't there for a single page. Pages count from 0.
void showPager(engine::Panel& pager, int page, int count);
// Which cards stand on each page, from the first to the one before the second: none is left with a single one
// beside full ones.
std::vector<std::pair<std::size_t, std::size_t>> pagesOf(std::size_t cards, std::size_t most);
// One dot for each, of which one is lit, so that the player knows where they are; none for a single one. They
// count from 0.
void showDots(engine::Panel& dots, int lit, int count);
// The window's "dots" follow its pages from now on: how many there are, and which one is seen.
void addDots(engine::Panel& window, engine::PageView& pages);
