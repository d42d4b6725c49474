#pragma once
#include "engine/Ref.h"
#include <string>

namespace engine {

// A texture, mesh, material and the like. One that code has made goes with its last reference, or when it is destroyed.
class Asset : public Target {
public:
    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }

    // One that came from a bundle: destroying it only drops the caller's claim, and the data goes with the last one
    // that refers to it.
    bool isShared() const { return shared_; }
    void setShared(bool shared) { shared_ = shared; }

protected:
    explicit Asset(std::string name = {}) : name_(std::move(name)) {}
    void unreferenced() override;

private:
    std::string name_;
    bool shared_ = false;
};

}
