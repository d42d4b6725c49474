#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include <memory>

namespace engine {

class RectTransform;

// Where an object stands, and what hangs below it. Sibling order is the order of drawing and hits.
class Transform : public Component {
public:
    static constexpr bool Scripted = false;

    Vector3 localPosition() const { return position_; }
    Quaternion localRotation() const { return rotation_; }
    Vector3 localScale() const { return scale_; }
    Vector3 localAngles() const { return rotation_.euler(); }
    void setLocalPosition(Vector3 position);
    void setLocalRotation(Quaternion rotation) { rotation_ = rotation, moved(); }
    void setLocalScale(Vector3 scale);
    void setLocalAngles(Vector3 degrees) { setLocalRotation(Quaternion::euler(degrees)); }
    void setLocal(Vector3 position, Quaternion rotation, Vector3 scale);

    Vector3 position() const; // in the world
    Quaternion rotation() const;
    Vector3 scale() const;
    Vector3 angles() const { return rotation().euler(); }
    void setPosition(Vector3 position);
    void setRotation(Quaternion rotation);
    void setAngles(Vector3 degrees) { setRotation(Quaternion::euler(degrees)); }
    void setPlace(Vector3 position, Quaternion rotation);
    Vector3 forward() const { return rotation() * Vector3(0, 0, 1); }
    Vector3 up() const { return rotation() * Vector3(0, 1, 0); }
    Vector3 right() const { return rotation() * Vector3(1, 0, 0); }
    void setForward(Vector3 forward) { setRotation(Quaternion::look(forward)); }
    void lookAt(Vector3 point, Vector3 up = {0, 1, 0});
    void translate(Vector3 way, bool inOwnSpace = true);
    void rotate(Vector3 degrees, bool inOwnSpace = true);
    void rotateAround(Vector3 point, Vector3 axis, float degrees);

    const Matrix4& toWorld() const {
        if (stale_) follow();
        return world_;
    }
    Matrix4 toLocal() const { return toWorld().inverse(); }
    Vector3 pointToWorld(Vector3 local) const { return toWorld().point(local); }
    Vector3 pointToLocal(Vector3 world) const { return toLocal().point(world); }
    Vector3 directionToLocal(Vector3 world) const { return rotation().inverse() * world; }
    Vector3 vectorToWorld(Vector3 local) const { return toWorld().direction(local); }
    Vector3 vectorToLocal(Vector3 world) const { return toLocal().direction(world); }

    // Set when the own or an ancestor's placement changes; cleared only by code.
    bool changed() const { return changed_; }
    void setChanged(bool changed) { look(), changed_ = changed; }
    uint32_t version() const { return look(), version_; } // another number after each change, for caches

    Transform* parent() const { return parent_; }
    void setParent(Transform* parent, bool keepWorldPlace = true);
    Transform* root() const;
    int childCount() const { return int(children_.size()); }
    Transform* child(int index) const { return children_.at(size_t(index)); }
    const std::vector<Transform*>& children() const { return children_; } // copy it where a visitor may change it
    bool isBelow(const Transform* ancestor) const;                        // itself counts
    int siblingIndex() const;
    void setSiblingIndex(int index);
    void setFirst() { setSiblingIndex(0); }
    void setLast();
    Transform* find(std::string_view path) const; // "a/b/c", from the children on

    bool isRect() const { return rect_ != nullptr; }
    RectTransform* asRect(); // null when it is none
    const RectTransform* asRect() const { return const_cast<Transform*>(this)->asRect(); }

    void fields(Fields& f) override;

protected:
    friend class Object;
    friend class World;
    friend class RectTransform;
    friend void destroyNow(Target*);
    friend struct Copier;
    friend Object* instantiate(const Object*, Transform*, bool);
    struct RectData {
        Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
        Vector2 anchored, sizeDelta{100, 100};
        Vector2 size{100, 100}; // follows from all else
        uint32_t layoutVersion = 0;
    };

    Transform();
    ~Transform() override;
    void moved() { // the own placement has changed: marks all below
        if (!looked_) return;
        mark();
        for (const Transform* child : children_)
            if (child->looked_) return spread();
    }
    void mark() {
        looked_ = false;
        stale_ = changed_ = true;
        ++version_;
    }
    void spread();
    void follow() const;
    void look() const {
        for (const Transform* t = this; t && !t->looked_; t = t->parent_) t->looked_ = true;
    }
    void link(Transform* parent); // without telling anybody
    void unlink();
    void keepPlace(Vector3 position, Quaternion rotation, Vector3 scale); // in the world
    void siblingsChanged();
    void settleRect(); // position and size follow anchors and parent
    Vector2 anchorPoint() const;

    // What moving touches lies side by side.
    mutable bool stale_ = true;
    // Somebody has asked for what follows from the placement since it changed last, here or below. Where nobody has,
    // all below is marked already: a skeleton that gets a new pose marks each of its bones once.
    mutable bool looked_ = false;
    bool changed_ = true;
    uint32_t version_ = 1;
    mutable int32_t index_ = 0; // where it was among its siblings when somebody asked last
    Transform* parent_ = nullptr;
    Vector3 position_;
    Quaternion rotation_;
    Vector3 scale_{1, 1, 1};
    std::vector<Transform*> children_;
    mutable Matrix4 world_;
    std::unique_ptr<RectData> rect_;
};

}
