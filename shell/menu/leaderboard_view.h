// Shows the leaderboards of the games service.
#pragma once

#include <functional>
#include <vector>

#include "engine/services/games.h"
#include "engine/ui/text.h"

// A player in a leaderboard.
class LeaderboardRow : public Component {
public:
    FIELD(Text*, txtRank);
    FIELD(Text*, txtPlayer);
    FIELD(Text*, txtScore);
};

class LeaderboardView : public Component {
public:
    FIELD(Object*, objLeaderboard);
    FIELD(Text*, txtLeaderboard);            // what it is about
    FIELD(LeaderboardRow*, leaderboardRow);  // the pattern of all rows
    FIELD(Object*, txtNoResults);            // in their place as long as nobody is there

    LeaderboardView();
    ~LeaderboardView() override;

    void CloseLeaderboard();

    void sceneStart() override;

private:
    void show(const std::string& leaderboard, const std::vector<Score>& scores);

    std::vector<LeaderboardRow*> rows;  // from the best one on
    std::function<void()> closed;
};
