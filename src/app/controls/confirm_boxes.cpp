/*
 * Builds two ready-made boxes on ConfirmBox::show, one with a single button and one with two, and
 * hands back the node that it returns.
 */
#include "app/controls/confirm_boxes.h"

#include <utility>

#include "data/lang.h"

using engine::Node;

Node& NoticeBox::show(Node& asker, std::string text, std::string button, std::function<void()> on_ok,
                      std::function<void()> on_close, ConfirmBox::Look look) {
    return ConfirmBox::show(asker, {.text = std::move(text),
                                    .choices = {{std::move(button), std::move(on_ok), look}},
                                    .closed = std::move(on_close)});
}

Node& StopBox::show(Node& asker, std::string text, int stop, std::function<void()> on_stop,
                    std::function<void()> on_go_on) {
    constexpr int go_on = 609144;
    // `on_go_on` is copied into the second choice and into `closed`, so closing the box counts as
    // going on. Moving it into the first would leave the other empty.
    return ConfirmBox::show(asker,
                            {.text = std::move(text),
                             .choices = {{std::string(getlang(stop)), std::move(on_stop), ConfirmBox::red},
                                         {std::string(getlang(go_on)), on_go_on}},
                             .closed = on_go_on});
}
