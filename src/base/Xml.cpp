#include "base/Xml.h"
#include <pugixml.hpp>
#include <sstream>

namespace base {
namespace {

constexpr int deepest = 1000; // a document that nests deeper is made to overflow the stack

void read(const pugi::xml_node& from, XmlNode& to, int depth) {
    if (depth > deepest) throw XmlError("The XML is nested too deeply.");
    for (auto attribute : from.attributes()) to.setAttribute(attribute.name(), attribute.value());
    for (auto child : from.children()) {
        if (child.type() == pugi::node_element)
            read(child, to.add(child.name()), depth + 1);
        else if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata)
            to.add(XmlNode::ofText(child.value()));
    }
}

void write(const XmlNode& from, pugi::xml_node to) {
    for (auto& [name, value] : from.attributes()) to.append_attribute(name.c_str()) = value.c_str();
    for (auto& child : from.children()) {
        if (child->isText())
            to.append_child(pugi::node_pcdata).set_value(child->text().c_str());
        else
            write(*child, to.append_child(child->name().c_str()));
    }
}

}

std::unique_ptr<XmlNode> XmlNode::ofText(std::string text) {
    auto node = std::make_unique<XmlNode>("");
    node->text_ = std::move(text);
    return node;
}

std::string XmlNode::text() const {
    std::string out = text_;
    for (auto& child : children_) out += child->text();
    return out;
}

const std::string* XmlNode::attribute(std::string_view name) const {
    for (auto& [key, value] : attributes_) {
        if (key == name) return &value;
    }
    return nullptr;
}

std::string XmlNode::attribute(std::string_view name, std::string_view otherwise) const {
    const std::string* value = attribute(name);
    return value ? *value : std::string(otherwise);
}

void XmlNode::setAttribute(std::string_view name, std::string value) {
    for (auto& [key, old] : attributes_) {
        if (key == name) {
            old = std::move(value);
            return;
        }
    }
    attributes_.emplace_back(name, std::move(value));
}

XmlNode* XmlNode::next() const {
    if (!parent_) return nullptr;
    auto& all = parent_->children_;
    return index_ + 1 < all.size() ? all[index_ + 1].get() : nullptr;
}

XmlNode* XmlNode::child(std::string_view name) const {
    for (auto& child : children_) {
        if (child->name_ == name) return child.get();
    }
    return nullptr;
}

XmlNode& XmlNode::add(std::unique_ptr<XmlNode> child) {
    child->parent_ = this;
    child->index_ = children_.size();
    children_.push_back(std::move(child));
    return *children_.back();
}

std::unique_ptr<XmlNode> XmlNode::take(XmlNode& child) {
    if (child.parent_ != this) return nullptr;
    auto out = std::move(children_[child.index_]);
    children_.erase(children_.begin() + out->index_);
    for (size_t i = out->index_; i < children_.size(); ++i) children_[i]->index_ = i;
    out->parent_ = nullptr;
    return out;
}

std::unique_ptr<XmlNode> XmlNode::copy() const {
    auto out = std::make_unique<XmlNode>(name_);
    out->text_ = text_;
    out->attributes_ = attributes_;
    for (auto& child : children_) out->add(child->copy());
    return out;
}

std::unique_ptr<XmlNode> parseXml(std::string_view text) {
    pugi::xml_document document;
    auto state = document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!state) throw XmlError(std::string(state.description()) + " at byte " + std::to_string(state.offset));
    auto root = std::make_unique<XmlNode>(document.document_element().name());
    read(document.document_element(), *root, 0);
    return root;
}

std::string writeXml(const XmlNode& root) {
    pugi::xml_document document;
    write(root, document.append_child(root.name().c_str()));
    std::ostringstream out;
    document.save(out, "", pugi::format_raw, pugi::encoding_utf8);
    return out.str();
}

}
