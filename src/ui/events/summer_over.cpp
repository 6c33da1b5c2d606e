/*
 * Fills the window that closes a summer run. The window gets its result through asked(), which
 * writes the figures and the row of guests, adds advice if there is some to give, and only then
 * arranges the layout.
 */
#include "ui/events/summer_over.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/events/summer_run.h"
#include "app/sound/sound_manager.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/events/summer_guests.h"
#include "ui/patients/remedies.h"

using engine::Button;
using engine::Label;
using engine::widget;

SummerOver::SummerOver(engine::Panel& window) : window_(window) {
    widget<Button>(window, "ok").onClick([] { closeWindow(DialogId::summer_over); });
}

void SummerOver::asked(const std::any& result, const std::any&) {
    constexpr int cured_for = 632449;
    const auto* const run = std::any_cast<SummerResult>(&result);
    // Without a result of the right type there is nothing to show, so the window closes again.
    if (!run) return closeWindow(DialogId::summer_over);
    constexpr float small = 0.62f;
    widget<Label>(window_, "star").setText(std::to_string(run->star));
    // Whoever wasn't cured counts as lost here, even after a run that was cut short, so no guest
    // is left waiting.
    showGuests(widget<engine::Panel>(window_, "guests"), run->cured, summer::patients - run->cured, small);
    widget<Label>(window_, "message").setText(fillText(cured_for, run->cured, run->points()));
    widget<Label>(window_, "reward").setText("+" + formatNumber(run->points()));
    // What would help the next time.
    const auto worst = SummerRun::getInstance().setbacks().worst(false, run->wasCutShort());
    // A perfect run needs no advice. Otherwise the window takes another size to fit the setback.
    if (run->cured < summer::patients && worst) {
        constexpr engine::Size with_advice{560, 484};
        window_.setSize(with_advice);
        showSetback(widget<engine::Panel>(window_, "setback"), worst,
                    [] { closeWindow(DialogId::summer_over); });
    }
    window_.arrange();
    if (run->cured) SoundManager::getInstance().playSound(SoundId::medal);
}
