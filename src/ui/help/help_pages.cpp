/*
 * Leafs through help pages in a popup, round and round. The handlers of both buttons outlive the
 * call that made them, so they share the pages and the current number through shared pointers.
 */
#include "ui/help/help_pages.h"

#include <memory>
#include <utility>

#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/popup.h"
#include "ui/windows/tabs.h"

using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

void showPage(Panel& box, const std::vector<HelpPage>& pages, std::size_t number) {
    // Throws for a number out of range, so the list must hold at least one page.
    const HelpPage& page = pages.at(number);
    widget<Label>(box, "title").setText(getlang(page.title));
    widget<Label>(box, "words").setText(getlang(page.text));
    auto& picture = widget<Sprite>(box, "picture");
    picture.setVisible(!page.picture.empty());
    if (!page.picture.empty()) picture.setImage(page.picture);
    showDots(widget<Panel>(box, "dots"), static_cast<int>(number), static_cast<int>(pages.size()));
    box.arrange();
}

}  // namespace

void showHelpPages(Panel& window, std::vector<HelpPage> pages) {
    Panel& box = addPopup(window, "ui/ui/help_pages.layout");
    const auto all = std::make_shared<const std::vector<HelpPage>>(std::move(pages));
    const auto at = std::make_shared<std::size_t>(0);
    const auto turn = [&box, all, at](std::size_t by) {
        return [&box, all, at, by] {
            *at = (*at + by) % all->size();
            showPage(box, *all, *at);
        };
    };
    // One step back is size - 1 steps forward, which keeps the unsigned number from going below 0:
    // with 4 pages, page 0 leads to (0 + 3) % 4 = 3.
    widget<engine::Button>(box, "previous").onClick(turn(all->size() - 1));
    widget<engine::Button>(box, "next").onClick(turn(1));
    showPage(box, *all, 0);
}
