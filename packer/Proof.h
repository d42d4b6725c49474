#pragma once
#include "packer/Assets.h"

// Looks at files as the game will: what it couldn't open is told here, with file and line.
namespace packer {

std::string wordsIn(const std::filesystem::path& file); // UTF-8
base::Value jsonIn(const std::filesystem::path& file);  // no key twice

// Pictures, fonts, sounds and shaders, by their extension. What was right once is remembered in `cache`.
void prove(const std::filesystem::path& file, const std::string& bytes, const std::filesystem::path& cache);

// What the file "settings" says: about files that lie beside it, in words that the game reads.
base::Value settingsIn(const std::filesystem::path& file);

// Tells a mistake with the line of its place: the keys that lead there, as in "\"row\" \"column\"".
void refuseAt(const std::filesystem::path& file, const std::string& place, const std::string& what);

[[noreturn]] void throwWithLine(const std::filesystem::path& file, const std::string& what);

// Calls and gives what it makes. Any exception becomes a ContentError with the line that its words are about.
template <class F>
auto told(const std::filesystem::path& file, F make) {
    try {
        return make();
    } catch (const ContentError&) {
        throw;
    } catch (const engine::TextForm::Error& error) {
        throw ContentError(file, error.what(), error.line);
    } catch (const std::exception& error) {
        throwWithLine(file, error.what());
    }
}
}
