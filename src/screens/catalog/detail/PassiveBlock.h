#pragma once
#include "screens/catalog/detail/DetailList.h"
#include "tables/ParameterTable.h"

namespace UserData {
class Arma;
}

// The skills of a character and of all that she wears, as two windows list them.
namespace Common::DetailWin {

struct MasterSkill { // one that she can have, and from which level on
    base::Hash id;
    int openLv = 0;
};
using MasterSkills = std::vector<MasterSkill>;

MasterSkills masterSkillsOf(const ParameterTable::IArray<std::string>& keys,
                            const ParameterTable::IArray<uint16_t>& openLevels);
MasterSkills masterSkillsOf(const UserData::Arma& piece);

void addActiveSkills(ScrollHolder::ScrollHolder& list, const std::shared_ptr<UserData::Chara>& chara);
// Nothing where nobody has any skill or memory card yet, whatever is to come.
void addPassiveSkills(ScrollHolder::ScrollHolder& list, const UserData::Chara& chara, const MasterSkills& masters);

}
