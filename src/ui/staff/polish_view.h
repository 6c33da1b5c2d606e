#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/staff/gear_bag.h"
#include "engine/registration.h"
#include "engine/widgets/veil.h"
#include "framework/value.h"
#include "ui/staff/ten_tries.h"

// A piece that somebody wears, and its three lines: each can be drawn anew, once or ten times, in the hope of
// a better one. It stands over the staff window.
class PolishView final : public engine::Veil {
 public:
    // `swap` opens the choice of another piece for the slot.
    PolishView(std::string member, int slot, std::string piece, std::function<void()> swap);

 private:
    void bindButtons();
    // The piece as it is now.
    void refresh();
    void showPlace(int place, const GearPiece& piece);
    void showPrices(const GearPiece& piece);
    void showRanges(const GearPiece& piece);
    void selectTag(int place);
    const GearPiece* piece() const { return GearBag::getInstance().find(piece_); }

    void openLine(int place);
    void startPolish();
    void offerTen();
    void polishTen(int price, bool thoroughly);
    void showChoice(const Value& candidates);
    // Back to the piece, from the ten.
    void endChoice();
    void showPage(const std::string& page, int title);
    void remember();
    // The line has changed: what it was stands beside it until the next time.
    void celebrate(int place);

    void onPolishCount(const Value& message);
    void onGearPolishCount(const Value& message);
    void onGearMakeHoles(const Value& answer);
    void onGearPolish(const Value& answer);
    void onGearEnchant10(const Value& answer);
    void onPolish10(const Value& message);
    void onRemovePolish10(const Value& answer);
    void onPolish10Select(const Value& answer);

    const std::string member_, piece_;
    const int slot_;
    engine::Panel& window_;
    TenTries tries_;
    int place_ = 1, opened_ = 1;
    int times_today_ = 0, free_ = 0;
    // The lines as they were before they were polished, and the one that is being polished.
    std::map<int, GearPiece::Line> before_;
    std::optional<GearPiece::Line> polished_;
    std::vector<engine::Registration> listening_;
};
