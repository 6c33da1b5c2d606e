#pragma once

#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/veil.h"
#include "framework/value.h"
#include "ui/windows/tabs.h"

struct RosterMember;

// Who is to read an experience book, and which of the five? It stands over the window that opens it, until it
// is closed:
//
//     layer.add<ExpBookView>(60011);
class ExpBookView final : public engine::Veil {
 public:
    // By the book's item id, 60011 to 60015; and with somebody who is to read it.
    explicit ExpBookView(int book, const std::string& member = "");

    // The smallest book that the player owns; 0 without any.
    static int bookAtHand();

 private:
    void selectTag(int type);
    void choose(const std::string& member_id);
    void showMember(const RosterMember& member);
    void takeBook(int book);
    void showUse();
    void showWorth();
    void read();
    void learned();
    void onUseExperienceBook(const Value& answer);

    int book_;
    engine::Panel& window_;
    Tabs tabs_, books_;
    std::string chosen_;
    std::vector<engine::Registration> listening_;
};
