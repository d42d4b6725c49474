#pragma once
#include "assets/ResidentAsset.h"
#include "base/Hash.h"
#include <map>

namespace Sub {

// Some effects and special-attack parts can only be loaded when another bundle is there, their premise. This loads each
// premise once, whoever asks, and keeps it until all are given back. Used through `Singleton<PremiseAssetProxy>`.
class PremiseAssetProxy {
public:
    PremiseAssetProxy() = default;
    virtual ~PremiseAssetProxy();

    bool needPremiseEffect(std::string_view id) const { return needPremiseEffect(base::hashName(id)); }
    bool needPremiseEffect(base::Hash idHash) const;
    bool needPremiseSpParts(std::string_view id) const { return needPremiseSpParts(base::hashName(id)); }
    bool needPremiseSpParts(base::Hash idHash) const;

    // True once the premise is there, false where none is needed. Subscribe at once: who comes after its end gets the
    // end alone. After a failure the next call loads anew.
    engine::Stream<bool> loadAsyncEffect(std::string_view id) { return loadAsyncEffect(base::hashName(id)); }
    engine::Stream<bool> loadAsyncEffect(base::Hash idHash);
    engine::Stream<bool> loadAsyncSpParts(std::string_view id) { return loadAsyncSpParts(base::hashName(id)); }
    engine::Stream<bool> loadAsyncSpParts(base::Hash idHash);
    engine::Stream<bool> loadAsyncCore(const std::string& premiseAssetId);

    void Dispose(); // gives all back; the next use of the singleton makes a new proxy

protected:
    virtual engine::Stream<float> loadBundle(const std::string& path) { return asset_.load({path}); }

private:
    struct LoadInfo {
        bool isLoaded = false;
        engine::Subject<bool> resObs; // those who wait for it
        engine::Subscription loadObs;
    };
    void release();

    ResidentAsset asset_;
    std::map<std::string, LoadInfo> premiseLoadInfoes_; // by premise
};

}
