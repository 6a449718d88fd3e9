// What a game asks of the hands that play it.
#include <algorithm>

#include "core/game/game_controller.h"
#include "core/game/held_for.h"
#include "core/game/tutorial_animation_controller.h"
#include "core/mechanisms/feeding/feeding_emmiter.h"
#include "core/parts/legs.h"

bool GameController::isShowing() const {
    return tutor_animation && tutor_animation->isShowing();
}

std::optional<int> GameController::legWantedOf(const DetailController& part) const {
    return tutor_animation ? tutor_animation->legWantedOf(part) : std::nullopt;
}

bool GameController::uses(const DetailController& part) const {
    return tutor_animation && tutor_animation->uses(part);
}

bool GameController::isOfNoUse(const DetailController& part) const {
    if (!tutor_animation || !isTutorial()) return false;
    if (part.slideRest() && part.slideRest()->carriesSlide()) return false;  // it only lets that close
    if (uses(part)) return !wants(part) && isTooEarlyFor(part);
    return std::ranges::none_of(
        details, [&](const DetailController* other) { return other->isFreedBy(part) && uses(*other); });
}

bool GameController::isToBeHeld(DetailController& part, DetailController* moved) const {
    // Only what is shown tells whether a slide was drawn back to be held there.
    if (!part.way().isPressedIn()) return tutor_animation && tutor_animation->isToBeHeld(part);
    // Clicked, a trigger may wait for a bolt that is to come out. Led aside with cartridges to come it would
    // go on firing, though the mouse has left it.
    const FeedingEmmiter* cartridge = BulletEmmiterObj;
    const bool isLoaded =
        cartridge && (cartridge->isLive() || (cartridge->source() && !cartridge->isSourceEmpty()));
    if (part.isTrigger() && !part.isClick() && isFiringGame() && isLoaded) return false;
    return moved ? isHeldFor(*this, part, *moved) : isHeldForAnother(*this, part);
}
