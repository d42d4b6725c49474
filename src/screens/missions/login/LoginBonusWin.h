#pragma once
#include "core/ComponentEx.h"
#include "engine/Stream.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonCountDownType;
class CommonEventLoginBonusType;
}
}

// What the player gets for coming each day.
namespace Common::LoginBonusWin {

// Shows it all, one after the other: how long it is until a great day, then the sheet of each login event.
class Root : public ComponentEx {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using Progresses = WebApi::Records<WebApi::Decoder::CommonEventLoginBonusType>;
    using CountDownRecord = WebApi::Decoder::CommonCountDownType;
    using Action = std::function<void()>;

    // `onClose` runs at once where there is nothing to show. A replay shows the sheets again, without their stamps.
    static void show(TexMngr* texMngr, const Progresses& progresses, const CountDownRecord& countDown, bool isReplay,
                     Action onClose = nullptr);

    static std::string getAbName(const std::string& name); // the bundle of a template; empty: one of the game's own
    // A template with the component T at its root. Null where it can't be had, which is reported.
    template <class T>
    static engine::Stream<engine::Ref<T>> loadPrefab(const std::string& name) {
        return loadPrefab(name, [](engine::Object& prefab) { return prefab.get<T>() != nullptr; })
            .map([](const engine::Ref<engine::Object>& prefab) -> engine::Ref<T> {
                return prefab ? prefab->get<T>() : nullptr;
            });
    }

    void fields(engine::Fields& f) override;

private:
    static engine::Stream<engine::Ref<engine::Object>> loadPrefab(const std::string& name,
                                                                  std::function<bool(engine::Object&)> isValid);
    engine::Routine play(TexMngr* texMngr, Progresses progresses, CountDownRecord countDown, bool isReplay,
                         Action onClose);

    engine::Ref<engine::RectTransform> windowRoot_;
};

}
