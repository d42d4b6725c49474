// The only file that knows the decoders. It is a library of its own, which the game opens with its first film: a
// hundred others come with it, and take as long to load as all the rest.
#include "engine/sound/Media.h"
#include <cmath>
#include <stdexcept>
extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/imgutils.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace engine {

namespace {

[[noreturn]] void fail(const std::string& path, int code, const char* what) {
    char why[AV_ERROR_MAX_STRING_SIZE] = {};
    if (code < 0) av_strerror(code, why, sizeof why);
    throw std::runtime_error("\"" + path + "\" " + what + (code < 0 ? std::string(": ") + why : ""));
}

// One stream of a file, decoded frame by frame.
struct Track {
    std::string path;
    AVFormatContext* file = nullptr;
    AVCodecContext* decoder = nullptr;
    AVPacket* packet = av_packet_alloc();
    AVFrame* frame = av_frame_alloc();
    int stream = -1;
    bool drained = false;

    Track(const std::string& from, AVMediaType kind) : path(from) {
        av_log_set_level(AV_LOG_QUIET); // what counts is thrown
        try {
            if (const int code = avformat_open_input(&file, path.c_str(), nullptr, nullptr); code < 0)
                fail(path, code, "can't be read");
            if (const int code = avformat_find_stream_info(file, nullptr); code < 0) fail(path, code, "is damaged");
            const AVCodec* codec = nullptr;
            stream = av_find_best_stream(file, kind, -1, -1, &codec, 0);
            if (stream < 0) return;
            for (unsigned i = 0; i < file->nb_streams; ++i)
                if (int(i) != stream) file->streams[i]->discard = AVDISCARD_ALL;
            decoder = avcodec_alloc_context3(codec);
            avcodec_parameters_to_context(decoder, file->streams[stream]->codecpar);
            decoder->err_recognition = AV_EF_CRCCHECK | AV_EF_EXPLODE;
            if (const int code = avcodec_open2(decoder, codec, nullptr); code < 0) fail(path, code, "can't be decoded");
        } catch (...) {
            close();
            throw;
        }
    }
    Track(const Track&) = delete;
    ~Track() { close(); }
    void close() {
        av_frame_free(&frame);
        av_packet_free(&packet);
        avcodec_free_context(&decoder);
        avformat_close_input(&file);
    }

    bool next() { // false at the end
        for (;;) {
            const int got = avcodec_receive_frame(decoder, frame);
            if (got == 0) return true;
            if (got == AVERROR_EOF) return false;
            if (got != AVERROR(EAGAIN)) fail(path, got, "is damaged");
            if (drained) return false;
            int code = av_read_frame(file, packet);
            if (code >= 0 && packet->stream_index != stream) {
                av_packet_unref(packet);
                continue;
            }
            if (code < 0 && code != AVERROR_EOF) fail(path, code, "is damaged");
            drained = code < 0;
            code = avcodec_send_packet(decoder, drained ? nullptr : packet);
            av_packet_unref(packet);
            if (code < 0 && code != AVERROR_EOF) fail(path, code, "is damaged");
        }
    }
    void seek(double seconds) {
        av_seek_frame(file, -1, int64_t(seconds * AV_TIME_BASE), AVSEEK_FLAG_BACKWARD);
        avcodec_flush_buffers(decoder);
        drained = false;
    }
    double time() const {
        const AVStream& from = *file->streams[stream];
        const int64_t start = from.start_time == AV_NOPTS_VALUE ? 0 : from.start_time;
        return double(frame->best_effort_timestamp - start) * av_q2d(from.time_base);
    }
    double length() const { return file->duration > 0 ? double(file->duration) / AV_TIME_BASE : 0; }
};

constexpr int MostPixels = 4096 * 4096;

class Movie final : public MovieReader, Track {
public:
    explicit Movie(const std::string& path) : Track(path, AVMEDIA_TYPE_VIDEO) {
        try {
            begin();
        } catch (...) {
            free();
            throw;
        }
    }
    ~Movie() override { free(); }

    bool advance(double seconds) override {
        // Pictures that are late are decoded but never shown.
        bool due = false;
        while (!ended_ && (hasAhead_ || readNext()) && aheadTime_ <= seconds + 1e-6) {
            due = true;
            const double next = aheadTime_;
            if (seconds - next < 0.2)
                keepNext();
            else
                hasAhead_ = false;
        }
        return due;
    }
    void rewind() override {
        seek(0);
        hasAhead_ = ended_ = false;
    }

private:
    void begin() {
        if (stream < 0) fail(path, 0, "holds no movie");
        if (decoder->width < 1 || decoder->height < 1 || int64_t(decoder->width) * decoder->height > MostPixels)
            fail(path, 0, "has an impossible size");
        height_ = decoder->height;
        const AVRational pixel = av_guess_sample_aspect_ratio(file, file->streams[stream], nullptr);
        width_ = pixel.num > 0 && pixel.den > 0 ? int(std::lround(double(decoder->width) * pixel.num / pixel.den))
                                                : decoder->width;
        if (width_ < 1 || int64_t(width_) * height_ > MostPixels) width_ = decoder->width;
        length_ = Track::length();
        if (!readNext()) fail(path, 0, "holds no picture"); // so a damaged file is known before it is played
    }
    void free() {
        sws_freeContext(scaler_);
        av_frame_free(&ahead_);
    }
    bool readNext() {
        if (!next()) {
            if (length_ - lastTime_ > 1) fail(path, 0, "ends too early");
            ended_ = true;
            return false;
        }
        aheadTime_ = lastTime_ = time();
        av_frame_unref(ahead_);
        av_frame_move_ref(ahead_, frame);
        return hasAhead_ = true;
    }
    void keepNext() {
        const AVFrame& from = *ahead_;
        scaler_ = sws_getCachedContext(scaler_, from.width, from.height, AVPixelFormat(from.format), width_, height_,
                                       AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
        if (!scaler_) fail(path, 0, "has pictures of an unknown kind");
        const size_t row = size_t(width_) * 4, wide = (row / 128 + 2) * 128; // the scaler writes on behind a row's end
        rows_.resize(wide * height_);
        uint8_t* const last[] = {rows_.data() + wide * (height_ - 1)};
        const int upwards[] = {-int(wide)};
        sws_scale(scaler_, from.data, from.linesize, 0, from.height, last, upwards);
        picture_.resize(row * height_);
        for (size_t y = 0; y < size_t(height_); ++y)
            std::copy_n(rows_.data() + y * wide, row, picture_.data() + y * row);
        hasAhead_ = false;
    }

    SwsContext* scaler_ = nullptr;
    AVFrame* ahead_ = av_frame_alloc(); // the next picture, whose time hasn't come
    std::vector<uint8_t> rows_;         // of the picture that is made
    bool hasAhead_ = false;
    double aheadTime_ = 0, lastTime_ = 0;
};

// --- Sound

class MediaSound : public SoundStream {
public:
    explicit MediaSound(std::unique_ptr<Track> track) : track_(std::move(track)) {
        AVCodecContext& decoder = *track_->decoder;
        channels_ = decoder.ch_layout.nb_channels == 1 ? 1 : 2;
        rate_ = decoder.sample_rate;
        length_ = int64_t(track_->length() * rate_);
        AVChannelLayout layout;
        av_channel_layout_default(&layout, channels_);
        const int code = swr_alloc_set_opts2(&converter_, &layout, AV_SAMPLE_FMT_S16, rate_, &decoder.ch_layout,
                                             decoder.sample_fmt, rate_, 0, nullptr);
        if (code < 0 || swr_init(converter_) < 0 || rate_ < 1000) {
            swr_free(&converter_);
            fail(track_->path, code, "has a sound of an unknown kind");
        }
    }
    ~MediaSound() override { swr_free(&converter_); }

    void seek(int64_t frame) override {
        track_->seek(double(frame) / rate_);
        rest_.clear();
        at_ = 0;
        skipTo_ = double(frame) / rate_;
    }

    size_t read(int16_t* to, size_t frames) override {
        size_t done = 0;
        while (done < frames) {
            const size_t part = std::min(frames - done, (rest_.size() - at_) / channels_);
            std::copy_n(rest_.data() + at_, part * channels_, to + done * channels_);
            at_ += part * channels_;
            done += part;
            if (done == frames || (at_ + channels_ > rest_.size() && !decode())) break;
        }
        // The stated length is rounded; what is missing at its end is silence.
        if (done < frames && track_->drained && frames - done < size_t(rate_) / 5) {
            std::fill_n(to + done * channels_, (frames - done) * channels_, int16_t(0));
            done = frames;
        }
        return done;
    }

private:
    bool decode() {
        try {
            if (!track_->next()) return false;
        } catch (const std::runtime_error&) {
            return false; // the reader sees that something is missing
        }
        const AVFrame& frame = *track_->frame;
        rest_.resize(size_t(frame.nb_samples) * channels_);
        uint8_t* out[] = {reinterpret_cast<uint8_t*>(rest_.data())};
        const int got = swr_convert(converter_, out, frame.nb_samples, const_cast<const uint8_t**>(frame.extended_data),
                                    frame.nb_samples);
        rest_.resize(size_t(std::max(got, 0)) * channels_);
        const double early = skipTo_ - track_->time();
        at_ = early > 0 ? std::min(size_t(early * rate_) * channels_, rest_.size()) : 0;
        if (early <= 0) skipTo_ = 0;
        return got >= 0;
    }

    std::unique_ptr<Track> track_;
    SwrContext* converter_ = nullptr;
    std::vector<int16_t> rest_;
    size_t at_ = 0;
    double skipTo_ = 0;
};

}

extern "C" const MediaLibrary mediaLibrary{
    [](const std::string& path) -> std::unique_ptr<MovieReader> { return std::make_unique<Movie>(path); },
    [](const std::string& path) -> std::unique_ptr<SoundStream> {
        auto track = std::make_unique<Track>(path, AVMEDIA_TYPE_AUDIO);
        if (track->stream < 0) return nullptr;
        return std::make_unique<MediaSound>(std::move(track));
    }};

}
