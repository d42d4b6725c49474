#pragma once
#include "base/Bytes.h"
#include "engine/Stream.h"
#include <optional>

// Whole files outside of the loader: tables and scripts that developers keep beside the game. An address with "://" is
// read through the engine's reader, which blocks the caller in the forms without "Async".
struct SimpleLoader {
    using Text = std::optional<std::string>; // none: there is no such file
    using Binary = std::optional<base::Bytes>;

    static Text loadTextFile(const std::string& path);
    static engine::Stream<Text> loadTextFileAsync(const std::string& path);
    static Binary loadBinaryFile(const std::string& path);
    static engine::Stream<Binary> loadBinaryFileAsync(const std::string& path);
    static Text loadText(const std::string& path);
    static engine::Stream<Text> loadTextAsync(const std::string& path);
    static Binary loadBinary(const std::string& address); // none also for an empty file
    static engine::Stream<Binary> loadBinaryAsync(const std::string& address);
};

struct SimpleWriter { // false: it failed
    static bool saveText(const std::string& path, std::string_view text);
    static bool saveBinary(const std::string& path, base::ByteView bytes);
};
