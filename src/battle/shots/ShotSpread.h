#pragma once
#include <vector>

struct ShotEvent;
enum class ShotAxisType : int;

// How the bullets of one event share its angle. They can lie in layers around each other.
struct ShotSpread {
    ShotSpread(const ShotEvent& evt, int plusCount);
    void update(int bulletIndex); // one after the other
    float count() const { return bulletIndex_; }
    int maxCount() const { return curLayerBulletMaxCount_; }
    void maxCount(int count) { curLayerBulletMaxCount_ = count; }
    float angle() const { return angle_; }
    ShotAxisType axisType() const { return axisType_; }

private:
    struct Layer {
        float angle, radius;
        int count;
    };
    ShotAxisType axisType_;
    std::vector<Layer> layers_;
    size_t curLayerIndex_ = 0;
    float angle_ = 0;
    float bulletIndex_ = 0; // within its layer
    int curLayerOffsetBulletCount_ = 0, curLayerBulletMaxCount_ = 0;
};
