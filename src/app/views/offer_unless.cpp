#include "app/views/offer_unless.h"

#include "app/views/toast_tips.h"
#include "engine/widgets/button.h"

void offerUnless(engine::Button& button, int why_not) {
    button.setEnabled(!why_not);
    button.onRefused([why_not] { toast(why_not); });
}
