#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/unions/union_records.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// Unions, as far as the game knows them: the player's own, and those that they look for. It asks the server
// for everything that the player wants, and says how that went; its signals tell windows what to show anew.
//
// What a union does together has managers of its own beside it.
class UnionMgr : public SessionModule<UnionMgr> {
 public:
    // The staff is there: asks for the own union.
    void begin();

    // --- The own union

    const UnionRecord& getUnionInfo() const { return own_; }
    engine::Signal<> changed;
    // The server has told everything anew: at the start, and when a race begins or ends.
    engine::Signal<> told;
    void askAgain();
    // The player has taken a quest, bought one more, or taken one back.
    void count(int taken, int bought, int resets);
    // The player has taken some of what the race has won.
    void countPrizes(bool place, int rewards);
    // The player belongs to another one now, or to none.
    engine::Signal<> moved;
    // What has become of a member, for the chat: "join", "quit", "kick", "promote" or "removal".
    struct News {
        std::string action, pid, name, sponsor;
    };
    engine::Signal<const News&> news;

    // Missing coins are paid in gems, if the player has agreed to that.
    void create(const std::string& name, const UnionRules& rules, const UnionBadge& badge);
    // Changes only what is different from before: somebody else may have changed the rest meanwhile.
    void edit(const UnionSummary& before, const UnionRules& rules, const UnionBadge& badge);
    engine::Signal<> edited;
    void rename(const std::string& name);
    // Whoever is the last one takes it along.
    void quit();

    // --- Its members, by their ids. Who may do what, the server decides; mayLead() tells whom to ask.

    void accept(const std::string& applicant);
    void refuse(const std::string& applicant);
    void kick(const std::string& member);
    void promote(const std::string& member, UnionTitle title);
    void handOver(const std::string& member);

    // --- Other unions

    // The player's, as the rules of unions count them.
    static int ownLanguage();
    // Those whose name holds these words; for none, all that there are. First come those that the player can
    // join, and of them those that speak the same language.
    void search(const std::string& words = {});
    const std::vector<UnionSummary>& getUnionList() const { return found_; }
    engine::Signal<> listed;

    void look(const std::string& union_id);
    struct Look {
        UnionSummary summary;
        std::map<std::string, UnionMember> members;
    };
    const Look& getOtherUnion() const { return other_; }
    engine::Signal<> looked;
    // Joins the one that was looked at, or applies to it.
    void join();

 private:
    void onUnionInfo(const Value& answer);
    void onCreateUnion(const Value& answer);
    void onJoinUnion(const Value& answer);
    void onSearchUnion(const Value& answer);
    void onUnionMemberList(const Value& answer);
    void onKickMember(const Value& answer);
    void onPromoteMember(const Value& answer);
    void onEditUnion(const Value& answer);
    void onApplyUnion(const Value& answer);
    void onQuitUnion(const Value& answer);
    void onRefuseApply(const Value& answer);
    void onSwitchLeader(const Value& answer);
    void onRenameUnion(const Value& answer);
    void onUpdateUnion(const Value& message);

    void take(UnionRecord own);
    void hearOfUnion(const Value& info);
    void hearOfApplicant(const Value& applicant);
    void hearOfMember(const Value& member);
    void hearOfLevel(const Value& level);
    void hearOfRace(const Value& runner);
    void leave(std::string_view why);
    void lookAgain();

    UnionRecord own_;
    std::vector<UnionSummary> found_;
    Look other_;
    // Says that the player leads the union now, or no longer.
    engine::Handle<> leadership_;
    engine::Registration listening_, changing_;
};
