#pragma once

// Somebody died whom nobody could save: a dark band rises from below, rests in the middle, and fades away. It
// lies under the windows and takes no taps. Several who die at once share it.
void showDeath();
