// The feel of the hand: from where on it means what it does, and when it only trembles, cuts a corner or
// stops short. These numbers are about people, not about weapons: whoever changes one feels it on all of
// them. Each tells what more of it does to the player.
#pragma once

// --- What a press takes: by how many fingertips (see Grasp) something counts as nearer, or farther ---

// What a tutorial wants next is taken from farther away, but also in place of what lies right there.
inline constexpr float kWanted = 0.5f;
// In a tutorial small things that lie about are taken more surely, but also by who misses what ghosts lead.
inline constexpr float kHitLoose = 0.25f;
// A trigger that is ready is hit from farther beside it, but also by who misses the lever next to it.
inline constexpr float kReadyTrigger = 0.3f;
// What only hands the finger on to what a tutorial wants, as a bolt to its carrier, is less meant than that.
inline constexpr float kHandedOn = 0.1f;
// Small parts are easier to take, and those beside them harder that are twice as large.
inline constexpr float kSmaller = 0.07f;
// What is only felt, and not drawn there, gives way more to what is seen.
inline constexpr float kUnseen = 0.06f;

// In free firing the mouse takes parts from farther beside them where there is only the table. The picture
// can't be moved there.
inline constexpr float kMouseMisses = 1;

// --- Has it meant to move? ---

// So far from where it took hold, in pixels of a picture that is 720 high. Shaky hands hold a part still, and
// a click may slip farther, but small moves are lost.
inline constexpr float kHandRests = 7;
// The same for carrying a loose part: one that is only moved aside goes on by that less often, but it has to
// be brought from farther to its place.
inline constexpr float kHandNudgesAside = 50;

// --- How far a hand goes, in units over the table ---

// Shaky hands hold a part still, but small moves are lost; the second is for one pass.
inline constexpr float kHandTrembles = 0.02f;
inline constexpr float kHandTremblesInAPass = 0.004f;
// A click may slip farther, but a short move counts as one.
inline constexpr float kHandGoesOn = 0.03f;
// It is surer which of several parts a hand means, but that one follows later.
inline constexpr float kHandTells = 0.06f;
// What a catch, or a handle, holds comes along less by accident, but asks for a firmer pull.
inline constexpr float kHandDraws = 0.08f;
// Parts that are drawn past what holds them, or brought to their place, obey only after a longer way.
inline constexpr float kHandMeansIt = 0.1f;
// What works itself out stays behind more often when a hand pulls ahead of it and lets go.
inline constexpr float kHandLeavesBehind = 0.2f;
// A part that is drawn out some way has to be led farther aside to come off.
inline constexpr float kHandLeadsAside = 0.5f;

// --- Which way it goes: how well it keeps to a direction, from 0 across it to 1 straight on ---

// Parts go fewer ways that nobody meant, but have to be led more truly.
inline constexpr float kHandLeads = 0.5f;
// Parts come off by a straighter pull only.
inline constexpr float kHandLeadsAslant = 0.4f;
// A part turns off into its next way less by accident, but asks for a clearer change of direction.
inline constexpr float kHandHeadsThere = 0.6f;
// A small lever is turned more easily, but the slide under it can be drawn only right along it.
inline constexpr float kHandDrawsAlongLever = 0.7f;
// A part that has just come off slips back in less often, but has to be aimed better.
inline constexpr float kHandInsists = 0.8f;
// Slides are drawn through their levers, and corners cut, only by a straighter pull.
inline constexpr float kHandGoesStraight = 0.9f;
// The hand that took a part off carries it past its place more easily, but puts it back less easily.
inline constexpr float kHandReturns = 0.95f;
// Parts move less when a hand goes across their way, but ask for it to be kept better.
inline constexpr float kHandGoesAcross = 0.2f;
// A hammer is cocked by a thumb that hardly goes round with it, but also runs ahead of one that does.
inline constexpr float kThumbSlips = 0.5f;
// Hammers want a longer pull until they are cocked, but also stay more easily on the notch before: the share
// of the way from there.
inline constexpr float kThumbFlicks = 0.4f;
// A change of direction is felt sooner, but so is every tremble: the share of each motion in what counts.
inline constexpr float kHandTurnsAway = 0.25f;
// A lever may turn farther, in degrees, and the hand still gets the part that it drew at instead.
inline constexpr float kHandHardlyTurns = 3;

// --- How far it has moved a part, as a share of its way ---

// What was only nudged stays as it is more often, but has to be moved farther to go on.
inline constexpr float kHandNudges = 0.1f;
// Parts go on to an end by themselves less by accident, but ask for a longer pull; the second is for turns.
inline constexpr float kHandHasDrawn = 0.3f;
inline constexpr float kHandHasTurned = 0.5f;

// --- How near is near enough: the share of its way that may be left ---

// Parts that are let go get home, or off, from farther away, but also by accident: from so many millimetres,
// which are at least and at most these shares of the way.
inline constexpr float kNearlyThere = 15;
inline constexpr float kNearlyThereAtLeast = 0.1f;
inline constexpr float kNearlyThereAtMost = 1.0f / 3;
// The same where something holds the part then: its place, or a catch.
inline constexpr float kNearlyHeld = 0.25f;
// The same of turns.
inline constexpr float kNearlyTurned = 0.1f;
// Corners may be cut more: by that share of the way, or by so many millimetres where that is more.
inline constexpr float kNearlyAtCorner = 0.2f;
inline constexpr float kCutsCorner = 20;
// A slide throws its cartridge out though the hand lets it go earlier.
inline constexpr float kNearlyDrawnBack = 0.13f;
// A part counts as being at an end from farther away, and clicks over early.
inline constexpr float kAsGoodAsThere = 0.05f;
// Parts come off more easily, but also by accident, when they are let go between their place and the table;
// the second is for those that would fall back.
inline constexpr float kMostLeftToComeOff = 0.5f;
inline constexpr float kMostLeftWhereItFallsBack = 0.6f;

// --- How far beside its place a loose part is seen, in units ---

// The hand that took a part off puts it back though it doesn't aim well, but also when it carries it past.
inline constexpr float kInLine = 0.08f;
// Parts jump in from farther away when they are let go, but also when they are only laid down; the second is
// for a hand that has clearly aimed there.
inline constexpr float kOverSeat = 0.1f;
inline constexpr float kBesideSeat = 0.25f;
// Parts that are let go on their way in stay on the table nearer to the weapon, but also when they are to go
// in.
inline constexpr float kBesideAll = 0.1f;
// A hand counts as aiming there sooner: when so much is left of the distance, or so much of a small one.
inline constexpr float kAimsThere = 0.6f;
inline constexpr float kAimsThereFromBeside = 0.9f;
// A part that has come off drops back in less often, but has to be carried farther until it can be put back.
inline constexpr float kFarOff = 0.3f;
// The hand that took a magazine out puts it back sooner, but also where it only lays it down near the weapon.
inline constexpr float kQuiteElsewhere = 0.8f;

// --- How long it presses, in frames: 60 make a second ---

// The mouse may be held longer, and the part still does all that a click does.
inline constexpr int kLongestClick = 15;
// Longer touches still loosen nothing, but pins take longer until they begin to come.
inline constexpr int kLongestTap = 20;
// A part that the mouse has let go, and that must be held while another one is moved, waits longer for that.
inline constexpr int kLongestKept = 20 * 60;
