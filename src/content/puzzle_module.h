// A puzzle on the screen: it shows a board and lets the player move what lies there. All that puzzles share
// stands here: they are taken up as they were left, saved after each move, skipped, begun anew and won. A
// puzzle's own class says what can be touched, and how its board looks.
#pragma once

#include "content/board.h"
#include "content/steps.h"
#include "interface/int_lock.h"
#include "rules/minigames.h"
#include "shared/cursors.h"

// What the room tells of its puzzle.
struct PuzzleStory {
  std::string event;        // its win
  std::string name = {};    // "" for a minigame, which is a place of its own
  bool has_buttons = true;  // to skip it and to begin anew
  bool is_riddle = true;    // its win sounds, and counts
  bool drag_mode = true;
  Steps plays = {};  // when it is solved
  Steps then = {};   // when it is won
};

class PuzzleModule : public Minigame {
 public:
  using Minigame::Minigame;

  void BelongTo(StoryPlace& room, const PuzzleStory& story);

  void Load() override;  // the board as it was left
  void Begin();          // it is on the screen, and all that comes before it has happened
  void Leave() override;
  void Skip() override;
  void Reset() override;
  void ShowSolved(const std::string& event) override;

  // A minigame's moments
  void UseItem(const std::string& item) override;
  void PreOpen() override;
  void Open() override { Begin(); }
  void PreClose() override { Leave(); }
  void Close() override;

 protected:
  virtual Board& GetBoard() = 0;
  virtual void Show() = 0;                                        // everything where the board has it
  virtual std::vector<std::string> Pieces() const { return {}; }  // fade while a skip arranges them
  virtual bool HasDifficulty() const { return false; }  // with a button for it: see `ChangeDifficulty`
  virtual bool HasLongWait() const { return false; }    // until it can be skipped
  // The press decides: as soon as the board has changed, one of these is called. So that counts and is kept,
  // and a solved puzzle is won; all that moves only shows it. The pieces take `seconds` to lie still.
  void Moved(double seconds = 0.2);
  // The pieces lie still when the answer is called, for which the player waits. Then everything is where the
  // board has it.
  [[nodiscard]] Action Moving(bool turns = false);
  // What follows from how the board stands, also when the game was closed before that. A solved one is seen,
  // and leads on in the story.
  virtual void GoOn(double seconds);
  // The puzzle begins anew: the player has asked for it, or an attempt is lost. What was pressed before is
  // forgotten.
  virtual void StartOver();
  // While pieces move, whatever ends that carries the lock. What is pressed meanwhile comes right after, and
  // until then they hurry: so the player always presses what he sees. A second press belongs to the first,
  // unless each of them `turns` something.
  [[nodiscard]] int_lock::Held Hold(bool turns = false);
  void HoldFor(double seconds);

  // An object that the puzzle changes, though nobody touches it; so the scene file must have it.
  void Need(const std::string& object);

  // --- What the player touches lights up under the pointer.
  // With `can`, the piece answers only while the press does something.
  void OnPress(const std::string& piece, Action press, std::function<bool()> can = {});
  // A piece that turns by a step: held down it goes on by itself, and the wheel turns it both ways.
  void OnTurn(const std::string& piece, std::function<void(int by)> turn);
  // A dragged piece lies above all others, under the carrier, until `drop` has put it somewhere.
  void OnDrag(const std::string& piece, const std::string& carrier, Action start, Handler drop);
  // The piece lights up once, with all that lies in it: the player sees that it is right.
  void Shine(const std::string& piece);
  // The player has dropped the piece, and either the pointer or its middle is on the target.
  bool IsDroppedOn(const ::Event& drop, const std::string& target) const;
  // The piece glides there from where it is now.
  void Glide(const std::string& piece, const std::string& parent, Point to, double seconds = 0.2);
  void Put(const std::string& piece, const std::string& parent, Point at);  // at once
  void TurnTo(const std::string& piece, double angle, double seconds);      // the short way round
  void Span(const std::string& line, Point from, Point to);                 // turned and stretched
  void Fade(const std::string& object, double alp, double seconds = 0.5, Action end = {});
  void Sound(const std::string& sound);
  void Jolt(const std::string& place, double when = 0);  // a shot, a bolt: everything feels it
  // The piece's own picture, added to it: "spr_a_1_light", or what the scene file has under that name.
  void Light(const std::string& piece, double alp, const std::string& light = "_light");

  const std::string& Event() const { return story_.event; }

 private:
  bool Keep();  // false: the player has left, and what follows waits until he is back
  void Win();
  void Answer(const std::string& piece, CursorId cursor, std::function<bool()> can = {});
  void GoOnWhileHeld(const std::string& piece, Point at, const Action& press, double seconds);

  StoryPlace* room_ = nullptr;
  PuzzleStory story_;
  bool is_shown_ = false;
  std::optional<Point> at_rest_;  // the place that is jolted
  std::weak_ptr<void> moving_;    // the hold of its pieces; others may hold the lock longer
  int forgotten_ = 0;             // how often it has forgotten the presses that still waited
};
