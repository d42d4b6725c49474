#pragma once
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace base {

struct XmlError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A node of an XML tree: an element, or a text, which has no name. A parent owns its children.
class XmlNode {
public:
    explicit XmlNode(std::string name) : name_(std::move(name)) {}
    static std::unique_ptr<XmlNode> ofText(std::string text);

    bool isText() const { return name_.empty(); }
    const std::string& name() const { return name_; }
    std::string text() const; // of a text itself, of an element all texts inside it

    const std::string* attribute(std::string_view name) const; // null where there is none
    std::string attribute(std::string_view name, std::string_view otherwise) const;
    void setAttribute(std::string_view name, std::string value);
    const std::vector<std::pair<std::string, std::string>>& attributes() const { return attributes_; }

    XmlNode* parent() const { return parent_; }
    XmlNode* next() const; // the following sibling
    XmlNode* firstChild() const { return children_.empty() ? nullptr : children_.front().get(); }
    XmlNode* child(std::string_view name) const; // the first of that name
    const std::vector<std::unique_ptr<XmlNode>>& children() const { return children_; }
    XmlNode& add(std::unique_ptr<XmlNode> child);
    XmlNode& add(std::string name) { return add(std::make_unique<XmlNode>(std::move(name))); }
    std::unique_ptr<XmlNode> take(XmlNode& child); // out of this node
    std::unique_ptr<XmlNode> copy() const;

private:
    std::string name_, text_;
    std::vector<std::pair<std::string, std::string>> attributes_;
    std::vector<std::unique_ptr<XmlNode>> children_;
    XmlNode* parent_ = nullptr;
    size_t index_ = 0; // among its siblings
};

// The document's root element. Blanks between elements are dropped; entities are never fetched.
std::unique_ptr<XmlNode> parseXml(std::string_view text);
std::string writeXml(const XmlNode& root);

}
