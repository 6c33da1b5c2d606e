#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/unions/union_records.h"
#include "engine/registration.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "ui/windows/explanation.h"

// What one can do about a member of a union. Titles say who may; the server checks it again.
enum class MemberDeed { write, visit, promote, demote, send_away, hand_over, ban };
std::vector<MemberDeed> deedsFor(const UnionRecord& own, bool is_own_union, const UnionMember& member);

// The members of a union on a page that shows one. A tap on somebody opens a menu beside them.
class MemberList {
 public:
    // What each has scored in races: ever, or in that of this week.
    enum class Points { all, this_week };

    // In the page's list of that name; menus and sheets lie over the window.
    MemberList(engine::Panel& page, engine::Panel& window, Points points = Points::all);
    ~MemberList();
    MemberList(const MemberList&) = delete;
    MemberList& operator=(const MemberList&) = delete;

    void show(const std::string& union_id, const std::map<std::string, UnionMember>& members);

 private:
    void choose(const UnionMember& member, engine::Button& row);
    void addKey(engine::Panel& keys, MemberDeed deed, const UnionMember& member);
    void mark(const UnionMember& member, engine::Button& row);
    void closeMenu();
    void explainLeader(engine::Node& row);

    engine::Panel &page_, &window_;
    const Points points_;
    std::string union_id_;
    std::map<std::string, UnionMember> shown_;
    std::vector<std::string> order_;
    engine::Handle<engine::Panel> menu_;
    engine::Handle<engine::Button> row_;
    std::string card_;
    // Whose menu is open, or was until the finger went down.
    std::string chosen_;
    Explanation explanation_;
    engine::Registration touches_;
};
