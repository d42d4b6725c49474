#include "engine/RectTransform.h"
#include "engine/World.h"

namespace engine {

Transform::Transform() = default;
Transform::~Transform() = default;

void Transform::fields(Fields&) {} // copied and loaded by name: position, rotation, scale, size, …

void Transform::spread() {
    for (Transform* t = this;;) { // down the first children, which in a skeleton are most
        const size_t count = t->children_.size();
        for (size_t i = 1; i < count; ++i) t->children_[i]->moved();
        if (count == 0 || !t->children_[0]->looked_) return;
        t = t->children_[0];
        t->mark();
    }
}

void Transform::setLocalPosition(Vector3 p) {
    if (rect_) rect_->anchored = Vector2{p.x, p.y} - anchorPoint();
    position_ = p;
    moved();
}

void Transform::setLocalScale(Vector3 scale) {
    scale_ = scale;
    moved();
}

void Transform::setLocal(Vector3 position, Quaternion rotation, Vector3 scale) {
    rotation_ = rotation;
    scale_ = scale;
    setLocalPosition(position);
}

void Transform::follow() const {
    if (parent_)
        world_ = Matrix4::placed(parent_->toWorld(), position_, rotation_, scale_);
    else
        world_ = Matrix4::placed(position_, rotation_, scale_);
    stale_ = false;
    looked_ = true;
}

Vector3 Transform::position() const { return toWorld().position(); }
Quaternion Transform::rotation() const { return parent_ ? parent_->rotation() * rotation_ : rotation_; }
Vector3 Transform::scale() const { return parent_ ? parent_->scale() * scale_ : scale_; }

void Transform::setPosition(Vector3 p) {
    if (!parent_) return setLocalPosition(p);
    // The second look takes away what the first has rounded. Else what is hung elsewhere and back again creeps.
    const Matrix4 &out = parent_->toWorld(), in = out.inverse();
    Vector3 local = in.point(p);
    setLocalPosition(local + in.direction(p - out.point(local)));
}
void Transform::setRotation(Quaternion r) {
    setLocalRotation(parent_ ? (parent_->rotation().inverse() * r).normalized() : r);
}
void Transform::setPlace(Vector3 p, Quaternion r) {
    rotation_ = parent_ ? (parent_->rotation().inverse() * r).normalized() : r;
    setPosition(p);
}

void Transform::lookAt(Vector3 point, Vector3 up) {
    if (Vector3 way = point - position(); way.lengthSquared() > 0) setRotation(Quaternion::look(way, up));
}

void Transform::translate(Vector3 way, bool inOwnSpace) {
    setPosition(position() + (inOwnSpace ? rotation() * way : way));
}

void Transform::rotate(Vector3 degrees, bool inOwnSpace) {
    Quaternion turn = Quaternion::euler(degrees);
    if (inOwnSpace)
        setLocalRotation(rotation_ * turn);
    else
        setRotation(turn * rotation());
}

void Transform::rotateAround(Vector3 point, Vector3 axis, float degrees) {
    Quaternion turn = Quaternion::about(axis, degrees);
    setPlace(point + turn * (position() - point), turn * rotation());
}

// --- The tree

void Transform::link(Transform* parent) {
    parent_ = parent;
    if (parent) {
        index_ = int32_t(parent->children_.size());
        parent->children_.push_back(this);
    } else if (!object_->template_) {
        index_ = int32_t(World::Instance().roots_.size());
        World::Instance().roots_.push_back(object_);
    }
    settleRect();
    moved();
}

void Transform::unlink() {
    if (!parent_ && object_->template_) return;
    const int index = siblingIndex();
    if (parent_)
        parent_->children_.erase(parent_->children_.begin() + index);
    else
        World::Instance().roots_.erase(World::Instance().roots_.begin() + index);
    parent_ = nullptr;
}

// Where an ancestor is flat, as in much of the interface, the own scale on that axis is out of sight and stays.
void Transform::keepPlace(Vector3 position, Quaternion rotation, Vector3 scale) {
    Vector3 above = parent_ ? parent_->scale() : Vector3::one();
    auto part = [](float all, float above, float own) { return above == 0 || all == 0 ? own : all / above; };
    scale_ = {part(scale.x, above.x, scale_.x), part(scale.y, above.y, scale_.y), part(scale.z, above.z, scale_.z)};
    setPlace(position, rotation);
}

void Transform::setParent(Transform* parent, bool keepWorldPlace) {
    if (parent == parent_ || object_->gone_) return;
    if (parent && parent->isBelow(this)) throw std::invalid_argument("an object can't hang below itself");
    if (parent && parent->object_->closed_) throw NullReference("a destroyed parent");
    Vector3 place = position(), grown = scale();
    Quaternion turn = rotation();
    Transform* old = parent_;
    unlink();
    link(parent);
    if (keepWorldPlace) keepPlace(place, turn, grown);
    if (object_->template_) return;

    if (old) old->object_->tell(ChildrenChanged, &Component::childrenChanged);
    if (parent) parent->object_->tell(ChildrenChanged, &Component::childrenChanged);
    std::vector<Object*> branch;
    object_->collect(branch);
    for (Object* o : branch) o->tell(ParentChanged, &Component::parentChanged);

    std::vector<Object*> changed;
    object_->refreshActive(object_->parentIsActive(), changed);
    World::Instance().settle(changed);
}

Transform* Transform::root() const {
    auto* t = const_cast<Transform*>(this);
    while (t->parent_) t = t->parent_;
    return t;
}

bool Transform::isBelow(const Transform* ancestor) const {
    for (const Transform* t = this; t; t = t->parent_) {
        if (t == ancestor) return true;
    }
    return false;
}

int Transform::siblingIndex() const {
    // Mostly where it was, or further up because others have left.
    auto among = [this](const auto& all, auto* self) {
        int i = std::min(index_, int32_t(all.size()) - 1);
        while (i >= 0 && all[size_t(i)] != self) --i;
        if (i < 0) i = int(std::find(all.begin(), all.end(), self) - all.begin());
        return index_ = i;
    };
    if (parent_) return among(parent_->children_, this);
    return among(World::Instance().roots_, object_);
}

namespace {
template <class T>
void moveTo(std::vector<T>& list, size_t from, int index) {
    T what = list[from];
    list.erase(list.begin() + ptrdiff_t(from));
    list.insert(list.begin() + std::clamp(index, 0, int(list.size())), what);
}
}

void Transform::setSiblingIndex(int index) {
    const int now = siblingIndex();
    if (now == index || (!parent_ && object_->template_) || object_->closed_) return;
    if (parent_)
        moveTo(parent_->children_, size_t(now), index);
    else
        moveTo(World::Instance().roots_, size_t(now), index);
    siblingsChanged();
}

void Transform::setLast() {
    setSiblingIndex(int(parent_ ? parent_->children_.size() : World::Instance().roots_.size()) - 1);
}

void Transform::siblingsChanged() {
    ++version_;
    if (parent_ && !object_->template_) parent_->object_->tell(ChildrenChanged, &Component::childrenChanged);
}

Transform* Transform::find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view name = path.substr(0, slash);
    for (Transform* child : children_) {
        if (child->object_->name() != name) continue;
        if (slash == std::string_view::npos) return child;
        if (Transform* found = child->find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

// --- Rectangles

RectTransform* Transform::asRect() { return rect_ ? static_cast<RectTransform*>(this) : nullptr; }

// The point that the anchored position counts from, in the parent's space.
Vector2 Transform::anchorPoint() const {
    if (!parent_ || !parent_->rect_) return {};
    const RectData &r = *rect_, &p = *parent_->rect_;
    Vector2 anchor = r.anchorMin + (r.anchorMax - r.anchorMin) * r.pivot;
    return (anchor - p.pivot) * p.size;
}

void Transform::settleRect() {
    if (!rect_) return;
    RectData& r = *rect_;
    Vector2 above = parent_ && parent_->rect_ ? parent_->rect_->size : Vector2{};
    Vector2 size = (r.anchorMax - r.anchorMin) * above + r.sizeDelta;
    bool resized = size.x != r.size.x || size.y != r.size.y;
    r.size = size;
    if (resized) ++r.layoutVersion;
    Vector2 place = anchorPoint() + r.anchored;
    if (place.x != position_.x || place.y != position_.y) {
        position_.x = place.x;
        position_.y = place.y;
        moved();
    }
    if (resized) {
        for (Transform* child : children_) child->settleRect();
    }
}

void RectTransform::resized() { settleRect(); }

Rect RectTransform::rect() const {
    Vector2 size = rect_->size;
    return {-rect_->pivot.x * size.x, -rect_->pivot.y * size.y, size.x, size.y};
}

Vector2 RectTransform::offsetMin() const { return rect_->anchored - rect_->sizeDelta * rect_->pivot; }
Vector2 RectTransform::offsetMax() const { return rect_->anchored + rect_->sizeDelta * (Vector2{1, 1} - rect_->pivot); }

void RectTransform::setAnchorMin(Vector2 v) { setAnchors(v, rect_->anchorMax); }
void RectTransform::setAnchorMax(Vector2 v) { setAnchors(rect_->anchorMin, v); }
void RectTransform::setAnchors(Vector2 min, Vector2 max) {
    rect_->anchorMin = min;
    rect_->anchorMax = max;
    resized();
}

// The rectangle's place follows the pivot; children count from the pivot too.
void RectTransform::setPivot(Vector2 v) {
    if (v.x == rect_->pivot.x && v.y == rect_->pivot.y) return;
    rect_->pivot = v;
    ++rect_->layoutVersion;
    resized();
    for (Transform* child : children_) child->settleRect();
}

void RectTransform::setAnchoredPosition(Vector2 v) {
    rect_->anchored = v;
    resized();
}

void RectTransform::setSizeDelta(Vector2 v) {
    rect_->sizeDelta = v;
    resized();
}

void RectTransform::setOffsetMin(Vector2 v) {
    Vector2 max = offsetMax();
    rect_->sizeDelta = max - v;
    rect_->anchored = v + rect_->sizeDelta * rect_->pivot;
    resized();
}

void RectTransform::setOffsetMax(Vector2 v) {
    Vector2 min = offsetMin();
    rect_->sizeDelta = v - min;
    rect_->anchored = min + rect_->sizeDelta * rect_->pivot;
    resized();
}

void RectTransform::setWidth(float width) { setSize({width, rect_->size.y}); }
void RectTransform::setHeight(float height) { setSize({rect_->size.x, height}); }
void RectTransform::setSize(Vector2 size) { setSizeDelta(rect_->sizeDelta + size - rect_->size); }

void RectTransform::stretch() {
    rect_->anchorMin = {0, 0};
    rect_->anchorMax = {1, 1};
    rect_->anchored = rect_->sizeDelta = {};
    resized();
}

void RectTransform::corners(Vector3 (&out)[4]) const {
    Rect r = rect();
    Vector2 local[4] = {r.min(), {r.x, r.y + r.height}, r.max(), {r.x + r.width, r.y}};
    for (int i = 0; i < 4; ++i) out[i] = pointToWorld(local[i]);
}

Rect RectTransform::boundsWithChildren(const Transform* in) const {
    Matrix4 toIt = (in ? in : this)->toLocal();
    Vector2 min{1e30f, 1e30f}, max{-1e30f, -1e30f};
    object()->visit(false, [&](Object& o) {
        RectTransform* rect = o.rect();
        if (!rect || o.isDying()) return false;
        Vector3 points[4];
        rect->corners(points);
        for (Vector3 p : points) {
            p = toIt.point(p);
            min = {std::min(min.x, p.x), std::min(min.y, p.y)};
            max = {std::max(max.x, p.x), std::max(max.y, p.y)};
        }
        return false;
    });
    return min.x > max.x ? Rect{} : Rect::between(min, max);
}

}
