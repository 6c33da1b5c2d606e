/*
 * Keeps the mailbox building in step with the letters: its picture, the moving sign on it and the
 * count handed to Greetings. begin() finds the building and listens for changes, and each change
 * runs showGiftBox(). Taps and the greeting share open().
 */
#include "ui/mail/mailbox.h"

#include "app/config/dialog_id.h"
#include "app/mail/letters.h"
#include "app/map/objects_loader.h"
#include "app/views/greetings.h"
#include "app/views/heralds.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "engine/animation.h"

namespace {

constexpr int no_mail = 632415;

void open() {
    // Without letters the mail window would close itself at once, so a toast answers instead.
    if (Letters::getInstance().letters().empty()) return toast(no_mail);
    openWindow(DialogId::mail);
}

}  // namespace

void Mailbox::begin() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("mailbox");
    if (!building) return;
    building_ = *building;
    building->onTap(open);
    building->onVisitorsTap(open);
    auto& letter = building->addSign("mailbox/mail_new.png", {});
    letter.setAnchor({0.5f, 0.5f});
    letter.setPosition({building->size().width / 2, building->size().height + 8});
    letter_ = letter;
    changed_ = Letters::getInstance().changed.listen([this] { showGiftBox(); });
    showGiftBox();
}

void Mailbox::showGiftBox() {
    // Counted before the handles are checked, so the greeting keeps up even when the building or
    // its sign has gone.
    Greetings::getInstance().count(Greeting::letters, Letters::getInstance().unread(), open);
    if (!building_ || !letter_) return;
    const auto& mail = Letters::getInstance();
    const bool news = mail.unread() > 0;
    building_->setImage(mail.letters().empty() ? "mailbox/mailbox_empty.png"
                        : news                 ? "mailbox/mailbox_new.png"
                                               : "mailbox/mailbox_read.png");
    // Each change comes through here: without this, another loop would start on the sign while the
    // last one still ran.
    letter_->stopActions();
    Heralds::getInstance().show(Herald::letters, *letter_, news);
    if (!news) return;
    letter_->run(engine::loop("mailbox/letter", 1.0 / 24));
}
