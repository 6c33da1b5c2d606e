/*
 * Opens the windows about visitors with invented results. The two inspections go through show(),
 * which first dispatches hospital figures, because FindResultView works out coins from the level
 * and coins in HospitalInfo.
 */
#include "ui/visitors/visitor_sheet.h"

#include "app/hospital_info.h"
#include "app/views/windows.h"
#include "app/visitors/inspection.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

void show(const Inspection& inspection) {
    HospitalInfo::getInstance().begin();
    ServerMessages::getInstance().dispatch("home_main_info",
                                           {{"rt", serialize({{"hl", 36}, {"hm", 21500}, {"hg", 365}})}});
    openWindow(DialogId::verdict, inspection);
}

}  // namespace

void visitor_sheet::inspection(engine::Node&) {
    // In tenths of a point: 12 is read out as +1.2.
    show({.score = 95, .changes = {-1, 12, 0, 10, -1, -1, -4, 0, 0}});
}
void visitor_sheet::badInspection(engine::Node&) {
    show({.score = 14, .changes = {-10, -18, -4, -12, -5, -7, -8, -2, 0}});
}
void visitor_sheet::caughtThief(engine::Node&) {
    // Must stay a plain int, which is what CaughtView casts to.
    openWindow(DialogId::caught, 2150);
}
