#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// Whom the own union doesn't let in, and who has come and gone. Every member may read both lists; leader and
// deputies change the first one.
class UnionBans : public SessionModule<UnionBans> {
 public:
    enum class Tab { banned = 1, passages };

    struct Entry {
        std::string pid, name;
        int lv = 0;  // of the hospital
    };
    struct Passage : Entry {
        bool came = false;
        std::int64_t time = 0;
    };

    UnionBans();

    // Asks for both: `asked` tells when they are here, and on which of them the player wants to look.
    void ask(Tab tab);
    engine::Signal<Tab> asked;
    engine::Signal<> changed;
    const std::vector<Entry>& getUnionBlack() const { return banned_; }
    const std::vector<Passage>& getUnionJoinLog() const { return passages_; }

    // Also somebody who belongs to the union: they have to go.
    void ban(const std::string& player);
    void forgive(const std::string& player);

 private:
    void onUnionBan(const Value& answer);
    void onAddUnionBan(const Value& answer);
    void onDeleteUnionBan(const Value& answer);

    std::vector<Entry> banned_;
    std::vector<Passage> passages_;
    engine::Registration listening_;
};
