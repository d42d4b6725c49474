#pragma once

struct Options;

// Starts the local server and the client, and lets a person play. Gives the client's exit code.
int letPlay(const Options& options);
