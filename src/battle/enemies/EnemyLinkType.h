#pragma once

// How the parts of an enemy share hit points and damage with it.
enum class EnemyLinkType : int {
    None,
    LinkUseRootBattleParam,
    Link,
    LinkSingleDamage,
    LinkDecreaseDamage,
};

struct EnemyLinkTypeHelepr {
    static constexpr bool hasLinkDamageRatio(EnemyLinkType link) { return link == EnemyLinkType::LinkDecreaseDamage; }
    static constexpr bool isGetBattleParamFromChild(EnemyLinkType link) {
        return link != EnemyLinkType::LinkUseRootBattleParam;
    }
};
