/*
 * Shows guests and friends as cards in one strip, a page for each. Guests already known are shown
 * at once and again when news of them comes; friends are asked for first and appear with the
 * answer. Each way of filling the strip ends in finish, which arranges it, restores the scroll
 * position, shows a message if nobody is there and fits the street into the room left over. The
 * page last opened decides whether an answer is drawn or left alone.
 */
#include "ui/friends/friends_view.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/display.h"
#include "app/friends/friends.h"
#include "app/views/web_pictures.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/popup.h"
#include "ui/windows/scenery.h"
#include "ui/windows/set_out.h"

using engine::Button;
using engine::Label;
using engine::Sprite;
using engine::UIPageView;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/friend.layout";
constexpr int pages = 2;
// In Latin letters: half as many Chinese characters.
constexpr int widest_name = 13, cut_name = 11;

Friends& people() {
    return Friends::getInstance();
}

}  // namespace

FriendsView::FriendsView(engine::Panel& window)
    : window_(window), tabs_(window, "tab", pages, [this](int tab) {
          // Another tab begins at its start and not where the former one was scrolled to.
          begins_ = engine::Point();
          show(Page{tab});
      }) {
    listening_.push_back(people().guests_came.listen([this] {
        // Noted on either page: without it an empty list could as well mean that no answer has
        // come yet.
        knows_guests_ = true;
        if (last_.page == Page::guests) showGuests();
    }));
    listening_.push_back(people().friends_came.listen([this] {
        if (last_.page == Page::friends) showFriends();
    }));
    widget<Button>(window, "invite").onClick([] { openWindow(DialogId::invite_friends); });
    // Run once now and again whenever the screen changes its size. The strip follows the window's
    // new width, so the window is set first.
    const auto fit_screen = [this, &window] {
        constexpr float edges = 24;
        auto& strip = widget<UIPageView>(window, "strip");
        window.setSize({widthAlongEdge(), window.size().height});
        strip.setSize({window.size().width - edges, strip.size().height});
        window.arrange();
        showStreet();
    };
    fit_screen();
    window.own(engine::engine().resized.listen(fit_screen));
    people().askForGuests();
    // Without a social network there are guests alone, and their tab is the title.
    window.find("tab2")->setVisible(people().ask(Shell::Friends::playing));
    // A remembered friends page is of no use when its tab is hidden.
    show(window.find("tab2")->visible() ? last_.page : Page::guests);
}

void FriendsView::closing() {
    last_.scrolled = widget<UIPageView>(window_, "strip").scrolled();
}

void FriendsView::show(Page page) {
    // Set before anything is asked, because the listeners compare their answer with this page.
    last_.page = page;
    tabs_.show(static_cast<int>(page));
    widget<UIPageView>(window_, "strip").removeAllItems();
    window_.find("invite")->setVisible(false);
    if (page == Page::guests) return showGuests();
    people().ask(Shell::Friends::playing);
    // The strip is empty until the friends come, and 0 keeps the message away meanwhile.
    finish(0);
}

// Takes the number of the text to show when the strip is empty, or 0 for none.
void FriendsView::finish(int nobody) {
    auto& strip = widget<UIPageView>(window_, "strip");
    strip.arrange();
    // Scrolls once and then forgets the place, so that later news does not move the strip under
    // the finger. While the strip is empty the place is kept for the cards still to come.
    if (begins_ && strip.content().childCount() > 0) strip.scrollTo(*std::exchange(begins_, std::nullopt));
    engine::Node& says = *window_.find("nobody");
    says.setVisible(nobody != 0);
    if (nobody) widget<Label>(says, "words").setText(getlang(nobody));
    showStreet();
}

void FriendsView::showStreet() {
    auto& strip = widget<UIPageView>(window_, "strip");
    showRoomLeft(window_, strip);
    // Only the message needs the street narrowed. In a strip of 1000 it then gets 640 at most.
    if (!window_.find("nobody")->visible()) return;
    // It comes out behind the bubble.
    constexpr float behind_bubble = 360;
    auto& street = widget<engine::Panel>(window_, "room_left");
    street.setSize({std::min(street.size().width, strip.size().width - behind_bubble), street.size().height});
    window_.arrange();
}

void FriendsView::showGuests() {
    constexpr int nobody_yet = 679304, ago = 679303;
    auto& strip = widget<UIPageView>(window_, "strip");
    // Emptied here too, as news may come while the guests are already shown.
    strip.removeAllItems();
    for (const Friends::Guest& guest : people().guests()) {
        auto card = engine::makeFromLayout(layout, "guest");
        widget<Sprite>(*card, "head").setImage(headPicture(guest.head));
        widget<Label>(*card, "level").setText(std::to_string(guest.level));
        widget<Label>(*card, "name").setText(getShortName(nameOfHospital(guest.name), widest_name, cut_name));
        widget<Label>(*card, "time").setText(fillText(ago, formatAge(app().server_time - guest.time)));
        card->find("likes")->setVisible(guest.likes);
        // Number and name are copied, since the list of guests may change before the tap.
        dynamic_cast<Button&>(*card).onClick([pid = guest.pid, name = guest.name] {
            closeWindow(DialogId::friends);
            setOut(pid, name);
        });
        strip.addItem(std::move(card));
    }
    // Nobody is said to be missing before the guests have been heard of.
    finish(knows_guests_ && people().guests().empty() ? nobody_yet : 0);
}

// Runs only when friends_came reports, so an empty list here is already an answer. That is why no
// flag is needed as for the guests.
void FriendsView::showFriends() {
    constexpr int none_plays = 679306;
    auto& strip = widget<UIPageView>(window_, "strip");
    strip.removeAllItems();
    for (const Shell::Friend& known : people().friends()) {
        auto card = engine::makeFromLayout(layout, "known");
        WebPictures::getInstance().show(known.id, known.picture, widget<Sprite>(*card, "picture"));
        widget<Label>(*card, "name").setText(getShortName(known.name, widest_name, cut_name));
        dynamic_cast<Button&>(*card).onClick([known] {
            // Tested before closing, so that the window stays open if the visit cannot begin.
            if (isBusy({Busy::editor, Busy::stage, Busy::tournament})) return;
            closeWindow(DialogId::friends);
            people().visit(known);
        });
        strip.addItem(std::move(card));
    }
    // Comes back only with the answer; show hides it on each change of page.
    window_.find("invite")->setVisible(true);
    finish(people().friends().empty() ? none_plays : 0);
}
