#include "ui/windows/tabs.h"

#include <utility>

#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"

Tabs::Tabs(engine::Node& window, std::string word, int count, const std::function<void(int tab)>& chosen)
    : window_(window), word_(std::move(word)), count_(count) {
    for (int tab = 1; tab <= count_; ++tab) {
        engine::widget<engine::Button>(window_, word_ + std::to_string(tab)).onClick([chosen, tab] {
            chosen(tab);
        });
    }
}

void Tabs::show(int tab) {
    for (int other = 1; other <= count_; ++other) {
        engine::widget<engine::Button>(window_, word_ + std::to_string(other)).setEnabled(other != tab);
    }
}

void showDots(engine::Panel& dots, engine::PageView& pages) {
    dots.removeChildren();
    for (int page = 0; page < pages.pageCount() && pages.pageCount() > 1; ++page)
        dots.add<engine::Sprite>(page == pages.page() ? "kit/dot_on.png" : "kit/dot_off.png");
}
