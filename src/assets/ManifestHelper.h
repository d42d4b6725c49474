#pragma once
#include "base/Bytes.h"
#include "base/Value.h"
#include <optional>

namespace IO {

// Reads the lists of the asset server: JSON, packed, enciphered with the deployment's key. Any thread may call it.
class ManifestHelper {
public:
    // Names and what is said of them. Empty for what can't be read.
    static base::Value loadFromMemory(const base::Bytes& bytes);
    static base::Value loadFromFile(const std::string& path);
    static base::Value loadFromJSON(const std::string& text);

    static std::string uncompress(const base::Bytes& src); // the JSON text; empty for what can't be read

    // None for what can't be deciphered, unpacked or parsed, which is not the same as an empty list.
    static std::optional<base::Value> read(const base::Bytes& bytes);
};

}
