#pragma once
#include "engine/sound/SoundStream.h"
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Reads the pictures of a movie file, one after another.
class MovieReader {
public:
    virtual ~MovieReader() = default;

    int width() const { return width_; } // as it is to be shown
    int height() const { return height_; }
    double length() const { return length_; } // seconds

    // Goes on to the picture of that time. True when there is a new one; throws where the file is damaged.
    virtual bool advance(double seconds) = 0;
    const std::vector<uint8_t>& picture() const { return picture_; } // RGBA, rows from the bottom up
    bool ended() const { return ended_; }                            // the last picture has been read
    virtual void rewind() = 0;

protected:
    std::vector<uint8_t> picture_;
    int width_ = 0, height_ = 0;
    double length_ = 0;
    bool ended_ = false;
};

std::unique_ptr<MovieReader> openMovie(const std::string& path); // throws std::runtime_error for what is no movie

// The sound of a movie or of any other sound file. None where it has no sound; throws std::runtime_error.
std::unique_ptr<SoundStream> openMediaSound(const std::string& path);

// The first film waits for the library of the decoders, unless this was called some moments before. Any thread may.
void prepareMedia();

struct MediaLibrary { // what it offers
    decltype(&openMovie) movie;
    decltype(&openMediaSound) sound;
};

}
