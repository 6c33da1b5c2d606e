#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/canvas.h"
#include "engine/font.h"
#include "engine/signal.h"
#include "engine/widgets/panel.h"

namespace engine {

class Label;
class Sprite;

// A background that stretches with its widget when it has borders.
struct Skin {
    std::string image;
    Borders borders;
    bool stretches = false;
};

// Something to press. What stands on it, words or icons, are its children and sink with it.
class Button : public Panel {
 public:
    struct Skins {
        Skin normal, pressed, disabled;
        // How far its children sink while it is pressed.
        float sink = 0;
    };

    static Skin skinOf(const std::string& image);
    // "x.png" has "x_pressed.png" and "x_disabled.png", "x_n.png" has "x_c.png" and "x_g.png".
    static Skins skinsOf(const std::string& image);

    Button() : Button(Skins{}) {}
    explicit Button(Skins skins);

    // Called when the finger that went down on it is lifted on it.
    void onClick(std::function<void()> clicked) { clicked_ = std::move(clicked); }
    void click();
    // Heard before that is called.
    Signal<> clicking;
    // Called when somebody tries it while it is disabled: the place to say why.
    void onRefused(std::function<void()> refused) { refused_ = std::move(refused); }
    // A disabled one still keeps touches from what lies below it.
    void setEnabled(bool enabled);
    bool enabled() const { return enabled_; }
    // It spends something: nobody can mean it who hasn't had the time to read it.
    void setSpends(bool spends) { spends_ = spends; }
    bool spends() const { return spends_; }
    // Enter in a text field beside it presses it.
    void setTakesEnter(bool takes) { takesEnter_ = takes; }
    bool takesEnter() const { return takesEnter_; }
    void setSkins(Skins skins);
    // Another picture, with those that belong to it. It sinks as far as before.
    void setImage(const std::string& image);

    // Its words, in the style that its layout gave it: as wide as the button less the margins, and a little
    // above its middle.
    void setText(std::string_view text);
    void setTextStyle(const TextStyle& style, float margin, float lift);

    bool touched(const Touch& touch) override;

 private:
    void show(bool pressed);

    Skins skins_;
    std::function<void()> clicked_, refused_;
    Sprite* background_ = nullptr;
    Handle<Label> words_;
    TextStyle wordsStyle_;
    float wordsMargin_ = 12, wordsLift_ = 3;
    bool enabled_ = true, pressed_ = false, takesEnter_ = false, spends_ = false;
};

// A box that is ticked or not.
class CheckBox : public Node {
 public:
    CheckBox() : CheckBox("kit/check_on.png", "kit/check_off.png") {}
    CheckBox(std::string on, std::string off);

    void setSelected(bool selected);
    bool selected() const { return selected_; }
    // Called when the player changes it, not when the program does.
    void onChange(std::function<void(bool selected)> changed) { changed_ = std::move(changed); }

    bool touched(const Touch& touch) override;

 private:
    std::string on_, off_;
    std::function<void(bool)> changed_;
    Sprite* picture_;
    bool selected_ = false;
};

}  // namespace engine
