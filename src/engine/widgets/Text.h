#pragma once
#include "engine/widgets/Font.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/TextLayout.h"

namespace engine {

enum class TextAlignment {
    UpperLeft,
    UpperCentre,
    UpperRight,
    MiddleLeft,
    MiddleCentre,
    MiddleRight,
    LowerLeft,
    LowerCentre,
    LowerRight
};
ENUM_NAMES(TextAlignment, {"UpperLeft", 0}, {"UpperCentre", 1}, {"UpperRight", 2}, {"MiddleLeft", 3},
           {"MiddleCentre", 4}, {"MiddleRight", 5}, {"LowerLeft", 6}, {"LowerCentre", 7}, {"LowerRight", 8})

// Its mesh has six vertices for each UTF-16 unit of the text: top left, top right, bottom right, bottom right, bottom
// left, top left. What draws nothing is a quad without area; the mesh ends where the text is cut below.
//
// Markup: <b>, <i>, <size=n>, <color=#rrggbb>, <color=#rrggbbaa>, <color=name>. Templates switch it off where players'
// own words are shown.
class Text : public Graphic {
public:
    Text();

    // Mesh and measures use what this returns. The setter compares with what is stored.
    virtual std::string text() const { return text_; }
    virtual void setText(const std::string& text);

    Font* font() const; // null: no mesh, no error
    void setFont(Font* font);
    int fontSize() const { return fontSize_; }
    void setFontSize(int size);
    TextAlignment alignment() const { return alignment_; }
    void setAlignment(TextAlignment alignment);
    float lineSpacing() const { return lineSpacing_; }
    void setLineSpacing(float spacing);
    void setWraps(bool on); // else it runs over across
    void setCut(bool on);   // below; else it runs over
    bool hasMarkup() const { return markup_; }
    void setMarkup(bool on);

    // Any text with this one's settings, in its own units; the text that is shown stays as it is.
    float preferredWidth() const { return preferredWidthOf(text()); } // the widest line without wrapping
    float preferredHeight() const;                                    // wrapped at the present width
    float preferredWidthOf(const std::string& text) const;
    float preferredHeightOf(const std::string& text, float width) const;
    std::vector<int> lineStarts(const std::string& text) const; // in UTF-16 units, wrapped at the present width
    TextSettings settings() const;                              // for the present rectangle

    Texture* mainTexture() const override;
    Vector2 nativeSize() const override { return {preferredWidth(), preferredHeight()}; }
    void fields(Fields& f) override;

protected:
    void fillMesh(MeshFill& fill) override;

private:
    template <class T>
    void change(T& field, const T& value);
    Vector2 measure(const std::string& text, const TextSettings& settings) const;
    float pixelsPerUnit() const;

    std::string text_;
    Ref<Font> font_;
    int fontSize_ = 24;
    TextAlignment alignment_ = TextAlignment::UpperLeft;
    float lineSpacing_ = 1;
    bool wrap_ = true, cut_ = false, markup_ = true, bold_ = false, italic_ = false;
    struct Measure {
        std::string text;
        TextSettings settings;
        Vector2 size;
    };
    mutable std::vector<Measure> measures_; // the last few: a fitted text is measured again and again
};

// Reveals the characters of the text beside it by their alpha. Speed 1 is ten characters a second.
class TextAnimator : public MeshEffect {
public:
    float progress() const { return progress_; } // 0 to 1
    void setProgress(float progress);
    void setSpeed(float speed) { speed_ = speed; }
    float startDelay() const { return startDelay_; }
    void setStartDelay(float seconds) { startDelay_ = seconds; }
    void play();
    void stop();
    bool isPlaying() const { return playing_; } // not during the delay, then for one frame at least

    void changeMesh(std::vector<UiVertex>& triangles) override;
    void eachUpdate() override;
    void enabled() override;
    void fields(Fields& f) override;

private:
    float progress_ = 1, speed_ = 1, startDelay_ = 0, waited_ = 0;
    bool playing_ = false, waiting_ = false, playOnEnable_ = false;
};

}
