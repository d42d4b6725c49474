/*
 * Turns a small page into text with size and bold tags and compares it for several addresses. The
 * address picks a section, and what stands outside the sections follows it; title, style, script
 * and comment leave no trace.
 */
#include "ui/windows/PageText.h"
#include <gtest/gtest.h>

TEST(PageText, SaysWhatThePageSays) {
    const char* page =
        "<!doctype html>\n<title>Corvanthe</title>\n<style>p { margin: 0 }</style>\n"
        "<section id=\"festa_001\">\n<h1>残り火まつり</h1>\n<p>灯 &amp; 火</p>\n</section>\n"
        "<section id=\"festa_002\">\n<h1>夜市</h1>\n<ol>\n<li>戦う\n<li>育てる\n</ol>\n</section>\n"
        "<section id=\"festa_002-1\">\n<table>\n<tr><td>Lv.2<td>ゴールド\n<tr><td>Lv.3<td>ジェム\n</table>\n"
        "</section>\n<script>if (a<b) document.write('<p>')</script>\n<!-- a > b -->\n<p>毎晩ひらく</p>";
    // festa_id=festa_002 with facility_number=1 picks the section festa_002-1. Cells of a row are
    // joined by a wide space.
    const struct {
        const char *address, *text;
    } cases[] = {{"/top?festa_id=festa_002&v=12", "<size=34><b>夜市</b></size>\n\n1. 戦う\n2. 育てる\n\n毎晩ひらく"},
                 {"/top?festa_id=festa_002&facility_number=1&v=12", "Lv.2　ゴールド\nLv.3　ジェム\n\n毎晩ひらく"},
                 {"/top?festa_id=festa_001", "<size=34><b>残り火まつり</b></size>\n\n灯 & 火\n\n毎晩ひらく"}};
    for (const auto& [address, text] : cases) EXPECT_EQ(WebView::textOfPage(page, address), text) << address;
    EXPECT_NE(WebView::textOfPage(page, "/top?festa_id=festa_009").find("残り火まつり"), std::string::npos)
        << "all, where there is none of its own";
}
