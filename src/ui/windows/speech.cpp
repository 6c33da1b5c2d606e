/*
 * Hangs a speech bubble over somebody's head and moves it along frame by frame. An invisible sheet
 * carries the bubble and the frame function, so removing the sheet ends both.
 */
#include "ui/windows/speech.h"

#include "app/config/layers.h"
#include "app/people/live_hospital.h"
#include "app/placing/buttons_around.h"
#include "app/placing/hand.h"
#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "ui/windows/explanation.h"

engine::Node* sayOver(hospital::Id who, const std::string& words, std::function<bool(double age)> goes_on,
                      double breath) {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return nullptr;
    auto& sheet = layer->add<engine::Panel>();
    sheet.setZ(below_windows::signs);
    sheet.setAnchor({0, 0});
    engine::Panel& bubble = addBubble(sheet, words);
    bubble.setVisible(false);
    bubble.setScale(0.5f);
    bubble.run(sequence(engine::wait(breath), engine::scaleTo(0.2, 1).eased(engine::Ease::backOut)));
    // The age grows only while the bubble could be seen, or once there is no head. If a window
    // covers the hospital for ten seconds, the words lose none of their time.
    sheet.everyFrame([=, &sheet, &bubble, age = 0.](double seconds) mutable {
        const auto head = LiveHospital::getInstance().headOf(who);
        // Whoever places something needs its buttons and the ground around it.
        const bool is_seen = head && Attention::getInstance().seesHospital() &&
                             Hand::getInstance().isEmpty() && !areButtonsOpen();
        // Whoever has left the screen, or the hospital, is not waited for.
        if (is_seen || !head) age += seconds;
        // The age includes the breath, for goes_on as well.
        bubble.setVisible(is_seen && age > breath);
        if (head) standOver(bubble, *head, engine::stage().size().width);
        // Last, since the sheet owns the function that is running.
        if (!goes_on(age)) sheet.remove();
    });
    return &sheet;
}
