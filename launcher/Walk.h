#pragma once
#include <filesystem>
#include <string>

struct Options;

// A walk is a journey through the real client, written down in a text file; docs/walks.md tells its steps. This one
// begins with a fresh device and a server of its own, unless the options name others. It prints how it ended, and gives
// false when a step has failed.
bool playWalk(const Options& options, const std::string& file);

std::string nameOfWalk(const std::string& file);         // "shop/buy" for tests/walks/shop/buy.walk
std::filesystem::path copiesOf(const std::string& file); // the folder of what its pictures look like
size_t devicesIn(const std::string& file);               // that play in it
