/*
 * Writes a tally into a row, as words and as the percentage of a bar.
 */
#include "ui/progress/tally_bar.h"

#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"

void showTally(engine::Node& row, const Tally& tally) {
    engine::widget<engine::Label>(row, "progress").setText(tally.words());
    engine::widget<engine::Bar>(row, "share").setPercent(tally.percent());
}
