#pragma once
#include "core/ComponentEx.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include <array>
#include <typeindex>

namespace Pages::Frame::QuestTop {

// The way to the present sub page, as a row of plates that hang on one another and slide to stay in the middle.
class PageChainView : public ComponentEx {
public:
    enum class PageType { Part, Chap, Sec, Supporter, Briefing };

    void push(PageType type);
    void pop();
    void update(float dt); // once a frame
    void fields(engine::Fields& f) override;

private:
    struct OnePage {
        engine::Ref<engine::RectTransform> root;
        engine::Ref<engine::Animator> anim; // with "State": 1 for the last plate
        float posY = 0;                     // of the chain while this is its last plate
        void fields(engine::Fields& f);
    };
    int last() const; // -1: it is empty

    std::vector<OnePage> pages_; // by PageType
    float dletaPos_ = 20;        // between two plates
    float posEasingHL_ = 0.08f;
    std::array<const OnePage*, 32> curShowPages_{};
};

// Turns the history of sub pages, the oldest first, into plates. Sub pages without one are only noted.
class SubPageHistory2PCV {
public:
    using SubPageTypes = std::vector<std::type_index>;
    explicit SubPageHistory2PCV(PageChainView* pcv) : pcv_(pcv) {}
    void update(const SubPageTypes& history);

private:
    void push(std::type_index type);
    void popRepeat(std::type_index type); // and all that came after it

    engine::Ref<PageChainView> pcv_;
    SubPageTypes lastHis_;
};

}
