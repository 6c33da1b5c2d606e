#pragma once

#include <functional>

#include "data/prices.h"

// What the player has agreed to pay with the tap that is being answered: the price that the button says
// (price_button.h), or else the one that was asked about (paying.h). Every request that follows from the tap
// names it, and the server takes no more than that.
//
// What is asked for later, such as a room that must find its place first, keeps it and agrees anew.
void agreeTo(const Price& price);
// The tap leads to something else than its button offered: what that costs is agreed to anew.
void agreeAnew();
bool hasAgreed();
Price agreedPrice();
// What follows when the player says yes to a question that names the price.
std::function<void()> agreeing(const Price& price, std::function<void()> action);
