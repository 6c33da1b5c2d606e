/*
 * Lets the player pick a staff member and a book, and has the member read it. selectTag() fills
 * the list for one type of staff, choose() settles the member and takeBook() the book; each
 * redraws what depends on it. Reading only sends a request. The result comes back by two ways: the
 * roster reports who has read, which points out the risen figures, and the server's answer redraws
 * the window.
 */
#include "ui/staff/exp_book_view.h"

#include <array>
#include <cmath>
#include <map>
#include <utility>

#include "app/hospital_info.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/goods.h"
#include "app/views/offer_unless.h"
#include "app/views/send_once.h"
#include "data/lang.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "net/server_messages.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/figures.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/oneexp_ui.layout";
// Grades count from 1, books by item id: grade 3 is book 60013, and its name is text 630056.
constexpr int kinds = 3, books = last_book - first_book + 1, first_name = 630054;
constexpr int none_left = 630087, worth = 676810, next_star = 697865;

int owned(int book) {
    return HospitalInfo::getInstance().getExpBookByType(book - first_book + 1);
}

// What has risen is pointed out.
void point(engine::Node& figure) {
    figure.run(sequence(engine::scaleTo(0.12, 1.3f), engine::scaleTo(0.2, 1)));
}

// Remembers the texts as they stand on the screen, by label, so that learned() can compare them
// with the new ones without knowing what each figure means.
std::map<Label*, std::string> valuesIn(Panel& window) {
    std::map<Label*, std::string> values;
    for (const auto& [name, attribute] : staff_figures) {
        auto& value = widget<Label>(widget<Panel>(window, name), "value");
        values[&value] = value.text();
    }
    for (const char* const name : {"star", "progress"})
        values[&widget<Label>(window, name)] = widget<Label>(window, name).text();
    return values;
}

void celebrateStar(const engine::Node& portrait) {
    auto& light = addFlash(*portrait.parent(), "jjc/exp_upgrade", 1.0 / 24);
    light.setPosition(portrait.position());
}

}  // namespace

ExpBookView::ExpBookView(int book, const std::string& member)
    : book_(book),
      window_(loadLayout(*this, layout)),
      tabs_(window_, "tab", kinds, [this](int type) { selectTag(type); }),
      books_(window_, "book", books, [this](int grade) { takeBook(first_book + grade - 1); }) {
    setZ(1);
    keepOnScreen(window_);
    for (int grade = 1; grade <= books; ++grade)
        widget<Sprite>(widget<Button>(window_, "book" + std::to_string(grade)), "icon")
            .setImage("img/" + iconOf(first_book + grade - 1));
    widget<Button>(window_, "close").onClick([this] { remove(); });
    widget<Button>(window_, "use").onClick([this] { read(); });
    // Others may read as well; only the member shown here is of interest.
    listening_.push_back(StaffRoster::getInstance().read.listen([this](const RosterMember& member) {
        if (member.id == chosen_) learned();
    }));
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"use_expbook_resp", &ExpBookView::onUseExperienceBook}}));
    const auto* const reader = StaffRoster::getInstance().find(member);
    // selectTag() chooses the first of its list, so the wanted member has to be chosen after it.
    // Somebody who isn't in the roster is passed over, and the first type is shown.
    selectTag(reader ? reader->kind->tp : 1);
    if (reader) choose(member);
    takeBook(book);
    // The worth is worked out from the hospital's level at that moment, so it is renewed each
    // second without a tap.
    every(1, [this] { showWorth(); });
}

// Goes up through the ids, so the first one owned is the smallest.
int ExpBookView::bookAtHand() {
    for (int book = first_book; book <= last_book; ++book) {
        if (owned(book) > 0) return book;
    }
    return 0;
}

// The order stays while the page is open, whatever a new star would change about it.
void ExpBookView::selectTag(int type) {
    tabs_.show(type);
    auto& list = widget<engine::List>(window_, "members");
    list.clear();
    const auto members = StaffRoster::getInstance().getMemberListByType(type);
    for (const auto* const member : members) {
        auto& card = static_cast<Button&>(list.addItem(engine::makeFromLayout(layout, "reader")));
        // The name ties the card to its member: choose() looks the member up by it.
        card.setName(member->id);
        widget<Sprite>(card, "face").setImage(portraitOf(*member));
        showName(widget<Label>(card, "called"), *member);
        card.onClick([this, id = member->id] { choose(id); });
    }
    list.arrange();
    list.scrollTo({});
    choose(members.empty() ? "" : members.front()->id);
}

// Also serves to redraw the window, when it is called with `chosen_` itself; the assignment then
// changes nothing. It goes through all cards, not just the chosen one, and leaves their order
// alone. An empty or unknown id shows "nobody" in place of the details.
void ExpBookView::choose(const std::string& member_id) {
    chosen_ = member_id;
    auto& staff = StaffRoster::getInstance();
    for (engine::Node* const card : widget<engine::List>(window_, "members").items()) {
        const auto* const member = staff.find(card->name());
        if (member) {
            widget<Label>(*card, "level").setText(std::to_string(member->star));
            // Whom the book helps most.
            const LearnedMore more = moreByNextStar(member->id);
            widget<Label>(*card, "brings")
                .setText(more ? "+" + shortNumber(std::llround(more.experience)) : "");
        }
        // The chosen card can't be tapped again, nor can one whose member has left the roster; the
        // latter keeps its last words.
        static_cast<Button*>(card)->setEnabled(member && member->id != chosen_);
    }
    const auto* const member = staff.find(chosen_);
    window_.find("details")->setVisible(member != nullptr);
    window_.find("nobody")->setVisible(!member);
    if (member) showMember(*member);
    arrange();
}

void ExpBookView::showMember(const RosterMember& member) {
    auto& details = widget<Panel>(window_, "details");
    widget<Sprite>(details, "portrait").setImage(portraitOf(member));
    showName(widget<Label>(details, "name"), member);
    showStar(details, member);
    showFigures(details, member);
    const std::string more = learnedText(moreByNextStar(member.id));
    widget<Label>(details, "next_star").setText(more.empty() ? "" : fillText(next_star, more));
    showUse();
    for (int grade = 1; grade <= books; ++grade) {
        auto& cell = widget<Button>(details, "book" + std::to_string(grade));
        // A book that isn't owned stays in its place, pale and without a count.
        const int count = owned(first_book + grade - 1);
        widget<Label>(cell, "count").setText(count ? "x" + std::to_string(count) : "");
        widget<Sprite>(cell, "icon").setOpacity(count ? 255 : 90);
    }
}

void ExpBookView::showUse() {
    constexpr int has_learned_all = 631526;
    const auto* const member = StaffRoster::getInstance().find(chosen_);
    if (!member) return;
    // The first reason that holds is given, and 0 stands for none. Whoever has the top star is
    // told so even if there is no book left either.
    offerUnless(widget<Button>(window_, "use"), member->star >= top_star ? has_learned_all
                                                : owned(book_) > 0       ? 0
                                                                         : none_left);
}

void ExpBookView::takeBook(int book) {
    // Has to be set first, as showUse() and showWorth() both read it.
    book_ = book;
    showUse();
    const int grade = book - first_book + 1;
    books_.show(grade);
    widget<Label>(window_, "title").setText(getlang(first_name + grade - 1));
    showWorth();
    for (int other = 1; other <= books; ++other)
        widget<Button>(window_, "book" + std::to_string(other)).find("taken")->setVisible(other == grade);
    arrange();
}

void ExpBookView::showWorth() {
    const int in_it = bookExperience(book_, HospitalInfo::getInstance().getLevel());
    widget<Label>(window_, "worth").setText(fillText(worth, shortNumber(lessonWorth(in_it))));
}

void ExpBookView::read() {
    sendOnce("use_expbook", {{"item", book_}, {"m_id", chosen_}});
}

void ExpBookView::learned() {
    // The old texts must be taken before choose() writes the new ones over them; afterwards
    // nothing would differ and nothing would be pointed out.
    const auto before = valuesIn(window_);
    auto& star = widget<Label>(window_, "star");
    choose(chosen_);
    for (const auto& [label, text] : before) {
        if (label->text() != text) point(*label);
    }
    // A new star gets a light on the portrait besides. at() finds the label because valuesIn()
    // takes in "star" by the same name.
    if (star.text() != before.at(&star)) celebrateStar(widget<Sprite>(window_, "portrait"));
}

// After a success the counts and the use button are drawn anew, for the book may have been the
// last. Otherwise the window stays as it is.
void ExpBookView::onUseExperienceBook(const Value& answer) {
    if (doneOrTold(answer["ret"])) choose(chosen_);
}
