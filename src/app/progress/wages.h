#pragma once

// What is set aside for somebody of this job (1 doctor, 2 nurse) whom the first rooms need: what the cheapest
// ask for who look for work.
int wageSetAside(int job);
