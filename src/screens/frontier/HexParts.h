#pragma once
#include "engine/Math.h"
#include "ui/marks/ResourceIcon.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UITextEx;
namespace NumericText {
class Root;
}
}

// Small things that the panels and windows of a frontier have in common.
namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// Something that clearing brings, or an empty place for it. A tap tells more of it.
class RewardIcon : public ComponentEx {
public:
    void show(TexClusterForImage::ManagerRoot* texManager, base::Hash id, int64_t count, bool isGot); // id 0: nothing
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<engine::Object> got_;
    engine::Ref<::UI::UIButtonEx> button_;
    base::Hash id_;
};

// A key of one colour, with a number.
class KeyCount : public ComponentEx {
public:
    void show(base::Hash map, size_t key, const std::string& text);
    void setText(const std::string& text);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    engine::Ref<::UI::UITextEx> count_;
};

// What something costs, and what the player has of it. Either number may be missing.
class ResourceLine : public ComponentEx {
public:
    using Mode = Common::ResourceIcon::Handler::Mode;
    void reset(int64_t have, int64_t need, Mode mode);
    void reset(int64_t have, int64_t need, base::Hash item); // 0: gold
    bool isEnough() const { return isEnough_; }
    void fields(engine::Fields& f) override;

private:
    void showNumbers(int64_t have, int64_t need);

    std::vector<engine::Ref<Common::ResourceIcon::Handler>> icons_;
    engine::Ref<::UI::NumericText::Root> need_, have_;
    engine::Colour normal_ = engine::Colour::white(), notEnough_{1, 0, 0, 1};
    bool isEnough_ = false;
};

}
