#pragma once
#include "base/Value.h"
#include "engine/Ref.h"
#include "engine/Routine.h"

namespace engine {

class BundleFile;
class Bundle;

// What an asset is made from.
struct AssetBytes {
    std::string path; // in its bundle, lower case
    std::string name; // its last part without extension, as it was written
    base::ByteView bytes;
    base::Value settings; // of its kind; null: none

    base::Value tree() const; // what the bytes say, where they are packed values
};

// One kind of asset, as the packer names it. Written at namespace scope in the .cpp of the class that it makes:
//
//     static const AssetKind texture{"texture", typeid(Texture), [](const AssetBytes& from) {
//         auto picture = readPng(from.bytes);                            // any thread
//         return [picture] { return new Texture(std::move(picture)); };  // main thread
//     }};
struct AssetKind {
    using Finish = std::function<Target*()>;
    using Read = std::function<Finish(const AssetBytes& from)>; // throws what is wrong with the bytes
    AssetKind(std::string name, const std::type_info& type, Read read);

    std::string name;
    const std::type_info* type;
    Read read;
};

// Text and bytes as they stand in the file.
class TextAsset : public Target {
public:
    TextAsset(std::string name, base::Bytes bytes) : name_(std::move(name)), bytes_(std::move(bytes)) {}
    const std::string& name() const { return name_; }
    const base::Bytes& bytes() const { return bytes_; }
    std::string_view text() const { return base::textOf(bytes_); }

private:
    std::string name_;
    base::Bytes bytes_;
};

// Something that is being read. It can be awaited, and its progress is exactly 1 when it is done.
template <class T>
class Request : public Waitable {
public:
    bool isOver() override { return done_; }
    bool isDone() const { return done_; }
    float progress() const { return done_ ? 1.0f : 0.0f; }
    T result() const { return result_; } // null until then, and where there is none
    void finish(T result) {
        result_ = std::move(result);
        done_ = true;
    }

private:
    T result_{};
    bool done_ = false;
};
template <class T>
using RequestPtr = std::shared_ptr<Request<T>>;

// An open asset bundle. The same file may be open twice. An asset is made when it is first asked for and shared from
// then on; what can't be read is reported and reads as none.
class Bundle : public Target {
public:
    // Null where there is no bundle, or where its bytes from `offset` on have another CRC-32 (0: not tested).
    static Ref<Bundle> open(const std::string& file, uint32_t crc = 0, size_t offset = 0);
    static Ref<Bundle> open(base::Bytes bytes);
    static RequestPtr<Ref<Bundle>> openAsync(const std::string& file, uint32_t crc = 0, size_t offset = 0);
    static const std::vector<Ref<Bundle>>& all(); // open ones

    void setName(std::string name) { name_ = std::move(name); }
    std::vector<std::string> paths() const; // in stable order

    // By its path, with or without extension, in any letter case. `type` may be a base class or Target.
    Ref<Target> load(std::string_view path, const std::type_info& type = typeid(Target));
    std::vector<Ref<Target>> loadAll(const std::type_info& type = typeid(Target));
    RequestPtr<Ref<Target>> loadAsync(std::string path, const std::type_info& type = typeid(Target));
    template <class T>
    Ref<T> load(std::string_view path) {
        return dynamic_cast<T*>(load(path, typeid(T)).get());
    }

    // Closes the bundle. Its assets live on as long as somebody refers to them, or go at once.
    void close(bool destroyAssets);

    // Drops the reference, and frees the asset at once where only the list of its bundle is left to refer to it.
    template <class T>
    static void unload(Ref<T>& asset) {
        Ref<Target> last = std::exchange(asset, nullptr).get();
        unload(std::move(last));
    }
    static void unload(Ref<Target> asset);
    // Frees the assets that nobody refers to.
    static RequestPtr<bool> unloadUnused();

private:
    struct Entry;
    explicit Bundle(std::shared_ptr<const BundleFile> file);
    ~Bundle() override;
    static Ref<Bundle> opened(std::shared_ptr<const BundleFile> file);
    Entry* find(std::string_view path, const std::type_info& type);
    static Ref<Target> known(const Entry& entry, const std::type_info& type);
    Ref<Target> keep(Entry& entry, const std::type_info& type, const AssetKind::Finish& finish);

    std::string name_;
    std::shared_ptr<const BundleFile> file_;
    std::vector<Entry> entries_;
};

// An asset that a template names, by path or as a map that describes it: from its own bundle, from what is packaged, or
// from any open bundle.
Target* findAsset(const base::Value& named, const std::type_info& type);

// What is packaged with the client and readable before any download. Asked for by path without the last extension, in
// any letter case: "jp/title/TermsWindow", "Sound/title.acb".
struct Resources {
    static void open(const std::string& file); // the program does it first of all
    static Ref<Bundle> bundle();               // null before that
    static Ref<Target> load(std::string_view path, const std::type_info& type = typeid(Target));
    static RequestPtr<Ref<Target>> loadAsync(std::string path, const std::type_info& type = typeid(Target));
    template <class T>
    static Ref<T> load(std::string_view path) {
        return dynamic_cast<T*>(load(path, typeid(T)).get());
    }
};

}
