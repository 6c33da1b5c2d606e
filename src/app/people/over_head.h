#pragma once

#include <functional>
#include <optional>

#include "engine/node.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"

// The bar or the bubble over somebody's head. It stands on the middle of its lower edge.
class OverHead : public engine::Node {
 public:
    OverHead();

    // One of the signs of head_sign.h, or 0 for none. While a bar is shown, it is alone.
    void show(int sign, std::optional<float> progress);
    int sign() const { return sign_; }
    bool hasBar() const { return static_cast<bool>(bar_); }
    // Nothing at all when nothing is shown.
    engine::Size shownSize() const;
    // The sign that the player sees: nobody has read a new one yet that has taken the place of another.
    int seen() const;
    // A finger has touched it.
    void bounce();

 private:
    void change(int sign);

    engine::Handle<engine::Bar> bar_;
    engine::Handle<engine::Sprite> bubble_;
    int sign_ = 0, before_ = 0;
    double changed_ = 0;
    float bubble_scale_ = 1;
};

// What a tap on a sign leads to: a word on it, or the card that tells what can be done.
void explainSign(int sign, int model);
