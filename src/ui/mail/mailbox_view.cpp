/*
 * Runs the mail window in two states: the list of envelopes, and one opened letter. open_ holds
 * the id of the letter being read and is empty in the list; showAll() and open() switch between
 * the two and resize the window. Letters are looked up by id when they are needed, since they can
 * go while the window is open. When the mail changes, a letter being read stays if it still
 * exists; otherwise the list is built again, or the window closes if no letters are left.
 */
#include "ui/mail/mailbox_view.h"

#include <algorithm>

#include "app/config/dialog_id.h"
#include "app/views/claimed.h"
#include "app/views/goods.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/keep_up.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr std::size_t most_envelopes = 5;
constexpr float letter_height = 388;
constexpr int mailbox = 632411, one_letter = 632412, gone_in = 632413;
constexpr int claim = 609114, fine = 502070, more_below = 676040;

Letters& mail() {
    return Letters::getInstance();
}

}  // namespace

MailboxView::MailboxView(Panel& window) : window_(window) {
    widget<Button>(window, "take_all").onClick([this] {
        // Stamped before takeAll(), while the envelopes that gifts_ points to are still in the
        // row.
        for (const auto& [envelope, id] : gifts_)
            stampClaimed(*envelope, [id = id] { return mail().isPaid(id); });
        mail().takeAll();
    });
    widget<Button>(window, "take").onClick([this] { act(); });
    widget<Button>(window, "remove").onClick([this] { throwAway(); });
    widget<Button>(window, "back").onClick([this] { showAll(); });
    mail().clean();
    // One that is being read stays open, as long as there is one.
    const auto show = [this] {
        if (!mail().find(open_)) showAll();
    };
    keepUp(window, show);
    window.own(mail().changed.listen([&window, show] { engine::stage().onceUntouched(window, show); }));
    showAll();
}

void MailboxView::showAll() {
    open_.clear();
    const auto& letters = mail().letters();
    if (letters.empty()) return closeWindow(DialogId::mail);
    widget<Label>(window_, "title").setText(getlang(mailbox));
    window_.find("all")->setVisible(true);
    window_.find("letter")->setVisible(false);

    auto& row = widget<Panel>(window_, "letters");
    row.removeChildren();
    // gifts_ holds plain pointers to the children just removed, so the two have to be emptied
    // together.
    gifts_.clear();
    for (std::size_t i = 0; i < std::min(letters.size(), most_envelopes); ++i) {
        const MailRecord& letter = letters[i];
        auto made = engine::makeFromLayout("ui/ui/mailbox_ui.layout", "envelope");
        auto& envelope = static_cast<Button&>(*made);
        envelope.setName("envelope" + std::to_string(i + 1));
        widget<Sprite>(envelope, "picture")
            .setImage(mail().isRead(letter) ? "mailbox/mail_read.png" : "mailbox/mail_new.png");
        widget<Label>(envelope, "heading").setText(letter.title());
        widget<Label>(envelope, "time").setText(fillText(gone_in, formatTime(letter.secondsLeft())));
        envelope.find("gift")->setVisible(letter.item != 0);
        if (letter.item) {
            showGoods(envelope, letter.item, letter.num);
            gifts_.emplace_back(&envelope, letter.id);
        }
        // Keeps the id and not the record, which may have gone by the time of the tap; open() then
        // falls back to the list.
        envelope.onClick([this, id = letter.id] { open(id); });
        // Only the ownership moves. The envelope stays where it is, so its pointer in gifts_ holds
        // until the row is emptied.
        row.adopt(std::move(made));
    }
    // As large as what has come.
    constexpr float envelope_height = 87, around = 140;
    const auto shown = static_cast<float>(row.childCount());
    // Never lower than for two envelopes: one letter gives 140 + 2 * 87 = 314, five give 575.
    window_.setSize({window_.size().width, around + std::max(shown, 2.f) * envelope_height});
    window_.find("alone")->setVisible(letters.size() == 1);
    auto& more = widget<Label>(window_, "more");
    more.setVisible(letters.size() > most_envelopes);
    // The sizes are unsigned, so no more than the count itself may be subtracted: three letters
    // give 0, six give 1.
    more.setText(fillText(more_below, letters.size() - std::min(letters.size(), most_envelopes)));
    // Asks all the letters, not just those with an envelope, so the button can be there for a gift
    // further down.
    window_.find("take_all")->setVisible(std::ranges::any_of(letters, [](const MailRecord& letter) {
        return letter.item != 0;
    }));
    window_.arrange();
}

void MailboxView::open(const std::string& id) {
    const MailRecord* const letter = mail().find(id);
    if (!letter) return showAll();
    open_ = id;
    window_.setSize({window_.size().width, letter_height});
    // A first tap on "remove" in one letter mustn't count towards the next one.
    second_tap_.forget();
    widget<Label>(window_, "title").setText(getlang(one_letter));
    window_.find("all")->setVisible(false);
    auto& page = widget<Panel>(window_, "letter");
    page.setVisible(true);
    widget<Label>(page, "heading").setText(letter->title());
    auto& text = widget<engine::List>(page, "text");
    text.clear();
    auto words = engine::makeFromLayout("ui/ui/mailbox_ui.layout", "words");
    static_cast<Label&>(*words).setText(letter->text());
    text.addItem(std::move(words));
    text.arrange();
    widget<Label>(page, "time").setText(fillText(gone_in, formatTime(letter->secondsLeft())));
    auto& enclosed = widget<Panel>(page, "enclosed");
    enclosed.setVisible(letter->item != 0);
    if (letter->item) showGoods(enclosed, letter->item, letter->num);
    // throwAway() ends in the same take() as a claim, so only a letter without a gift offers it.
    page.find("remove")->setVisible(letter->item == 0);
    widget<Button>(page, "take").setText(getlang(letter->item ? claim : fine));
    window_.arrange();
    // Comes last, when the page is filled and open_ is set: a change that follows finds this
    // letter and leaves it open.
    mail().read(*letter);
}

// One button with two meanings. With a gift it claims it; without one it goes back to the list
// while some letter still holds a gift, and otherwise closes the window.
void MailboxView::act() {
    const MailRecord* const letter = mail().find(open_);
    if (letter && letter->item) {
        // The id is copied into the check, because showAll() clears open_ and the stamp may still
        // ask after that.
        stampClaimed(widget<Panel>(window_, "letter"), [id = open_] { return mail().isPaid(id); });
        return mail().take(*letter);
    }
    const bool others =
        std::ranges::any_of(mail().letters(), [](const MailRecord& other) { return other.item != 0; });
    others ? showAll() : closeWindow(DialogId::mail);
}

void MailboxView::throwAway() {
    if (!second_tap_.on()) return;
    if (const MailRecord* const letter = mail().find(open_)) mail().take(*letter);
}
