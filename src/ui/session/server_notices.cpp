/*
 * Turns the server's verdicts on this game into either a box that keeps the player out or the
 * go-ahead to LoadingFrame, and shows the notices that the server sends. Two kinds of verdict
 * arrive: with one the game compares versions itself, with the other the server has already done
 * so. The blocking boxes open themselves again from their own callbacks, so pressing the button
 * doesn't lead past them.
 */
#include "ui/session/server_notices.h"

#include "app/app.h"
#include "app/application.h"
#include "app/config/layers.h"
#include "app/server_link.h"
#include "app/views/fit_rows.h"
#include "app/views/system_box.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "shell/shell.h"
#include "ui/session/loading_frame.h"

namespace {

constexpr int maintenance = 502604, understood = 502602, update = 502608, too_old = 670001, minors = 670002;

// When the server opens again, it ends the connections that it has kept waiting.
void blockForMaintenance(const std::string& why) {
    // Holds its own copy of the words, because it is called long after this function has returned.
    // While the connection stands, the same box comes back; once it is gone, the scene is
    // replaced.
    const auto look_again = [why] {
        if (ServerLink::getInstance().connected()) return blockForMaintenance(why);
        application().replaceScene();
    };
    SystemBox::getInstance().openBox(look_again, why, understood);
}

// What whoever runs the server has written, or that it is closed.
std::string wordsOf(const Value& verdict) {
    const std::string words = unserialize(verdict["words"])[readsChinese() ? "cn" : "en"].text();
    return words.empty() ? std::string(getlang(maintenance)) : words;
}

void blockOldVersion() {
    const auto go_to_the_store = [] {
        // The box is put back before the store opens, so the player who returns from there still
        // finds it.
        blockOldVersion();
        shell().openStorePage();
    };
    SystemBox::getInstance().openBox(go_to_the_store, getlang(too_old), update);
}

// It isn't the hour for them.
void blockMinors() {
    SystemBox::getInstance().openBox(blockMinors, getlang(minors), understood);
}

}  // namespace

void ServerNotices::begin() {
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"cypher_verify_resp", &ServerNotices::onCypherVerify},
                                                     {"check_version_resp", &ServerNotices::onCheckVersion},
                                                     {"notice_system", &ServerNotices::onSystemNotice},
                                                     {"notice_nonage_timeout", &ServerNotices::sendMinorAway},
                                                     {"reject_nonage", &ServerNotices::sendMinorAway}});
}

void ServerNotices::onCypherVerify(const Value& verdict) {
    // Maintenance is looked at before the version, so a closed server gives its reason even to an
    // outdated game.
    if (verdict["state"].text() == "0") return blockForMaintenance(wordsOf(verdict));
    const Value& wanted = verdict[shell().platform() == "ios" ? "vios" : "vandroid"];
    // The versions are compared as text and must be identical: "1.2" doesn't match "1.2.0", and a
    // newer game is refused like an older one. A phone for which the verdict names no version is
    // refused as well.
    if (shell().isPhone() && (!wanted.exists() || wanted.text() != app().version)) return blockOldVersion();
    LoadingFrame::getInstance().networkConnected();
}

void ServerNotices::onCheckVersion(const Value& verdict) {
    if (verdict["state"].text() == "0") return blockForMaintenance(wordsOf(verdict));
    if (!verdict["rs"].boolean()) return blockOldVersion();
    LoadingFrame::getInstance().networkConnected();
}

void ServerNotices::sendMinorAway(const Value&) {
    blockMinors();
}

void ServerNotices::onSystemNotice(const Value& notice) {
    std::string text = notice["content"].text();
    // A numbered text replaces the content that was sent along.
    if (notice["index"].exists()) {
        const int id = notice["index"].whole();
        const Value values = unserialize(notice["param"]), &first = values[1];
        const std::string word = first.text();
        const bool counts = first.kind() == Value::Kind::number;
        // Some texts name the whole behind their value: 100.
        const TextValue value = counts ? TextValue(first.integer()) : TextValue(word);
        // Only a table of values fills the text: a first value of 30 goes in as the pair 30 and
        // 100. Otherwise the text stays as it is written.
        text = values.isTable() ? fillText(getlang(id), {value, 100}) : std::string(getlang(id));
    }
    auto* layer = UILayers::getInstance().getLayer(loading_effect_layer);
    if (text.empty() || !layer) return;

    engine::Panel& panel = engine::loadLayout(*layer, "ui/ui/notice_system.layout", 10000);
    const auto stand = [&panel] {
        const engine::Size screen = engine::stage().size();
        panel.setPosition({screen.width / 2, screen.height / 2});
    };
    stand();
    // The panel owns this listener because it refers to the panel; kept anywhere else, it could be
    // called for a panel already removed.
    panel.own(engine::engine().resized.listen(stand));
    engine::widget<engine::Label>(panel, "message").setText(text);
    fitRows(panel, engine::widget<engine::List>(panel, "body"));
    engine::widget<engine::Button>(panel, "close").onClick([&panel] { panel.remove(); });
}
