#pragma once
#include <cstdint>
#include <string>

namespace WebPlayer {

// Asks for a larger cache of asset bundles where the platform hands one out. This one doesn't.
class CacheAuthorizer {
public:
    CacheAuthorizer() = default;
    CacheAuthorizer(std::string product, std::string domain, int64_t size, int expiration, std::string signature)
        : product_(std::move(product)),
          domain_(std::move(domain)),
          signature_(std::move(signature)),
          size_(size),
          expiration_(expiration) {}
    void setup() {}
    bool IsValid() const { return false; }
    const std::string& Product() const { return product_; }
    int64_t Size() const { return size_; }
    const std::string& Domain() const { return domain_; }
    int Expiration() const { return expiration_; }

private:
    std::string product_, domain_, signature_;
    int64_t size_ = 0;
    int expiration_ = 0;
};

}
