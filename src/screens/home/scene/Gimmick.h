#pragma once
#include "core/ComponentEx.h"
#include "engine/Stream.h"
#include "scenario/ScenarioPlayer.h"
#include "screens/home/scene/NodeInfo.h"

namespace engine {
class Renderer;
}

namespace Scenario::Home {

// On the stage: the places around each character where her own things can stand, by the camera that shows her.
class PrivatePropartyManager : public ComponentEx {
public:
    class PrivateProparty {
    public:
        void setup();
        engine::Object* getNode(base::Hash key) const; // by its name; or null
        void fields(engine::Fields& f);

    private:
        std::vector<engine::Ref<engine::Object>> node;
        std::unordered_map<base::Hash, engine::Ref<engine::Object>> map_;
    };

    const PrivateProparty* getPropaty(int idx) const; // null: none for that camera
    void created() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<PrivateProparty> propaty_;
};

namespace PrivatePropaty {

// Fades a thing in when it is switched on, and out again.
class Fader : public ComponentEx {
public:
    void created() override;
    void enabled() override { fade(to_); }
    void disabled() override { fade(from_); }
    void fields(engine::Fields& f) override;

private:
    void fade(float to);

    engine::Ref<engine::Renderer> renderer_;
    std::string propaty_ = "_Cutoff"; // of the material
    float fadeSec_ = 0.5f, from_ = 1, to_ = 0;
    engine::Serial fading_;
};

}

// What stands around a character, from the table of her actress: by the date, by what she wears, and by who is with
// her.
class Gimmick {
public:
    using Objects = ScenarioPlayer::Objects;

    void setup(PageCommon::TheaterStage* stage, Objects* otherModels);
    void install(NodeInfo& info, base::Hash actressId, base::Hash cbaseId); // in place of what was there
    void removed(NodeInfo& info);

    struct Prop {
        std::string node, prefab;
    };
    static std::vector<Prop> getGimmick(base::Hash actrssId, base::Hash cbaseId);
    static bool conditions(const std::string& c, base::Hash cbaseId);

private:
    void make(NodeInfo& info, base::Hash handle, const Prop& prop, engine::Object* parent);

    engine::Ref<PageCommon::TheaterStage> stage_;
    Objects* otherModels_ = nullptr; // its owner's
};

}
