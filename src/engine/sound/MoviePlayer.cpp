/*
 * Plays a movie by carrying out wishes: prepare() and start() just note what is wanted, and the
 * next frame() opens or begins it. That frame also moves the clock, by which the reader picks its
 * picture, while the sound runs as a voice of the mixer. An exception on the way ends in fail(),
 * which lets go of both.
 */
#include "engine/sound/MoviePlayer.h"
#include "base/Log.h"
#include "engine/Stream.h"
#include "engine/sound/Media.h"
#include "engine/sound/SoundMixer.h"

namespace engine {

MoviePlayer::MoviePlayer() = default;
MoviePlayer::~MoviePlayer() { silence(); }

int MoviePlayer::width() const { return reader_ ? reader_->width() : 0; }
int MoviePlayer::height() const { return reader_ ? reader_->height() : 0; }

void MoviePlayer::setFile(const std::string& path) {
    path_ = path;
    silence();
    reader_.reset();
    wish_ = Wish::None;
    status_ = Status::Stop;
    Dispatcher::postToPool(prepareMedia);
}

void MoviePlayer::prepare() {
    if (status_ != Status::Playing && wish_ != Wish::Play) wish_ = Wish::Prepare;
}
void MoviePlayer::start() { wish_ = Wish::Play; }
// The sound ends at once, but the reader and its picture size stay until the next frame().
void MoviePlayer::stop() {
    silence();
    wish_ = Wish::Stop;
}

void MoviePlayer::pause(bool pause) {
    paused_ = pause;
    if (sound_) sound_->paused = pause;
}

void MoviePlayer::silence() {
    if (sound_) sound_->stop(0);
    sound_.reset();
}

void MoviePlayer::fail(const std::string& why) {
    base::logError("A movie can't be played: " + why);
    silence();
    reader_.reset();
    wish_ = Wish::None;
    status_ = Status::Error;
}

const std::vector<uint8_t>* MoviePlayer::frame(double seconds) {
    try {
        if (wish_ == Wish::Stop) {
            wish_ = Wish::None;
            reader_.reset();
            status_ = Status::Stop;
        }
        // A Ready reader is taken as it is; in another state, such as PlayEnd, the file is opened
        // anew and starts at its beginning.
        if ((wish_ == Wish::Prepare || wish_ == Wish::Play) && status_ != Status::Ready) {
            reader_ = openMovie(path_);
            status_ = Status::Ready;
            if (wish_ == Wish::Prepare) wish_ = Wish::None;
        } else if (wish_ == Wish::Prepare) {
            wish_ = Wish::None;
        }
        if (wish_ == Wish::Play) {
            wish_ = Wish::None;
            status_ = Status::Playing;
            time_ = 0;
            // The first picture is the one at 0, however long this frame took.
            seconds = 0;
            if (auto stream = openMediaSound(path_)) {
                SoundClip clip{.channels = stream->channels(), .rate = stream->rate(), .length = stream->length()};
                // The voice opens a stream of its own, from a copy of the path that a later
                // setFile() can't change.
                clip.source = [path = path_] { return openMediaSound(path); };
                sound_ = SoundMixer::Instance().play(std::move(clip), ""); // no category: the music is muted meanwhile
                sound_->loop = loop_;
                sound_->paused = paused_;
            }
        }
        if (status_ != Status::Playing || paused_) return nullptr;
        time_ += seconds;
        const bool fresh = reader_->advance(time_);
        // The last picture stays for its time: read at 9.96 of 10 seconds, it ends the movie when
        // the clock reaches 10.
        if (reader_->ended() && time_ >= reader_->length()) {
            if (loop_) {
                reader_->rewind();
                time_ = 0;
            } else {
                silence();
                status_ = Status::PlayEnd;
            }
        }
        return fresh ? &reader_->picture() : nullptr;
    } catch (const std::exception& error) {
        fail(error.what());
        return nullptr;
    }
}

}
