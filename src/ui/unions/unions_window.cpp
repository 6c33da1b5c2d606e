/*
 * Switches between the pages of the unions' window. `types` says how a page is made and where it
 * leads back to, and two arrays give the tabs of members and of others. show() is the one way to a
 * page, be it from a tab, from "back", from another page through UnionPages or after a look at a
 * union. It closes or hides the page before, then uses a hidden one again or makes a new one.
 * `open_` holds these pages, and `page_` names the one on show. When the player has come to belong
 * to a union, begin() drops them all and starts anew.
 */
#include "ui/unions/unions_window.h"

#include <algorithm>
#include <array>
#include <functional>
#include <iterator>
#include <optional>
#include <string>

#include "app/unions/union_letters.h"
#include "app/unions/union_mgr.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "ui/unions/home_page.h"
#include "ui/unions/union_applications.h"
#include "ui/unions/union_form.h"
#include "ui/unions/union_info.h"
#include "ui/unions/union_letters_page.h"
#include "ui/unions/union_list.h"
#include "ui/unions/union_signs.h"

using engine::Panel;
using engine::widget;

namespace {

using Make = std::unique_ptr<DialogScreen> (*)(Panel& root, UnionPages& pages);

template <class Page>
std::unique_ptr<DialogScreen> make(Panel& root, UnionPages& pages) {
    return std::make_unique<Page>(root, pages);
}

struct PageType {
    UnionPage page;
    const char* layout;
    Make make;
    // Where "back" leads, and whose tab is the page's.
    std::optional<UnionPage> from = {};
    // Stays as the player leaves it until the window closes.
    bool is_kept = false;
};
// A page needs a row here before it can be shown. Two pairs share a layout: `own` with `other`,
// and `founding` with `form`.
constexpr PageType types[] = {
    {UnionPage::own, "ui/ui/union_info.layout", make<OwnUnionPage>},
    {UnionPage::applications, "ui/ui/union_applications.layout", make<UnionApplications>},
    {UnionPage::letters, "ui/ui/union_letters.layout", make<UnionLettersPage>},
    {UnionPage::home, "ui/ui/union_home.layout", make<UnionHomePage>},
    {UnionPage::list, "ui/ui/union_list.layout", make<UnionList>, {}, true},
    {UnionPage::other, "ui/ui/union_info.layout", make<OtherUnionPage>, UnionPage::list},
    {UnionPage::founding, "ui/ui/union_form.layout", make<UnionForm>, {}, true},
    {UnionPage::form, "ui/ui/union_form.layout", make<UnionForm>, UnionPage::own},
};

// Those of a member, and those of everybody else, in the order of their tabs.
constexpr std::array own_pages = {UnionPage::own, UnionPage::list, UnionPage::applications,
                                  UnionPage::letters, UnionPage::home};
// showMarks() names tabs by their place in these arrays, so a new order here has to be followed
// there.
constexpr std::array other_pages = {UnionPage::founding, UnionPage::list, UnionPage::letters};

bool belongs() {
    return UnionMgr::getInstance().getUnionInfo().exists();
}

// The page must be in `types`: the result of the search is dereferenced without a check.
const PageType& typeOf(UnionPage page) {
    return *std::ranges::find(types, page, &PageType::page);
}

// Counts from 1, with 0 for a page that has no tab in the array, so that the result also serves as
// a condition. `letters` is 4 among own_pages and 3 among other_pages; `home` is 0 among the
// latter.
template <std::size_t count>
int tabOf(const std::array<UnionPage, count>& pages, UnionPage page) {
    const auto found = std::ranges::find(pages, page);
    return found == pages.end() ? 0 : static_cast<int>(found - pages.begin()) + 1;
}

}  // namespace

UnionsWindow::UnionsWindow(Panel& window)
    : window_(window),
      own_tabs_(window, "own", static_cast<int>(own_pages.size()),
                [this](int tab) { show(own_pages.at(static_cast<std::size_t>(tab) - 1)); }),
      other_tabs_(window, "other", static_cast<int>(other_pages.size()),
                  [this](int tab) { show(other_pages.at(static_cast<std::size_t>(tab) - 1)); }) {
    auto& unions = UnionMgr::getInstance();
    auto& letters = UnionLetters::getInstance();
    // Others have risen, or have other names.
    unions.askAgain();
    letters.update();
    // Whoever leaves closes it, and looks for no other union behind it.
    moved_ = unions.moved.listen([this] {
        if (belongs()) begin();
    });
    // Whoever asked for the look, its answer leads to this page; a tap in the list of unions does
    // no more than ask.
    looked_ = unions.looked.listen([this] { show(UnionPage::other); });
    changed_ = unions.changed.listen([this] { showMarks(); });
    letters_ = letters.changed.listen([this] { showMarks(); });
    // `from` is set here, because show() hides the button for pages without it.
    widget<engine::Button>(window, "back").onClick([this] { show(*typeOf(page_).from); });
    begin();
}

UnionsWindow::~UnionsWindow() = default;

void UnionsWindow::asked(const std::any& union_id, const std::any& page) {
    const auto* const id = std::any_cast<std::string>(&union_id);
    if (id && *id != UnionMgr::getInstance().getUnionInfo().union_id) UnionMgr::getInstance().look(*id);
    const auto* const wanted = std::any_cast<UnionPage>(&page);
    // A member may ask for any page, everybody else for those with a tab of their own: `letters`
    // is shown to both, while `home` is ignored for who has no union.
    const bool is_there = belongs() || (wanted && tabOf(other_pages, *wanted));
    if (!wanted || !is_there) return;
    show(*wanted);
    // show() has just put the page into `open_`, so at() finds it. The page itself gets the
    // request too.
    open_.at(page_).screen->asked({}, page);
}

void UnionsWindow::begin() {
    window_.find("inside")->setVisible(belongs());
    window_.find("outside")->setVisible(!belongs());
    // Kept pages go as well, or the list and the form would come back as they were before the
    // player joined. The map is emptied before show(), which would otherwise close the old page a
    // second time.
    for (auto& [page, kept] : open_) close(kept);
    open_.clear();
    // More players look for a union than found one.
    show(belongs() ? own_pages.front() : UnionPage::list);
    showMarks();
}

void UnionsWindow::show(UnionPage page) {
    const PageType& type = typeOf(page);
    const UnionPage tab = type.from.value_or(page);
    // They are drawn at once, and the page before with them.
    if (const int own = tabOf(own_pages, tab)) own_tabs_.show(own);
    if (const int other = tabOf(other_pages, tab)) other_tabs_.show(other);
    if (const auto before = open_.find(page_); before != open_.end()) {
        // From the list to a union, the list is hidden and waits; on the way back the union's page
        // is closed and the list appears as it was. A kept page that is asked for while it is on
        // show is closed and made anew.
        if (typeOf(page_).is_kept && page != page_) {
            before->second.root->setVisible(false);
        } else {
            close(before->second);
            open_.erase(before);
        }
    }
    page_ = page;
    window_.find("back")->setVisible(type.from.has_value());
    if (const auto kept = open_.find(page); kept != open_.end()) return kept->second.root->setVisible(true);
    auto& content = widget<Panel>(window_, "content");
    Panel& root = loadLayout(content, type.layout);
    root.setPosition({content.size().width / 2, content.size().height / 2});
    OpenPage& made = open_[page];
    made.root = root;
    made.screen = type.make(root, *this);
}

void UnionsWindow::close(OpenPage& page) {
    // The screen refers to the root's panel, so it goes first.
    page.screen.reset();
    if (page.root) page.root->remove();
}

void UnionsWindow::showMarks() {
    const UnionRecord& own = UnionMgr::getInstance().getUnionInfo();
    showPennants(window_, own.badge);
    // Only who can answer them.
    const bool applied = own.mayLead() && !own.apply_info.empty();
    const bool unread = UnionLetters::getInstance().unread() > 0;
    // The third and fourth of own_pages are the applications and the letters; the letters are the
    // third of other_pages.
    for (const auto& [tab, is_new] : {std::pair{"own3", applied}, {"own4", unread}, {"other3", unread}})
        window_.find(tab)->find("new")->setVisible(is_new);
}
