// Shows the leaderboards of the games service: what they are about, and the player's best score.
#pragma once

#include <functional>

#include "engine/services/games.h"
#include "engine/ui/text.h"

class LeaderboardView : public Component {
public:
    FIELD(Object*, objLeaderboard);
    FIELD(Text*, txtLeaderboard);
    FIELD(Text*, txtScore);

    LeaderboardView();
    ~LeaderboardView() override;

    void CloseLeaderboard();

    void sceneStart() override;

private:
    std::function<void()> closed;
};
