/*
 * Plays the server's part: messages built here are dispatched through ServerMessages as if they
 * had just come in, and the popups for them are then opened. Each state builds on an earlier one,
 * so openedBox first runs box, which runs piles, and only then sends the answer with the contents.
 */
#include "ui/hud/gift_sheet.h"

#include "app/events/gift_pile.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/events/gift_popups.h"
#include "ui/hud/hud_sheet.h"

namespace {

void hear(std::string_view message, const Value& fields) {
    ServerMessages::getInstance().dispatch(message, fields);
}

std::string sampleBox() {
    return serialize({{"id", 1}, {"lv", 6}, {"model", 300100}, {"data", {{1000, 2}, {1003, 1}, {1005, 3}}}});
}

}  // namespace

void gift_sheet::piles(engine::Node& screen) {
    hud_sheet::atLevel30(screen);
    TraitBoxes::getInstance().begin();
    RedPackets::getInstance().begin();
    // The level and both stores are begun before their messages go out. Every entry is serialized
    // text inside a list that is serialized once more; the 3 boxes share one id, as do the 120
    // packets.
    const Value packet = serialize({{"id", 1}, {"model", 300300}});
    hear("get_special_reward_lst_resp",
         {{"rt", serialize(Value::list({sampleBox(), sampleBox(), sampleBox()}))}});
    hear("red_package_resp", {{"rs", serialize(Value::list(std::vector<Value>(120, packet)))}});
}

void gift_sheet::newBox(engine::Node& screen) {
    piles(screen);
    hear("update_special_resp", {{"s_data", sampleBox()}});
}

void gift_sheet::box(engine::Node& screen) {
    piles(screen);
    showBox();
}

void gift_sheet::openedBox(engine::Node& screen) {
    box(screen);
    const Value inside{{"money", 2480}, {"exp", 310}, {"random_type", 60002}, {"random_num", 1}};
    hear("get_special_reward_resp", {{"ret", "1"}, {"s_data", serialize(inside)}});
}

void gift_sheet::redPacket(engine::Node& screen) {
    piles(screen);
    showRedPacket();
}

void gift_sheet::openedRedPacket(engine::Node& screen) {
    redPacket(screen);
    hear("red_package_reward_resp", {{"ret", "1"}, {"rs", serialize({{"num", 3}})}});
}
