#pragma once

// What there is to want in the own hospital: many patients or few, each room, upgrade, newcomer and research,
// what it takes of an hour's coins, and what it brings. Whoever lives the hour more often leaves less of a
// gain to luck. Returns how many rooms are felt.
int tellWants(int lives);
