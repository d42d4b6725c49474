/*
 * A label for catalog names in two parts: Body holds the text, the picture and the fade, and
 * Handler stands in a screen and owns the Body it makes. Callers talk to Handler, which may be
 * given a name before its body exists and hands it on later.
 */
#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"

namespace Core::UI {
class OutlineEx;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIRawImageEx;
class UITextEx;
}
namespace engine {
class CanvasGroup;
}

// The name of an item of the catalog. Another version of a character has a picture beside it; the label comes when
// that is there.
namespace Common::CatalogName {

// Overrides no update hook itself: Handler calls update(), and without that call the label stays
// transparent.
class Body : public ComponentEx {
public:
    struct OutlineParam {
        bool enabled_ = false;
        float width_ = 2;
        engine::Colour color_ = engine::Colour::black();
        void fields(engine::Fields& f);
    };
    struct ShadowParam {
        bool enabled_ = false;
        engine::Colour color_ = engine::Colour::black();
        engine::Vector2 pos_{1, -1};
        void fields(engine::Fields& f);
    };
    // Handler::setupCore() fills this by position, so the order of the fields matters; swapping
    // the two flags would still compile.
    struct Look {
        bool withFadeIn = false, withLoadingMk = false;
        float scale = 1;
        engine::Colour color = engine::Colour::white();
        OutlineParam outline;
        ShadowParam shadow;
    };

    void setup(TexClusterForImage::ManagerRoot* texMngr, const Look& look);
    void setName(base::Hash catId);
    void setDirect(const std::string& text) { setNameCore(text, {}); }
    std::string getName() const;
    void setScale(float scale);
    engine::Vector2 BaseSize() const { return baseSize_; } // unscaled
    void update();
    void fields(engine::Fields& f) override;

private:
    // Both setters end here. An empty anotherId means a text without a picture.
    void setNameCore(const std::string& text, base::Hash anotherId);
    void resize();
    void setVisible(bool visible);

    engine::Ref<::UI::UITextEx> nameLbl_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> anoImg_;
    float margin_ = 8;
    engine::Ref<engine::CanvasGroup> rootCG_;
    engine::Ref<engine::RectTransform> scalingRoot_;
    engine::Curve fadeInACrv_ = engine::Curve::easeInOut(0, 0, 1, 1);
    float fadeInTLen_ = 0.5f;
    engine::Ref<::UI::UIRawImageEx> loadingImg_; // may be missing
    std::vector<engine::Ref<Core::UI::OutlineEx>> outlines_;

    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    // curVis_ starts as true so that a first setVisible(false) is not skipped as no change.
    bool withFadeIn_ = false, withLoadingMk_ = false, curVis_ = true;
    float scale_ = 1, visTimeCnt_ = 0;
    engine::Vector2 baseSize_;
};

class Handler : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    // Tells only that a manager was given; the body may still be null.
    bool IsInitialized() const { return texMngr_; }
    void setName(base::Hash catId);
    void setDirect(const std::string& text); // any text in its place
    std::string getName() const { return body_ ? body_->getName() : ""; }
    void setScale(float scale);
    engine::RectTransform* BodyRect() const { return body_ ? body_->rectTransform() : nullptr; }
    // Unscaled, unlike the rect: a label 148 wide at a scale of 0.5 gives 148 here, while
    // BodyRect() is 74 wide.
    engine::Vector2 Size() const { return body_ ? body_->BaseSize() : engine::Vector2(); }

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setupCore();

    engine::Ref<Body> bodyTmpl_, body_;
    bool withFadeIn_ = false, withLoadingMk_ = false;
    float scale_ = 1;
    engine::Colour color_ = engine::Colour::white();
    Body::OutlineParam outlinePrm_;
    Body::ShadowParam shadowPrm_;
    // This and directStr_ exclude each other. They are kept so that a body made later can still be
    // given its name.
    base::Hash catId_;
    std::optional<std::string> directStr_;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
};

}
