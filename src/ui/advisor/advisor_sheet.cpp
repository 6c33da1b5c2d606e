#include "ui/advisor/advisor_sheet.h"

#include "app/advisor/message_mgr.h"
#include "ui/advisor/message_view.h"
#include "ui/hud/hud_sheet.h"

void advisor_sheet::advisor(engine::Node& screen) {
    hud_sheet::atLevel8(screen);
    constexpr int no_room = 940, advanced_clinic = 101;
    MessageView::getInstance().show(wordsOf({no_room, advanced_clinic}), 2);
}
void advisor_sheet::happyAdvisor(engine::Node& screen) {
    hud_sheet::atLevel8(screen);
    constexpr int room_opened = 905, pharmacy = 200;
    MessageView::getInstance().show(wordsOf({room_opened, pharmacy}), 1);
}
