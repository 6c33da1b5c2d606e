/*
 * Shows one page of the books at a time in a common window. A page's layout and screen are made
 * when it is first wanted and kept from then on. A press on a tab and a request from outside both
 * end in show(), which hides the other pages and then asks the chosen screen to bring itself up to
 * date.
 */
#include "ui/books/hospital_books.h"

#include "engine/layout.h"
#include "ui/books/control_view.h"
#include "ui/books/hospital_info_page.h"
#include "ui/books/record_pages.h"

using engine::Panel;
using engine::widget;

namespace {

struct PageType {
    const char* layout;
    MakeScreen make;
};
const PageType& typeOf(BooksPage page) {
    static const std::array types = {
        PageType{"ui/ui/hospitalinfo_ui_2.layout", screen<HospitalInfoPage>()},
        PageType{"ui/ui/hospitalinfo_ui_3.layout", screen<DiseasesPage>()},
        PageType{"ui/ui/hospitalinfo_ui_4.layout", screen<StaffPage>()},
        PageType{"ui/ui/control_ui.layout", screen<ControlView>()},
    };
    // Pages count from 1, so page 1 takes entry 0; at() throws for a number outside 1 to 4.
    return types.at(static_cast<std::size_t>(page) - 1);
}

}  // namespace

HospitalBooks::HospitalBooks(Panel& window)
    : window_(window),
      tabs_(window, "tab", static_cast<int>(pages_.size()), [this](int page) { show(BooksPage{page}); }) {
    show(BooksPage::figures);
}

HospitalBooks::~HospitalBooks() = default;

void HospitalBooks::asked(const std::any& page, const std::any&) {
    if (const auto* const wanted = std::any_cast<BooksPage>(&page)) show(*wanted);
}

void HospitalBooks::show(BooksPage page) {
    tabs_.show(static_cast<int>(page));
    Shown& shown = pages_.at(static_cast<std::size_t>(page) - 1);
    if (!shown.screen) {
        auto& content = widget<Panel>(window_, "content");
        shown.root = loadLayout(content, typeOf(page).layout);
        shown.root->setPosition({content.size().width / 2, content.size().height / 2});
        shown.screen = typeOf(page).make(*shown.root);
    }
    for (const Shown& one : pages_) {
        if (one.root) one.root->setVisible(&one == &shown);
    }
    // This runs at every showing, so a page kept from earlier gets its chance to renew what it
    // shows.
    shown.screen->asked({}, {});
}
