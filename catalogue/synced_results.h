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

// Nothing when no result in it can be read, as in a new saved game, which is empty.
std::optional<SyncedResults> readResults(const std::string& text);

// The results of this device.
SyncedResults ownResults();

// Take others into the saved ones, which may be empty. The better time counts, and what either side unlocked,
// unless there are only times; damaged values count as none.
void addResults(SyncedResults& saved, const SyncedResults& others);

// Take those over to this device, to which its own have been added.
void takeResults(const SyncedResults& saved);
