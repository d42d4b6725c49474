#pragma once
#include "ui/text/UITextEx.h"

namespace Scenario {

// A text with readings above its words: <ruby><rb>漢字</rb><rt>かんじ</rt></ruby>. Each stands over the middle of its
// word and appears with the character there. Positions count UTF-16 units.
class RubyableText : public UI::UITextEx {
public:
    using OnMatch = std::function<void(std::string_view match, size_t at, const std::string& body)>;

    // A reading's object, and what it shows now.
    class Ruby {
    public:
        void init(const std::string& ruby, const std::string& body, int index, int rawLength);
        void setup(RubyableText& parent, engine::Vector2 position);
        void reset();
        int Offset() const; // how much shorter the shown text is for it
        int VertIndex() const { return vertIndex_; }
        float VertIndexOffset() const { return vertIndexOffset_; }
        void fields(engine::Fields& f);
        static std::string removeColorTag(const std::string& text);

        int BeginBodyIndex = 0, EndBodyIndex = 0, BodyLength = 0;

    private:
        friend class RubyableText;
        engine::Ref<engine::Object> obj_;
        std::string ruby_, body_;
        int vertIndex_ = 0, rawLength_ = 0; // the character that it stands over
        float vertIndexOffset_ = 0;         // that one's middle, or its right edge
    };

    std::string text() const override; // the words alone
    void setText(const std::string& text) override;
    static std::string convRubyStr(const std::string& body, const std::string& ruby);
    static std::string convertRubyTag(const std::string& text, const OnMatch& onMatch = nullptr);

    void refreshRuby();
    void resetCore(); // makes all readings anew
    void setRubyCount(int count);
    void setRubyOffset(engine::Vector2 offset) { rubyOffset_ = offset; }
    void setRubyScale(engine::Vector3 scale) { rubyScale_ = scale; }
    void setRubyPrefab(engine::Object* prefab) { rubyPrefab_ = prefab; }
    void setColorMatching(bool isMatching) { isColorMatching_ = isMatching; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void updateGeometry() override;

private:
    void addRuby(std::string_view match, size_t at, const std::string& body);
    std::optional<engine::Vector2> placeOf(const Ruby& ruby) const;

    engine::Ref<engine::Object> rubyPrefab_;
    int rubyCount_ = 0; // the most that a text shows
    engine::Vector2 rubyOffset_;
    engine::Vector3 rubyScale_{0.5f, 0.5f, 0.5f};
    bool isColorMatching_ = true, syncVertColor_ = false;
    std::vector<Ruby> rubyList_;
    size_t rubyIndex_ = 0; // how many the present text has
    bool updateMesh_ = false;
    std::vector<engine::UiVertex> bodyVerts_; // as they are drawn, six for each unit
};

// On a reading's object: takes the alpha of the character below, so that both appear together.
class RubyTextPost : public engine::MeshEffect {
public:
    void setup(bool syncVertColor) { syncVertColor_ = syncVertColor; }
    void updateBodyVertexList(std::span<const engine::UiVertex, 6> body);
    void changeMesh(std::vector<engine::UiVertex>& triangles) override;

private:
    bool syncVertColor_ = false, isSet_ = false;
    engine::Colour32 body_[6];
};

}
