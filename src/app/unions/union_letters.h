#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <string>

#include "data/unions.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The letters that members of unions write to each other.
class UnionLetters : public SessionModule<UnionLetters> {
 public:
    struct Letter {
        std::int64_t id = 0;  // a higher one is newer
        std::string sender, name, text;
        int level = 0;  // of the sender's hospital
        // Nothing for a sender without a union.
        UnionTitle title{};
        int head = 1;
        std::int64_t time = 0;
        bool read = false;
    };

    UnionLetters();

    // Asks for those that have come meanwhile.
    void update();
    // The newest first.
    using Mailbox = std::map<std::int64_t, Letter, std::greater<>>;
    const Mailbox& getMsg() const { return letters_; }
    std::size_t unread() const;
    engine::Signal<> changed;

    void read(const Letter& letter);
    void remove(std::int64_t letter);
    // Of those that the game knows: another one may be on its way.
    void removeAll();
    void write(const std::string& player, const std::string& text);
    engine::Signal<> sent;
    // No letters from this player any more.
    void shield(const std::string& player, const std::string& name);

 private:
    void onMessage(const Value& answer);
    void onReadMessage(const Value& answer);
    void onRemoveMessage(const Value& answer);
    void onRemoveAllMessage(const Value& answer);
    void onReplyMessage(const Value& answer);
    void onShieldPerson(const Value& answer);

    Mailbox letters_;
    engine::Registration listening_;
};
