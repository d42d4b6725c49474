#pragma once
#include "base/Hash.h"
#include "user/SmallList.h"
#include <array>
#include <memory>
#include <optional>
#include <string>

namespace UserData {
class BaseWithLvData;
class Chara;
class Equip;
class LvData;
class Unit;
class Wep;
}

namespace Common::Helper {

// What a character is worth with her four pieces, their memory cards and all passive skills. It works a value out when
// that is first asked for, and keeps it: make a new one after a change.
class CalcCharacterParameter {
public:
    enum class SkillCat { LAtk = 2, SAtk = 3, Def = 4, Spd = 8, Attr2nd = 13, Hp = 14, Attr1st = 16 };
    enum class SkillValueType { Ratio = 1, Direct = 2 };
    enum class Attr1stType { Strike, Slash, Bullet, Energy };
    enum class WepSType { Sword = 1, Hammer, Spear, Dagger, HandGun };
    enum class WepLType { Riful = 1, Bazooka, Twin, Sniper };
    enum class ConditionGear { Sword = 101, Hammer, Spear, Dagger, HandGun, Riful = 201, Bazooka, Twin, Sniper };
    enum class ConditionType { IsGear = 3101, IsActress = 7101 };

    using CharaPtr = std::shared_ptr<UserData::Chara>;
    using WepPtr = std::shared_ptr<UserData::Wep>;
    using EquipPtr = std::shared_ptr<UserData::Equip>;

    struct Setting { // any of them may be null
        CharaPtr chara;
        EquipPtr equA, equL;
        WepPtr wepS, wepL;
    };
    struct Param {
        int basis = 0, skillUp = 0;
        int Total() const { return basis + skillUp; }
    };
    struct CostParam {
        int total = 0, capacity = 0; // of the pieces, and what she can carry
        bool IsOver() const { return capacity < total; }
    };

    // The strongest element of a weapon, or of both.
    class AttrParam {
    public:
        enum class AttrType { Long, Short };
        struct Info {
            int index = 0, value = 0; // Common::Attribute::Second counts from 4
            Info comp(const Info& a) const { return value >= a.value ? *this : a; }
            Info comp(const std::optional<Info>& a) const { return a && a->value >= value ? *a : *this; }
            bool operator==(const Info&) const = default;
        };
        using AttrList = UserData::SmallList<int16_t, 8>;

        AttrParam(const UserData::LvData* weapon, const Setting* setting); // null: no weapon; no skills
        AttrParam(Info infoL, Info infoS) : infoL(infoL), infoS(infoS) {}

        Info infoL, infoS;
        std::optional<std::array<AttrList, 2>> attrArray_; // by AttrType; none without a weapon

    private:
        static int calcIdx(const AttrList& values);
        static int calcVal(const AttrList& values, int index, const Setting* setting);
    };

    CalcCharacterParameter(CharaPtr chara, EquipPtr equA, EquipPtr equL, WepPtr wepS, WepPtr wepL);
    explicit CalcCharacterParameter(const UserData::Unit& unit);
    explicit CalcCharacterParameter(const CharaPtr& data); // with what she wears now

    int Level() const;
    const Param& Hp() const { return param(hp_, SkillCat::Hp); }
    const Param& LAtk() const { return param(lAtk_, SkillCat::LAtk); }
    const Param& SAtk() const { return param(sAtk_, SkillCat::SAtk); }
    const Param& Def() const { return param(def_, SkillCat::Def); }
    const Param& Spd() const { return param(spd_, SkillCat::Spd); }
    Param WepLSP() const;
    Param WepSSP() const;
    Param Stamina() const { return {100, 100}; }
    const CostParam& Cost() const;
    const AttrParam& WepLAttr() const;
    const AttrParam& WepSAttr() const;
    const AttrParam& Attr() const;

    // Both throw std::out_of_range for a type that there isn't.
    static std::string TypeName(WepSType type);
    static std::string TypeName(WepLType type);

    static int16_t getPrmCore(const UserData::BaseWithLvData* data, SkillCat category);
    static int calcSkillUp(int basis, const UserData::BaseWithLvData* data, SkillCat category, const Setting& setting);
    static bool isConditionParam(base::Hash passiveSkillId, const Setting& setting);

    const Setting setting;

private:
    const Param& param(std::optional<Param>& kept, SkillCat category) const;
    Param calcPrm(SkillCat category) const;

    mutable std::optional<Param> hp_, lAtk_, sAtk_, def_, spd_;
    mutable std::optional<AttrParam> wepLAttr_, wepSAttr_, attr_;
    mutable std::optional<CostParam> cost_;
};

}
