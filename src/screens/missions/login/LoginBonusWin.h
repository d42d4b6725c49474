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
    // Null where it can't be had, which is reported.
    static engine::Stream<engine::Ref<engine::Object>> loadPrefab(const std::string& name);

    void fields(engine::Fields& f) override;

private:
    engine::Routine play(TexMngr* texMngr, Progresses progresses, CountDownRecord countDown, bool isReplay,
                         Action onClose);

    engine::Ref<engine::RectTransform> windowRoot_;
};

}
