/*
 * Builds and takes apart ids whose fields are joined by underscores. The getters read the text
 * afresh each time, and only the hash is kept.
 */
#include "net/realtime/ObjId.h"
#include "base/Convert.h"
#include "net/realtime/relay/Packer.h"

// In the order of ManagedType, whose value is the index here.
static constexpr std::string_view managedCode_g[] = {"d_", "p_", "e_", "b_", "m_", "g_", "f_"};

static std::string codeOf(ObjId::ManagedType type) { return std::string(managedCode_g[int(type)]); }

base::Hash ObjId::IdHash() const {
    if (!idHash_.value) idHash_ = base::hashName(id_);
    return idHash_;
}

// For "g_3_1_0", field(2) skips "g_" and "3_" and returns "1". The last field has no underscore
// after it, and substr stops at the end of the text.
std::string ObjId::field(size_t number) const {
    size_t at = 0;
    for (; number > 0; --number) {
        at = id_.find('_', at);
        if (at == std::string::npos) return "";
        ++at;
    }
    return id_.substr(at, id_.find('_', at) - at);
}

ObjId::ManagedType ObjId::ManageType() const {
    for (size_t i = 0; i < std::size(managedCode_g); i++)
        if (id_.starts_with(managedCode_g[i])) return ManagedType(i);
    return ManagedType::Default;
}

static int numberOf(const std::string& text) { return base::tryParse<int>(text).value_or(0); }

int ObjId::GroupId() const { return numberOf(field(1)); }
int ObjId::FromId() const { return numberOf(field(2)); }
// A missing part can't be 0, because that is the first part.
int ObjId::PartsId() const { return base::tryParse<int>(field(3)).value_or(-1); }
int ObjId::PlayerSlot() const { return ManageType() == ManagedType::Player ? GroupId() : -1; }

std::string ObjId::generateId(ManagedType type) { return codeOf(type) + userName_g + "_" + std::to_string(++seedId_g); }
std::string ObjId::generateId(ManagedType type, int id) { return codeOf(type) + std::to_string(id) + "_0"; }
std::string ObjId::generateGroup2Id(int group, int formId) {
    // Uses the running number and then raises it, while generateId raises it first: from 5, this
    // gives 5 and generateId would give 6.
    return codeOf(ManagedType::GroupUnit) + std::to_string(group) + "_" +
           std::to_string(formId == -1 ? seedId_g++ : formId);
}
std::string ObjId::generateGroup2Id(int group, int formId, int partsId) {
    return generateGroup2Id(group, formId) + "_" + std::to_string(partsId);
}
