// Shows a code board. What its signs do when they are pressed, each puzzle says itself.
#pragma once

#include "content/code_board.h"
#include "content/puzzle_module.h"

class CodePuzzle : public PuzzleModule {
 public:
  CodePuzzle(Hub& hub, CodeRules rules) : PuzzleModule(hub), board_(std::move(rules)) {}
  void Init() override;

 protected:
  virtual std::string Sign(int sign) const = 0;  // what is pressed
  virtual double Respond(int sign) = 0;          // it was pressed; in so many seconds that has been seen
  virtual void Refuse(Action end) = 0;           // what is pressed now was wrong

  Board& GetBoard() override { return board_; }
  void Show() override;
  void GoOn(double seconds) override;

  CodeBoard board_;

 private:
  void Press(int sign);
};
