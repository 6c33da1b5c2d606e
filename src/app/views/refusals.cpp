#include "app/views/refusals.h"

#include "app/sound/sound_manager.h"
#include "app/views/toast_tips.h"
#include "net/server_messages.h"

void Refusals::begin() {
    listening_ = ServerMessages::getInstance().listen("refused", [this](const Value& message) {
        count();
        const int why = message["why"].whole();
        toast(why);
        SoundManager::getInstance().playSound(SoundId::refusal);
        told(why);
    });
}
