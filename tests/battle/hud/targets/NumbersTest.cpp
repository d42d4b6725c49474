/*
 * Checks that damage numbers stay readable when many appear at one target. hit() makes a number,
 * starts it and lets it find a free place among those made before, and place() gives the rectangle
 * it covers. The tests then count pairs that overlap, while the numbers rise and beside the edge
 * of the screen.
 */
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/UIDamage.h"
#include "engine/RectTransform.h"
#include "tests/battle/BattleField.h"
#include "ui/text/NumericText.h"

using BattleUI::UIDamage;

class DamageNumbers : public BattleField {
protected:
    DamageNumbers() { begin(); }
    UIDamage* hit(float damage, uint32_t seed, float scale = 1) {
        auto* number = engine::instantiate(findTemplate("hud/HudDamage"))->get<UIDamage>();
        number->transform()->setLocalScale(engine::Vector3::one() * scale);
        number->play(target, damage, seed);
        // Comes before the number joins the list, or it would have to keep clear of itself.
        number->keepClear(all);
        all.push_back(number);
        return number;
    }
    engine::Rect place(const engine::Ref<UIDamage>& number) const {
        const engine::Vector3 at = number->transform()->localPosition();
        // The text's size is unscaled, so the number's own scale is applied here; the position is
        // taken as the middle.
        const engine::Vector2 size = number->getInChildren<UI::NumericText::Root>()->rectTransform()->size() *
                                     number->transform()->localScale().x;
        return {at.x - size.x / 2, at.y - size.y / 2, size.x, size.y};
    }
    int overlaps() const {
        int count = 0;
        for (size_t i = 0; i < all.size(); ++i)
            for (size_t k = i + 1; k < all.size(); ++k) {
                const engine::Rect a = place(all[i]), b = place(all[k]);
                // Strictly less, so numbers that only touch don't count.
                count += a.x < b.max().x && b.x < a.max().x && a.y < b.max().y && b.y < a.max().y;
            }
        return count;
    }

    engine::Transform* target = engine::Object::create("Target")->transform();
    std::vector<engine::Ref<UIDamage>> all;
};

// Also those of one volley, large ones, and later ones below those that rise already.
TEST_F(DamageNumbers, NeverPrintIntoEachOther) {
    // Same target, damage and seed for all six, so only keepClear() can set them apart.
    for (uint32_t i = 0; i < 6; ++i) hit(14, 7);
    hit(1234, 7, 2);
    // Makes sure that the doubled number really is the wider one.
    ASSERT_GT(place(all.back()).width, place(all.front()).width);
    EXPECT_EQ(overlaps(), 0);
    for (int frame = 0; frame < 12; ++frame) {
        world.frame();
        // New ones come in frames 0, 3, 6 and 9, among numbers already on their way.
        if (frame % 3 == 0) hit(15, uint32_t(frame));
        EXPECT_EQ(overlaps(), 0) << "frame " << frame;
    }
}

// Where many come at once beside the screen's edge, they go to its other side.
TEST_F(DamageNumbers, StayOnTheScreen) {
    const engine::Vector2 screen = BattleUI::BattleUICtrl::RootSize();
    const auto seen = [&] { return BattleUI::BattleUICtrl::worldToCanvas(target->position()).x; };
    // Moves the target sideways until it is less than 150 from the right edge; the limit of 50
    // ends the search in any case.
    for (float x = 0; seen() < screen.x / 2 - 150 && x < 50; x += 0.1f) target->setPosition({x, 0, 12});
    ASSERT_LT(seen(), screen.x / 2);
    for (uint32_t i = 0; i < 12; ++i) hit(1234, 6);
    EXPECT_EQ(overlaps(), 0);
    for (const engine::Ref<UIDamage>& number : all) {
        // The canvas has its origin in the middle, so half the width is the right edge.
        EXPECT_LE(place(number).max().x, screen.x / 2);
        EXPECT_LE(place(number).centre().y, BattleUI::BattleUICtrl::HeaderBottom());
    }
}
