#pragma once
#include "tables/items/CatalogTableAccessor.h"
#include "ui/lists/ScrollHolder.h"

namespace Common::Gear {
class InUse;
}
namespace Common::Helper {
class CalcCharacterParameter;
}
namespace UserData {
class BaseWithLvData;
}

// What lists of the catalog are made of.
namespace Common::CatalogHolder {

// What every such list needs to know of an entry.
struct ElemInfoBase : PageLayout::BaseHolders::ElemInfo {
    using Category = CatalogTableAccessor::Category;

    base::Hash id; // 0: none, as in "take off"
    float sortPriority = 0;
    std::string name;
    bool IsInParty = false;
    Category category{};

    virtual bool IsValidIcon() const { return true; } // else it can't be chosen, and is dark

protected:
    ElemInfoBase() = default;
    explicit ElemInfoBase(const CatalogTableAccessor::Line* line);
};

// An item of the catalog. Of what has a level it holds the player's own record, which an answer of the server may have
// replaced by now. An id that the catalog lacks gives an entry without a name, which lists refuse.
struct ElemInfo : ElemInfoBase {
    explicit ElemInfo(base::Hash id, int64_t amount = -1, int64_t uniId = -1);
    explicit ElemInfo(std::shared_ptr<UserData::BaseWithLvData> data);
    ElemInfo(std::shared_ptr<UserData::BaseWithLvData> data, const Gear::InUse& inUse); // of many
    struct Told {
        base::Hash id;
        float sortPriority = 0;
        std::string name, desc;
        int64_t amount = -1;
        Category category{};
    };
    explicit ElemInfo(const Told& told); // whatever the catalog says
    ~ElemInfo() override;

    int64_t amount = -1; // -1: none is shown
    std::shared_ptr<UserData::BaseWithLvData> data;
    std::string desc;                           // of skills, and what was told
    std::shared_ptr<UserData::Chara> charaData; // at most one of the three, the same as `data`
    std::shared_ptr<UserData::Wep> wepData;
    std::shared_ptr<UserData::Equip> equipData;
    base::Hash EquippedCharaId;                            // who wears it; 0: nobody
    std::shared_ptr<Helper::CalcCharacterParameter> param; // worked out when a row first shows it
    uint8_t rarity = 0;

    int64_t UniId() const; // the piece's number, or what was told; -1: none
    bool IsKnown() const { return isKnown_; }
    bool isAccepted() const; // by lists; what the catalog lacks is reported

    base::Hash CatId() const override { return id; }
    const UserData::Chara* CharaData4IconOV() const override { return charaData.get(); }
    const UserData::Wep* WepData4IconOV() const override { return wepData.get(); }
    const UserData::Equip* EquipData4IconOV() const override { return equipData.get(); }
    int64_t Amount4IconOV() const override { return amount; }

private:
    explicit ElemInfo(const CatalogTableAccessor::Line* line);
    int64_t uniId_ = -1;
    bool isKnown_ = true;
};

// All characters of one actress.
struct ElemInfoFld : ElemInfoBase {
    ElemInfoFld(base::Hash id, float sortPriority, std::string iconName, std::string name, Category category);
    static std::shared_ptr<ElemInfoFld> createForActress(base::Hash actressId); // 0: of those without a folder

    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }

private:
    std::string spriteName_;
};

// Above 0: `a` is shown before `b`. With `isAsc` the smaller one comes first.
using SortFunc = std::function<int(const ElemInfo& a, const ElemInfo& b, bool isAsc)>;
using SortFldFunc = std::function<int(const ElemInfoFld& a, const ElemInfoFld& b, bool isAsc)>;

}
