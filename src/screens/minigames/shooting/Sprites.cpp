/*
 * Draws a fixed number of flying pictures as one mesh, four vertices to a picture. A node sits in
 * one of two linked lists, free or active: spawnCore moves it to the active one, and update moves
 * it back once its own update returns false. After that walk the visible active nodes are written
 * into the vertex arrays from the front. setup must run first, because it makes the nodes and the
 * mesh that the other steps use.
 */
#include "screens/minigames/shooting/Sprites.h"
#include "engine/drawing/Renderer.h"
#include "screens/minigames/shooting/Display.h"
#include <cmath>

namespace Shooting::ParticleBase {

using engine::Vector2, engine::Vector3;

// --- pictures

void ModelInfo::fields(engine::Fields& f) {
    f("spScale_", spScale_);
    f("colRadius", colRadius);
}
bool ModelInfo::trySetup() {
    if (isInit_) return false;
    // Raised before prepare runs, so that it runs only once; a second run could append the same
    // frames again.
    isInit_ = true;
    prepare();
    return true;
}

SpriteData ModelInfo::dataOf(const engine::Ref<engine::Sprite>& sprite) const {
    if (!sprite) return {};
    const Vector2 half = sprite->size() * (0.5f * spScale_ * Display::Manager::texel());
    const engine::Rect uv = sprite->uv();
    const auto corners = [](Vector2 min, Vector2 max) {
        return std::array<Vector2, 4>{min, {max.x, min.y}, {min.x, max.y}, max};
    };
    return {corners(half * -1, half), corners(uv.min(), uv.max())};
}
Frames ModelInfo::framesOf(const std::vector<engine::Ref<engine::Sprite>>& sprites) const {
    Frames frames;
    for (const auto& sprite : sprites) frames.push_back(dataOf(sprite));
    return frames;
}

// --- one of a pool

ElemNode::ElemNode(Manager& pool) : parent_(pool) { attach(pool.poolFree_); }

void ElemNode::removeMe() {
    if (prev_) prev_->next_ = next_;
    if (next_) next_->prev_ = prev_;
    // Either list may start with this node, so both heads are moved on; otherwise a list would
    // still begin with a node that has left it.
    for (ElemNode** head : {&parent_.poolAct_, &parent_.poolFree_})
        if (*head == this) *head = next_;
    prev_ = next_ = nullptr;
}
void ElemNode::attach(ElemNode*& head) {
    removeMe();
    next_ = head;
    if (head) head->prev_ = this;
    head = this;
}
void ElemNode::attachMeFree() { attach(parent_.poolFree_); }

// --- the pool

void Manager::fields(engine::Fields& f) {
    f("maxNum_", maxNum_);
    f("mat_", mat_);
}

void Manager::setup() {
    const size_t quads = size_t(maxNum_) + 1; // the last one is endless, so that no camera leaves the pool out
    posAry_.assign(4 * quads, {});
    uvAry_.assign(4 * quads, {});
    std::vector<int> triangles;
    for (int at = 0; at < 4 * maxNum_; at += 4)
        triangles.insert(triangles.end(), {at, at + 2, at + 1, at + 2, at + 3, at + 1});
    mesh_ = new engine::Mesh("sprites");
    rebuildVert(false);
    mesh_->setTriangles(triangles);
    mesh_->setBounds({{}, Vector3::one() * 1e6f});
    if (auto* filter = get<engine::MeshFilter>()) filter->setSharedMesh(mesh_.get());
    if (auto* renderer = get<engine::MeshRenderer>(); renderer && mat_)
        renderer->setSharedMaterial(new engine::Material(*mat_));
    for (int i = 0; i < maxNum_; ++i) all_.push_back(newElemNode());
}
void Manager::destroyed() {
    // all_ owns the nodes and the lists only point at them, so the heads are cleared before the
    // nodes go.
    poolAct_ = poolFree_ = nullptr;
    all_.clear();
}

ElemNode* Manager::spawnCore(ModelInfo& info) {
    ElemNode* node = poolFree_;
    if (!node) return nullptr;
    node->attach(poolAct_);
    node->visible = true;
    info.trySetup();
    return node;
}
void Manager::removeAll() {
    while (poolAct_) poolAct_->attachMeFree();
}

// Whatever is made meanwhile moves from the next frame on.
void Manager::update(float dt) {
    for (ElemNode* node = poolAct_; node;) {
        const bool stays = node->update(dt);
        // Read after the node's own update, which may change the list, and before attachMeFree,
        // which overwrites next_ with a link into the free list.
        ElemNode* next = node->next_;
        if (!stays) node->attachMeFree();
        node = next;
    }
    transform()->setLocalScale(Display::Manager::poolScale());
    rebuildVert(true);
}

void Manager::rebuildVert(bool render) {
    const float texel = Display::Manager::texel();
    // Cuts towards zero to whole texels: with a texel of 0.1, 0.37 becomes 0.3 and -0.37 becomes
    // -0.3.
    const auto snap = [texel](float x) { return std::trunc(x / texel) * texel; };
    size_t quad = 0;
    for (const ElemNode* node = render ? poolAct_ : nullptr; node; node = node->next_) {
        if (!node->visible || !node->renderImage) continue;
        const Vector2 at{snap(node->pos.x), snap(node->pos.y)};
        for (size_t i = 0; i < 4; ++i) {
            const Vector2 corner = at + node->renderImage->vertAry[i];
            posAry_[4 * quad + i] = {corner.x, corner.y, 0};
            uvAry_[4 * quad + i] = node->renderImage->uvAry[i];
        }
        ++quad;
    }
    // Unused quads get four equal corners, so they cover no area and show nothing of an earlier
    // frame.
    for (size_t i = 4 * quad; i < posAry_.size(); ++i) posAry_[i] = {10000, 10000, 0};
    mesh_->setPositions(posAry_);
    mesh_->setUv(uvAry_);
}

bool Manager::isIn(const ElemNode& node, Vector2 half, bool isWhole) {
    // Corner 3 is the upper right one, so it is half the picture's size. With half 5 and own 0.5,
    // the centre must stay under 4.5 for all of it and under 5.5 for any of it.
    const Vector2 own = node.renderImage ? node.renderImage->vertAry[3] : Vector2();
    const Vector2 reach = isWhole ? half - own : half + own;
    return std::abs(node.pos.x) < reach.x && std::abs(node.pos.y) < reach.y;
}

}
