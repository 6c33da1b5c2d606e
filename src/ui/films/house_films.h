#pragma once

#include <vector>

#include "data/films.h"
#include "engine/node.h"
#include "engine/sound.h"
#include "framework/session.h"
#include "shell/ad_bridge.h"

// The films of the house, for a device that has no others: ten seconds each, with somebody's question and a
// hint that helps.
class HouseFilms final : public SessionModule<HouseFilms>, public AdBridge {
 public:
    std::optional<int> callFromGameSide(Command command, int film) override;

 private:
    bool show(Film film);
    void hear(const char* tune, bool repeats = false);
    void end();

    engine::Handle<> screen_;
    std::vector<engine::Sound::Handle> tunes_;
    // Of those for this level: a different one each time.
    std::size_t next_ = 0;
};
