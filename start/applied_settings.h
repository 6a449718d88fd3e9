// Makes the stored settings hold that act on pictures and sound.
#pragma once

// At the start, and after the user has changed one.
void applySettings();
