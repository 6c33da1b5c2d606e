/*
 * Shows the rabbits that the server reports for the hospital on show, the player's own or a
 * visited one. When a hospital starts, live asks for them, and the answers add or remove entries
 * in rabbits_. A tap only sends a request: the rabbit stays until the server has decided who
 * caught it. Each step moves the rabbits that are there, and the end of the season clears them.
 */
#include "app/visitors/rabbits.h"

#include <utility>

#include "app/app.h"
#include "app/events/seasons.h"
#include "app/life/on_show.h"
#include "app/map/tile_mgr.h"
#include "app/records/visited_player.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/toast_tips.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int model = 600, is_here = 609498, was_caught = 609500;
constexpr hospital::Step a_hop = hospital::milliseconds(300);

void send(const char* request, Value fields = Value::table()) {
    // In a visited hospital the server has to be told whose it is; at home the field is left out.
    if (!app().isMyCity) fields.set("t_pid", app().record<VisitedPlayer>().player_id);
    ServerLink::getInstance().send(request, fields);
}

}  // namespace

RabbitVisits::RabbitVisits()
    : living_(OnShow::getInstance().lived.listen([this](hospital::Hospital& hospital) { live(hospital); })),
      listening_(ServerMessages::getInstance().listen(
          *this, {{"get_rabbit_resp", &RabbitVisits::onRabbit},
                  {"update_rabbit_resp", &RabbitVisits::onUpdateRabbit},
                  {"remove_rabbit_resp", &RabbitVisits::onRemoveRabbit},
                  {"caught_rabbit_resp", &RabbitVisits::onCaughtRabbit}})),
      seasons_(Seasons::getInstance().changed.listen([this] {
          // seasons_ hears of changes in general, so this checks whether easter is still on.
          if (!Seasons::getInstance().runs(Season::easter)) rabbits_.clear();
      })) {}

void RabbitVisits::live(hospital::Hospital& hospital) {
    if (hospital.now == 1) getRabbit();
    for (auto& [id, rabbit] : rabbits_) {
        rabbit.body->walk(hospital);
        // awaited lets one request through at a time. Further taps are taken and dropped until
        // onCaughtRabbit has answered.
        if (rabbit.body->takeTap() && !std::exchange(rabbit.awaited, true))
            send("caught_rabbit", {{"id", id}});
        if (!rabbit.body->isWalking() && hospital.now % hospital::seconds(1) == 0)
            rabbit.body->stroll(hospital);
    }
}

// Another hospital is on show.
void RabbitVisits::getRabbit() {
    // Cleared before the answer arrives, so rabbits of the last hospital don't hop about in this
    // one.
    rabbits_.clear();
    send("get_rabbit");
}

void RabbitVisits::addRole(const std::string& id) {
    // A rabbit that is already here isn't added twice, though both the list and an update may name
    // it.
    const auto tile = rabbits_.contains(id) ? std::nullopt : TileMgr::getInstance().getAvailablePosRandom();
    if (!tile || !OnShow::getInstance().hospital()) return;
    // The entry is made only after the checks above, and gets its body at once: live uses body
    // without testing it.
    Rabbit& rabbit = rabbits_[id];
    rabbit.body = std::make_unique<Visitor>(model, *tile, a_hop);
    rabbit.body->comeFirst();
    rabbit.body->play(hospital::Shown::appears);
    ToastTips::getInstance().addBanner(getlang(is_here), ToastTips::Banner::rabbit);
}

// --- The server

void RabbitVisits::onRabbit(const Value& answer) {
    for (const auto& [place, id] : unserialize(answer["rs"])) addRole(id.text());
}

void RabbitVisits::onUpdateRabbit(const Value& message) {
    addRole(message["id"].text());
}

void RabbitVisits::onRemoveRabbit(const Value& message) {
    toast(fillText(was_caught, nameOfHospital(message["p_name"].text())));
    rabbits_.erase(message["id"].text());
}

void RabbitVisits::onCaughtRabbit(const Value& answer) {
    constexpr int enough_today = -2, too_late = -3, slipped_away = -4;
    const bool quick =
        doneOrTold(answer["ret"], {{enough_today, 609495}, {too_late, 675970}, {slipped_away, 609499}});
    const auto rabbit = rabbits_.find(answer["id"].text());
    if (rabbit != rabbits_.end()) {
        // Caught, or gone to somebody else: it disappears. After the other refusals it stays, and
        // clearing awaited lets the player tap it again.
        if (quick || answer["ret"].whole() == too_late) {
            rabbits_.erase(rabbit);
        } else {
            rabbit->second.awaited = false;
        }
    }
    // Told even if the rabbit is no longer in rabbits_, as when the player has moved to another
    // hospital meanwhile.
    if (quick) caught(answer["egg_type"].whole());
}
