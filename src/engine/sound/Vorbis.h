#pragma once
#include "base/Bytes.h"
#include "engine/sound/SoundStream.h"
#include <memory>
#include <string>

namespace engine {

// Reads Ogg Vorbis from memory, which has to outlive it.
class Vorbis : public SoundStream {
public:
    explicit Vorbis(base::ByteView ogg); // throws std::runtime_error for what is none
    ~Vorbis() override;

    void seek(int64_t frame) override;
    size_t read(int16_t* to, size_t frames) override;
    std::string tag(const char* name) const; // a comment in the file; empty where there is none

private:
    struct File;
    std::unique_ptr<File> file_;
};

}
