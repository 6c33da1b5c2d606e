#pragma once

#include <map>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "net/interfaces/attention.h"

// Who speaks to the player beside the hospital, the most important first.
enum class Voice { quest, goal, achievement, pass, advisor, new_function };

// They speak one after the other, and never to somebody who is busy: with a window, with something in the
// hand, or with a room that waits for its place.
//
//     if (!OneVoice::getInstance().mayBegin(Voice::pass)) return;      asked again until it may
//     OneVoice::getInstance().begin(plate);
class OneVoice final : public SessionModule<OneVoice>, public interfaces::Attention {
 public:
    OneVoice();

    // Only whoever has something to say asks, once a second at least.
    bool mayBegin(Voice voice);
    // Until these words are gone, all others wait. They aren't seen while the player is busy.
    void begin(engine::Node& words);
    void interrupt(engine::Node& words) override;
    bool isSpeaking() const { return static_cast<bool>(words_); }

    bool seesHospital() const override;
    static bool isPlayerFree();

 private:
    engine::Handle<> words_, interruption_;
    double ended_ = 0;
    std::map<Voice, double> asked_;
    engine::Registration looking_, answering_;
};
