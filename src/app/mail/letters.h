#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <set>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// A letter to the player.
struct MailRecord {
    std::string id;
    // The same letter goes to all players of the server.
    bool is_for_all = false;
    // A row of LetterRow; 0 when the letter brings its own words.
    int words = 0;
    std::string about;  // whom or what those are about
    std::string title_cn, text_cn, title_en, text_en;
    std::int64_t over_time = 0;  // by the server's clock
    // What is enclosed; 0 for nothing.
    int item = 0;
    std::int64_t num = 0;

    // In the language of the game.
    std::string title() const;
    std::string text() const;
    std::int64_t secondsLeft() const;
};

// The player's mail: what has come, what is read, and what is enclosed. The letters are the server's.
class Letters : public SessionModule<Letters> {
 public:
    void begin();

    // Those that bring the same stand together.
    const std::vector<MailRecord>& letters() const { return letters_; }
    const MailRecord* find(const std::string& id) const;
    bool isRead(const MailRecord& letter) const { return read_.contains(letter.id); }
    std::size_t unread() const;

    // The player opens it.
    void read(const MailRecord& letter);
    // Takes what is enclosed; a letter without anything is thrown away. Nothing happens while the last one is
    // on its way.
    void take(const MailRecord& letter);
    void takeAll();
    // What was enclosed is the player's: the server has said so.
    bool isPaid(const std::string& id) const { return paid_.contains(id); }
    // The player opens the mailbox anew: an answer that never came is no longer waited for.
    void clean() { waits_ = false, claimed_.clear(); }

    // Another one is read, one has run out, or there are others.
    engine::Signal<> changed;

 private:
    void ask() const;
    void claim(const MailRecord& letter);
    void sort();
    void dropOld();
    void onLetterRewardList(const Value& answer);
    void onLetterReward(const Value& answer);
    void onEmailUpdate(const Value& message);

    std::vector<MailRecord> letters_;
    std::set<std::string> read_, paid_;
    // What was asked for, in the order of the answers.
    struct Claimed {
        std::string id;
        int item;
        std::int64_t num;
    };
    std::deque<Claimed> claimed_;
    bool waits_ = false;
    engine::Registration listening_, passing_;
};
