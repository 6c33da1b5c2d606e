#pragma once

#include <string>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// What the player agrees to: the terms of use and the privacy policy. The web server has the words, so that
// they can change without an update. While it can't be reached, nothing is shown, and nobody is kept from
// playing.
class PrivacyView : public SessionModule<PrivacyView> {
 public:
    // The player has agreed, now or at an earlier start.
    static bool accepted();

    // On the scene. `persist`: asks for consent; it is kept, and the device then asks what it has to ask.
    void show(bool persist = true);

    // The document has come: a JSON object with the texts "cn" and "en" as its "content".
    void noticeResponse(const std::string& document, bool persist);

 private:
    engine::Registration asking_;
};
