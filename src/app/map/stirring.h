#pragma once

#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/sprite.h"
#include "framework/session.h"

// What is outdoors and has nothing to say gives way under a finger, springs back and loses a few leaves,
// petals or drops. They have the colours of its picture, whatever the scene shows there.
class Stirring : public SessionModule<Stirring> {
 public:
    // What is painted on the ground can't move: only leaves fly up.
    static constexpr std::string_view ground = "ground";
    // A kind that isn't known stays as it is.
    void add(engine::Sprite& thing, std::string_view kind);
    // A tap that nothing else has taken: whether something stands there.
    bool touch(engine::Point finger);

    struct Kind;

 private:
    struct Thing {
        engine::Handle<engine::Sprite> picture;
        const Kind* kind;
    };
    std::vector<Thing> things_;
};
