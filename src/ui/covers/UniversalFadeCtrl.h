#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"
#include "engine/widgets/Graphic.h"

namespace engine {
class Renderer;
}

namespace Common::UniversalFader {

// A full-screen picture that comes and goes along a rule texture. Three textures, a level for each, and a cutoff: at 1
// nothing is drawn, at 0 it covers the screen.
class UniversalFadeCtrl : public ComponentEx {
public:
    enum class TexType { Main, Rule, Sub };
    using Textured = engine::Ref<engine::Texture2D>;
    using MaterialAction = std::function<void(engine::Material*)>;

    virtual void setDrawEnabled(bool enabled) = 0;
    virtual void setFullScreen() = 0;
    virtual void setColor(engine::Colour color);
    virtual engine::Colour getColor() const;

    // From a row of the table, or from its values. The work begins on subscription.
    engine::Stream<engine::Unit> setup(uint32_t id);
    engine::Stream<engine::Unit> setup(const std::string& main, const std::string& rule, const std::string& sub,
                                       engine::Colour color, float step, const std::vector<float>& subOffset);
    // Back to what the scene gave it; the flagged textures are unloaded at the call.
    engine::Stream<engine::Unit> resetup(bool unloadMain, bool unloadRule, bool unloadSub, bool callGC);
    engine::Stream<Textured> loadTexture(const std::string& name);
    // Gives the material when the picture is there. The action runs while it can't be seen.
    using Painted = engine::Ref<engine::Material>;
    engine::Stream<Painted> setTexture(const std::string& name, TexType type, MaterialAction action = nullptr,
                                       float fadeSeconds = 0);
    engine::Stream<Painted> resetTexture(TexType type, MaterialAction action = nullptr); // to the scene's own
    engine::Texture2D* getTexture(engine::Property property) const;                      // null without a material
    static engine::Property PropHashMainTex() { return "_MainTex"; }
    static engine::Property PropHashRuleTex() { return "_RuleTex"; }
    static engine::Property PropHashSubTex() { return "_SubTex"; }
    void cacheClear() { texCache_.clear(); }

    float Cutoff() const { return number("_Cutoff"); }
    void setCutoff(float cutoff) { setNumber("_Cutoff", cutoff); }
    float Step() const { return number("_Step"); }
    void setStep(float step) { setNumber("_Step", step); }
    static engine::Colour hex2Color(uint32_t rgba);

    void started() override;

protected:
    virtual void updateTexture(engine::Texture* texture, const char* property) = 0; // null clears the slot
    struct Row {
        std::string main, rule, sub;
        uint32_t color = 0;
        float step = 0;
        std::vector<float> subOffset;
    };
    virtual Row row(uint32_t id) const;
    template <class Table>
    static Row rowIn(uint32_t id);
    void initialize();

    engine::Ref<engine::Material> material_;
    engine::Colour defaultColor_{0, 0, 0, 1};

private:
    float number(const char* property) const; // 1 without a material
    void setNumber(const char* property, float value);
    void removeTexture(TexType type, bool callGC);
    engine::Routine change(engine::Observer<Painted> observer, engine::CancelFlag cancel, std::string name,
                           TexType type, MaterialAction action, float fadeSeconds);
    engine::Routine fadeTexture(const char* level, float from, float to, float seconds);

    std::string defaultTexName_[3];
    float defaultStep_ = 0;
    std::vector<float> defaultSubOffset_;
    std::unordered_map<std::string, Textured> texCache_;
    bool init_ = false;
};

// Draws through a graphic, whose colour is the fade's.
class UniversalFadeGraphicCtrl : public UniversalFadeCtrl {
public:
    void setDrawEnabled(bool enabled) override;
    void setFullScreen() override; // the picture keeps its aspect and covers the parent
    void setColor(engine::Colour color) override;
    engine::Colour getColor() const override;
    void created() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void updateTexture(engine::Texture* texture, const char* property) override;

private:
    engine::Ref<engine::Graphic> graphic_;
    bool isNativeSize_ = false, isDefaultSetting_ = false;
    bool isOperationInspector_ = false; // the values below rule, so that a clip can move them; else they follow
    float cutoff_ = 0, step_ = 0;
    engine::Vector2 defaultAnchorMin_, defaultAnchorMax_, defaultSizeDelta_;
};

// The same with the rows of the tips. They are read, so no screen cuts the picture.
class UniversalTipsGraphicCtrl : public UniversalFadeGraphicCtrl {
public:
    void setFullScreen() override;

protected:
    Row row(uint32_t id) const override;
};

// Draws through a renderer, for pictures that stand in a scene.
class UniversalFadeRendererCtrl : public UniversalFadeCtrl {
public:
    void setDrawEnabled(bool enabled) override;
    void setFullScreen() override; // as large as it was at first
    void created() override;
    void fields(engine::Fields& f) override;

protected:
    void updateTexture(engine::Texture* texture, const char* property) override;

private:
    engine::Ref<engine::Renderer> render_;
    std::optional<engine::Vector3> defaultScale_;
};

}
