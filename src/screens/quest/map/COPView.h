#pragma once
#include "screens/quest/SubPageBase.h"
#include <unordered_map>

namespace engine {
class Animator;
class Camera;
}
namespace UI {
class UITextEx;
}

namespace Pages::Frame::QuestTop {

namespace DictioTree {
class Root;
}

// Behind the story's sub pages: a model of the place where the chosen part plays, with what there is to know of it.
namespace COPView {

// The root of a map's template.
class Map : public ComponentEx {
public:
    struct Pin {
        std::string id; // of its words: a row of dictio_data
        engine::Ref<engine::Transform> transform;
        void fields(engine::Fields& f);
    };
    const std::vector<Pin>& PinList() const { return pinList_; }
    void fields(engine::Fields& f) override;

private:
    std::vector<Pin> pinList_;
};

class Root : public ComponentEx {
public:
    using Info = COPView::Info;
    enum AnimStatus { Hide = 0, Part = 100, Chap = 200 }; // of the animator's "State"

    void setup(const Info& info);
    void update(); // each frame
    void fields(engine::Fields& f) override;

private:
    engine::Stream<engine::Ref<Map>> load(const std::string& name);
    void removeMap();
    void place(Map& prefab);

    engine::Ref<engine::Animator> anim_;
    engine::Ref<engine::Transform> viewRoot_;
    engine::Ref<engine::Object> loadObj_;
    engine::Ref<::UI::UITextEx> mapName_;
    engine::Ref<engine::Camera> mapCamera_;
    engine::Ref<DictioTree::Root> dictioTree_;
    engine::Serial loadDisp_;
    engine::Ref<Map> currentMap_;
    std::unordered_map<base::Hash, engine::Ref<Map>> cache_; // templates, by their names
    Info::State currentState_ = Info::State::None;
};

}

}
