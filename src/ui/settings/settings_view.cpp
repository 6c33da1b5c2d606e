/*
 * Connects the widgets of the settings layout with the parts of the game that do the work: the
 * sound manager, other windows, the shell and the confirm boxes. The constructor binds the
 * switches, then the buttons, then fills the footer, and hides what doesn't suit the platform or
 * the channel. The window holds no settings of its own; the switches read theirs from the sound
 * manager and write them back to it.
 */
#include "ui/settings/settings_view.h"

#include <string>

#include "app/app.h"
#include "app/application.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_boxes.h"
#include "app/sound/hospital_music.h"
#include "app/sound/sound_manager.h"
#include "app/views/privacy_view.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "shell/shell.h"
#include "ui/settings/reset_game_view.h"

using engine::Button;
using engine::CheckBox;
using engine::Label;
using engine::widget;

namespace {

constexpr int player_number = 630435, understood = 502602;

// Both name the address that players write to, or say what to do as long as there is none.
std::string supportWords() {
    constexpr int address = 670033, none_yet = 670039;
    const std::string& support = application().support();
    return support.empty() ? std::string(getlang(none_yet)) : fillText(address, support);
}

// Without an address, the words carry the player's id in its place.
std::string howToDelete() {
    constexpr int write = 670032, ask = 670040;
    const std::string& support = application().support();
    return support.empty() ? fillText(ask, app().player_id) : fillText(write, support);
}

void switchMusic(bool on) {
    auto& sounds = SoundManager::getInstance();
    // The manager's switch says that music is off, so it takes the opposite of the box: a ticked
    // box passes false.
    sounds.setMusicSwitch(!on);
    if (on) return sounds.playSound(hospitalMusic());
    sounds.stopMusicSwitch(false);
    sounds.stopSoundPlay(hospitalMusic());
}

void switchSound(bool on) {
    auto& sounds = SoundManager::getInstance();
    // Turned round as for the music. Sounds are only suspended here, so that switching on again
    // can recover them.
    sounds.setSoundSwitch(!on);
    on ? sounds.recoverAllSuspendSound() : sounds.suspendAllSound();
}

// This shop has pages of its own.
void showPolicy(Shell::Policy policy) {
    // Only here does it matter which policy was asked for; everywhere else both buttons open the
    // same view.
    if (shell().platform() == "android" && app().channel == "quicksdk") return shell().showPolicy(policy);
    PrivacyView::getInstance().show(false);
}

}  // namespace

SettingsView::SettingsView(engine::Panel& window) : window_(window) {
    bindSwitches();
    bindChoices();
    showFooter();
}

void SettingsView::bindSwitches() {
    auto& sounds = SoundManager::getInstance();
    auto& music = widget<CheckBox>(window_, "music");
    // The box gets its state before its handler, so showing the stored choice can't start or stop
    // the music.
    music.setSelected(!sounds.musicOff());
    music.onChange(switchMusic);
    auto& sound = widget<CheckBox>(window_, "sound");
    sound.setSelected(!sounds.soundOff());
    sound.onChange(switchSound);
}

void SettingsView::bindChoices() {
    // The layout needs a button under each name that is bound here.
    const auto on = [this](const char* choice, std::function<void()> action) {
        widget<Button>(window_, choice).onClick(std::move(action));
    };
    on("language", [] { openWindow(DialogId::language); });
    on("help", [] { openWindow(DialogId::help); });
    on("handbook", [] { openWindow(DialogId::handbook); });
    on("accounts", [] {
        // The settings close before the accounts open, unlike with the other windows, which are
        // opened while the settings stay. The function captures nothing of this view, so it
        // doesn't depend on the view after closing it.
        closeWindow(DialogId::settings);
        openWindow(DialogId::accounts);
    });
    on("agreement", [] { showPolicy(Shell::Policy::agreement); });
    on("privacy", [] { showPolicy(Shell::Policy::privacy); });
    on("page", [] { shell().gotoFb(); });
    on("reset", [this] { ResetGameView::getInstance().begin(window_); });
    on("delete", [this] { NoticeBox::show(window_, howToDelete(), std::string(getlang(understood))); });

    const std::string platform = shell().platform();
    // Buttons are hidden after they are bound, and the window is arranged last, when it is settled
    // which ones show.
    widget<Button>(window_, "privacy").setVisible(platform == "android" || platform == "windows");
    widget<Button>(window_, "page").setVisible(app().channel == "en");
    window_.arrange();
}

void SettingsView::showFooter() {
    widget<Label>(window_, "player").setText(fillText(player_number, app().player_id));
    auto& support = widget<Label>(window_, "support");
    support.setText(supportWords());
    // These shops answer their players themselves.
    support.setVisible(app().login_channel != "金立" && app().login_channel != "ysdk");
    window_.arrange();
}
