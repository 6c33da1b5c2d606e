#pragma once

#include <string_view>

#include "framework/value.h"

// Sends what a tap asks for: a purchase, a reward, whatever must not happen twice. The screen is covered
// until the server has answered, and until then nothing else is sent this way: whoever taps twice doesn't pay
// twice.
//
//     afford(price, [] (bool in_gems) { sendOnce("get_recruit", {{"id", id}, {"t", in_gems}}); });
//
// The answer is heard as always. Nobody has to take the cover away, even when there is none.
void sendOnce(std::string_view request, Value fields = Value::table());
// The same. False when it isn't sent: something else is being asked for, or the connection is lost.
bool trySendOnce(std::string_view request, Value fields = Value::table());
