#pragma once
#include "engine/Math.h"
#include <memory>
#include <span>
#include <vector>

namespace engine {

struct Extent {
    Vector3 min, max;
    bool overlaps(const Extent& other) const;
};

// The form of a collider in the world.
struct ContactShape {
    enum class Kind { Capsule, Box, Mesh }; // a sphere is a capsule of length 0

    Kind kind = Kind::Capsule;
    Vector3 a, b; // the ends of a capsule's line; a box's centre in a
    float radius = 0;
    Vector3 axes[3]; // of a box, of length 1, with half its size along each
    Vector3 half;
    std::shared_ptr<const std::vector<Vector3>> triangles; // of a mesh, three points each
    Matrix4 placed;                                        // from the mesh into the world

    static ContactShape sphere(Vector3 centre, float radius);
    static ContactShape capsule(Vector3 a, Vector3 b, float radius);
    static ContactShape box(Vector3 centre, Quaternion rotation, Vector3 size);
    static ContactShape mesh(std::shared_ptr<const std::vector<Vector3>> triangles, const Matrix4& placed);

    Extent bounds() const;
    float distance(Vector3 point) const; // below 0 inside; no meshes
};

// Two shapes that touch: where, and which way the second would have to go to be free.
struct ContactPoint {
    Vector3 position, normal;
};
bool touch(const ContactShape& a, const ContactShape& b, ContactPoint* point = nullptr);

// Everything that can touch or be found by a ray. Nothing moves here; shapes are set to where their owners are.
class ContactWorld {
public:
    struct Entry {
        ContactShape shape;
        int layer = 0;
        int body = 0; // entries of one body never meet; 0: none
        bool solid = false;
        void* owner = nullptr;
    };

    void setMeeting(int layerA, int layerB, bool meet);
    bool doMeet(int layerA, int layerB) const { return meets_[layerA] >> layerB & 1; }

    // A handle is used again after its entry is gone; one that is taken out and added again begins anew.
    int add(Entry entry);
    void remove(int handle);
    bool isEmpty() const { return free_.size() == entries_.size(); }
    Entry& operator[](int handle) { return entries_[handle]; } // to write a new shape, layer or body
    const Entry& operator[](int handle) const { return entries_[handle]; }

    struct Pair {
        int a = 0, b = 0; // a was added first
        uint32_t orderA = 0, orderB = 0;
        bool begins = false;     // they did not touch at the last pass
        ContactPoint point = {}; // of two solid ones; its normal points from a to b
    };
    // All that touch now, in the order in which they were added. One pass a frame.
    const std::vector<Pair>& pass();

    struct Hit {
        Vector3 point;
        float distance = 0;
        int handle = -1;
    };
    // Along a ray, or of a sphere that is swept along it; in no order. A ray that starts inside of something misses it,
    // a sweep finds it at distance 0.
    void cast(Vector3 from, Vector3 direction, float length, uint32_t layers, std::vector<Hit>& hits,
              float radius = 0) const;

private:
    void sortIntoCells();
    template <class F>
    void inCells(const Extent& bounds, F&& look) const;
    void probe(int handle, bool amongStanding);
    void compare(int a, int b);

    std::vector<Entry> entries_;
    std::vector<uint32_t> order_; // of adding; 0: the handle is free
    std::vector<int> free_;
    uint32_t next_ = 1;
    uint32_t meets_[32] = {};
    std::vector<Pair> pairs_, before_;

    // Made anew at each pass. Whatever stands in cells is found there by what probes.
    uint32_t probing_ = 0; // layers
    std::vector<Extent> bounds_;
    std::vector<int> standing_, large_, cells_, inCell_;
    std::vector<uint32_t> seen_;
    uint32_t probe_ = 0;
};

// Where a ray meets one shape alone, at any length; below 0: nowhere.
float cast(const ContactShape& shape, Vector3 from, Vector3 direction, float length, float radius = 0);

}
