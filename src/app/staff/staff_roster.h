#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "app/staff/roster_member.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/first_listener.h"
#include "framework/session.h"
#include "framework/value.h"

// The staff of the hospital on show, and who can be hired. During a visit it is the other player's staff.
class StaffRoster : public SessionModule<StaffRoster> {
 public:
    // By member id. Hold on to ids: a new list replaces every member.
    using Members = std::map<std::string, RosterMember>;
    Members& getMembers() { return members_; }
    // Null when there is no such member.
    RosterMember* find(const std::string& member_id);
    // It works here no more.
    void remove(const std::string& member_id);

    // Doctors (1), nurses (2) or cleaners (3), those with the most stars first, and of these the best
    // healers.
    std::vector<RosterMember*> getMemberListByType(int type);
    // What a member has learned, the oldest first; courses that run for the first time are left out.
    std::vector<MemberSkillRecord> getOrderSkillList(const std::string& member_id) const;

    // Who can be hired as doctor (1), nurse (2) or cleaner (3), and who of them has been.
    std::vector<const EmployeeRow*> getRecruitListByType(int type) const;
    const std::vector<int>& getRecruited() const { return recruited_; }
    // With which they come.
    int starOfRecruit(const EmployeeRow& candidate) const;
    // Server times: when the lists were dealt and when they were sent; and the seconds from one deal to the
    // next.
    std::int64_t refreshTime = 0;
    std::int64_t now = 0;
    int cd = 0;

    // Hears how many members there are, whenever that has changed; the first listener stays.
    engine::Registration getDoctorNumFunc(std::function<void(int members)> listener) {
        return on_count_.listen(std::move(listener));
    }

    // Somebody has come to stay.
    engine::Signal<const RosterMember&> hired;
    // Somebody has reached a higher star.
    engine::Signal<const RosterMember&, int /*from which star*/> risen;
    // Somebody has gained experience.
    engine::Signal<const RosterMember&> gained;
    // Out of a book: it is all counted by now.
    engine::Signal<const RosterMember&> read;
    // Somebody's pay was raised.
    engine::Signal<const RosterMember&> raised;
    // The server has told anything of somebody, or who was to go stays: by the id.
    engine::Signal<const std::string&> changed;
    // The server has answered about gear of somebody's own.
    engine::Signal<> exclusive_answered;
    // There are new lists of those who can be hired.
    engine::Signal<> listed;

    // --- The server's messages of the same names. Whoever runs the hospital on show passes them on.

    void onMemberList(const Value& message);
    void onMemberListOther(const Value& message);
    void onMemberUpdate(const Value& message);
    void onExperienceBookMemberData(const Value& message);
    // The answer to both: gear of one's own is awake, or a level higher, unless the server refused.
    void onMemberExclusive(const Value& answer);
    void onRecruits(const Value& message);
    void onRecruit(const Value& message);

 private:
    void takeExperience(RosterMember& member, const Value& experience);
    // True when the member has risen.
    bool takeStar(RosterMember& member, const Value& value);
    void tellCount() const { on_count_(static_cast<int>(members_.size())); }

    Members members_;
    std::array<std::vector<int>, 3> recruits_;
    std::vector<int> recruited_;
    std::map<int, int> recruit_stars_;  // of those who have more than their kind
    FirstListener<int> on_count_;
};
