#pragma once
#include <memory>
#include <utility>

// `Configs` and the `Sound::PlayerConfig`s keep the parameters of whoever came first. As long as this lives, they have
// those of a test, whichever test came before it.
template <class Config>
class OwnParameters {
public:
    explicit OwnParameters(std::unique_ptr<typename Config::IParameters> own)
        : before_(Config::exchange(std::move(own))) {}
    OwnParameters(const OwnParameters&) = delete;
    OwnParameters& operator=(const OwnParameters&) = delete;
    ~OwnParameters() { Config::exchange(std::move(before_)); }

private:
    std::unique_ptr<typename Config::IParameters> before_;
};
