#pragma once
#include "core/ComponentEx.h"
#include "engine/Transform.h"

namespace Common {

class OneShotEffectPlayer;

// One effect that comes from a pool, is placed, played and given back. It follows its parent without hanging below it,
// and its owner steps it once a frame.
class EffectBody : public ComponentEx {
public:
    using Release = std::function<void(EffectBody*)>;

    // Takes the body back after each play. Without it the end of a play leaves the body as it is.
    void setup(Release release) { release_ = std::move(release); }

    engine::Transform* Parent() const { return parent_; }
    void Parent(engine::Transform* parent) { parent_ = parent; }
    engine::Vector3 LocalPosition() const { return local_.position; } // these three act at the next placement or step
    void LocalPosition(engine::Vector3 position) { local_.position = position; }
    engine::Quaternion LocalRotation() const { return local_.rotation; }
    void LocalRotation(engine::Quaternion rotation) { local_.rotation = rotation; }
    engine::Vector3 LocalScale() const { return local_.scale; }
    void LocalScale(engine::Vector3 scale) { local_.scale = scale; }
    engine::Vector3 InitLocalPosition() const { return init_.position; }
    void InitLocalPosition(engine::Vector3 position) { init_.position = position; }
    engine::Quaternion InitLocalRotation() const { return init_.rotation; }
    void InitLocalRotation(engine::Quaternion rotation) { init_.rotation = rotation; }
    engine::Vector3 InitLocalScale() const { return init_.scale; }
    void InitLocalScale(engine::Vector3 scale) { init_.scale = scale; }
    void reset() { local_ = init_; }
    void updateCoord();

    bool HasParticleSystem() const;
    bool IsAnimatorUseAlpha() const { return isAnimatorUseAlpha_; } // bullets then leave its transparency alone
    bool IsAlive() const;

    // Plays that the body holds itself. One that still runs makes place without an end of its own.
    virtual void play();                 // until it is stopped
    void playOneShot(float seconds = 0); // 0: as long as the effect itself says
    void playRenderer();                 // shows and hides meshes, while the object stays active
    // The same for somebody who waits: disposing ends the play. Only a one-shot gives a value, at its end.
    virtual engine::Stream<engine::Unit> playAsObservable();
    virtual engine::Stream<engine::Unit> playOneShotAsObservable(float seconds = 0);
    virtual engine::Stream<engine::Unit> playRendererAsObservable();

    virtual void stop();
    void nonReleaseStop(); // the holder keeps it; a one-shot goes back all the same
    void release();        // also one that doesn't play

    void update(float dt); // a step without time pauses it
    void setPause(bool isPause);

    EffectBody* cloneInstantiate() const; // of the caller's own, inactive; no pool knows it
    void initRenderer();                  // active, with its meshes hidden: ready for `playRenderer`

    void created() override;
    // Not when it is only held, as all is behind a message.
    void disabled() override {
        if (isEnabled()) stop();
    }
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    virtual void dropPlay(); // ends what runs, without handing anything back

    Release release_;
    engine::Serial playDisposable_;

private:
    struct Place {
        engine::Vector3 position;
        engine::Quaternion rotation;
        engine::Vector3 scale{1, 1, 1};
    };
    enum class Hides { Object, Meshes };

    engine::Vector3 followedPosition() const;
    engine::Quaternion followedRotation() const;
    void begin();
    void end(Hides what, bool handsBack);
    engine::Stream<engine::Unit> untilDisposed(Hides what);
    void showMeshes(bool isShown);

    engine::Ref<OneShotEffectPlayer> oneShotEffectPlayer_;
    float lifeTime_ = 0; // a one-shot lasts at least so long
    bool isRotateZero_ = false;
    engine::Ref<engine::Transform> parent_;
    Place local_, init_;
    bool isReturnPoolStop_ = true;
    bool isHeld_ = false; // it plays until it is stopped
    bool isAnimatorUseAlpha_ = false;
    engine::Subscription disposable_;
    std::shared_ptr<bool> isDropped_; // of the play that runs
    float elapsedTime_ = 0;
};

}
