/*
 * Shows the letters of UnionLetters as rows, with one of them open in full. showMessageList
 * rebuilds the rows at the start, after a tap on a row and whenever `changed` fires; selectMsg
 * builds the sheet of a single letter and then passes it to read(). They share `open_`:
 * showMessageList picks another letter when the id there is gone, and draws the row with that id
 * as the open one. The buttons that remove or shield call UnionLetters and redraw nothing
 * themselves.
 */
#include "ui/unions/union_letters_page.h"

#include <string>

#include "app/app.h"
#include "app/controls/confirm_boxes.h"
#include "app/display.h"
#include "app/unions/union_letters.h"
#include "app/unions/union_mgr.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/unions/letter_sheet.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int room_for = 20;
constexpr const char* layout = "ui/ui/union_letters.layout";

UnionLetters& mail() {
    return UnionLetters::getInstance();
}

// How long ago it was sent.
std::string ageOf(const UnionLetters::Letter& letter) {
    return formatAge(app().server_time - letter.time);
}

}  // namespace

UnionLettersPage::UnionLettersPage(Panel& page, UnionPages& pages) : page_(page), pages_(pages) {
    onSecondTap(widget<Button>(page, "remove_all"), [] { mail().removeAll(); });
    changed_ = mail().changed.listen([this] { showMessageList(); });
    showMessageList();
}

void UnionLettersPage::showMessageList() {
    constexpr int from = 630661;
    const auto& letters = mail().getMsg();
    page_.find("all")->setVisible(!letters.empty());
    page_.find("nobody")->setVisible(letters.empty());
    // Everything below needs at least one letter, since begin() is dereferenced to choose the one
    // to open.
    if (letters.empty()) {
        constexpr int write_to_members = 630670, join_first = 693301;
        const bool belongs = UnionMgr::getInstance().getUnionInfo().exists();
        widget<Label>(*page_.find("nobody"), "words")
            .setText(getlang(belongs ? write_to_members : join_first));
        return;
    }
    // `open_` starts at 0 and can outlive a removed letter, so it is checked at every refresh.
    // This comes before the rows are made, because their layout depends on `open_`.
    if (!letters.contains(open_)) selectMsg(letters.begin()->first);
    auto& rows = widget<engine::List>(page_, "letters");
    rows.clear();
    for (const auto& [id, letter] : letters) {
        auto row = engine::makeFromLayout(layout, id == open_ ? "open" : "closed");
        widget<engine::Sprite>(*row, "mark")
            .setImage(letter.read ? "kit/icon_mail_read.png" : "kit/icon_mail.png");
        widget<Label>(*row, "name").setText(fillText(from, nameOfHospital(letter.name)));
        widget<Label>(*row, "words").setText(getShortName(letter.text, 20, 20));
        widget<Label>(*row, "time").setText(ageOf(letter));
        // selectMsg sets `open_` first; the rebuilt rows then show the tapped letter as open and
        // the former one as closed.
        static_cast<Button&>(*row).onClick([this, id = id] {
            selectMsg(id);
            showMessageList();
        });
        rows.addItem(std::move(row));
    }
    rows.arrange();
    widget<Label>(page_, "count").setText(std::to_string(letters.size()) + "/" + std::to_string(room_for));
}

// The id has to be in getMsg(), as at() throws for an unknown one.
void UnionLettersPage::selectMsg(std::int64_t id) {
    open_ = id;
    const UnionLetters::Letter& letter = mail().getMsg().at(id);
    auto& place = widget<Panel>(page_, "letter");
    place.removeChildren();
    auto& page = static_cast<Panel&>(place.adopt(engine::makeFromLayout(layout, "letter")));
    widget<engine::Sprite>(page, "face").setImage(headPicture(letter.head));
    widget<Label>(page, "name").setText(nameOfHospital(letter.name));
    widget<Label>(page, "level").setText(std::to_string(letter.level));
    // titleText clamps its number to at least 1, so a title of 0 would get the first title's word;
    // it is left blank here instead.
    widget<Label>(page, "title").setText(letter.title == UnionTitle{} ? "" : titleText(letter.title));
    widget<Label>(page, "time").setText(ageOf(letter));
    auto& text = widget<engine::List>(page, "text");
    widget<Label>(text, "words").setText(shownText(letter.text));
    text.arrange();
    // Sender and name are copied, so the callback doesn't need the letter to be there still when
    // it is tapped.
    widget<Button>(page, "reply").onClick([this, who = letter.sender, name = letter.name] {
        writeLetter(pages_.window(), who, nameOfHospital(name));
    });
    widget<Button>(page, "remove").onClick([id] { mail().remove(id); });
    widget<Button>(page, "shield").onClick([this, who = letter.sender, name = letter.name] {
        constexpr int sure = 632774, yes = 603521;
        NoticeBox::show(pages_.window(), fillText(sure, nameOfHospital(name)), std::string(getlang(yes)),
                        [who, name] { mail().shield(who, name); });
    });
    place.arrange();
    mail().read(letter);
}
