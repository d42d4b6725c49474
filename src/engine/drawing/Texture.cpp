#include "engine/drawing/Texture.h"
#include "base/Log.h"
#include "engine/Stream.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/GpuRead.h"
#include "engine/files/Bundle.h"
#include "engine/files/ReadAhead.h"
#include "engine/machine/Memory.h"
#include "engine/machine/Screen.h"
#include <cstring>
#include <mutex>
#include <numeric>
#include <set>

namespace engine {
namespace {

int skipped = 0;
bool readsAhead = true;
std::set<Texture2D*>& levelled() { // those that have several levels
    static auto* all = new std::set<Texture2D*>;
    return *all;
}
Ref<RenderTexture> activeTarget;
std::vector<Ref<RenderTexture>> spare;

gpu::Filter deviceFilter(TextureFilter f) { return gpu::Filter(int(f)); }
gpu::Wrap deviceWrap(TextureWrap w) { return gpu::Wrap(int(w)); }

Picture readShared(std::span<const uint8_t> file) {
    Picture picture = readPicture(file);
    spreadColours(picture);
    return picture;
}

// The texels of a picture that the main thread has asked for, in the middle of putting a page together. Whoever comes
// first reads them: another thread, or the main one when it draws them.
struct Arriving {
    std::vector<uint8_t> file; // its bundle may be closed meanwhile
    std::string name;
    Picture picture;
    std::once_flag once;

    void read() {
        std::call_once(once, [this] {
            try {
                picture = readShared(file);
            } catch (const std::exception& e) { // it stays clear
                base::logError("texture " + name + ": " + e.what());
            }
        });
    }
};
std::unordered_map<const Picture*, std::shared_ptr<Arriving>>& arriving() { // by the textures' own pictures
    static auto* all = new std::unordered_map<const Picture*, std::shared_ptr<Arriving>>;
    return *all;
}
void awaitTexels(Picture& picture) {
    if (arriving().empty()) return;
    const auto found = arriving().extract(&picture);
    if (found.empty()) return;
    found.mapped()->read();
    picture.rgba = std::move(found.mapped()->picture.rgba);
    picture.rgba.resize(size_t(picture.width) * size_t(picture.height) * 4);
}

// The size that a PNG names at its beginning; 0 where another thread wouldn't be worth it.
std::pair<int, int> sizeOfLarge(base::ByteView file) {
    constexpr size_t At = 16, Least = 64 * 64;
    if (file.size() < At + 8 || std::memcmp(file.data() + 1, "PNG", 3) != 0) return {};
    const auto number = [&](size_t at) {
        return size_t(file[at]) << 24 | size_t(file[at + 1]) << 16 | size_t(file[at + 2]) << 8 | size_t(file[at + 3]);
    };
    const size_t width = number(At), height = number(At + 4), texels = width * height;
    const bool isSane = width <= 4096 && height <= 4096 && texels / 1000 <= file.size();
    return isSane && texels >= Least ? std::pair(int(width), int(height)) : std::pair(0, 0);
}

struct Source {
    Picture picture;
    std::shared_ptr<Arriving> texels = {};

    explicit Source(const AssetBytes& from) {
        const auto [width, height] = Dispatcher::isMainThread() ? sizeOfLarge(from.bytes) : std::pair(0, 0);
        if (!width) {
            picture = readShared({from.bytes.data(), from.bytes.size()});
            return;
        }
        picture.width = width;
        picture.height = height;
        texels = std::make_shared<Arriving>();
        texels->file.assign(from.bytes.begin(), from.bytes.end());
        texels->name = from.name;
        if (readsAhead) Dispatcher::postToPool([texels = texels] { texels->read(); });
    }
};

// What the settings beside a picture say of its texture: "wrap = Repeat", "filter = Point".
Texture2D* textureOf(Source&& source, const std::string& name, const base::Value& settings) {
    auto* texture = new Texture2D(std::move(source.picture), name, true);
    if (source.texels) arriving()[&texture->picture()] = std::move(source.texels);
    const auto says = [&](const char* field, std::string_view value) {
        const base::Value* told = settings.isMap() ? settings.find(field) : nullptr;
        return told && told->isText() && told->asText() == value;
    };
    if (says("wrap", "Repeat")) texture->setWrap(TextureWrap::Repeat);
    if (says("filter", "Point")) texture->setFilter(TextureFilter::Point);
    return texture;
}

const AssetKind textureKind{"texture", typeid(Texture2D), [](const AssetBytes& from) -> AssetKind::Finish {
                                auto picture = std::make_shared<Source>(from);
                                return [picture, name = from.name, settings = from.settings] {
                                    return textureOf(std::move(*picture), name, settings);
                                };
                            }};
const AssetKind spriteKind{"texture", typeid(Sprite), [](const AssetBytes& from) -> AssetKind::Finish {
                               auto picture = std::make_shared<Source>(from);
                               float border[4] = {0, 0, 0, 0}; // left, bottom, right, top
                               if (const base::Value* told =
                                       from.settings.isMap() ? from.settings.find("border") : nullptr)
                                   for (size_t i = 0; i < 4; i++) border[i] = (*told)[i].asFloat();
                               return [picture, name = from.name, settings = from.settings,
                                       border = Vector4(border[0], border[1], border[2], border[3])] {
                                   Ref<Texture2D> texture = textureOf(std::move(*picture), name, settings);
                                   texture->setShared(true);
                                   Rect all(0, 0, float(texture->width()), float(texture->height()));
                                   auto* sprite = new Sprite(texture, all, {0.5f, 0.5f}, 100, border);
                                   sprite->setName(name);
                                   return sprite;
                               };
                           }};

// One of several on a sheet: {texture = "units.sheet", rect = (0, 0, 16, 12)}.
const AssetKind sheetSpriteKind{
    "sprite", typeid(Sprite), [](const AssetBytes& from) -> AssetKind::Finish {
        return [tree = from.tree(), name = from.name]() -> Target* {
            Ref<Texture2D> sheet = dynamic_cast<Texture2D*>(findAsset(tree["texture"], typeid(Texture2D)));
            if (!sheet) throw std::runtime_error("its sheet is missing");
            const base::Value& rect = tree["rect"];
            auto* sprite =
                new Sprite(sheet, {rect[0].asFloat(), rect[1].asFloat(), rect[2].asFloat(), rect[3].asFloat()});
            sprite->setName(name);
            return sprite;
        };
    }};

const Spares freeSpares{[] { spare.clear(); }};
const World::System endSpares{Phase::FrameEnd, [] { activeTarget = nullptr; }};

}

void Texture::setFilter(TextureFilter filter) {
    if (filter == filter_) return;
    filter_ = filter;
    samplingChanged();
}

void Texture::setWrap(TextureWrap wrap) {
    if (wrap == wrap_) return;
    wrap_ = wrap;
    samplingChanged();
}

int Texture::greatestSize() { return gpu::greatestTextureSize(); }
int Texture::skippedLevels() { return skipped; }
void Texture::setSkippedLevels(int levels) {
    skipped = std::clamp(levels, 0, 2);
    for (Texture2D* texture : levelled()) texture->samplingChanged();
}

Texture2D::Texture2D(int width, int height, bool alpha)
    : picture_(std::max(1, width), std::max(1, height)), alpha_(alpha) {
    std::fill(picture_.rgba.begin(), picture_.rgba.end(), uint8_t(255));
}

Texture2D::Texture2D(Picture picture, std::string name, bool levels)
    : Texture(std::move(name)), picture_(std::move(picture)), levels_(levels) {
    if (levels_) {
        levelled().insert(this);
        filter_ = TextureFilter::Trilinear;
    }
}

Texture2D::~Texture2D() {
    if (levels_) levelled().erase(this);
    gpu::freeTexture(device_);
    arriving().erase(&picture_);
}

Ref<Texture2D> Texture2D::read(std::span<const uint8_t> file, std::string name) {
    try {
        return new Texture2D(readPicture(file), name);
    } catch (const std::exception& e) {
        base::logError("texture " + name + ": " + e.what());
        return {};
    }
}

void setReadAhead(bool isOn) { readsAhead = isOn; }

Texture2D* Texture2D::white() {
    static auto* white = new Ref<Texture2D>(new Texture2D(1, 1));
    return *white;
}

// Waits for the texels of a picture from a bundle, or brings them back: nobody but the device has them once it was
// drawn.
static std::vector<uint8_t>& fetched(const Picture& picture, gpu::Texture device, bool isFromBundle) {
    awaitTexels(const_cast<Picture&>(picture));
    auto& rgba = const_cast<Picture&>(picture).rgba;
    if (rgba.empty() && isFromBundle && device) {
        rgba.resize(size_t(picture.width) * size_t(picture.height) * 4);
        gpu::readTexels(device, picture.width, picture.height, rgba.data());
    }
    return rgba;
}

static bool isWithoutClearTexels(const Picture& picture) {
    const size_t row = size_t(picture.width) * 4;
    for (size_t at = 0; at + row <= picture.rgba.size(); at += row) {
        uint8_t all = 255;
        for (size_t i = at + 3; i < at + row; i += 4) all &= picture.rgba[i];
        if (all != 255) return false;
    }
    return true;
}

gpu::Texture Texture2D::device() const {
    if (!device_) {
        device_ = gpu::makeTexture(picture_.width, picture_.height, gpu::Format::Rgba8, levels_);
        const_cast<Texture2D*>(this)->samplingChanged();
    }
    if (waiting_) awaitTexels(const_cast<Texture2D*>(this)->picture_);
    if (waiting_ && !picture_.rgba.empty()) {
        gpu::setSolid(device_, isWithoutClearTexels(picture_));
        gpu::setTexels(device_, 0, 0, picture_.width, picture_.height, gpu::Format::Rgba8, picture_.rgba.data());
        if (levels_) gpu::makeMips(device_);
        // What comes from a bundle lies on the device alone from now on.
        if (levels_ && device_) std::vector<uint8_t>().swap(const_cast<Texture2D*>(this)->picture_.rgba);
    }
    waiting_ = false;
    return device_;
}

void Texture2D::samplingChanged() {
    auto filter = filter_ == TextureFilter::Trilinear && !levels_ ? TextureFilter::Bilinear : filter_;
    gpu::setSampling(device_, deviceFilter(filter), deviceWrap(wrap_), levels_ ? skipped : 0);
}

Colour Texture2D::texel(int x, int y) const {
    if (x < 0 || y < 0 || x >= width() || y >= height() || fetched(picture_, device_, levels_).empty())
        return Colour::clear();
    const uint8_t* t = picture_.at(x, y);
    return Colour32(t[0], t[1], t[2], t[3]);
}

void Texture2D::setTexel(int x, int y, Colour colour) {
    if (x < 0 || y < 0 || x >= width() || y >= height() || fetched(picture_, device_, levels_).empty()) return;
    Colour32 c = colour;
    uint8_t* t = picture_.at(x, y);
    t[0] = c.r, t[1] = c.g, t[2] = c.b, t[3] = alpha_ ? c.a : 255;
}

void Texture2D::setPicture(Picture picture) {
    if (picture.width != width() || picture.height != height()) gpu::freeTexture(std::exchange(device_, 0));
    arriving().erase(&picture_);
    picture_ = std::move(picture);
    waiting_ = true;
}

void Texture2D::setTexels(std::vector<Colour32> texels) {
    if (texels.size() * 4 != fetched(picture_, device_, levels_).size())
        throw std::invalid_argument("a texture of " + std::to_string(width()) + " x " + std::to_string(height()) +
                                    " got " + std::to_string(texels.size()) + " texels");
    for (size_t i = 0; i < texels.size(); ++i) {
        Colour32 c = texels[i];
        uint8_t* t = &picture_.rgba[i * 4];
        t[0] = c.r, t[1] = c.g, t[2] = c.b, t[3] = alpha_ ? c.a : 255;
    }
}

void Texture2D::upload() { waiting_ = true; }

std::vector<uint8_t> Texture2D::png() const {
    if (fetched(picture_, device_, levels_).empty())
        throw std::logic_error("the texels of texture " + name() + " were given up");
    return writePng(picture_);
}

void Texture2D::readPixels(Rect from, int x, int y) {
    if (fetched(picture_, device_, levels_).empty()) return;
    Ref<RenderTexture> active = RenderTexture::active();
    Picture read = active ? active->readBack() : Screen::picture();
    for (int row = 0; row < int(from.height); ++row)
        for (int column = 0; column < int(from.width); ++column) {
            int fromX = int(from.x) + column, fromY = int(from.y) + row, toX = x + column, toY = y + row;
            if (fromX < 0 || fromY < 0 || fromX >= read.width || fromY >= read.height) continue;
            if (toX < 0 || toY < 0 || toX >= width() || toY >= height()) continue;
            std::copy_n(read.at(fromX, fromY), 4, picture_.at(toX, toY));
            if (!alpha_) picture_.at(toX, toY)[3] = 255;
        }
}

std::vector<Rect> Texture2D::pack(const std::vector<Texture2D*>& textures, int padding, int greatestSize) {
    struct Piece {
        int width, height, x = 0, y = 0;
    };
    std::vector<Piece> pieces(textures.size());
    std::vector<size_t> order(textures.size());
    std::iota(order.begin(), order.end(), size_t(0));
    int side = 64, shrunk = 1;
    // Rows of falling height; the sheet doubles until all of them fit.
    for (bool fits = false; !fits;) {
        for (size_t i = 0; i < textures.size(); ++i)
            pieces[i] = {std::max(1, textures[i]->width() / shrunk), std::max(1, textures[i]->height() / shrunk)};
        std::stable_sort(order.begin(), order.end(),
                         [&](size_t a, size_t b) { return pieces[a].height > pieces[b].height; });
        int x = 0, y = 0, rowHeight = 0;
        fits = true;
        for (size_t i : order) {
            Piece& piece = pieces[i];
            if (x + piece.width > side) x = 0, y += rowHeight + padding, rowHeight = 0;
            piece.x = x;
            piece.y = y;
            x += piece.width + padding;
            rowHeight = std::max(rowHeight, piece.height);
            fits &= piece.width <= side && y + piece.height <= side;
        }
        if (fits) break;
        if (side * 2 <= std::max(64, greatestSize))
            side *= 2;
        else
            shrunk *= 2;
    }
    Picture atlas(side, side);
    std::vector<Rect> places;
    for (size_t i = 0; i < textures.size(); ++i) {
        const Piece& piece = pieces[i];
        const Picture& from = textures[i]->picture_;
        fetched(from, textures[i]->device_, textures[i]->levels_);
        for (int y = 0; y < piece.height && !from.rgba.empty(); ++y)
            for (int x = 0; x < piece.width; ++x)
                std::copy_n(from.at(std::min(x * shrunk, from.width - 1), std::min(y * shrunk, from.height - 1)), 4,
                            atlas.at(piece.x + x, piece.y + y));
        float unit = 1 / float(side);
        places.push_back(
            {float(piece.x) * unit, float(piece.y) * unit, float(piece.width) * unit, float(piece.height) * unit});
    }
    setPicture(std::move(atlas));
    return places;
}

RenderTexture::RenderTexture(int width, int height, int depthBits, RenderTextureFormat format, int samples)
    : width_(std::max(1, width)),
      height_(std::max(1, height)),
      depthBits_(depthBits),
      samples_(std::max(1, samples)),
      format_(format) {}

RenderTexture::~RenderTexture() { release(); }

const gpu::Target& RenderTexture::target() const {
    if (target_.framebuffer && later_.empty()) return target_;
    const gpu::Aside aside; // something else may be drawn right now, and show this
    if (!target_.framebuffer) {
        gpu::Format format = format_ == RenderTextureFormat::Half    ? gpu::Format::RgbaHalf
                             : format_ == RenderTextureFormat::Float ? gpu::Format::RgbaFloat
                                                                     : gpu::Format::Rgba8;
        target_ = gpu::makeTarget(width_, height_, format, depthBits_ > 0, samples_);
        const_cast<RenderTexture*>(this)->samplingChanged();
    }
    for (const auto& draw : std::exchange(later_, {})) draw();
    return target_;
}

void RenderTexture::drawLater(std::function<void()> draw) {
    if (std::exchange(laterFrame_, Time::frame()) != Time::frame()) later_.clear();
    later_.push_back(std::move(draw));
}

void RenderTexture::release() { gpu::freeTarget(target_); }
void RenderTexture::recreate(int width, int height, int depthBits, int samples) {
    release();
    width_ = std::max(1, width);
    height_ = std::max(1, height);
    depthBits_ = depthBits;
    if (samples > 0) samples_ = samples;
}

void RenderTexture::samplingChanged() {
    gpu::setSampling(target_.colour, filter_ == TextureFilter::Point ? gpu::Filter::Point : gpu::Filter::Linear,
                     deviceWrap(wrap_));
}

Picture RenderTexture::readBack() const {
    Picture picture(std::max(1, width_), std::max(1, height_));
    gpu::readBack(target(), 0, 0, picture.width, picture.height, picture.rgba.data());
    return picture;
}

RenderTexture* RenderTexture::active() { return activeTarget; }
void RenderTexture::setActive(RenderTexture* texture) { activeTarget = texture; }

Ref<RenderTexture> RenderTexture::temporary(int width, int height, int depthBits, RenderTextureFormat format) {
    for (size_t i = 0; i < spare.size(); ++i) {
        RenderTexture* t = spare[i];
        if (!t || t->width() != width || t->height() != height || t->depthBits() != depthBits || t->format() != format)
            continue;
        Ref<RenderTexture> found = t;
        spare.erase(spare.begin() + ptrdiff_t(i));
        found->setFilter(TextureFilter::Bilinear); // whoever had it may have chosen another
        return found;
    }
    return new RenderTexture(width, height, depthBits, format);
}

void RenderTexture::giveBack(Ref<RenderTexture> texture) {
    if (!texture) return;
    spare.push_back(std::move(texture));
    if (spare.size() > 16) spare.erase(spare.begin());
}

Sprite::Sprite(Ref<Texture2D> texture) : Sprite(texture, {0, 0, float(texture->width()), float(texture->height())}) {}

Sprite::Sprite(Ref<Texture2D> texture, Rect pixels, Vector2 pivot, float pixelsPerUnit, Vector4 border)
    : texture_(std::move(texture)), rect_(pixels), pivot_(pivot), pixelsPerUnit_(pixelsPerUnit), border_(border) {}

Rect Sprite::uv() const {
    if (!texture_) return {0, 0, 1, 1};
    Vector2 size{float(texture_->width()), float(texture_->height())};
    return {rect_.x / size.x, rect_.y / size.y, rect_.width / size.x, rect_.height / size.y};
}

}
