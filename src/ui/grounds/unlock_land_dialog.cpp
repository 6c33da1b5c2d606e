/*
 * Shows how many cards of each colour a land needs and how many are held, sells the missing ones
 * for gems and asks the server to open the land. asked() sets land_ and draws; until then it is
 * Land::none, and buy() and unlock() do nothing. buy() sends gem_to_card, and gem_to_card_resp()
 * draws again from the current record of the hospital. The counts are not kept here: cardsOf()
 * reads them anew each time.
 */
#include "ui/grounds/unlock_land_dialog.h"

#include <algorithm>
#include <array>
#include <string>

#include "app/config/game_config.h"
#include "app/dataModel/currency_report.h"
#include "app/dataModel/hospital_info.h"
#include "app/logic/sound_manager.h"
#include "app/net_sock.h"
#include "app/views/paying.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/protoagent.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr int refused = 670022;
constexpr engine::Color plenty{67, 64, 94}, too_few{239, 91, 108};

// In the order in which the table of lands has them. The letter names a colour on the wire and in the layout.
struct CardColour {
    const char* letter;
    HospitalKey key;
    // A pointer to the getter, so that one loop can serve all the colours.
    int (HospitalInfo::*held)();
};
// The place in this array is also the index into num and item of a land's row. Another order here
// would give a colour the need and the price of another.
constexpr std::array<CardColour, 3> colours = {
    {{"b", HospitalKey::blue_cards, &HospitalInfo::GetBlueCard},
     {"y", HospitalKey::yellow_cards, &HospitalInfo::GetYellowCard},
     {"p", HospitalKey::purple_cards, &HospitalInfo::GetPurpleCard}}};

struct Cards {
    int held, needed;
    // Never below 0: with 7 held and 5 needed nothing is missing, with 2 held it is 3.
    int missing() const { return std::max(0, needed - held); }
    // For the missing ones, in gems.
    long long price;
};

// Uses the row without a check, so the land must be in the table.
Cards cardsOf(Land land, std::size_t colour) {
    const auto& row = *vexa_table_land::get_data(static_cast<int>(land));
    Cards cards{(HospitalInfo::getInstance().*colours[colour].held)(), row.num[colour]};
    // Filled in last, because missing() needs both counts.
    cards.price = gemsForCards(row.item[colour], cards.missing()).value_or(0);
    return cards;
}

}  // namespace

UnlockLand::UnlockLand(engine::Panel& window)
    : window_(window),
      answers_(
          protoagent::getInstance().listen(*this, {{"gem_to_card_resp", &UnlockLand::gem_to_card_resp}})) {
    for (std::size_t colour = 0; colour < colours.size(); ++colour) {
        // The handler keeps the index by value, as the loop variable is gone when the button is
        // tapped.
        widget<Button>(widget<engine::Panel>(window, colours[colour].letter), "buy").onClick([this, colour] {
            buy(colour);
        });
    }
    widget<Button>(window, "confirm").onClick([this] { unlock(); });
    SoundManager::getInstance().setVolumeSize(false);
}

// Takes back the setVolumeSize(false) of the constructor, whichever way the window goes.
UnlockLand::~UnlockLand() {
    SoundManager::getInstance().setVolumeSize(true);
}

void UnlockLand::asked(const std::any& extra1, const std::any&) {
    if (const auto* land = std::any_cast<Land>(&extra1)) OnOpenDialog(*land);
}

void UnlockLand::OnOpenDialog(Land land) {
    land_ = land;
    // A first tap made for another land must not count for this one.
    second_tap_.forget();
    show();
}

void UnlockLand::show() {
    bool enough = true;
    for (std::size_t colour = 0; colour < colours.size(); ++colour) {
        auto& card = widget<engine::Panel>(window_, colours[colour].letter);
        const Cards cards = cardsOf(land_, colour);
        const bool missing = cards.missing() > 0;
        // One colour that falls short is enough to keep the confirm button disabled.
        enough = enough && !missing;

        auto& held = widget<Label>(card, "have");
        held.setText(std::to_string(cards.held));
        held.setColor(missing ? too_few : plenty);
        widget<Label>(card, "need").setText(std::to_string(cards.needed));
        widget<Label>(card, "price").setText(std::to_string(cards.price));
        widget<Button>(card, "buy").setVisible(missing);
        // Gives back the button that buy() disabled while the answer was on its way.
        widget<Button>(card, "buy").setEnabled(true);
        widget<engine::Sprite>(card, "enough").setVisible(!missing);
    }
    widget<Button>(window_, "confirm").setEnabled(enough);
    window_.arrange();
}

void UnlockLand::buy(std::size_t colour) {
    if (land_ == Land::none) return;
    // The colour goes along, so that a tap on one colour and a tap on another are told apart.
    if (!second_tap_.on(static_cast<int>(colour))) return;
    second_tap_.forget();
    // Counted again at the tap, since the cards held may have changed since the window was drawn.
    const Cards cards = cardsOf(land_, colour);
    if (!hasGems(cards.price)) return;
    const char* const letter = colours[colour].letter;
    // Stays disabled until show() runs again, or further taps could order the same cards twice
    // before the answer comes.
    widget<Button>(widget<engine::Panel>(window_, letter), "buy").setEnabled(false);
    net_sock::getInstance().send("gem_to_card", {{"card", letter}, {"num", std::to_string(cards.missing())}});
}

// The hospital's record has come before it.
void UnlockLand::gem_to_card_resp(const Value& answer) {
    const std::string letter = answer["card"].text();
    // Compares the text, not the pointers, because the letter from the answer is a std::string. A
    // letter that is not in the table counts as a refusal.
    const auto* const colour = std::ranges::find(colours, letter, &CardColour::letter);
    if (colour == colours.end()) {
        toast(refused);
    } else {
        reportCardsBought(colour->key, answer["num"].integer());
    }
    // Drawn after a refusal too, so that the buy button can be used again.
    if (land_ != Land::none) show();
}

// Does not count the cards itself but relies on show() enabling the confirm button only when none
// are missing. The window closes without waiting for an answer.
void UnlockLand::unlock() {
    if (land_ == Land::none) return;
    net_sock::getInstance().send("zone_unlock", {{"z_id", std::to_string(static_cast<int>(land_))}});
    SoundManager::getInstance().playSound(SOUND_TYPE::UNLOCK_MAP_MUSIC);
    closeWindow(DialogId::UNLOCK_LAND);
}
