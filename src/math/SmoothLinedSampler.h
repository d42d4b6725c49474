/*
 * Keeps the newest samples up to a cap, and their mean. addSample and fill change the samples and
 * then call refreshSmoothValues, which adds them up anew through the virtual sum and
 * scalarMultiple; Average only returns the stored result. The two derived classes supply the
 * arithmetic, one from NumericalOperators, the other from functions given by the caller.
 */
#pragma once
#include "math/NumericalOperators.h"
#include <functional>
#include <vector>

namespace PMath {

// The mean of the last few samples of something that jitters, such as the speed of a finger.
template <typename T>
class SmoothLinedSampler {
public:
    virtual ~SmoothLinedSampler() = default;

    int SampleNumMax() const { return sampleNumMax_; }
    void SampleNumMax(int value) { // the mean changes with the next sample only
        sampleNumMax_ = std::max(value, 1);
        // Negative while there are fewer samples than the new cap, which drop ignores.
        drop(CurrentSampleNum() - sampleNumMax_);
    }
    int CurrentSampleNum() const { return static_cast<int>(samples_.size()); }
    T Average() const { return currentAverage_; }

    void addSample(T value) {
        // Makes room first, so the cap is kept: with a cap of 2 and samples 2 and 4, adding 8
        // leaves 4 and 8 and a mean of 6.
        if (CurrentSampleNum() >= sampleNumMax_) drop(1);
        samples_.push_back(value);
        refreshSmoothValues();
    }
    // Average keeps the last mean until the next addSample or fill.
    void removeAll() { samples_.clear(); }
    void fill(T value) {
        samples_.assign(sampleNumMax_, value);
        refreshSmoothValues();
    }
    // Needs at least one sample. The sum starts from the first one, so T needs no neutral element,
    // and adding anew lets no rounding error build up from sample to sample.
    void refreshSmoothValues() {
        T all = samples_[0];
        for (size_t i = 1; i < samples_.size(); ++i) all = sum(all, samples_[i]);
        currentAverage_ = scalarMultiple(all, 1 / static_cast<float>(samples_.size()));
    }

    virtual T sum(T lhs, T rhs) = 0;
    virtual T scalarMultiple(T lhs, float rhs) = 0;

protected:
    explicit SmoothLinedSampler(int sampleNumMax) : sampleNumMax_(std::max(sampleNumMax, 1)) {}

private:
    void drop(int oldest) {
        if (oldest > 0) samples_.erase(samples_.begin(), samples_.begin() + oldest);
    }

    std::vector<T> samples_; // a handful, oldest first
    int sampleNumMax_;
    T currentAverage_{};
};

template <typename T>
class SmoothLinedSamplerOf : public SmoothLinedSampler<T> {
public:
    explicit SmoothLinedSamplerOf(int sampleNumMax) : SmoothLinedSampler<T>(sampleNumMax) {}
    T sum(T lhs, T rhs) override { return NumericalOperators<T>::Add(lhs, rhs); }
    T scalarMultiple(T lhs, float rhs) override { return NumericalOperators<T>::MultFloat(lhs, rhs); }
};
using SmoothLinedSamplerFloat = SmoothLinedSamplerOf<float>;
using SmoothLinedSamplerInt = SmoothLinedSamplerOf<int32_t>;
using SmoothLinedSamplerVector2 = SmoothLinedSamplerOf<engine::Vector2>;
using SmoothLinedSamplerVector3 = SmoothLinedSamplerOf<engine::Vector3>;

// Both functions must be set: calling an empty std::function throws std::bad_function_call.
template <typename T>
class SmoothLinedSamplerByRambda : public SmoothLinedSampler<T> {
public:
    SmoothLinedSamplerByRambda(int sampleNumMax, std::function<T(T, T)> sumRambda,
                               std::function<T(T, float)> scalarMultipleRambda)
        : SmoothLinedSampler<T>(sampleNumMax),
          sumRambda_(std::move(sumRambda)),
          scalarMultipleRambda_(std::move(scalarMultipleRambda)) {}
    T sum(T lhs, T rhs) override { return sumRambda_(lhs, rhs); }
    T scalarMultiple(T lhs, float rhs) override { return scalarMultipleRambda_(lhs, rhs); }

private:
    std::function<T(T, T)> sumRambda_;
    std::function<T(T, float)> scalarMultipleRambda_;
};

}
