#include <algorithm>

#include "app/mail/letters.h"
#include "hospital_game.h"
#include "server/mail.h"

namespace {

class Mailbox : public HospitalGame {};

// It has room for five.
TEST_F(Mailbox, ShowsANewLetterBeforeThoseThatAreRead) {
    constexpr int year_is_over = 10103;
    auto& mail = Letters::getInstance();
    for (int i = 0; i < 6; ++i) sendLetter(player(), {.words = year_is_over});
    ASSERT_TRUE(until([&] { return mail.unread() >= 6; }));
    const auto next = [&] { return *std::ranges::find(mail.letters(), 0, &MailRecord::item); };
    while (mail.unread() > 1) mail.read(next());
    EXPECT_FALSE(mail.isRead(next()));
}

}  // namespace
