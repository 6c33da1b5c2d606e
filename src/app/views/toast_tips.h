#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// Short notices: one text that pops up in the middle of the screen, rests and fades, and one banner for
// special events at the top. A new one takes the place of the old at once; nothing is queued.
//
//     toast(602702);
class ToastTips : public SessionModule<ToastTips> {
 public:
    enum class Banner {
        blood = 1,
        fire,
        napping,
        dung,
        death,
        force,
        inspector,
        thief,
        earthquake,
        possessed,
        curse,
        fart,
        rabbit
    };

    // Where later notices appear; without it there are none.
    void begin(engine::Node& parent);
    // Something that stays at the top of the hospital, such as a contest's board: notices come in below it.
    void keepBelow(engine::Node& board);
    // Something that takes the left of the screen, such as the chat: what pops up stands in the middle of the
    // rest.
    void keepBeside(engine::Node& sheet) { sheet_ = sheet; }
    // Buttons that were opened in the hospital: what pops up leaves them free.
    void keepClearOf(engine::Node& buttons) { buttons_ = buttons; }
    // How high on the screen notices may stand.
    float ceiling() const;

    // What is said stands as near to `wished` as can be, by its middle, and hides nothing that one could tap:
    // neither what is there nor what comes meanwhile.
    void keepClear(engine::Node& plate, engine::Size size, engine::Point wished);

    // An empty text shows nothing.
    void addItem(std::string_view text, std::optional<engine::Point> position = {});
    // A bubble right above what the player has just tapped, so that it stays free: "Tap again". It goes with
    // the window in which that is, and with the next tap.
    void addAboveTap(std::string_view text);
    // What was tapped asks for a second tap itself, if it is a button with room for words.
    void askOnTapped(std::string_view text);
    // Whether one of these two is there.
    bool isAsking() const { return static_cast<bool>(bubble_); }
    // A tap on the banner leads there.
    void addBanner(std::string_view text, Banner kind, std::function<void()> lead = {});
    // Takes the toast away at once; the banner stays.
    void cleanNow();

 private:
    engine::Point middle() const;

    engine::Handle<> parent_, toast_, bubble_, banner_, board_, sheet_, buttons_;
    // What the last finger went down on, and where.
    engine::Handle<> touched_;
    engine::Point finger_;
    engine::Registration touches_;
};

// A text by its id, or one that is filled in: toast(fillText(630470, 5)).
void toast(int text);
void toast(std::string_view text);
