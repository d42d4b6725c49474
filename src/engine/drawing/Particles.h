#pragma once
#include "engine/Curve.h"
#include "engine/Fields.h"
#include "engine/Gradient.h"
#include "engine/Math.h"

namespace engine {

// How a particle system emits and what becomes of its particles.
struct ParticleSettings {
    enum class Shape { Point, Sphere, Cone, Box };
    struct Burst {
        float time = 0; // into each cycle
        int count = 0;
        void fields(Fields& f);
    };
    struct Range {
        float min = 1, max = 1;
        void fields(Fields& f);
    };

    float duration = 5; // seconds of one emission cycle
    bool loop = true;
    float startDelay = 0;
    float rate = 10; // a second
    std::vector<Burst> bursts;
    int most = 1000;

    Shape shape = Shape::Cone; // along forward
    float radius = 1, angle = 25;
    Vector3 box = Vector3::one();

    Range lifetime{5, 5}, speed{5, 5}, size{1, 1}, rotation{0, 0}, spin{0, 0}; // angles in degrees
    Colour colour = Colour::white();
    Vector3 gravity;
    Curve sizeOverLife = Curve::constant(1); // factors
    Gradient colourOverLife;
    bool world = false; // they stay where they are while their system moves on

    void fields(Fields& f);
};
ENUM_NAMES(ParticleSettings::Shape, {"Point", 0}, {"Sphere", 1}, {"Cone", 2}, {"Box", 3})

struct Particle {
    Vector3 position, velocity;
    float age = 0, lifetime = 1, size = 1, rotation = 0, spin = 0;
};

// The particles of one system, without a scene. It draws from a random source of its own, so that no effect on the
// screen changes what the game draws.
class Particles {
public:
    ParticleSettings settings;

    explicit Particles(uint32_t seed = 1) : random_(seed ? seed : 1) {}

    void play();  // goes on after a pause, begins anew after the end, leaves a running one alone
    void pause(); // holds all particles
    void stop();  // emits no more; the living ones stay
    void clear();

    bool isEmitting() const { return emitting_; }
    bool isPaused() const { return paused_; }
    bool isPlaying() const { return !paused_ && isAlive(); }
    bool isAlive() const { return emitting_ || !living_.empty(); }

    void step(double seconds, const Matrix4& place);

    const std::vector<Particle>& living() const { return living_; }
    float size(const Particle& particle) const;
    Colour colour(const Particle& particle) const;

private:
    float draw(); // 0 to 1
    float draw(ParticleSettings::Range range);
    void emit(double age, const Matrix4& place);

    std::vector<Particle> living_;
    uint32_t random_;
    bool emitting_ = false, paused_ = false;
    double time_ = 0, delay_ = 0;
    double owed_ = 0; // of the rate, less than one particle
};

// What a moving point leaves behind it.
class TrailPoints {
public:
    struct Point {
        Vector3 position;
        double age = 0;
    };
    // Points grow older by `seconds`, but not while the lifetime is the largest float: so a paused trail keeps its
    // length.
    void step(double seconds, float lifetime, Vector3 at, float spacing, bool emits);
    void clear() { points_.clear(); }
    const std::vector<Point>& points() const { return points_; } // the oldest first, the present one last

private:
    std::vector<Point> points_;
};

}
