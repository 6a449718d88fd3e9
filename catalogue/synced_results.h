// The results as one saved game, which follows the user from device to device. It is a JSON object with the
// three best times of each weapon and the general achievements:
//
//   {"rpg7":[0,0,0],"pkm":[12.345,0,21.5], ... ,"achieves":[true,false,false,false,false]}
//
// What a device doesn't know stays as it is.
#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <string>

using SyncedResults = nlohmann::ordered_json;

// A new saved game is empty. Nothing when there is something, but no result in it can be read.
std::optional<SyncedResults> readResults(const std::string& text);

// Take the results of this device into the saved ones. The better time counts, and what either side unlocked;
// damaged values count as none.
void addOwnResults(SyncedResults& saved);

// The other way round.
void takeResults(const SyncedResults& saved);
