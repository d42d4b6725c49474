/*
 * Decodes Ogg Vorbis from a block of memory into 16-bit samples with vorbisfile, which reaches the
 * bytes through callbacks. The constructor opens the stream, takes over its channels, rate and
 * length, and throws for what can't be used. seek() and read() share the one position inside the
 * decoder, so two readers need two objects.
 */
#include "engine/sound/Vorbis.h"
#include <cstring>
#include <stdexcept>
#include <vorbis/vorbisfile.h>

namespace engine {

// The decoder keeps a pointer to this as its data source, so it must stay at one address while
// open.
struct Vorbis::File {
    base::ByteView bytes;
    size_t at = 0;
    OggVorbis_File ogg{};
    bool open = false;

    ~File() {
        if (open) ov_clear(&ogg);
    }

    static size_t read(void* to, size_t size, size_t count, void* self) {
        File& file = *static_cast<File*>(self);
        // Whole items only: with 10 bytes left and items of 4, two are copied and "at" moves on by
        // 8.
        count = size ? std::min(count, (file.bytes.size() - file.at) / size) : 0;
        if (count) std::memcpy(to, file.bytes.data() + file.at, size * count);
        file.at += size * count;
        return count;
    }
    static int seek(void* self, ogg_int64_t offset, int whence) {
        File& file = *static_cast<File*>(self);
        const int64_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? file.at : file.bytes.size();
        // The very end is a valid place, as vorbisfile goes there to find the length.
        if (from + offset < 0 || from + offset > int64_t(file.bytes.size())) return -1;
        file.at = size_t(from + offset);
        return 0;
    }
    static long tell(void* self) { return long(static_cast<File*>(self)->at); }
};

Vorbis::Vorbis(base::ByteView ogg) : file_(std::make_unique<File>()) {
    file_->bytes = ogg;
    // There is no close callback, since the bytes belong to the caller.
    if (ov_open_callbacks(file_.get(), &file_->ogg, nullptr, 0, {File::read, File::seek, nullptr, File::tell}) != 0)
        throw std::runtime_error("this is no Ogg Vorbis sound");
    // From here on ~File clears the decoder, also when the check below throws.
    file_->open = true;
    const vorbis_info* info = ov_info(&file_->ogg, -1);
    channels_ = info->channels;
    rate_ = int(info->rate);
    length_ = ov_pcm_total(&file_->ogg, -1);
    if (channels_ < 1 || channels_ > 2 || rate_ < 1000 || length_ < 0)
        throw std::runtime_error("a sound needs one or two channels and a known length");
}

Vorbis::~Vorbis() = default;

std::string Vorbis::tag(const char* name) const {
    const vorbis_comment* comments = ov_comment(&file_->ogg, -1);
    const std::string wanted = std::string(name) + "=";
    for (int i = 0; comments && i < comments->comments; ++i) {
        const std::string_view text(comments->user_comments[i], size_t(comments->comment_lengths[i]));
        // The first match wins, and case counts: "TITLE" finds "abc" in "TITLE=abc".
        if (text.starts_with(wanted)) return std::string(text.substr(wanted.size()));
    }
    return {};
}

void Vorbis::seek(int64_t frame) { ov_pcm_seek(&file_->ogg, std::clamp<int64_t>(frame, 0, length_)); }

size_t Vorbis::read(int16_t* to, size_t frames) {
    const size_t frameSize = channels_ * sizeof(int16_t);
    char* out = reinterpret_cast<char*>(to);
    size_t left = frames * frameSize;
    while (left > 0) {
        int section = 0;
        // One call often gives less than was asked for, hence the loop.
        const long got = ov_read(&file_->ogg, out, int(std::min<size_t>(left, 1 << 16)), 0, 2, 1, &section);
        // A gap in the data; decoding goes on behind it, while any other error ends the read like
        // the end of the sound.
        if (got == OV_HOLE) continue;
        if (got <= 0) break;
        out += got;
        left -= size_t(got);
    }
    // Of 100 stereo frames, 400 bytes, with 160 bytes still unfilled, 60 were read.
    return frames - left / frameSize;
}

}
