// What a game asks of the hands that play it.
#include <algorithm>

#include "core/game/game_controller.h"
#include "core/game/held_for.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/parts/legs.h"

std::optional<int> GameController::legWantedOf(const DetailController& part) const {
    return tutor_animation && isTutorial() ? tutor_animation->legWantedOf(part) : std::nullopt;
}

bool GameController::uses(const DetailController& part) const {
    return tutor_animation && isTutorial() && tutor_animation->uses(part);
}

bool GameController::isOfNoUse(const DetailController& part) const {
    if (!tutor_animation || !isTutorial()) return false;
    if (part.slideRest() && part.slideRest()->carriesSlide()) return false;  // it only lets that close
    // A handle does what the slide does that it draws.
    const DetailController& does = part.movesItOn() ? *part.movesAfter() : part;
    if (uses(part)) return !wants(part) && isTooEarlyFor(does);
    return std::ranges::none_of(
        details, [&](const DetailController* other) { return other->isFreedBy(part) && uses(*other); });
}

bool GameController::isToBeHeld(DetailController& part, DetailController* moved) const {
    // Only what is shown tells whether a slide was drawn back to be held there.
    if (!part.way().movesWhenHeld()) return tutor_animation && tutor_animation->isToBeHeld(part);
    // It would go on firing, though the mouse has left it. A bolt that only hands work closes on no shot.
    const FeedingEmmiter* cartridge = BulletEmmiterObj;
    const bool isFed = cartridge && cartridge->source() && !cartridge->isSourceEmpty();
    if (part.isTrigger() && cartridge && (cartridge->isLive() || (isFed && cartridge->slide->isSprung())))
        return false;
    return moved ? isHeldFor(*this, part, *moved) : isHeldForAnother(*this, part);
}
