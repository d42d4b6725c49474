/*
 * Exchanges the main, rule and sub textures of a fading material. setup() takes names, colour,
 * step and placement from a table row or from its caller, and has setTexture() run change() for
 * each slot: load, fade the slot's level down, swap, fade it up again. Loaded textures stay in
 * texCache_ by name until removeTexture() drops them. initialize() records what the scene came
 * with, for resetup() to return to, so it has to run before the first swap. The derived
 * controllers supply the material from a graphic or a renderer and pass textures on to it.
 */
#include "ui/covers/UniversalFadeCtrl.h"
#include "app/Configs.h"
#include "app/RegularGarbageCollector.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Image.h"
#include "tables/home/Universal_TipsTableAccessor.h"

using engine::Colour;
using engine::Stream;
using engine::Unit;
using engine::Vector2;

namespace Common::UniversalFader {

COMPONENT(UniversalFadeGraphicCtrl)
COMPONENT(UniversalTipsGraphicCtrl)
COMPONENT(UniversalFadeRendererCtrl)

namespace {

// Both arrays are indexed by the value of TexType, so their order has to follow it.
constexpr const char* slots[] = {"_MainTex", "_RuleTex", "_SubTex"};
constexpr const char* levels[] = {"_MainTexLevel", "_RuleTexLevel", "_SubTexLevel"};

// Two values of scale, then two of offset, the order in which initialize() reads them from
// _SubTex_ST. A shorter list leaves the placement as it is.
void placeSub(engine::Material* material, const std::vector<float>& offset) {
    if (!material || offset.size() < 4) return;
    material->setTextureScale("_SubTex", {offset[0], offset[1]});
    material->setTextureOffset("_SubTex", {offset[2], offset[3]});
}

}

void UniversalFadeCtrl::initialize() {
    // Without a material it isn't marked as done, so a later call can still record the defaults.
    if (init_ || !material_) return;
    init_ = true;
    for (int i = 0; i < 3; ++i) {
        auto* texture = dynamic_cast<engine::Texture2D*>(material_->texture(slots[i]));
        if (!texture) continue;
        defaultTexName_[i] = texture->name();
        // Lets a reset find the scene's own textures by name without loading them.
        if (!texture->name().empty()) texCache_[texture->name()] = texture;
    }
    defaultColor_ = material_->colour("_Color");
    defaultStep_ = Step();
    const engine::Vector4 place = material_->vector("_SubTex_ST");
    defaultSubOffset_ = {place.x, place.y, place.z, place.w};
}

void UniversalFadeCtrl::started() { initialize(); }

float UniversalFadeCtrl::number(const char* property) const { return material_ ? material_->number(property) : 1; }
void UniversalFadeCtrl::setNumber(const char* property, float value) {
    if (material_) material_->setNumber(property, value);
}

void UniversalFadeCtrl::setColor(Colour color) {
    if (material_) material_->setColour("_Color", color);
}
Colour UniversalFadeCtrl::getColor() const { return material_ ? material_->colour("_Color") : Colour::black(); }

// Red is in the highest byte and alpha in the lowest: 0xFF8000FF gives red 1, green 128/255 (about
// 0.5), blue 0 and alpha 1.
Colour UniversalFadeCtrl::hex2Color(uint32_t rgba) {
    auto part = [&](int shift) { return float(rgba >> shift & 0xFF) / 255; };
    return {part(24), part(16), part(8), part(0)};
}

// Both tables answer the same getters, so the accessor type is all that differs between the row()
// overrides.
template <class Table>
UniversalFadeCtrl::Row UniversalFadeCtrl::rowIn(uint32_t id) {
    Table table;
    const base::Hash key{id};
    Row row{table.getMainTexName(key), table.getRuleTexName(key), table.getSubTexName(key),
            table.getMainColor(key),   table.getRuleStep(key),    {}};
    for (float v : table.getSubOffset(key)) row.subOffset.push_back(v);
    return row;
}

UniversalFadeCtrl::Row UniversalFadeCtrl::row(uint32_t id) const { return rowIn<Universal_FadeTableAccessor>(id); }
UniversalFadeCtrl::Row UniversalTipsGraphicCtrl::row(uint32_t id) const {
    return rowIn<Universal_TipsTableAccessor>(id);
}

Stream<Unit> UniversalFadeCtrl::setup(uint32_t id) {
    initialize();
    Row r = row(id);
    return setup(r.main, r.rule, r.sub, hex2Color(r.color), r.step, r.subOffset);
}

// Clears the rule texture without a fade and sets the step, and only then starts the three slots
// together, so that the new pictures don't appear under the old rule. The result comes when the
// slowest slot is done. Each length counts twice, down and up: the sub texture takes about half a
// second besides its loading.
Stream<Unit> UniversalFadeCtrl::setup(const std::string& main, const std::string& rule, const std::string& sub,
                                      Colour color, float step, const std::vector<float>& subOffset) {
    engine::Ref<UniversalFadeCtrl> self = this;
    auto setStep = [self, step](engine::Material*) { self->setStep(step); };
    return setTexture("", TexType::Rule, setStep, 0).flatMap([=](const Painted&) {
        return engine::whenAll(std::vector{self->setTexture(
                                               main, TexType::Main, [=](auto*) { self->setColor(color); }, 0.2f),
                                           self->setTexture(rule, TexType::Rule, setStep, 0.01f),
                                           self->setTexture(
                                               sub, TexType::Sub, [=](auto* m) { placeSub(m, subOffset); }, 0.25f)})
            .asUnit();
    });
}

// All three slots go back to their defaults whatever the flags say. A flag decides whether the
// present texture is also dropped from the cache; without it, a later setup() with the same name
// needs no loading. A dropped texture leaves its slot at once instead of fading out.
Stream<Unit> UniversalFadeCtrl::resetup(bool unloadMain, bool unloadRule, bool unloadSub, bool callGC) {
    initialize();
    if (unloadMain) removeTexture(TexType::Main, callGC);
    if (unloadRule) removeTexture(TexType::Rule, callGC);
    if (unloadSub) removeTexture(TexType::Sub, callGC);
    engine::Ref<UniversalFadeCtrl> self = this;
    return engine::whenAll(
               std::vector{
                   setTexture(
                       defaultTexName_[0], TexType::Main, [=](auto*) { self->setColor(self->defaultColor_); }, 0.1f),
                   setTexture(
                       defaultTexName_[1], TexType::Rule, [=](auto*) { self->setStep(self->defaultStep_); }, 0.1f),
                   setTexture(
                       defaultTexName_[2], TexType::Sub, [=](auto* m) { placeSub(m, self->defaultSubOffset_); }, 0.1f)})
        .asUnit();
}

// What came with the scene stays: it has to be there again after the next reset.
void UniversalFadeCtrl::removeTexture(TexType type, bool callGC) {
    if (!material_) return;
    engine::Texture* texture = material_->texture(slots[int(type)]);
    // A copy, since the texture may go together with its cache entry.
    const std::string name = texture ? texture->name() : std::string();
    if (name.empty() || name == defaultTexName_[int(type)] || !texCache_.contains(name)) return;
    // The slot lets go before the cache does, so that the material doesn't hold the texture any
    // more when unused resources are unloaded.
    updateTexture(nullptr, slots[int(type)]);
    texCache_.erase(name);
    if (callGC) RegularGarbageCollector::unloadResources(nullptr);
}

// Looks in the cache first, then in the asset bundles if the path converter knows the name, and
// last among the scene's resources. An empty name or one that isn't found gives null, which clears
// the slot in change().
Stream<UniversalFadeCtrl::Textured> UniversalFadeCtrl::loadTexture(const std::string& name) {
    if (name.empty()) return Stream<Textured>::value(nullptr);
    if (auto it = texCache_.find(name); it != texCache_.end()) return Stream<Textured>::value(it->second);
    engine::Ref<UniversalFadeCtrl> self = this;
    auto keep = [self, name](const Textured& texture) {
        // The controller may be destroyed while the texture loads. The texture is passed on all
        // the same, but not cached.
        if (self) self->texCache_[name] = texture;
        return texture;
    };
    auto* paths = Configs::AssetPathConverter();
    if (paths && paths->checkAssetPath(name)) {
        return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Texture2D>(paths->convertAssetBundlePath(name),
                                                                                  name)
            .map(keep);
    }
    auto found = SceneResources::loadAsync<engine::Texture2D>(name);
    return found ? found->map(keep) : Stream<Textured>::value(nullptr);
}

Stream<UniversalFadeCtrl::Painted> UniversalFadeCtrl::setTexture(const std::string& name, TexType type,
                                                                 MaterialAction action, float fadeSeconds) {
    // Before anything is swapped, or the new texture would be recorded as the default.
    initialize();
    engine::Ref<UniversalFadeCtrl> self = this;
    return Stream<Painted>::fromRoutine([=](engine::Observer<Painted> observer, engine::CancelFlag cancel) {
        // With the controller gone, there is nothing to change and the routine is empty.
        return self ? self->change(observer, cancel, name, type, action, fadeSeconds) : engine::Routine();
    });
}

Stream<UniversalFadeCtrl::Painted> UniversalFadeCtrl::resetTexture(TexType type, MaterialAction action) {
    initialize();
    // With a length of 0 the levels jump, so no fade delays the swap.
    return setTexture(defaultTexName_[int(type)], type, std::move(action), 0);
}

engine::Texture2D* UniversalFadeCtrl::getTexture(engine::Property property) const {
    return material_ ? dynamic_cast<engine::Texture2D*>(material_->texture(property)) : nullptr;
}

// The old texture stays visible while the new one loads. Swap and action both happen at level 0,
// where a jump in colour, step or placement of this slot doesn't show. The arguments are taken by
// value because the routine outlives the call that made it.
engine::Routine UniversalFadeCtrl::change(engine::Observer<Painted> observer, engine::CancelFlag cancel,
                                          std::string name, TexType type, MaterialAction action, float fadeSeconds) {
    const auto loaded = co_await loadTexture(name).run(); // one that doesn't come clears the slot
    co_await fadeTexture(levels[int(type)], 1, 0, fadeSeconds);
    // Checked after both waits and right before the slot is touched, so that a cancelled change
    // can't overwrite a newer one.
    if (isDestroyed() || cancel) co_return; // by now there is another one
    updateTexture(loaded ? loaded->get() : nullptr, slots[int(type)]);
    if (action) action(material_);
    co_await fadeTexture(levels[int(type)], 0, 1, fadeSeconds);
    // Only after the fade in, so whoever waits for this value goes on with the new texture fully
    // shown.
    observer.yield(material_);
}

engine::Routine UniversalFadeCtrl::fadeTexture(const char* level, float from, float to, float seconds) {
    for (float t = 0; material_ && !isDestroyed() && seconds > 0;) {
        t += Timer::Statics::fixedDeltaT(2, false);
        setNumber(level, engine::lerp(from, to, t / seconds));
        // Leaves before the wait, so the end of a fade costs no further frame.
        if (t / seconds >= 1) break;
        co_await engine::nextFrame();
    }
    // Sets the exact end value, as the last step may overshoot. With a length of 0 this is the
    // only write.
    if (!isDestroyed()) setNumber(level, to);
}

// --- Through a graphic

void UniversalFadeGraphicCtrl::fields(engine::Fields& f) {
    f("graphic_", graphic_);
    f("isNativeSize_", isNativeSize_);
    f("isOperationInspector_", isOperationInspector_);
    f("cutoff_", cutoff_);
    f("step_", step_);
}

void UniversalFadeGraphicCtrl::created() {
    if (!graphic_) graphic_ = get<engine::Graphic>();
    if (!graphic_) return;
    // Works on a copy, so that other graphics with the same material keep their look.
    material_ = graphic_->hasOwnMaterial() ? new engine::Material(*graphic_->material())
                                           : engine::Material::named("Hvc/transition").get();
    graphic_->setMaterial(material_);
}

void UniversalFadeGraphicCtrl::started() {
    UniversalFadeCtrl::started();
    // After the base has taken the material's colour: here the graphic holds the colour, and
    // setColor() on a reset writes to it.
    if (graphic_) defaultColor_ = graphic_->colour();
}

void UniversalFadeGraphicCtrl::eachUpdate() {
    // setColor() changes the graphic alone; the material follows here.
    if (graphic_ && material_ && !(material_->colour("_Color") == graphic_->colour()))
        material_->setColour("_Color", graphic_->colour());
    if (!material_) return;
    // The fields are written to the material before they are read back. The other way round, the
    // values entered in them would be lost. Without the flag they only mirror the material.
    if (isOperationInspector_) {
        setCutoff(cutoff_);
        setStep(step_);
    }
    cutoff_ = Cutoff();
    step_ = Step();
}

void UniversalFadeGraphicCtrl::setDrawEnabled(bool enabled) {
    if (graphic_) graphic_->setEnabled(enabled);
}
void UniversalFadeGraphicCtrl::setColor(Colour color) {
    if (graphic_) graphic_->setColour(color);
}
Colour UniversalFadeGraphicCtrl::getColor() const { return graphic_ ? graphic_->colour() : Colour::black(); }

void UniversalFadeGraphicCtrl::updateTexture(engine::Texture* texture, const char* property) {
    if (!graphic_ || !material_) return;
    if (auto* image = dynamic_cast<engine::RawImage*>(graphic_.get());
        image && std::string_view(property) == "_MainTex") {
        // A raw image has a main texture of its own, so it has to change along with the
        // material's.
        image->setTexture(texture);
        if (isNativeSize_ && texture) image->setNativeSize();
    }
    material_->setTexture(property, texture);
}

void UniversalFadeGraphicCtrl::setFullScreen() {
    if (!graphic_) return;
    engine::RectTransform& rect = *graphic_->rectTransform();
    // Only the first call records the layout. Later ones start from it again, so that refitting
    // doesn't build on an earlier result.
    if (!std::exchange(isDefaultSetting_, true)) {
        defaultAnchorMin_ = rect.anchorMin();
        defaultAnchorMax_ = rect.anchorMax();
        defaultSizeDelta_ = rect.size();
    }
    auto* parent = rect.parent() ? rect.parent()->asRect() : nullptr;
    if (!parent) {
        rect.setAnchors({0, 0}, {1, 1});
        return rect.setSizeDelta({4, 4});
    }
    // Scales the recorded size by the parent's longer side. A parent of 1000 by 500 and a picture
    // of 400 by 300 give 1002 by 750, which covers the height too.
    const Vector2 size = parent->size(), own = defaultSizeDelta_;
    rect.setAnchors(defaultAnchorMin_, defaultAnchorMax_);
    // Without a size there is no ratio to keep, and the division below would fail.
    if (own.x <= 0 || own.y <= 0) return;
    // Two units more than the parent, so that no edge shows.
    const Vector2 wanted =
        size.x <= size.y ? Vector2{own.x * size.y / own.y, size.y + 2} : Vector2{size.x + 2, own.y * size.x / own.x};
    // Covering goes before the ratio: a picture of 400 by 100 in the same parent would be 1002 by
    // 250 and is stretched to a height of 502.
    rect.setSize({std::max(wanted.x, size.x + 2), std::max(wanted.y, size.y + 2)});
}

// Shows the whole picture instead of cropping it, starting from the size that the base has set.
// For 1002 by 750 in a parent of 1000 by 500, the scale is the smaller of 1002/1002 and 502/750,
// about 0.67.
void UniversalTipsGraphicCtrl::setFullScreen() {
    UniversalFadeGraphicCtrl::setFullScreen();
    auto* rect = transform()->asRect();
    auto* parent = rect && rect->parent() ? rect->parent()->asRect() : nullptr;
    if (!parent || rect->size().x <= 0 || rect->size().y <= 0) return;
    const Vector2 size = rect->size(), room = parent->size();
    const Vector2 whole = room + Vector2{2, 2};
    const float scale = std::min(whole.x / size.x, whole.y / size.y);
    auto* image = get<engine::RawImage>();
    // Without a raw image there are no texture coordinates to widen, so the rect itself takes the
    // fitted size.
    if (!image) return rect->setSize(size * scale);
    rect->setSize(whole); // what lies outside of the picture is its edge, which grows dark
    // How much of the texture's range the rect spans. In the example the fitted width is about
    // 671, so x spans 1.49 and y exactly 1.
    const Vector2 part{whole.x / (size.x * scale), whole.y / (size.y * scale)};
    // Half of the excess goes to each side to keep the picture centred: x begins at about -0.25.
    image->setUvRect({(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y});
}

// --- Through a renderer

void UniversalFadeRendererCtrl::fields(engine::Fields& f) { f("render_", render_); }

void UniversalFadeRendererCtrl::created() {
    if (!render_) render_ = get<engine::Renderer>();
    if (!render_ || !render_->sharedMaterial()) return;
    // The shared material is copied, or every renderer that uses it would fade as well.
    material_ = new engine::Material(*render_->sharedMaterial());
    render_->setMaterial(material_);
}

void UniversalFadeRendererCtrl::setDrawEnabled(bool enabled) {
    if (render_) render_->setEnabled(enabled);
}

void UniversalFadeRendererCtrl::updateTexture(engine::Texture* texture, const char* property) {
    if (render_ && material_) material_->setTexture(property, texture);
}

void UniversalFadeRendererCtrl::setFullScreen() {
    // Isn't fitted to a parent: each call puts back the scale that the first one found.
    if (!defaultScale_) defaultScale_ = transform()->localScale();
    transform()->setLocalScale(*defaultScale_);
}

}
