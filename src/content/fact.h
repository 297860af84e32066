// One fact of a place's story. Each kind of record has one: it makes the objects that the record speaks of,
// says what its event changes, and lets it happen.
#pragma once

#include "content/steps.h"

class PuzzleModule;

class Fact {
 public:
  explicit Fact(StoryPlace& place, std::string event = "") : event(std::move(event)), place(place) {}
  virtual ~Fact() = default;

  virtual void MakePlaces() {}  // before everything else: what the other facts lie in
  virtual void Make() {}

  virtual bool CanHappen() const { return true; }  // or there is only an answer to the attempt
  // Lets the event happen as if the player had done it.
  virtual void Do() {}
  // An item was dropped. True when that was meant for this fact.
  virtual bool UseItem(const std::string& /*item*/) { return false; }
  // An item was dropped beside the place of this fact, though that can be seen. What lacks the item takes it
  // anywhere on itself; beside it, it lights up and says so.
  virtual bool CallFor(const std::string& /*item*/) { return false; }
  // Says what the player needs for this fact, if its place can be seen.
  virtual bool TellWhatIsMissing() { return false; }
  // Its place lights up.
  virtual void Glow() {}
  // What this fact has laid on a picture: that moves when the picture does.
  virtual std::vector<std::string> LaidOn(const std::string& /*picture*/) const { return {}; }
  // The event can be done at that point, as soon as the player has what it needs.
  virtual bool IsDueAt(Point /*at*/) const { return false; }
  // What is due by itself now, or as soon as the event `with` has happened; if anything is.
  virtual const Steps* Due(const std::string& /*with*/) const { return nullptr; }
  // Begins what is due by itself. True when something has begun.
  virtual bool GoOn() { return false; }
  // The puzzle that the fact has, in one of the place's zones or in a minigame.
  virtual PuzzleModule* Puzzle() const { return nullptr; }
  // The player leaves a zone, or "" the place itself.
  virtual void Left(const std::string& /*zone*/) {}

  const std::string event;  // "" for a fact that is none

 protected:
  // The event can happen now, and the player looks into that zone, or with "" at the place without one.
  bool IsDue(const std::string& zone, const std::string& with = "") const;

  StoryPlace& place;
};
