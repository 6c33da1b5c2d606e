#pragma once

#include <initializer_list>

#include "framework/value.h"

// An answer says in one of its fields, most often in `ret`, whether the server has done what it was asked
// for: with true or 1. A refusal may have a number of its own.
//
//     if (!doneOrTold(answer["ret"])) return;
//     if (doneOrTold(answer["ret"], {{-2, name_taken}})) toast(renamed);

bool isDone(const Value& result);

struct Refusal {
    int number;
    int text;
};
// The same; and if it isn't done, the player reads why, or just that it didn't work, until the server says
// why (refusals.h).
bool doneOrTold(const Value& result, std::initializer_list<Refusal> refusals = {});

// What the player reads then: toast(did_not_work).
inline constexpr int did_not_work = 609346;
