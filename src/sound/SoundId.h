#pragma once
#include "base/Hash.h"

namespace Sound {

// A sound effect: the `key` of its row in the sound-effect table, or that key's hash.
struct SoundId : base::Hash {
    SoundId(base::Hash hash) : Hash(hash) {}
    SoundId(std::string_view key) : Hash(base::hashName(key)) {}
    SoundId(const std::string& key) : Hash(base::hashName(key)) {}
    SoundId(const char* key) : Hash(base::hashName(key)) {}
};

}
