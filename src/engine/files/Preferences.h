#pragma once
#include <string>
#include <string_view>

// The small values that the game keeps between two starts, each an int, a float or a text under a name. A value of
// another kind counts as absent. Writing changes memory only; `save` brings all of it to the disk in one step, and so
// does the normal end of the program. Main thread only.
namespace engine::Preferences {

int getInt(std::string_view name, int absent = 0);
float getFloat(std::string_view name, float absent = 0);
std::string getText(std::string_view name, const std::string& absent = "");
bool has(std::string_view name);

void setInt(std::string_view name, int value);
void setFloat(std::string_view name, float value);
void setText(std::string_view name, std::string_view value);
void erase(std::string_view name);
void eraseAll();

// Does nothing while nothing has changed. A failure is reported, and the next call tries again.
void save();

// Forgets what isn't saved and reads the file anew: how tests play a restart.
void reload();

}
