#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// From a patient with traits.
struct AffixBox {
    std::string id;
    int level = 0;
    int model = 0;              // the patient's
    std::map<int, int> traits;  // and how strong each was

    struct Content {
        std::int64_t money = 0, experience = 0;
        // And something else, now and then.
        int item = 0, number = 0;
    };
};

// From any patient, around the new year.
struct RedPacket {
    std::string id;
    int model = 0;        // the patient's
    std::string patient;  // empty for one who is long gone

    struct Content {
        int gems = 0;
    };
};

// What cured patients have left for the player, the oldest first. What is in it, the server decides when it
// is opened.
template <class Gift>
class GiftPile : public SessionModule<GiftPile<Gift>> {
 public:
    void begin();

    const std::deque<Gift>& waiting() const { return waiting_; }
    engine::Signal<> changed;
    // Somebody has just left it. It is among the others already.
    engine::Signal<const Gift&> came;

    // The first one.
    void open() const;
    engine::Signal<const typename Gift::Content&> opened;

 private:
    void takeAll(const Value& answer);
    void add(const Value& message);
    void hearContent(const Value& answer);

    std::deque<Gift> waiting_;
    engine::Registration listening_;
};

using TraitBoxes = GiftPile<AffixBox>;
using RedPackets = GiftPile<RedPacket>;
