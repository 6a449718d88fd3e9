// How far a hand moves without meaning anything by it, and from where on it does: in units over the table.
#pragma once

inline constexpr float kHandTrembles = 0.02f;          // where it only holds a part, or leads it on
inline constexpr float kHandTremblesInAPass = 0.004f;  // ... from one pass to the next
inline constexpr float kHandDraws = 0.08f;             // on a catch: it wants what that holds
