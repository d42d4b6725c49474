/*
 * Reads and writes cue sheets and sound archives, and opens their sounds as streams of samples.
 * Both kinds of file pass through wrapped() and unwrapped(), which add and check a mark and a
 * checksum around the packed content. CueSheet::read() checks the numbers of each cue and gives
 * short ones a place for decoded samples, which SoundClip::open() fills at first use and then
 * shares between streams. Other clips get a decoder per stream, unless they bring their own
 * source.
 */
#include "engine/sound/CueSheet.h"
#include "base/Codec.h"
#include "base/MsgPack.h"
#include "engine/NumberList.h"
#include "engine/sound/Vorbis.h"
#include <cstring>
#include <stdexcept>

namespace engine {

namespace {

// One container for catalogues, sounds and archives: a mark, the CRC-32 of the rest, and the rest as MessagePack.
// Vorbis leaves out a damaged page without a word, so damage has to show here.
constexpr char Mark[] = {'C', 'V', 'S', 'N', 'D', '1', 0, 0};

// The mark takes bytes 0 to 7, the checksum 8 to 11, and the packed content starts at 12. The
// checksum covers the packed content alone.
base::Bytes wrapped(const base::Value& content) {
    const base::Bytes packed = MsgPack::JsonTablePacker::Pack(content);
    const uint32_t crc = base::crc32(packed);
    base::Bytes file(sizeof Mark + sizeof crc + packed.size());
    std::memcpy(file.data(), Mark, sizeof Mark);
    // Lowest byte first, whatever the machine's own order: 0x11223344 is written as 44 33 22 11.
    // unwrapped() puts it together in the same order.
    for (int i = 0; i < 4; ++i) file[sizeof Mark + i] = uint8_t(crc >> 8 * i);
    std::memcpy(file.data() + sizeof Mark + 4, packed.data(), packed.size());
    return file;
}

// Throws a std::runtime_error that starts with what, as in "a cue sheet is damaged".
base::Value unwrapped(base::ByteView file, const char* what) {
    const auto fail = [&](const char* why) { throw std::runtime_error(std::string(what) + " " + why); };
    // The size is tested first, so that neither the comparison nor the reading of the checksum
    // goes past the end of a short file.
    if (file.size() < sizeof Mark + 4 || std::memcmp(file.data(), Mark, sizeof Mark) != 0) fail("is no sound file");
    uint32_t crc = 0;
    for (int i = 0; i < 4; ++i) crc |= uint32_t(file[sizeof Mark + i]) << 8 * i;
    const base::ByteView packed = file.subspan(sizeof Mark + 4);
    // Compared before unpacking, so the unpacker never sees content that fails the checksum.
    if (base::crc32(packed) != crc) fail("is damaged");
    return MsgPack::JsonTablePacker::UnpackHashtable(base::Bytes(packed.begin(), packed.end()));
}

}

SoundClip SoundClip::fromOgg(base::ByteView ogg) {
    const Vorbis sound(ogg);
    SoundClip clip{
        .ogg = base::Value::bytes(ogg), .channels = sound.channels(), .rate = sound.rate(), .length = sound.length()};
    // The presence of the tag makes the loop, not its value: a LOOPSTART of 0 loops from the very
    // beginning.
    clip.loop = !sound.tag("LOOPSTART").empty();
    clip.loopStart = NumberList(sound.tag("LOOPSTART")).integer();
    clip.loopEnd = NumberList(sound.tag("LOOPEND")).integer();
    clip.near = NumberList(sound.tag("NEAR")).number();
    clip.far = NumberList(sound.tag("FAR")).number();
    // A loopEnd of 0 stands for the end of the clip. With a length of 48000, a loopStart of 1000
    // and a loopEnd of 0, the loop runs from 1000 to 48000.
    const int64_t end = clip.loopEnd ? clip.loopEnd : clip.length;
    if (clip.loop && (clip.loopStart < 0 || clip.loopStart >= end || end > clip.length))
        throw std::runtime_error("its loop lies outside of it");
    return clip;
}

// A decoder takes longer to set up than all else that a short sound needs, and battles play ten of them a second.
struct SoundClip::Decoded {
    std::vector<int16_t> samples;
    int channels = 0, rate = 0;
    int64_t length = 0; // a damaged sound has fewer samples

    void fill(const SoundClip& clip) {
        Vorbis sound(clip.bytes());
        // Taken from the decoder and not from the clip, since the decoder's channels decide how
        // many samples it writes.
        channels = sound.channels(), rate = sound.rate(), length = sound.length();
        samples.resize(size_t(clip.length * channels));
        // Cuts the buffer to what was really read. A stereo clip of 1000 frames gets room for 2000
        // samples; if only 900 frames come out, 1800 remain.
        samples.resize(sound.read(samples.data(), size_t(clip.length)) * size_t(channels));
        samples.shrink_to_fit();
    }
};

namespace {

constexpr int ShortSeconds = 2;

// Reads from samples that several streams may share. Each stream has its own place in them and
// keeps them alive.
class DecodedStream : public SoundStream {
public:
    explicit DecodedStream(std::shared_ptr<const SoundClip::Decoded> from) : from_(std::move(from)) {
        channels_ = from_->channels, rate_ = from_->rate, length_ = from_->length;
    }
    // Keeps next_ between 0 and frames(), so the subtraction in read() can't wrap around. After a
    // seek past the end, read() gives 0 frames.
    void seek(int64_t frame) override { next_ = std::min(size_t(std::max<int64_t>(frame, 0)), frames()); }
    size_t read(int16_t* to, size_t frames) override {
        frames = std::min(frames, this->frames() - next_);
        // Places count in frames, the buffer in samples: frame 100 of a stereo sound starts at
        // sample 200.
        std::copy_n(from_->samples.data() + next_ * size_t(channels_), frames * size_t(channels_), to);
        next_ += frames;
        return frames;
    }

private:
    // Counts what was decoded, which can be less than length_.
    size_t frames() const { return from_->samples.size() / size_t(channels_); }
    std::shared_ptr<const SoundClip::Decoded> from_;
    size_t next_ = 0;
};

}

std::unique_ptr<SoundStream> SoundClip::open() const {
    // A clip with its own source never reaches the decoder.
    if (source) return source();
    if (!decoded) return std::make_unique<Vorbis>(bytes());
    // Decodes the whole sound at the first opening. Copies of the clip point to the same Decoded,
    // so they find it filled.
    if (decoded->samples.empty()) decoded->fill(*this);
    return std::make_unique<DecodedStream>(decoded);
}

std::shared_ptr<const CueSheet> CueSheet::read(base::ByteView catalogue, base::ByteView waves) {
    auto sheet = std::make_shared<CueSheet>();
    try {
        const base::Value file = unwrapped(catalogue, "a cue sheet");
        const base::Value* sounds = file.find("waves");
        // The second file is only unpacked if the catalogue holds no waves itself. apart has to
        // live as long as the loop, since sounds may point to it.
        const base::Value apart = sounds ? base::Value() : unwrapped(waves, "the sound of a cue sheet")["waves"];
        if (!sounds) sounds = &apart;
        for (const base::Value& from : file["cues"].asList()) {
            Cue& cue = sheet->cues_.emplace_back();
            cue.id = uint32_t(from["id"].asInt64());
            cue.name = from["name"].asText();
            SoundClip& clip = cue.clip;
            clip.ogg = (*sounds)[from["wave"].asInt()];
            clip.channels = from["channels"].asInt();
            clip.rate = from["rate"].asInt();
            clip.length = from["length"].asInt64();
            clip.loop = from["loop"].asBool();
            clip.loopStart = from["loopStart"].asInt64();
            clip.loopEnd = from["loopEnd"].asInt64();
            clip.near = from["near"].asFloat();
            clip.far = from["far"].asFloat();
            clip.volume = from["volume"].asFloat();
            // The result isn't used; whatever bytes() throws on a bad entry comes up here and not
            // when the cue is first opened.
            clip.bytes();
            const int64_t end = clip.loopEnd ? clip.loopEnd : clip.length;
            // The loop's start is held against its end only if the clip loops, so an empty clip
            // without a loop passes.
            if (clip.channels < 1 || clip.channels > 2 || clip.rate < 1000 || clip.length < 0 || clip.loopStart < 0 ||
                end > clip.length || (clip.loop && clip.loopStart >= end))
                throw std::runtime_error("cue \"" + cue.name + "\" has an impossible length or loop");
            // Only an empty holder is made here, so reading a sheet decodes nothing. At a rate of
            // 44100, clips of up to 88200 frames get one.
            if (clip.length <= int64_t(clip.rate) * ShortSeconds) clip.decoded = std::make_shared<SoundClip::Decoded>();
        }
    } catch (const base::ValueError& error) {
        // Passed on as std::runtime_error, the same type that damage and impossible cues give, so
        // callers need to catch only one.
        throw std::runtime_error(std::string("a cue sheet lacks something: ") + error.what());
    } catch (const std::out_of_range&) {
        throw std::runtime_error("a cue sheet names a sound that it doesn't hold");
    }
    return sheet;
}

// Goes through the cues in order; of several with the same name the first is found. The pointer
// leads into the sheet and is good only as long as the sheet lives.
const Cue* CueSheet::find(std::string_view name) const {
    for (const Cue& cue : cues_)
        if (cue.name == name) return &cue;
    return nullptr;
}

const Cue* CueSheet::find(uint32_t id) const {
    for (const Cue& cue : cues_)
        if (cue.id == id) return &cue;
    return nullptr;
}

CueSheet::Files CueSheet::write(const std::vector<Cue>& cues, bool wavesApart) {
    std::vector<base::Value> list, sounds;
    for (const Cue& cue : cues) {
        const SoundClip& clip = cue.clip;
        list.push_back(base::Value::map({{"id", cue.id},
                                         {"name", cue.name},
                                         {"wave", int(sounds.size())},
                                         {"channels", clip.channels},
                                         {"rate", clip.rate},
                                         {"length", clip.length},
                                         {"loop", clip.loop},
                                         {"loopStart", clip.loopStart},
                                         {"loopEnd", clip.loopEnd},
                                         {"near", clip.near},
                                         {"far", clip.far},
                                         {"volume", clip.volume}}));
        sounds.push_back(clip.ogg);
    }
    const base::Value waves = base::Value(std::move(sounds));
    if (wavesApart)
        return {wrapped(base::Value::map({{"cues", std::move(list)}})), wrapped(base::Value::map({{"waves", waves}}))};
    // Without wavesApart the second file stays empty, and read() finds the waves in the catalogue.
    return {wrapped(base::Value::map({{"cues", std::move(list)}, {"waves", waves}})), {}};
}

SoundArchive SoundArchive::read(base::ByteView file) {
    SoundArchive archive;
    try {
        archive.files_ = unwrapped(file, "a sound archive")["files"];
        // Called only for its check, so that content of the wrong kind fails here and not at the
        // first look into the archive.
        archive.files_.asMap();
    } catch (const base::ValueError& error) {
        throw std::runtime_error(std::string("a sound archive lacks something: ") + error.what());
    }
    return archive;
}

base::Bytes SoundArchive::write(const std::vector<std::pair<std::string, base::Bytes>>& files) {
    std::vector<base::Value::Entry> entries;
    for (const auto& [name, bytes] : files) entries.push_back({name, bytes});
    return wrapped(base::Value::map({{"files", base::Value::map(entries)}}));
}

std::vector<std::string> SoundArchive::names() const {
    std::vector<std::string> names;
    for (const auto& [name, file] : files_.asMap()) names.emplace_back(name.text());
    return names;
}

// Gives an empty view for an unknown name, which looks the same as a file of no bytes. The view
// owns nothing, so the archive has to outlive it.
base::ByteView SoundArchive::find(std::string_view name) const {
    const base::Value* file = files_.isMap() ? files_.find(name) : nullptr;
    if (!file) return {};
    // An entry may have been unpacked as text; its bytes are then given as they are.
    return file->isText() ? base::bytesOf(file->asText()) : file->asBytes();
}

}
