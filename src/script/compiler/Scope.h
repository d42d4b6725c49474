#pragma once
#include "script/compiler/BCConverterXMLTree.h"
#include <optional>

namespace Fennic {

// Compiles one body: all that stands at top level, or a function. The scopes of a script write into one list of
// instructions, a function where it stands, behind a jump over it.
class BCConverterXMLTree::Scope {
public:
    // Without a name it is the global one.
    Scope(BCConverterXMLTree& parent, const base::XmlNode* body, Index parameters, std::string name);
    void entry();

    static std::optional<std::string> ownPart(std::string_view id); // of "script:name"

private:
    using Node = base::XmlNode;

    int32_t add(Command command, int64_t value = 0) { return add(command, TypeInt, REF_IMMEDIATE, value); }
    int32_t add(Command command, Type type, uint8_t bRef, int64_t value) {
        return parent_.addByteCode({command, type, bRef, value});
    }
    int32_t here() const { return static_cast<int32_t>(parent_.byteCodeObjList_.size()); }
    void aim(int32_t jump, int32_t target) { parent_.byteCodeObjList_[static_cast<size_t>(jump)].val = target; }
    [[noreturn]] void refuse(const char* reporter, const std::string& message, const Node& node) const {
        parent_.setException(reporter, message, &node);
    }

    void collectAllValues(const Node* first);
    void analyze(const Node& node, bool isArgumentPushing = false);
    void analyzeAll(const Node* first, bool isArgumentPushing = false); // with its siblings

    void convAssign(const Node& node);
    void convNumber(const Node& node, Command command);
    void convMessage(const Node& node, bool isArgumentPushing);
    void convVar(const Node& node, Command command);
    void convBool(const Node& node);
    void convOperate(const Node& node, Command command);
    void convAndOr(const Node& node, bool isAnd);
    void convFunction(const Node& node);
    void convCall(const Node& node, bool isArgumentPushing);
    void convValueList(const Node& node);
    void convIf(const Node& node);
    void convGoto(const Node& node);
    void convJumpto(const Node& node);
    void convLabel(const Node& node);
    void convReturn(const Node& node);
    void link();

    struct Jump {
        int32_t index;
        const Node* node;
    };

    BCConverterXMLTree& parent_;
    const Node* curNode_; // the first statement
    bool bGlobal_;
    std::string scopeName_;
    Index argValList_, localValList_; // as places from the frame on
    base::OrderedMap<std::string, std::vector<Jump>> gotoList_;
    Index labelList_;
    std::vector<int32_t> returnJumpBccList_;
};

}
