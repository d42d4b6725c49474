#pragma once
#include "engine/widgets/Text.h"
#include "ui/input/RectTransTransformer.h"
#include <optional>

namespace UI {

// The game's text: taps go through it, and its rectangle can fit itself to what is written.
class UITextEx : public engine::Text {
public:
    std::string text() const override;
    virtual std::string onPopulateText(const std::string& src) const { return src; } // what is drawn in its place

    bool ForceCutoffRaycast() const { return forceCutoffRaycast_; }
    void setForceCutoffRaycast(bool cutoff) { forceCutoffRaycast_ = cutoff; }

    // What a text needs here, wrapped at the present width. The forms with a text put the breaks into it.
    engine::Vector2 calcPreferredSize();
    engine::Vector2 calcPreferredSize(std::string& ioText);
    static engine::Vector2 calcPreferredSize(engine::Text& obj);
    static engine::Vector2 calcPreferredSize(engine::Text& obj, std::string& ioText);

    void forceFitRect(std::optional<bool> fitRectX = {}, std::optional<bool> fitRectY = {});

    void markVertices() override;
    bool isHit(engine::Vector2 screen, const engine::Camera* camera) const override;
    void created() override;
    void enabled() override;
    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    bool forceCutoffRaycast_ = true, forceFitRectX_ = false, forceFitRectY_ = false, isMaskable_ = true;
    bool delayFFR_ = false; // wants to fit, and waits until it is created
    bool isCreated_ = false, isFitting_ = false, isInPopulateMesh_ = false;
};

// Joins tagged pieces of a text with a mark, or with a line break where they don't fit any more.
struct UITextForceEndlineOrMark {
    static constexpr const char* BEGIN_TAG = "<FORCE_ENDLINE_OR_MARK>";
    static constexpr const char* END_TAG = "</FORCE_ENDLINE_OR_MARK>";
    static void fix(engine::Text& target, const std::string& mark);
    static void fix(const std::string& srcStr, engine::Text& target, const std::string& mark);
    static std::string calcWrappedString(const std::string& text, const engine::Text& target);
};

// Fills the text beside it from a message's key, once.
class UITextAutoMsgLoader : public engine::Component {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    std::string messageId_;
};

// The same with the texts that are packaged with the client.
class ResourcesUITextAutoMsgLoader : public engine::Component {
public:
    const std::string& MessageId() const { return messageId_; }
    void started() override;
    void fields(engine::Fields& f) override;

private:
    std::string messageId_;
};

}
