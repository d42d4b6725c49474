#pragma once
#include "core/ComponentEx.h"
#include "engine/Graphic.h"
#include "engine/Material.h"
#include "engine/Texture.h"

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
    engine::Stream<engine::Unit> setTexture(const std::string& name, TexType type, MaterialAction action,
                                            float fadeSeconds);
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
    engine::Routine change(engine::Observer<engine::Unit> observer, std::string name, TexType type,
                           MaterialAction action, float fadeSeconds);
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
    engine::Vector2 defaultAnchorMin_, defaultAnchorMax_, defaultSizeDelta_;
};

// The same with the rows of the tips.
class UniversalTipsGraphicCtrl : public UniversalFadeGraphicCtrl {
protected:
    Row row(uint32_t id) const override;
};

}
