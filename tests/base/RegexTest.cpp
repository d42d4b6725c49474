/*
 * Checks regular expressions over UTF-8 text, and an XML tree that can be read, changed and
 * written again.
 */
#include "base/Regex.h"
#include "base/Xml.h"
#include <gtest/gtest.h>

using base::Regex;

TEST(Regex, FindsAnywhere) {
    auto match = Regex("([0-9]+\\.[0-9]+\\.[0-9]+).*").search("v 1.2.3.dev4");
    ASSERT_TRUE(match);
    EXPECT_EQ((*match)[1], "1.2.3");
    // A search needn't match at the front: "v " is passed over, so the match begins at 2.
    EXPECT_EQ(match->at(), 2u);
    EXPECT_FALSE((*match).has(2));
    EXPECT_TRUE(Regex("^").matches(""));
    EXPECT_TRUE(Regex("あ.う").matches("いあいうえ"));
    EXPECT_TRUE(Regex("b").matches("\xFF b")); // not UTF-8 before it
    EXPECT_FALSE(Regex("a.b").matches("a\nb"));
    EXPECT_TRUE(Regex("a.b", Regex::DotMatchesLineBreak | Regex::IgnoreCase).matches("A\nB"));
    // An empty pattern matches before each character and at the end, so two characters give three
    // matches; the bytes of あ aren't split.
    EXPECT_EQ(Regex("").all("あb").size(), 3u);
    EXPECT_THROW(Regex("("), std::invalid_argument);
}

TEST(Regex, Replaces) {
    Regex ruby("<ruby>\\s*<rb>\\s*(?<body>.+)\\s*</rb>\\s*<rt>\\s*(?<ruby>.+)\\s*</rt>\\s*</ruby>");
    // $$ gives one dollar sign and $1 the first group, which here is body. $x and the unclosed ${
    // name no group and stay as they are.
    EXPECT_EQ(ruby.replace("a<ruby><rb>剣</rb><rt>けん</rt></ruby>b", "${body}(${ruby})$$$1$x${"), "a剣(けん)$剣$x${b");
    EXPECT_EQ(Regex("\\d+").replace("1 22 333", [](auto& m) { return std::to_string(m[0].size()); }), "1 2 3");
    EXPECT_EQ(Regex("_x.*$").replace("none", "-"), "none");
}

TEST(Xml, IsATreeThatCanBeChanged) {
    // Blank text between elements is dropped, so the children of a are c, the text and d.
    auto root = base::parseXml("<?xml version=\"1.0\"?>\n<a b=\"1 &amp; 2\">\n <c/>text<d><![CDATA[<x>]]></d> </a>");
    EXPECT_EQ(root->attribute("b", ""), "1 & 2");
    EXPECT_EQ(root->text(), "text<x>");
    EXPECT_EQ(root->firstChild()->next()->next()->name(), "d");
    EXPECT_EQ(root->firstChild()->next()->next()->next(), nullptr);
    // take moves c out of the tree to the caller. Only a copy goes back, and at the end, so the
    // order becomes text, d, c.
    auto c = root->take(*root->child("c"));
    root->add(c->copy()).setAttribute("n", "\"");
    EXPECT_EQ(root->firstChild()->next()->next()->name(), "c");
    // CDATA isn't kept as such: its content comes back escaped.
    EXPECT_EQ(base::writeXml(*root),
              "<?xml version=\"1.0\"?><a b=\"1 &amp; 2\">text<d>&lt;x&gt;</d><c n=\"&quot;\"/></a>");
}

TEST(Xml, RefusesWhatIsNone) {
    // Each element is properly closed, so it is the depth of 5000 alone that must be refused.
    std::string deep;
    for (int i = 0; i < 5000; ++i) deep += "<a>";
    for (int i = 0; i < 5000; ++i) deep += "</a>";
    for (std::string text : {std::string(), std::string("abc"), std::string("<a>"), std::string("<a></b>"), deep}) {
        EXPECT_THROW(base::parseXml(text), base::XmlError) << text.substr(0, 10);
    }
}
