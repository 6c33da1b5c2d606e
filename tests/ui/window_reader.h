#pragma once

#include <map>
#include <regex>
#include <set>
#include <string>

#include "app/config/dialog_id.h"
#include "app/views/windows.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "hospital_game.h"
#include "ui/all_windows.h"

// What can be read there, and what can't be pressed.
inline std::string read(const engine::Node& node) {
    if (!node.visible()) return "";
    std::string all;
    if (const auto* const label = dynamic_cast<const engine::Label*>(&node))
        all = node.parent()->name() + " " + node.name() + ": " + label->text() + "\n";
    if (const auto* const button = dynamic_cast<const engine::Button*>(&node); button && !button->enabled())
        all = node.name() + " is off\n";
    for (const engine::Node* const child : node.children()) all += read(*child);
    return all;
}

// Opens every window there is, page by page. The clock stands still meanwhile.
class WindowReader : public HospitalGame {
 protected:
    using HospitalGame::close;
    using HospitalGame::HospitalGame;
    using HospitalGame::open;

    // Until all that was heard shows as well.
    void settle() {
        awaitServer();
        for (int frames = 0; frames < 2; ++frames) frame(0);
    }
    static const engine::Node* shown(const WindowRow& row) {
        return DialogManager::getInstance().isOpen(row.id)
                   ? find(("ui/ui/" + std::string(row.layout)).c_str())
                   : nullptr;
    }
    void open(const WindowRow& row) {
        openWindow(row.id);
        settle();
        settle();
    }
    // False when it has fewer pages.
    bool turnTo(const WindowRow& row, int page) {
        if (!shown(row)) return false;
        auto* const tab = dynamic_cast<engine::Button*>(shown(row)->find("tab" + std::to_string(page)));
        if (!tab) return page == 1;
        if (!tab->enabled()) return true;
        tab->click();
        settle();
        return shown(row);
    }
    void close(const WindowRow& row) {
        closeWindow(row.id);
        settle();
    }
    // But for times and what changes with them, how everybody and everything in the hospital is just now,
    // what an hour would bring and who would do better elsewhere, and rankings that come every ten minutes.
    std::map<std::string, std::string> readAll() {
        const std::set<int> restless = {DialogId::staff,    DialogId::status_board, DialogId::hospital_books,
                                        DialogId::rankings, DialogId::repair_all,   DialogId::film_shop};
        static const std::regex time(
            "[0-9]+:[0-9:]+|([0-9]+ (d|h|min|s)\\b ?)+|(stored|current|ready|XP earned|now value): [0-9]+|"
            "waiting number: [0-9]+\n|Move [^\n]* for more XP: [^\n]*|(gain|worth) [a-z]+: [^\n]*\n");
        std::map<std::string, std::string> all;
        for (const WindowRow& row : allWindows()) {
            if (others_.contains(row.id) || restless.contains(row.id)) continue;
            // The server hears only so much of a game at a time.
            doze(1);
            open(row);
            for (int page = 1; turnTo(row, page) && shown(row); ++page)
                all[std::string(row.layout) + ", page " + std::to_string(page)] =
                    std::regex_replace(read(*shown(row)), time, "");
            close(row);
        }
        return all;
    }
    // About somebody who was caught; another name is proposed each time; and what opens with its answer.
    const std::set<int> others_ = {DialogId::verdict, DialogId::caught, DialogId::hospital_name,
                                   DialogId::achievements};
};
