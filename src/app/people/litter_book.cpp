/*
 * Pairs the server's id of each piece of litter with its id in the hospital. Happenings go out as
 * messages, and a piece enters the hospital only in place(), from an answer of the server. It
 * leaves through lose(), which frees the tile, the hospital's litter and the entry together. There
 * are entries only while a hospital is set, so lose() and sweep() can use it without asking once
 * they have found one.
 */
#include "app/people/litter_book.h"

#include <algorithm>
#include <cmath>

#include "app/life/on_show.h"
#include "app/map/tile_mgr.h"
#include "app/server_link.h"
#include "data/map/tiles.h"
#include "framework/serialize.h"
#include "hospital/litter.h"
#include "hospital/ways.h"
#include "net/server_messages.h"

LitterBook::LitterBook() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"create_rubbish_resp", &LitterBook::onCreateRubbish},
                {"rubbish_list_resp", &LitterBook::onRubbishList},
                {"clear_over_resp", &LitterBook::onClearOver},
                {"qiuqiu_clear_rublish_resp", &LitterBook::onPetCleaned}});
}

// The hospital is kept as a pointer and has to outlive its entries: call clear() before it is
// destroyed. The old pieces are lost here while the pointer still leads to their own hospital.
void LitterBook::open(hospital::Hospital& hospital) {
    clear();
    hospital_ = &hospital;
    ServerLink::getInstance().send("rubbish_list", {{"pr", 1}});
}

// The server isn't told, so this doesn't count as cleaning. The key is copied because lose()
// erases the entry it belongs to.
void LitterBook::clear() {
    while (!ids_.empty()) lose(std::string(ids_.begin()->first));
    // Last, since lose() reaches the litter through it.
    hospital_ = nullptr;
}

void LitterBook::hear(const hospital::Happening& happening) {
    // Of another hospital's litter nothing is said.
    if (!hospital_) return;
    if (const auto* wanted = std::get_if<hospital::LitterWanted>(&happening)) {
        ask(*wanted);
    } else if (const auto* cleaned = std::get_if<hospital::Cleaned>(&happening)) {
        report(*cleaned);
    } else if (const auto* swept = std::get_if<hospital::LandSwept>(&happening)) {
        sweep(swept->land);
    } else if (const auto* taken = std::get_if<hospital::LitterTaken>(&happening)) {
        takeAway(taken->litter);
    } else if (const auto* moved = std::get_if<hospital::LitterMoved>(&happening)) {
        if (const hospital::Litter* const litter = hospital_->litter.find(moved->litter))
            Tiles::getInstance().setObjectType(litter->tile, TileType::litter);
    }
}

// Places travel as rounded pixels, and place() turns them back into tiles. Nothing is put down
// here, as there is no id yet.
void LitterBook::ask(const hospital::LitterWanted& wanted) {
    std::vector<Value> pieces;
    for (const auto& [t, tile, land] : wanted.pieces) {
        const engine::Point place = TileMgr::getInstance().tileToPixel(tile);
        pieces.push_back({{"t", t},
                          {"x", std::lround(place.x)},
                          {"y", std::lround(place.y)},
                          {"z", static_cast<int>(land)}});
    }
    ServerLink::getInstance().send("create_rubbish", {{"r_t", serialize(Value::list(std::move(pieces)))}});
}

// The map is sorted by the server's id, so the hospital's id has to be searched for. The piece
// stays until onClearOver() hears the answer; one without an entry is not reported.
void LitterBook::report(const hospital::Cleaned& cleaned) {
    for (const auto& [text, id] : ids_) {
        if (id != cleaned.litter) continue;
        Value report{{"c_id", OnShow::getInstance().textOf(cleaned.cleaner)}, {"r_id", text}};
        if (hospital_->conditions.tournament) report.set("event", 1);
        return ServerLink::getInstance().report("clear_over", report);
    }
}

void LitterBook::takeAway(hospital::Id litter) {
    const auto found = std::ranges::find(ids_, litter, [](const auto& entry) { return entry.second; });
    if (found != ids_.end()) ServerLink::getInstance().send("qiuqiu_clear_rublish", {{"rid", found->first}});
}

// Without a land every entry goes, even one whose litter the hospital no longer has; with one,
// only pieces on its tiles. They are collected first because lose() erases from the map this loop
// walks through. No answer is awaited here.
void LitterBook::sweep(std::optional<Land> land) {
    std::vector<Value> pieces;
    for (const auto& [text, id] : ids_) {
        const hospital::Litter* const litter = hospital_->litter.find(id);
        if (!land || (litter && Tiles::getInstance().getLandID(litter->tile) == land)) pieces.push_back(text);
    }
    if (pieces.empty()) return;
    for (const Value& piece : pieces) lose(piece.text());
    sayGone(std::move(pieces));
}

void LitterBook::sayGone(std::vector<Value> gone) {
    ServerLink::getInstance().send("clear_over", {{"r_table", serialize(Value::list(std::move(gone)))}});
}

void LitterBook::onCreateRubbish(const Value& message) {
    place(unserialize(message["rs"]));
}

void LitterBook::onRubbishList(const Value& message) {
    place(unserialize(message["rt"]));
}

void LitterBook::place(const Value& pieces) {
    if (!hospital_) return;
    std::vector<Value> nowhere;
    for (const auto& [id, text] : pieces) {
        const Value piece = unserialize(text);
        const engine::Point place{static_cast<float>(piece["x"].number()),
                                  static_cast<float>(piece["y"].number())};
        // The same piece may be told twice; a second one would lie there without an entry of its
        // own.
        if (ids_.contains(id.text())) continue;
        // Where something else has been put since, it lies beside that.
        const auto tile = getTileForLitter(*hospital_, TileMgr::getInstance().positionToTile(place));
        if (!tile) {
            nowhere.push_back(id.text());
            continue;
        }
        Tiles::getInstance().setObjectType(*tile, TileType::litter);
        ids_[id.text()] = placeLitter(*hospital_, piece["t"].whole(), *tile, Land{piece["z"].whole()});
    }
    // What nobody can reach would lie there for ever.
    if (!nowhere.empty() && hospital_->conditions.own) sayGone(std::move(nowhere));
}

// A refusal means that the server has forgotten it: then it is gone too.
void LitterBook::onClearOver(const Value& message) {
    // report() sends a c_id and sayGone() doesn't: what sayGone() names was lost already or never
    // placed.
    if (message["c_id"].exists()) lose(message["id"].text());
}

void LitterBook::onPetCleaned(const Value& message) {
    lose(message["rid"].text());
}

// An unknown id is ignored, so an answer may come after the piece has been swept away.
void LitterBook::lose(const std::string& id) {
    const auto found = ids_.find(id);
    if (found == ids_.end()) return;
    if (const hospital::Litter* const litter = hospital_->litter.find(found->second)) {
        // If the tile has become something else meanwhile, it keeps that type.
        if (Tiles::getInstance().getTileType(litter->tile) == TileType::litter)
            Tiles::getInstance().setObjectType(litter->tile, TileType::floor);
        loseLitter(*hospital_, found->second);
    }
    ids_.erase(found);
}
