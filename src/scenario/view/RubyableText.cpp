/*
 * Places small readings over the tagged words of a text. updateGeometry() copies the body's
 * triangles and raises updateMesh_; the next eachUpdate() then parses the tags, puts an entry of
 * rubyList_ over each word it can place and hides the rest. RubyTextPost gives a reading the
 * colours of the body character beneath it. Positions are counted in UTF-16 units with six
 * vertices each, so those found in the tagged text are first converted to positions in the text as
 * shown.
 */
#include "scenario/view/RubyableText.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "ui/text/StoryRubyPlayer.h"
#include "ui/text/StoryTextPlayer.h"

namespace Scenario {

COMPONENT(RubyableText)
COMPONENT(RubyTextPost)

using engine::Vector2;

static int unitsOf(std::string_view text) { return int(base::toUtf16(text).size()); }

void RubyableText::fields(engine::Fields& f) {
    UITextEx::fields(f);
    f("rubyPrefab_", rubyPrefab_);
    f("rubyCount_", rubyCount_);
    f("rubyOffset_", rubyOffset_);
    f("rubyScale_", rubyScale_);
    f("isColorMatching_", isColorMatching_);
    f("syncVertColor_", syncVertColor_);
    f("rubyList_", rubyList_, 0);
}

void RubyableText::Ruby::fields(engine::Fields& f) { f("obj_", obj_); }

// --- texts

std::string RubyableText::convRubyStr(const std::string& body, const std::string& ruby) {
    return "<ruby><rb>" + body + "</rb><rt>" + ruby + "</rt></ruby>";
}

std::string RubyableText::convertRubyTag(const std::string& text, const OnMatch& onMatch) {
    return UI::StoryTextPlayer::convertRubyTag(text, onMatch);
}

// Callers get the converted text, while UITextEx::text() keeps the tags that refreshRuby() parses.
std::string RubyableText::text() const { return convertRubyTag(UITextEx::text()); }

void RubyableText::setText(const std::string& text) {
    UITextEx::setText(text);
    // Hides the old readings at once instead of waiting for new geometry.
    if (text.empty()) refreshRuby();
}

std::string RubyableText::Ruby::removeColorTag(const std::string& text) {
    // Matches opening tags with exactly eight characters after the hash sign; other forms stay and
    // count as part of the word.
    static const base::Regex tag("<color=#[a-fA-F_0-9]{8}>|</color>");
    return tag.replace(text, "");
}

// --- readings

void RubyableText::setRubyCount(int count) {
    if (std::exchange(rubyCount_, count) != count) resetCore();
}

void RubyableText::resetCore() {
    for (Ruby& ruby : rubyList_)
        if (ruby.obj_) engine::destroyNow(ruby.obj_);
    rubyList_.assign(size_t(std::max(rubyCount_, 0)), {});
    for (size_t i = 0; i < rubyList_.size(); i++) {
        engine::Object* object = nullptr;
        if (rubyPrefab_) {
            object = engine::instantiate(rubyPrefab_.get(), transform());
        } else {
            // Without a prefab, a plain text stands in with the body's font. Its pivot is at the
            // bottom centre, so the position given in setup() is the point the reading stands on.
            object = engine::Object::createRect("DefaultRuby" + std::to_string(i), transform());
            auto* text = object->add<UITextEx>();
            text->setFont(font());
            if (hasOwnMaterial()) text->setMaterial(material());
            text->setAlignment(engine::TextAlignment::LowerCentre);
            object->rect()->setPivot({0.5f, 0});
        }
        rubyList_[i].obj_ = object;
        rubyList_[i].reset();
    }
}

void RubyableText::Ruby::init(const std::string& ruby, const std::string& body, int index, int rawLength) {
    ruby_ = ruby;
    body_ = body;
    rawLength_ = rawLength;
    const std::string visible = removeColorTag(body);
    const size_t lead = body.find(visible);
    BodyLength = unitsOf(visible);
    // If the word starts with a colour tag, its units are skipped: a tag of 17 units moves the
    // start by 17. If tags split the word, the visible text isn't found in one piece and nothing
    // is skipped.
    BeginBodyIndex = index + (lead == body.npos ? 0 : unitsOf(std::string_view(body).substr(0, lead)));
    EndBodyIndex = BeginBodyIndex + BodyLength;
    const bool isOdd = BodyLength % 2;
    // Picks the character that holds the middle, and how far across it the middle lies. From index
    // 4, three characters give 4 + 1 = 5 and 0.5, the centre of the second; four also give 5 but
    // 1, its right edge.
    vertIndex_ = BeginBodyIndex + (BodyLength - 1) / 2;
    vertIndexOffset_ = isOdd ? 0.5f : 1;
}

// How much longer the tagged match is than its word, which is how far later positions shift once
// the tags are gone.
int RubyableText::Ruby::Offset() const { return rawLength_ - unitsOf(body_); }

void RubyableText::Ruby::reset() {
    if (!obj_) return;
    obj_->setActive(false);
    if (auto* text = obj_->get<engine::Text>()) text->setText("");
}

void RubyableText::Ruby::setup(RubyableText& parent, Vector2 position) {
    if (!obj_) return;
    engine::RectTransform* rect = obj_->rect();
    rect->setAnchors({0, 1}, {0, 1});
    rect->setLocalPosition(position);
    rect->setLocalScale(parent.rubyScale_);
    if (auto* text = obj_->get<engine::Text>()) {
        text->setWraps(false);
        text->setText(ruby_);
        if (parent.isColorMatching_) text->setColour(parent.colour());
    }
    if (auto* post = obj_->get<RubyTextPost>()) {
        post->setup(parent.syncVertColor_);
        const size_t at = size_t(vertIndex_) * 6;
        // The six vertices are sure to exist, because refreshRuby() calls setup() only when
        // placeOf() has found this character in bodyVerts_.
        post->updateBodyVertexList(std::span(parent.bodyVerts_).subspan(at).first<6>());
    }
    obj_->setActive(true);
}

void RubyableText::addRuby(std::string_view match, size_t at, const std::string& body) {
    // Words beyond rubyCount_ get no reading.
    if (rubyIndex_ >= rubyList_.size()) return;
    static const base::Regex pattern(UI::StoryRubyPlayer::PATTERN);
    int index = unitsOf(std::string_view(UITextEx::text()).substr(0, at));
    // A first match of 20 units for a word of 2 has an offset of 18, so a second match at unit 30
    // of the tagged text is at 12 in the shown one.
    for (size_t i = 0; i < rubyIndex_; i++) index -= rubyList_[i].Offset();
    rubyList_[rubyIndex_++].init(pattern.replace(match, UI::StoryRubyPlayer::RUBY), body, index, unitsOf(match));
}

void RubyableText::refreshRuby() {
    rubyIndex_ = 0;
    // Called for its matches alone; the converted text is dropped.
    convertRubyTag(UITextEx::text(),
                   [this](std::string_view match, size_t at, const std::string& body) { addRuby(match, at, body); });
    for (size_t i = 0; i < rubyList_.size(); i++) {
        const auto place = i < rubyIndex_ ? placeOf(rubyList_[i]) : std::nullopt;
        place ? rubyList_[i].setup(*this, *place) : rubyList_[i].reset();
    }
}

// Over the middle of the word and on its highest character. None where that was cut off.
std::optional<Vector2> RubyableText::placeOf(const Ruby& ruby) const {
    const auto corner = [this](int unit, int which) -> const engine::Vector3* {
        const size_t at = size_t(unit) * 6 + size_t(which);
        return unit >= 0 && size_t(unit) * 6 + 5 < bodyVerts_.size() ? &bodyVerts_[at].position : nullptr;
    };
    const engine::Vector3 *left = corner(ruby.VertIndex(), 0), *right = corner(ruby.VertIndex(), 1);
    if (!left || !right || !font()) return std::nullopt;
    float top = left->y;
    for (int i = ruby.BeginBodyIndex; i < ruby.EndBodyIndex; i++)
        if (const engine::Vector3* each = corner(i, 0)) top = std::max(top, each->y);
    // With a left corner at 100 and a right one at 120, an offset of 0.5 gives 110 and an offset
    // of 1 gives 120.
    return Vector2(left->x + (right->x - left->x) * ruby.VertIndexOffset(), top) + rubyOffset_;
}

void RubyableText::updateGeometry() {
    UITextEx::updateGeometry();
    if (const engine::CanvasRenderer* renderer = canvasRenderer()) bodyVerts_ = renderer->triangles();
    // Placing waits for eachUpdate(), so several rebuilds before it lead to one refresh.
    updateMesh_ = true;
}

void RubyableText::eachUpdate() {
    // Also catches a rubyCount_ that was set through fields() rather than setRubyCount(). It comes
    // first so that the refresh finds the full list.
    if (int(rubyList_.size()) != rubyCount_) resetCore();
    if (std::exchange(updateMesh_, false)) refreshRuby();
}

// --- their colours

void RubyTextPost::updateBodyVertexList(std::span<const engine::UiVertex, 6> body) {
    // The first call counts as new whatever the colours are; later ones rebuild the reading only
    // when a colour has changed.
    bool isNew = !std::exchange(isSet_, true);
    for (size_t i = 0; i < 6; i++) {
        isNew = isNew || body_[i].packed() != body[i].colour.packed();
        body_[i] = body[i].colour;
    }
    if (engine::Graphic* text = graphic(); isNew && text) text->markVertices();
}

void RubyTextPost::changeMesh(std::vector<engine::UiVertex>& triangles) {
    if (!isSet_) return;
    for (size_t i = 0; i < triangles.size(); i++) {
        const engine::Colour32 of = body_[i % 6];
        engine::Colour32& colour = triangles[i].colour;
        // Every character of the reading repeats the same six corner colours. Without
        // syncVertColor_ it takes over just the alpha, keeping its own colour while it appears
        // along with the body.
        colour = syncVertColor_ ? of : engine::Colour32(colour.r, colour.g, colour.b, of.a);
    }
}

}
