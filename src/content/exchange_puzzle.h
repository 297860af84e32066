// Shows an exchange board: a press chooses a piece, and the next one pressed changes places with it. The
// scene file shows the pieces as they lie at the start; so each place is known.
#pragma once

#include "content/exchange_board.h"
#include "content/puzzle_module.h"

class ExchangePuzzle : public PuzzleModule {
 public:
  ExchangePuzzle(Hub& hub, ExchangeRules rules) : PuzzleModule(hub), board_(std::move(rules)) {}
  void Init() override;

 protected:
  struct Sounds {
    std::string choose, exchange;  // of each press, and of the second one as well
    std::string turn = {};
  };

  virtual std::string Piece(int piece) const = 0;                       // what is pressed and turned
  virtual std::string Holder(int piece) const { return Piece(piece); }  // what moves
  virtual Sounds GetSounds() const = 0;
  virtual bool IsFixed(int /*piece*/) const { return false; }  // where it lies; it can't be chosen

  virtual void Mark(int piece, bool is_chosen);
  virtual void Flash(int piece);       // it was the second one pressed
  virtual void PressAgain(int piece);  // the chosen one
  virtual void Lie(int piece);         // where the board has it
  virtual double Move(int piece);      // to where the board has it; in so many seconds
  void Slide(int piece, double seconds);

  void Choose(int piece);                // 0: none
  virtual int Way() const { return 1; }  // that a press turns it: as angles grow, or -1
  void TurnChosen(int by);               // by a step the way that a press turns it, or back

  Board& GetBoard() override { return board_; }
  void Show() override;

  ExchangeBoard board_;

 private:
  struct Spot {
    std::string parent;
    Point at;
  };
  void Press(int piece);
  double AngleOf(int piece) const;
  // What lies right. When it has arrived, its mark "<piece>_home" comes, and "<piece>_rim" goes.
  void Fix(double seconds = 0);
  void Arrived(int piece, double seconds);

  int chosen_ = 0;
  std::map<int, Spot> spots_;  // by place
};
