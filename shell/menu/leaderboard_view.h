// Shows the leaderboards of the games service.
#pragma once

#include <functional>

#include "engine/services/games.h"
#include "engine/ui/text.h"

class LeaderboardView : public Component {
public:
    FIELD(Object*, objLeaderboard);
    FIELD(Text*, txtLeaderboard);  // what it is about
    // The best players, one a line, and what they reached.
    FIELD(Text*, txtPlayers);
    FIELD(Text*, txtScores);

    LeaderboardView();
    ~LeaderboardView() override;

    void CloseLeaderboard();

    void sceneStart() override;

private:
    void show(const std::string& leaderboard, const std::vector<Score>& scores);

    std::function<void()> closed;
};
