#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace MergedTex {
class MergedImageTexObj;
}

namespace TexClusterForImage {

class ManagerOfDirect;
class ManagerOfMergedTex;

// What a widget's picture is doing.
enum class HandlerState { Loading, NoImage, Complete };

// One widget's claim to a picture. It may outlive the manager.
class Handler {
public:
    struct Claim;

    Handler(std::weak_ptr<ManagerOfDirect> manager, MergedTex::MergedImageTexObj* image);
    Handler(const Handler&) = delete;
    ~Handler();

    HandlerState CurrentState() const;
    // Lets go of the picture before. `completeCallback` runs within the call where the new one is there already.
    void load(const std::string& name, const std::string& abName, uint64_t key, std::function<void()> completeCallback);
    void forceRelease();

private:
    std::weak_ptr<ManagerOfDirect> manager_;
    std::shared_ptr<Claim> claim_;
};

// Where all widgets get their pictures. Widgets with the same picture share one load and one texture, and a picture
// that nobody shows any more stays as long as there is room for it.
class ManagerRoot {
public:
    explicit ManagerRoot(int64_t maxTextureCacheSize); // texels
    ManagerRoot(std::unique_ptr<ManagerOfMergedTex> merged, int64_t maxTextureCacheSize);
    ~ManagerRoot();

    std::unique_ptr<Handler> createHandler(MergedTex::MergedImageTexObj* image);
    void update();                                                                     // once a frame
    ManagerOfMergedTex* MergedTexManager() const { return managerOfMergedTex_.get(); } // for small pictures
    void unloadUnused();
    void Dispose();

private:
    std::shared_ptr<ManagerOfDirect> managerOfDirect_; // null: disposed
    std::unique_ptr<ManagerOfMergedTex> managerOfMergedTex_;
};

}
