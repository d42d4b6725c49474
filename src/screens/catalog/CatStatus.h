#pragma once
#include <memory>
#include <string>
#include <vector>

namespace UserData {
class Chara;
}

// Whether a thing may be chosen, and what the player is told of it.
namespace Common::SelectCatWin::CatStatus {

class Base {
public:
    virtual ~Base() = default;
    virtual std::string Warning() const { return ""; }
};
using Ptr = std::shared_ptr<const Base>; // null: may be chosen

class Valid final : public Base {
public:
    static const Ptr inst_g;
};

// Whatever derives from this can't be chosen.
class Invalid : public Base {};

// Chosen after a question: others wear it in the same place.
class ArmaAlreadyUsing final : public Base {
public:
    using Charas = std::vector<std::shared_ptr<UserData::Chara>>;
    explicit ArmaAlreadyUsing(Charas charas) : usingChara(std::move(charas)) {}
    std::string Warning() const override;
    const Charas usingChara;
};

class ArmaCostOver final : public Invalid {
public:
    static const Ptr inst_g;
    std::string Warning() const override;
};
class SameCharaIsInParty final : public Invalid {
public:
    static const Ptr inst_g;
    std::string Warning() const override;
};
class SameMemocaInSlot final : public Invalid {
public:
    static const Ptr inst_g;
    std::string Warning() const override;
};

inline bool isInvalid(const Ptr& status) { return dynamic_cast<const Invalid*>(status.get()); }

}
