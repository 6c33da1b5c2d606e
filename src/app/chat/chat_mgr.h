#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "app/chat/chat_line.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What players say to each other: to the whole world, and among the members of a union. What the player says
// comes back from the server as everybody's lines do, and stands in the list only then.
class ChatMgr : public SessionModule<ChatMgr> {
 public:
    // Begins to listen, and asks for what was said before.
    void begin();

    // --- What is said

    // The oldest first.
    const std::deque<ChatLine>& lines(ChatChannel channel) const { return talk(channel).lines; }
    // There is one more, for which the oldest may have gone.
    engine::Signal<ChatChannel> said;
    // The one at that place has gone from among the others.
    engine::Signal<ChatChannel, std::size_t> gone;
    // They are all others.
    engine::Signal<ChatChannel> changed;
    // Whether others of the union have spoken since the player looked there: the button of the chat says so.
    bool hasUnread() const;
    void see(ChatChannel channel);

    // --- What the player says. False when it can't be said now: they are told why.

    bool say(ChatChannel channel, const std::string& text);
    // Everybody has to wait a little, so nobody has heard it.
    engine::Signal<const std::string&> unheard;
    bool sendEmoji(ChatChannel channel, int emoji);
    bool shareAchievement(ChatChannel channel, int id);
    bool shareMedal(ChatChannel channel, int id, int points, int rank);
    // Whether the player has been silenced there.
    bool isSilenced(ChatChannel channel) const;

    // --- What the player thinks of others

    void report(const ChatLine& line);
    // For a day, nothing that they say to the world is shown.
    void shield(const std::string& player);

    // --- What stands on top of the union's lines

    struct Notice {
        std::string name, text;
        int level = 0;
        std::int64_t time = 0;
    };
    // Its text is empty when there is none.
    const Notice& notice() const { return notice_; }
    engine::Signal<> pinned;
    // For those who lead the union. An empty text takes the notice away. False, as above.
    bool pin(const std::string& text);

 private:
    struct Talk {
        std::deque<ChatLine> lines;
        // When the player has said something, by the server's clock.
        std::deque<std::int64_t> spoken;
    };
    Talk& talk(ChatChannel channel) { return channel == ChatChannel::world ? world_ : members_; }
    const Talk& talk(ChatChannel channel) const { return channel == ChatChannel::world ? world_ : members_; }

    void onLine(const Value& message);
    void onWorldLine(const Value& message);
    void onLatestUnion(const Value& answer);
    void onLatestWorld(const Value& answer);
    void onInformSomebody(const Value& answer);
    void onShieldSomebody(const Value& answer);
    void onBanned(const Value& message);
    void onChatWait(const Value& message);
    void onPinnedLine(const Value& message);

    void askForWorld();
    void enterUnion();
    void hear(ChatChannel channel, const Value& message);
    void add(ChatChannel channel, ChatLine line);
    void takeAway(ChatChannel channel, const std::function<bool(const ChatLine& line)>& unwanted);
    void tellNews(const std::string& text);
    bool send(ChatChannel channel, ChatLine::Kind kind, const std::string& content);
    bool maySpeak(ChatChannel channel);
    void readShields(const Value& list);
    bool isShielded(const std::string& player) const;

    Talk world_, members_;
    // The last line of the player, if it was one of words.
    std::string said_to_world_;
    Notice notice_;
    // Players, and until when.
    std::map<std::string, std::int64_t> shielded_;
    std::int64_t silenced_until_ = 0;
    std::vector<engine::Registration> listening_;
};
