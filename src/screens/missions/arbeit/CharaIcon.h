#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIImageEx;
}
namespace engine {
class Sprite;
}

// A character where side jobs are given out, with a badge that says what she is good at.
namespace Common::Arbeit::CharaIcon {

class Body : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texManager);
    void load(base::Hash charaId); // the same one again costs nothing
    void fields(engine::Fields& f) override;

private:
    engine::Ref<CatalogIcon::AutoHandler> body_;
    engine::Ref<::UI::UIImageEx> aptImg_;
    std::vector<engine::Ref<engine::Sprite>> aptSprites_;
    base::Hash charaId_; // 0: none yet
};

class Handler : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texManager); // once
    void load(base::Hash charaId);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> prefab_, body_;
};

}
