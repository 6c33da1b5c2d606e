/*
 * Puts a small picture on a scene if the system language is Chinese, and opens an explaining box
 * over that scene when it is tapped.
 */
#include "app/age_icon.h"

#include <string>

#include "app/controls/confirm_box.h"
#include "app/language.h"
#include "data/lang.h"
#include "engine/sprite.h"
#include "engine/widgets/tap.h"

namespace {

constexpr int notice = 603523;
// Windows lie above it.
constexpr int above_the_scene = 10;

}  // namespace

void addAgeIcon(engine::Node& scene) {
    // Asked once per call: a later change of language neither adds nor removes the icon.
    if (getSystemLanguage() != "cn") return;
    auto& icon = scene.add<engine::Sprite>("age/age12.png");
    icon.setZ(above_the_scene);
    icon.setPosition({50, 100});
    icon.setScale(0.8f);
    engine::onTap(icon, [&scene] {
        ConfirmBox::show(scene, {.text = std::string(getlang(notice)), .width = 780, .centered = false});
    });
}
