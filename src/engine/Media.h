#pragma once
#include "engine/SoundStream.h"
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Reads the pictures of a movie file, one after another.
class MovieReader {
public:
    explicit MovieReader(const std::string& path); // throws std::runtime_error for what is no movie
    ~MovieReader();

    int width() const { return width_; } // as it is to be shown
    int height() const { return height_; }
    double length() const { return length_; } // seconds

    // Goes on to the picture of that time. True when there is a new one; throws where the file is damaged.
    bool advance(double seconds);
    const std::vector<uint8_t>& picture() const { return picture_; } // RGBA, rows from the bottom up
    bool ended() const { return ended_; }                            // the last picture has been read
    void rewind();

private:
    bool readNext();
    void keepNext();

    struct File;
    std::unique_ptr<File> file_;
    std::vector<uint8_t> picture_;
    int width_ = 0, height_ = 0;
    double length_ = 0;
    bool ended_ = false;
};

// The sound of a movie or of any other sound file. None where it has no sound; throws std::runtime_error.
std::unique_ptr<SoundStream> openMediaSound(const std::string& path);

}
