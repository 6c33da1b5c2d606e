/*
 * Swaps the pages of the unions' window. A tab, the back button, a union that was looked up or a
 * request from elsewhere names a page; show() finds its row in the table, loads that layout into
 * "content" and makes the screen that runs it. Members and everybody else have their own tabs, and
 * begin() picks the set and its first page, at the start and again when UnionMgr reports a move.
 */
#include "ui/unions/grang_union_view.h"

#include <algorithm>
#include <array>
#include <functional>
#include <iterator>
#include <optional>
#include <string>

#include "app/unions/union_mgr.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "ui/unions/home_page.h"
#include "ui/unions/union_form.h"
#include "ui/unions/union_info.h"
#include "ui/unions/union_list.h"

using engine::Panel;
using engine::widget;

namespace {

using Make = std::unique_ptr<DialogScreen> (*)(Panel& root, UnionPages& pages);

// Gives the constructors of the pages one common signature, so that the table can hold them as
// plain function pointers.
template <class Page>
std::unique_ptr<DialogScreen> make(Panel& root, UnionPages& pages) {
    return std::make_unique<Page>(root, pages);
}

struct PageType {
    UnionPage page;
    const char* layout;
    Make make;
    // Where "back" leads.
    std::optional<UnionPage> from = {};
};
// show() and "back" use the row they find without a check, so a page that can be shown must have
// one here.
constexpr PageType types[] = {
    {UnionPage::own, "ui/ui/union_own.layout", make<OwnUnionPage>},
    {UnionPage::home, "ui/ui/union_home.layout", make<UnionHomePage>},
    {UnionPage::list, "ui/ui/union_list.layout", make<UnionList>},
    {UnionPage::other, "ui/ui/union_other.layout", make<OtherUnionPage>, UnionPage::list},
    {UnionPage::form, "ui/ui/union_form.layout", make<UnionForm>, UnionPage::own},
};

// Those of a member, and those of everybody else, in the order of their tabs.
constexpr std::array own_pages = {UnionPage::own, UnionPage::list, UnionPage::home};
constexpr std::array other_pages = {UnionPage::form, UnionPage::list};

bool belongs() {
    return UnionMgr::getInstance().getUnionInfo().exists();
}

// Tabs count from 1, and 0 says that the page has no tab in this set: the list gives 2 in both
// sets, the home page 3 for members and 0 for the others.
template <std::size_t count>
int tabOf(const std::array<UnionPage, count>& pages, UnionPage page) {
    const auto found = std::ranges::find(pages, page);
    return found == pages.end() ? 0 : static_cast<int>(found - pages.begin()) + 1;
}

}  // namespace

GrangUnionView::GrangUnionView(Panel& window)
    : window_(window),
      own_tabs_(window, "own", static_cast<int>(own_pages.size()),
                [this](int tab) { show(own_pages.at(static_cast<std::size_t>(tab) - 1)); }),
      other_tabs_(window, "other", static_cast<int>(other_pages.size()),
                  [this](int tab) { show(other_pages.at(static_cast<std::size_t>(tab) - 1)); }) {
    auto& unions = UnionMgr::getInstance();
    moved_ = unions.moved.listen([this] { begin(); });
    looked_ = unions.looked.listen([this] { show(UnionPage::other); });
    widget<engine::Button>(window, "back").onClick([this] {
        const auto type = std::ranges::find(types, page_, &PageType::page);
        show(type->from.value_or(UnionPage::list));
    });
    begin();
}

GrangUnionView::~GrangUnionView() = default;

void GrangUnionView::asked(const std::any& union_id, const std::any& page) {
    // This form of any_cast gives null for an empty value or another type, so either argument can
    // be left out. The id must be a std::string; its page comes when looked fires.
    if (const auto* const id = std::any_cast<std::string>(&union_id)) UnionMgr::getInstance().look(*id);
    const auto* const wanted = std::any_cast<UnionPage>(&page);
    if (!wanted || !belongs()) return;
    show(*wanted);
    // Goes to the screen that show() has just made; the home page answers by opening the key
    // boxes.
    screen_->asked({}, page);
}

void GrangUnionView::begin() {
    window_.find("inside")->setVisible(belongs());
    window_.find("outside")->setVisible(!belongs());
    show(belongs() ? own_pages.front() : other_pages.front());
}

void GrangUnionView::show(UnionPage page) {
    const auto type = std::ranges::find(types, page, &PageType::page);
    page_ = page;
    if (const int tab = tabOf(own_pages, page)) own_tabs_.show(tab);
    if (const int tab = tabOf(other_pages, page)) other_tabs_.show(tab);
    // Whoever has no union has come to the form by its tab.
    window_.find("back")->setVisible(type->from && (belongs() || type->from != UnionPage::own));
    // The screen goes first, as it may hold references into the layout that is removed next.
    screen_.reset();
    if (root_) root_->remove();
    auto& content = widget<Panel>(window_, "content");
    root_ = loadLayout(content, type->layout);
    root_->setPosition({content.size().width / 2, content.size().height / 2});
    screen_ = type->make(*root_, *this);
}
