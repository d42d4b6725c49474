#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "ui/input/FingerInput.h"

namespace Common::CatalogHolder {
struct ElemInfo;
}
namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIGraphicPointerInsideChecker;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class BaseWithLvData;
}
namespace engine {
class Image;
}

namespace Common::DetailWin {

// Tells once when its object has been held long enough.
class LongTapDetail : public ComponentEx {
public:
    using Requires = engine::Needs<::UI::UIGraphicPointerInsideChecker>;
    void setup(std::function<void()> onHolding) { onHolding_ = std::move(onHolding); }
    void started() override;
    void eachUpdate() override;

private:
    engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker_;
    InputSystem::FingerInput fingerInput_{false};
    std::function<void()> onHolding_;
};

// The icon of a thing that shows its details when it is held. Without a thing it hides.
class TappableIcon : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void load(std::shared_ptr<UserData::BaseWithLvData> data);
    void load(base::Hash catId, int64_t amount, int64_t uniId);
    void fields(engine::Fields& f) override;

private:
    void load(const std::shared_ptr<CatalogHolder::ElemInfo>& info);
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<LongTapDetail> ltd_;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
};

// What skills add to a value, in brackets with an arrow.
class SpecAddValue : public ComponentEx {
public:
    void reset(int skillUp, engine::Colour col);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::Root> addValue_;
    engine::Ref<engine::Image> arrow_;
    engine::Ref<::UI::UITextEx> parenStart_, parenEnd_;
};

}
