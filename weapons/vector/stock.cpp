#include "weapons/vector/stock.h"

#include "core/game/game_controller.h"
#include "core/parts/root_detail.h"

COMPONENT(vectorStock);

void vectorStock::afterOnUpdate() {
    SideFoldingStock::afterOnUpdate();
    game->rootDetail->makeRoomFor(*this);
}
