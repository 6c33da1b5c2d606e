// Patients go from one member of a union to another. Whoever belongs to none keeps them.
#include "server/feature.h"

namespace server {
namespace {

void answer(const Player& player, const char* about, bool done) {
    player.send("transfer_patient_info_resp",
                {{"a_type", about}, {"ret", done ? "1" : "0"}, {"send_num", "0"}, {"accept_num", "0"}});
}

const Feature transfers(
    {.name = "transfers",
     .handlers = {
         {"transfer_patient_info", [](Player& player, const Value&) { answer(player, "0", true); }},
         {"transfer_patient_send", [](Player& player, const Value&) { answer(player, "1", false); }},
         {"transfer_patient_accept", [](Player& player, const Value&) { answer(player, "2", false); }}}});

}  // namespace
}  // namespace server
