#pragma once

#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/veil.h"
#include "framework/value.h"
#include "ui/windows/tabs.h"

struct ModelPlayerMemberItem;

// Who is to read an experience book? It stands over the window that has the book, until it is closed:
//
//     layer.add<ExpBookView>(60011);
class ExpBookView final : public engine::Veil {
 public:
    // By the book's item id, 60011 to 60015.
    explicit ExpBookView(int book);

 private:
    void selectTag(int type);
    void choose(const std::string& member_id);
    void showMember(const ModelPlayerMemberItem& member);
    void read();
    void use_expbook_resp(const Value& answer);
    int owned() const;

    const int book_;
    engine::Panel& window_;
    Tabs tabs_;
    int type_ = 1;
    std::string chosen_;
    std::vector<engine::Registration> listening_;
};
