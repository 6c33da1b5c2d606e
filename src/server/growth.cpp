// What makes the staff better, and theirs: equipment, books, a name of their own, and gear that nobody else
// can wear.
#include <algorithm>
#include <array>
#include <string>

#include "data/dirty_words.h"
#include "data/growth_prices.h"
#include "data/items.h"
#include "data/occasion_levels.h"
#include "data/prices.h"
#include "framework/text.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/gear.h"
#include "server/hospital.h"
#include "server/pace.h"
#include "server/staff.h"
#include "server/why.h"

namespace server {
namespace {

// --- Equipment: a tool of one's own profession, clothes and shoes.

bool canWear(const Member& member, const Piece& piece) {
    // Professions count from 1, hence the - 1 below: a cleaner is 3 and finds tool type 5 at index
    // 2.
    constexpr std::array tools = {4, 3, 5};  // a doctor's, a nurse's and a cleaner's
    const auto& model = *GearRow::get(piece.model);
    const bool is_tool = slotOf(piece) == 1;
    // Clothes and shoes fit every profession. A piece that is worn has to be taken off first, even
    // when this very member wears it.
    return !piece.worn_by && (!is_tool || model.tp == tools[static_cast<std::size_t>(kindOf(member).tp) - 1]);
}

// The piece is its id as text, or "-1" for a slot that has become empty.
void tellSlot(const Player& player, const Member& member, int slot, const std::string& piece) {
    player.send("get_member_update_resp", {{"mem_id", std::to_string(member.id)}, {nameOfSlot(slot), piece}});
}

void dress(Player& player, const Value& request) {
    const auto member = findMember(player, request["member"]);
    const auto piece = findPiece(player, request["equip"]);
    const bool done = member && piece && canWear(*member, *piece);
    if (done) {
        // Whatever is in the same slot comes off first, so that a member never wears two pieces in
        // one. The game hears only of the new piece.
        for (const Piece& worn : wornBy(player, member->id)) {
            if (slotOf(worn) == slotOf(*piece)) wear(player, worn, 0);
        }
        wear(player, *piece, member->id);
        tellSlot(player, *member, slotOf(*piece), std::to_string(piece->id));
        // Up and down with the same pieces is no deed.
        constexpr int seconds = 5, at_once = 12;
        // The pace decides only whether it counts as a deed; the piece has been put on either way.
        if (keepsPace(player, "dressed", seconds, at_once)) did(player, Deed::dressed);
    }
    player.send("equip_dress_resp", {{"result", done}, {"equip", request["equip"]}});
}

void undress(Player& player, const Value& request) {
    const auto piece = findPiece(player, request["equip"]);
    // The wearer is taken from the piece, not from the request. A piece that nobody wears gives no
    // member, and the answer is false.
    const auto member = piece && piece->worn_by ? findMember(player, piece->worn_by) : std::nullopt;
    if (member) {
        wear(player, *piece, 0);
        tellSlot(player, *member, slotOf(*piece), "-1");
    }
    player.send("equip_undress_resp", {{"result", member.has_value()}, {"equip", request["equip"]}});
}

// --- Experience.

void readBook(Player& player, const Value& request) {
    const auto member = findMember(player, request["m_id"]);
    const auto book = numberIn(request["item"], first_book, last_book);
    // The exchange stands last in the condition, so a book is used up only when the member can
    // still learn from it.
    if (!member || !book || member->star >= top_star || !exchange(player, {{item(*book), -1}}, Reason::none))
        return player.send("use_expbook_resp", {{"ret", "-1"}});
    // The same book can be worth something else at another hospital level.
    const int worth = bookExperience(*book, static_cast<int>(held(player, Count::level)));
    const StarProgress now = teach(player, *member, worth);
    did(player, Deed::book_read);
    player.send("expbook_member_data_resp",
                {{"rs", {{"mem_id", std::to_string(member->id)}, {"star", now.star}, {"exp", now.exp}}}});
    player.send("use_expbook_resp", {{"ret", "1"}});
}

void swapExperience(Player& player, const Value& request) {
    const auto one = findMember(player, request["mid"]), other = findMember(player, request["t_mid"]);
    // Hides the server's refuse() inside this function: it only answers and leaves no reason.
    const auto refuse = [&] { player.send("changeExp_resp", {{"ret", "-1"}}); };
    if (!one || !other || one->id == other->id || kindOf(*one).tp != kindOf(*other).tp ||
        held(player, Count::level) < swaps_from_level)
        return refuse();
    // The price is in gems only, and depends on the stars of both and on the player's perk.
    const Price price{0, swapPrice(one->star, other->star, rate(player, perk::experience_price))};
    // Paid only after all checks, and before either member changes.
    if (!pay(player, price, Reason::none)) return refuse();
    // Both members were loaded before the swap and stay unchanged here. That is why the second
    // call can still pass on the old star and experience of the first member.
    learnAnew(player, *one, {other->star, other->experience});
    learnAnew(player, *other, {one->star, one->experience});
    did(player, Deed::experience_swapped);
    player.send("changeExp_resp", {{"ret", "1"}});
}

// --- A name and its colour.

bool isNameFor(const std::string& name) {
    // Compared with characters(), not with size(), which would count the bytes of the string.
    constexpr std::size_t longest = 10;
    return !name.empty() && characters(name) <= longest && isPresentable(name) &&
           !filterDirtyWords(name).found;
}

// A colour is needed each time, a name is optional. Without a name only the colour changes, and
// that costs nothing.
void rename(Player& player, const Value& request) {
    constexpr int colours = 4;
    const auto member = findMember(player, request["m_id"]);
    const auto colour = numberIn(request["color"], 0, colours);
    const bool is_new = request["name"].exists();
    const std::string name = is_new ? request["name"].text() : "";
    // Evaluated from left to right: a bad name leaves its reason through refuse(), which gives
    // false, so pay() isn't reached. Gems are taken only when member, colour and name are all in
    // order.
    if (!member || !colour ||
        (is_new && !((isNameFor(name) || refuse(player, Why::is_named_badly)) &&
                     pay(player, {0, member_name_price}, Reason::none))))
        return player.send("change_member_name_resp", {{"ret", "-1"}});
    player.database.run("UPDATE member SET colour = ? WHERE id = ?", *colour, member->id);
    // One message updates the member, the other answers the request; both get the name only when
    // there is a new one.
    Value news = {{"mem_id", std::to_string(member->id)}, {"color", std::to_string(*colour)}};
    Value answer = {{"ret", "1"}, {"m_id", request["m_id"]}, {"color", std::to_string(*colour)}};
    if (is_new) {
        player.database.run("UPDATE member SET name = ? WHERE id = ?", name, member->id);
        did(player, Deed::member_renamed);
        news.set("name", name);
        answer.set("name", name);
    }
    player.send("get_member_update_resp", news);
    player.send("change_member_name_resp", answer);
}

// --- The gear that only one kind of staff can wear.

void reachGearLevel(const Player& player, const Member& member, int level) {
    // Only the first and the top level are deeds; the levels between are just stored.
    player.database.run("UPDATE member SET gear_level = ? WHERE id = ?", level, member.id);
    if (level == 1) did(player, Deed::own_gear_awakened);
    if (level == top_gear_level) did(player, Deed::own_gear_perfected);
}

void awakenGear(Player& player, const Value& request) {
    const auto member = findMember(player, request["m_id"]);
    // Works once for each member, from level 0, and only for kinds that have gear of their own.
    // Paying comes last, so a refusal costs nothing.
    const bool done = member && member->gear_level == 0 && ExclusiveGearRow::get(member->kind) &&
                      pay(player, {0, gear_activation_price}, Reason::none);
    if (done) reachGearLevel(player, *member, 1);
    player.send("active_member_execsive_resp",
                {{"ret", done ? "1" : "-1"}, {"m_id", request["m_id"]}, {"lv", "1"}});
}

void upgradeGear(Player& player, const Value& request) {
    const auto member = findMember(player, request["m_id"]);
    const auto* const gear = member ? ExclusiveGearRow::get(member->kind) : nullptr;
    // Stays empty without a member or without gear for its kind, so the check of the price below
    // covers these cases too.
    const auto price = gear ? gearPrice(*gear, member->gear_level) : std::nullopt;
    // Crystals that are lacking are bought with gems. At a price of 50 with 30 held, 20 are
    // missing: 20 - 50 takes the 30 crystals, and gems pay for 20. With 80 held nothing is
    // missing, and all 50 are taken.
    const int missing = std::max(0, price.value_or(0) - static_cast<int>(held(player, Count::crystals)));
    if (!price ||
        !exchange(player, {{Count::crystals, missing - *price}, {Count::gems, -gemsForCrystals(missing)}},
                  Reason::none))
        return player.send("upgrade_member_execsive_resp", {{"ret", "-1"}, {"m_id", request["m_id"]}});
    // The member was loaded before the upgrade and still has the old level, hence the + 1 here and
    // in the answer.
    reachGearLevel(player, *member, member->gear_level + 1);
    player.send("upgrade_member_execsive_resp",
                {{"ret", "1"}, {"m_id", request["m_id"]}, {"lv", std::to_string(member->gear_level + 1)}});
}

const Feature growth({
    .name = "growth",
    .handlers = {{"equip_dress", dress},
                 {"equip_undress", undress},
                 {"use_expbook", readBook},
                 {"change_exp", swapExperience},
                 {"change_member_name", rename},
                 {"active_member_execsive", awakenGear},
                 {"upgrade_member_execsive", upgradeGear}},
});

}  // namespace
}  // namespace server
