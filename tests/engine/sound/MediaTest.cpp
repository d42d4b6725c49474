/*
 * Reads a small movie, first its pictures and then its sound, and checks that broken files are
 * refused. The picture reader is driven by absolute times: advance() moves to a time, picture()
 * holds what is shown then, and rewind() starts over. The sound is read in sequence from wherever
 * seek() has put it.
 */
#include "engine/sound/Media.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using namespace engine;

static const std::string movie = "tests/scenes/redblue.bytes"; // half a second red, half a second blue

TEST(Media, showsThePictureOfTheTime) {
    for (const int rate : {4, 60, 144}) {
        const auto opened = openMovie(movie);
        MovieReader& reader = *opened;
        EXPECT_EQ(reader.width(), 64);
        EXPECT_EQ(reader.height(), 36);
        EXPECT_NEAR(reader.length(), 1, 0.1);
        std::string seen;
        // Stops at two seconds, twice the movie's length, if the end is never reported.
        for (int frame = 0; frame <= rate * 2 && !reader.ended(); ++frame) {
            reader.advance(double(frame) / rate);
            const auto& picture = reader.picture();
            ASSERT_EQ(picture.size(), 64u * 36 * 4);
            // Four bytes for each pixel; the first pixel's bytes 0 and 2 tell red from blue.
            const char colour = picture[0] > 200 ? 'r' : picture[2] > 200 ? 'b' : '?';
            // Repeated colours are noted once, so "rb" also rules out a flicker back or any other
            // colour between.
            if (seen.empty() || seen.back() != colour) seen += colour;
        }
        EXPECT_EQ(seen, "rb") << rate;
        EXPECT_TRUE(reader.ended()) << rate;
        reader.rewind();
        EXPECT_TRUE(reader.advance(0));
        EXPECT_GT(reader.picture()[0], 200);
    }
}

TEST(Media, readsItsSound) {
    const auto sound = openMediaSound(movie);
    ASSERT_TRUE(sound);
    EXPECT_EQ(sound->rate(), 22050);
    std::vector<int16_t> samples(size_t(sound->length()) * sound->channels());
    EXPECT_EQ(sound->read(samples.data(), size_t(sound->length())), size_t(sound->length()));
    // The tone sounds from begin to end, also where the reading goes on elsewhere.
    const auto loud = [](const std::vector<int16_t>& all) {
        return std::count_if(all.begin(), all.end(), [](int16_t s) { return std::abs(s) > 1000; }) >
               int(all.size()) / 2;
    };
    EXPECT_TRUE(loud(samples));
    sound->seek(sound->length() / 2);
    std::vector<int16_t> half(size_t(sound->length() / 2) * sound->channels());
    EXPECT_EQ(sound->read(half.data(), size_t(sound->length() / 2)), size_t(sound->length() / 2));
    EXPECT_TRUE(loud(half));
    EXPECT_EQ(sound->read(half.data(), 20000), 0u);
}

TEST(Media, refusesWhatIsNoMovie) {
    EXPECT_THROW(openMovie("tests/engine/data/none.webm"), std::runtime_error);
    EXPECT_THROW(openMovie("tests/engine/data/tone.ogg"), std::runtime_error);
    const auto folder = std::filesystem::temp_directory_path() / ("media-test-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    std::ifstream in(movie, std::ios::binary);
    const std::string all(std::istreambuf_iterator<char>(in), {});
    for (const size_t size : {size_t(0), size_t(100), all.size() / 3}) {
        // The temporary stream closes at the end of the statement, so the file is complete before
        // it is opened.
        std::ofstream(folder / "cut.webm", std::ios::binary) << all.substr(0, size);
        // Damage may show only while reading, so the reader is also sent far beyond the end;
        // either step may throw.
        EXPECT_THROW(openMovie(folder / "cut.webm")->advance(100), std::runtime_error) << size;
    }
    std::filesystem::remove_all(folder);
}
