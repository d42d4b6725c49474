#pragma once

// Gives `Configs` parameters under which every message is its own key. Does nothing where the game's own are in use.
void useTestParameters();
