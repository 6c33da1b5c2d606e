/*
 * Lays a radial meter over the middle of a picture, starting from zero.
 */
#include "app/controls/booster_dial.h"

BoosterDial::BoosterDial(const std::string& picture, const std::string& shade)
    : Sprite(picture), shade_(&add<engine::Meter>(shade, engine::Meter::Kind::radial)) {
    shade_->setPosition({size().width / 2, size().height / 2});
    setProgress(0);
}
