#pragma once

struct Options;

// Plays several walks at the same time, each in a launcher of its own, and tells how each has ended and which were the
// slowest. False when one has failed.
bool playSideBySide(const Options& options);
