/*
 * Sells devices and runes from the build menu. buyDevice() leaves the paying to afford() and adds
 * the device in its callback. useRune() first turns away a rune that already runs or can't be
 * paid, then asks in a ConfirmBox, whose button leads to takeRune(). A rune that is in the bag
 * counts as costing nothing throughout.
 */
#include "ui/rooms/purchases.h"

#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_box.h"
#include "app/devices/device_mgr.h"
#include "app/prices/paying.h"
#include "app/records/patient_limit.h"
#include "app/things/belongings.h"
#include "app/views/open_while.h"
#include "app/views/windows.h"
#include "data/devices.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/possessions.h"
#include "ui/rooms/recent_runes.h"

namespace {

constexpr int use_it = 609439, use_button = 603222;

// Whether the rune was asked for.
bool requestRune(int rune) {
    auto& things = Belongings::getInstance();
    // Two runes go through useAtOnce(), the others through startBooster(). Either result tells
    // takeRune() whether to count the use.
    return rune == whirlwind || rune == energy_drink ? things.useAtOnce(rune) : things.startBooster(rune);
}

// What it does, and whether anybody is left whom it could bring.
std::string wordsAbout(const RuneRow& rune) {
    constexpr int still_today = 609105;
    const std::string words(getlang(rune.desc));
    const bool brings_patients = rune.id == perk::time_between_patients.booster;
    // The extra line is for the one booster that shortens the time between patients, and only when
    // exactly 0 are left.
    if (!brings_patients || app().record<PatientLimit>().left != 0) return words;
    return words + "\n" + fillText(still_today, 0);
}

// One from the bag costs nothing.
long long gemsFor(int rune) {
    return runesHeld(rune) > 0 ? 0 : runePrice(rune).gems;
}

void takeRune(int rune) {
    closeWindow(DialogId::build_menu);
    // The menu closes in any case, but a rune that was refused does not move up among the recent
    // ones.
    if (requestRune(rune)) RecentRuneRecord::getInstance().updateRuneUsed(rune);
}

}  // namespace

Price devicePrice(int device) {
    // The id must be one that the table knows, because the row is used without a test.
    const auto& row = *DeviceRow::get(device);
    return DeviceMgr::priceOf(row);
}

Price runePrice(int rune) {
    return Belongings::priceOf(rune);
}

int runesHeld(int rune) {
    return Belongings::getInstance().inStock(rune);
}

void buyDevice(int device) {
    afford(devicePrice(device), [device](bool in_gems) {
        closeWindow(DialogId::build_menu);
        DeviceMgr::getInstance().addItem(device, in_gems);
    });
}

void useRune(engine::Panel& menu, int rune) {
    const auto& row = *RuneRow::get(rune);
    // This is both the price in the box and the limit that keeps it open.
    const long long gems = gemsFor(rune);
    // Of one that runs there can't be another, and it says so.
    if (auto& things = Belongings::getInstance(); things.isBoosterOn(rune))
        return static_cast<void>(things.startBooster(rune));
    if (!hasGems(gems)) return;
    // The box stays while the rune costs no more than it says. If it opened at 0 for a rune from
    // the bag and that one is used elsewhere, gemsFor() gives the full price, say 20, and 20 <= 0
    // ends it. A price that falls leaves it open.
    openWhile(ConfirmBox::show(menu, {.title = fillText(use_it, getlang(row.name)),
                                      .text = wordsAbout(row),
                                      .picture = "img/bag_rune_" + std::to_string(rune) + ".png",
                                      .choices = {{std::string(getlang(use_button)),
                                                   [rune] { takeRune(rune); },
                                                   ConfirmBox::blue,
                                                   {.gems = gems}}}}),
              [rune, gems] { return gemsFor(rune) <= gems; });
}
