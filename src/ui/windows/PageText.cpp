/*
 * Loads a web page and shows its words as game text, or turns to a browser or a notice when that
 * fails. textOfPage walks the HTML once from front to back, cuts it at the tags and hands words
 * and tags in turn to a Writer, which keeps the state between them. PageText starts a reader in
 * load and polls it in eachUpdate; when the reader is done, one of the three panels is turned on.
 * The content's height is measured in a later update, not when the text is set.
 */
#include "ui/windows/PageText.h"
#include "base/Text.h"
#include "engine/RectTransform.h"
#include "engine/machine/Http.h"
#include "engine/widgets/Text.h"
#include "platform/LinkOpener.h"
#include <algorithm>
#include <vector>

namespace WebView {

COMPONENT(PageText)

namespace {

// "p" of "<p lang=…>", "/p" of "</p>".
std::string nameOf(std::string_view tag) { return base::toLower(tag.substr(0, tag.find_first_of(" \n\t"))); }

bool isTag(std::string_view html, const std::string& name) {
    return nameOf(html.substr(1, name.size() + 1)).substr(0, name.size()) == name;
}

// The space before the name keeps "data-id" from passing for "id", and only double quotes count.
// The 3 is that space plus the equals sign and the quote: for "id" the value starts 5 characters
// after the match.
std::string attributeOf(std::string_view tag, const std::string& name) {
    const size_t at = tag.find(" " + name + "=\"");
    if (at == tag.npos) return "";
    const size_t from = at + name.size() + 3;
    return std::string(tag.substr(from, tag.find('"', from) - from));
}

// Values count by their place, not by their key, and "v" is skipped: "?v=3&a=x&b=1" gives "x-1",
// then "x". The more exact id comes first, since textOfPage takes the first one that the page has.
std::vector<std::string> sectionsIn(std::string_view address) {
    std::vector<std::string> values, ids;
    for (size_t at = address.find('?'); at != address.npos;) {
        const size_t end = address.find('&', at + 1);
        const std::string_view pair = address.substr(at + 1, end == address.npos ? end : end - at - 1);
        const size_t sign = pair.find('=');
        if (sign != pair.npos && pair.substr(0, sign) != "v") values.emplace_back(pair.substr(sign + 1));
        at = end;
    }
    if (values.size() > 1) ids.push_back(values[0] + "-" + values[1]);
    if (!values.empty()) ids.push_back(values[0]);
    return ids;
}

class Writer {
public:
    explicit Writer(std::string wanted) : wanted_(std::move(wanted)) {}

    void tag(std::string_view whole) {
        const std::string name = nameOf(whole);
        if (name == "style" || name == "script" || name == "title")
            silent_ = name;
        else if (name == "/" + silent_)
            silent_.clear();
        // Once a section is wanted, one without an id is left out too. Both section lines stand
        // before the isShown() check, or the end of a left-out section would never be seen.
        if (name == "section") isLeftOut_ = !wanted_.empty() && attributeOf(whole, "id") != wanted_;
        if (name == "/section") isLeftOut_ = false;
        if (!isShown()) return;
        if (name == "h1") open(2, "<size=34><b>", "</b></size>");
        if (name == "h2") open(2, "<size=28><b>", "</b></size>");
        if (name == "p" || name == "ul" || name == "ol" || name == "table") open(2);
        if (name == "ol") number_ = 1;
        if (name == "ul") number_ = 0;
        if (name == "li") open(1), text_ += number_ ? std::to_string(number_++) + ". " : "・";
        if (name == "tr") open(1), isFirstCell_ = true;
        if (name == "td" && !std::exchange(isFirstCell_, false)) text_ += "　";
        if (name == "br") open(1);
        if (name == "/h1" || name == "/h2" || name == "/p" || name == "/section") close();
    }

    void words(std::string_view text) {
        if (!isShown()) return;
        for (char c : text) {
            const bool isSpace = c == ' ' || c == '\n' || c == '\t' || c == '\r';
            // Looks at what is already written, so blanks shrink to one even across tags: "a \n"
            // and then " b" give "a b".
            if (isSpace && (text_.empty() || text_.back() == '\n' || text_.back() == ' ')) continue;
            if (isSpace)
                text_ += ' ';
            else
                text_ += c;
        }
    }

    // "/script" within a script: nothing else counts there.
    std::string silentUntil() const { return silent_.empty() ? "" : "/" + silent_; }

    std::string end() {
        close();
        // Signs are decoded only after the tags are read, so none of them can be taken for a tag,
        // and "<" and ">" become wide signs, unlike the markup written here. "&amp;" is last:
        // "&amp;lt;" ends as "&lt;" and isn't decoded twice.
        for (auto [from, to] :
             {std::pair{"&lt;", "＜"}, {"&gt;", "＞"}, {"&quot;", "\""}, {"&nbsp;", " "}, {"&amp;", "&"}})
            text_ = base::replaced(std::move(text_), from, to);
        return text_;
    }

private:
    bool isShown() const { return silent_.empty() && !isLeftOut_; }
    void open(size_t lines, const char* style = "", const char* after = "") {
        close();
        size_t there = 0;
        while (there < text_.size() && text_[text_.size() - 1 - there] == '\n') ++there;
        // Adds only the breaks that are missing: after "A\n", open(2) adds one. Nothing goes above
        // the first line.
        if (!text_.empty() && there < lines) text_.append(lines - there, '\n');
        text_ += style;
        after_ = after;
    }
    void close() {
        while (!text_.empty() && text_.back() == ' ') text_.pop_back();
        // The exchange empties after_, so when "</h1>" and then the next "<p>" both close, the end
        // tags are written just once.
        text_ += std::exchange(after_, "");
    }

    std::string wanted_, text_, silent_, after_;
    bool isLeftOut_ = false, isFirstCell_ = false;
    int number_ = 0;
};

}

std::string textOfPage(std::string_view html, std::string_view address) {
    std::string wanted;
    for (const std::string& id : sectionsIn(address))
        if (wanted.empty() && html.find("<section id=\"" + id + "\"") != html.npos) wanted = id;
    Writer writer(wanted);
    while (!html.empty()) {
        // Without a further "<" the rest counts as words: begin is then the size, and the search
        // for ">" fails and ends the loop after they are written.
        size_t begin = std::min(html.find('<'), html.size());
        if (const std::string last = writer.silentUntil(); !last.empty()) { // a script may have a "<" of its own
            while (begin < html.size() && !isTag(html.substr(begin), last))
                begin = std::min(html.find('<', begin + 1), html.size());
        }
        writer.words(html.substr(0, begin));
        const bool isComment = html.substr(begin).starts_with("<!--");
        const size_t end = isComment ? html.find("-->", begin) : html.find('>', begin);
        if (end == html.npos) break;
        if (isComment) {
            html.remove_prefix(end + 3);
            continue;
        }
        writer.tag(html.substr(begin + 1, end - begin - 1));
        html.remove_prefix(end + 1);
    }
    return writer.end();
}

// Both are defined here because the header only declares AddressReader, and unique_ptr needs the
// whole class to delete it.
PageText::PageText() = default;
PageText::~PageText() = default;

void PageText::fields(engine::Fields& f) {
    f("text_", text_);
    f("content_", content_);
    f("page_", page_);
    f("inBrowser_", inBrowser_);
    f("lost_", lost_);
}

void PageText::show(const engine::RectTransform* what) {
    for (const auto& each : {page_, inBrowser_, lost_}) each->object()->setActive(each == what);
}

void PageText::load(const std::string& address, std::string above) {
    show(nullptr);
    above_ = std::move(above);
    reader_ = std::make_unique<engine::AddressReader>(address);
}

void PageText::eachUpdate() {
    // In another window the lines wrap elsewhere.
    if (const float width = text_->rectTransform()->size().x; page_->object()->isActive() && width != width_) {
        width_ = width;
        content_->setHeight(text_->preferredHeight());
    }
    if (!reader_ || !reader_->isDone()) return;
    // Taken out of the member, so a result is handled once; the local one keeps text and address
    // until the end of the call.
    const auto reader = std::move(reader_);
    if (!reader->error().empty()) return show(lost_); // a browser wouldn't reach it, either
    const std::string text = textOfPage(reader->text(), reader->address());
    if (text.empty()) { // one that only shows pictures, or is made by a script, is for the browser
        LinkOpener::open(reader->address());
        return show(inBrowser_);
    }
    show(page_);
    text_->setText(above_.empty() ? text : above_ + "\n\n" + text);
    // Makes the next update see a changed width and measure the new text, even if the window kept
    // its size.
    width_ = 0;
}

void PageText::destroyed() { reader_.reset(); }

}
