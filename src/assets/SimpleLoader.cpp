/*
 * Reads whole files as text or bytes, and writes them. Plain paths go to engine::Files, on a pool
 * thread in the asynchronous forms. Addresses go to an AddressReader, which is polled either by a
 * sleeping caller or by a coroutine. loadText and loadTextAsync choose between the two by the
 * path, while loadBinary and loadBinaryAsync always use the reader.
 */
#include "assets/SimpleLoader.h"
#include "engine/files/Files.h"
#include "engine/machine/Http.h"
#include <chrono>
#include <thread>

using engine::AddressReader;
using engine::Stream;

static bool hasScheme(const std::string& path) { return path.find("://") != path.npos; }

// Looks every 16 ms and holds up the calling thread until the reader is done. A failed read comes
// back as well, so error() tells the two apart.
static std::unique_ptr<AddressReader> loadWWW(const std::string& address) {
    auto reader = std::make_unique<AddressReader>(address);
    while (!reader->isDone()) std::this_thread::sleep_for(std::chrono::milliseconds(16));
    return reader;
}

// The address is taken by value, because the coroutine goes on after its caller has returned.
template <class T>
static engine::Routine readAddress(std::string address, engine::Observer<std::optional<T>> observer,
                                   engine::CancelFlag cancel) {
    AddressReader reader(address);
    co_await engine::until([&] { return reader.isDone() || cancel; });
    // A cancelled read ends silently, with neither a value nor a failure.
    if (cancel) co_return;
    if (!reader.error().empty()) co_return observer.fail(std::runtime_error(reader.error()));
    const base::Bytes& bytes = reader.bytes();
    // An empty file yields an empty value here, where loadBinary gives none.
    observer.yield(T(bytes.begin(), bytes.end()));
}

template <class T>
static Stream<std::optional<T>> streamOf(const std::string& address) {
    return Stream<std::optional<T>>::fromRoutine(
        [address](engine::Observer<std::optional<T>> observer, engine::CancelFlag cancel) {
            return readAddress<T>(address, observer, cancel);
        });
}

SimpleLoader::Text SimpleLoader::loadTextFile(const std::string& path) { return engine::Files::readText(path); }
SimpleLoader::Binary SimpleLoader::loadBinaryFile(const std::string& path) { return engine::Files::read(path); }

Stream<SimpleLoader::Text> SimpleLoader::loadTextFileAsync(const std::string& path) {
    // The path is copied into the task, which may run after the caller's string is gone.
    return Stream<Text>::onPool([path] { return loadTextFile(path); });
}
Stream<SimpleLoader::Binary> SimpleLoader::loadBinaryFileAsync(const std::string& path) {
    return Stream<Binary>::onPool([path] { return loadBinaryFile(path); });
}

SimpleLoader::Text SimpleLoader::loadText(const std::string& path) {
    return hasScheme(path) ? loadWWW(path)->text() : loadTextFile(path);
}
Stream<SimpleLoader::Text> SimpleLoader::loadTextAsync(const std::string& path) {
    return hasScheme(path) ? streamOf<std::string>(path) : loadTextFileAsync(path);
}

SimpleLoader::Binary SimpleLoader::loadBinary(const std::string& address) {
    auto reader = loadWWW(address);
    // A failed read and an empty file look the same to the caller.
    return reader->error().empty() && !reader->bytes().empty() ? Binary(reader->bytes()) : std::nullopt;
}
Stream<SimpleLoader::Binary> SimpleLoader::loadBinaryAsync(const std::string& address) {
    return streamOf<base::Bytes>(address);
}

bool SimpleWriter::saveBinary(const std::string& path, base::ByteView bytes) {
    // Turns exceptions from the write into false; saveText comes through here, too.
    try {
        engine::Files::write(path, bytes);
        return true;
    } catch (const std::exception&) {
        return false;
    }
}
bool SimpleWriter::saveText(const std::string& path, std::string_view text) {
    return saveBinary(path, base::bytesOf(text));
}
