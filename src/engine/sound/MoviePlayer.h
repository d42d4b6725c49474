#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class MovieReader;
struct SoundVoice;

// Plays a local movie file on the engine's clock. Its status changes between frames only, and what can't be played
// always ends in Error.
class MoviePlayer {
public:
    enum class Status { Stop, Dechead, WaitPrep, Prep, Ready, Playing, PlayEnd, Error, StopProcessing };

    MoviePlayer();
    ~MoviePlayer();

    void setFile(const std::string& path); // replaces the one before
    void setLoop(bool loop) { loop_ = loop; }
    void prepare();
    void start(); // prepares first where that wasn't done
    void stop();
    void pause(bool pause);
    bool isPaused() const { return paused_; }
    Status status() const { return status_; }

    int width() const; // as it is to be shown; 0 until it is ready
    int height() const;
    const std::vector<uint8_t>*
    frame(double seconds); // once a frame, unscaled. A new picture (RGBA, from the bottom up)

private:
    void fail(const std::string& why);
    void silence();

    std::string path_;
    std::unique_ptr<MovieReader> reader_;
    std::shared_ptr<SoundVoice> sound_;
    Status status_ = Status::Stop;
    enum class Wish { None, Prepare, Play, Stop } wish_ = Wish::None;
    bool loop_ = false, paused_ = false;
    double time_ = 0;
};

}
