#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace UI {
class UITextEx;
}
namespace engine {
class CanvasGroup;
}

// Characters who earn more in the present festa. Each view is made when it is first asked for.
namespace Common::FestaAdvChara {

struct LineData {
    base::Hash resId; // of what she earns more
    std::string text;
};
// None for a character without a bonus. These don't ask whether there is a festa.
std::vector<LineData> linesOf(base::Hash charaId);
bool hasBonusNow(base::Hash charaId);

// A mark.
class IconBody : public ComponentEx {
public:
    void refresh(base::Hash charaId);

private:
    std::optional<base::Hash> charaId_;
};

class IconHandle : public ComponentEx {
public:
    void refresh(base::Hash charaId); // 0: nobody
    void fields(engine::Fields& f) override;

private:
    engine::Ref<IconBody> bodyTmpl_, body_;
};

// One line after the other, each for a moment.
class DetailBody : public ComponentEx {
public:
    static constexpr float FADE_POS_DELTA = 15, FADE_HL = 0.12f, ANIM_T_SPAN = 1.6f;
    void refresh(base::Hash charaId);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct LineView {
        engine::Ref<engine::RectTransform> trans;
        engine::Ref<engine::CanvasGroup> rootCG;
        engine::Ref<ResourceIcon::Handler> resIcon;
        engine::Ref<::UI::UITextEx> label;
        void fields(engine::Fields& f);
    };
    void showLine();

    std::vector<LineView> lineView_;
    std::optional<base::Hash> charaId_;
    int curLineIdx_ = 0;
    float animTCnt_ = 0;
    std::vector<LineData> lineDatas_;
};

class DetailHandle : public ComponentEx {
public:
    void refresh(base::Hash charaId);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<DetailBody> bodyTmpl_, body_;
};

}
