// The lock of the travelling bag: stones that slide along the lines until each lies on its own sign.
#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/level1/mg_mggripsack/gripsack_board.h"

// The glide, the hold on input and the delayed ring all count on this one duration, so they end
// together.
constexpr double slide_time = 0.5;

class mg_mggripsack : public PuzzleModule {
  using PuzzleModule::PuzzleModule;

  static std::string Stone(int number) { return "spr_mggripsack_gem" + std::to_string(number); }
  static std::string Ring(int stone) { return "spr_mggripsack_home" + std::to_string(stone); }
  Board& GetBoard() override { return board_; }

  void Init() override {
    for (int stone = 1; stone <= GripsackBoard::stones; ++stone) {
      Need(Ring(stone));
      OnPress(
          Stone(stone), [this, stone] { Slide(stone); }, [this, stone] { return board_.WayOut(stone) != 0; });
    }
  }

  // Reads the place from a layout object numbered by the stone's current point, so it follows the
  // board. If that object is missing, the default Point comes back.
  Point PlaceOf(int stone) const {
    const Object* point = scene.Find("obj_mggripsack_point" + std::to_string(board_.PointOf(stone)));
    return point ? Point{point->pos_x, point->pos_y} : Point();
  }

  void Show() override {
    for (int stone = 1; stone <= GripsackBoard::stones; ++stone) {
      Put(Stone(stone), "obj_mggripsack_items", PlaceOf(stone));
      // A ring may still be fading from the last slide; unless that is stopped, it could overwrite
      // the value set on the next line.
      scene.StopAnimation(Ring(stone), &Properties::alp);
      scene[Ring(stone)].alp = IsHome(stone) ? 1 : 0;
    }
  }

  bool IsHome(int stone) const { return board_.PointOf(stone) == stone; }

  std::vector<std::string> Pieces() const override {
    std::vector<std::string> stones;
    for (int stone = 1; stone <= GripsackBoard::stones; ++stone) stones.push_back(Stone(stone));
    return stones;
  }

  // The board moves first, so that PlaceOf already gives the destination for the glide. A ring
  // goes dark as soon as its stone leaves, but lights only on arrival.
  void Slide(int stone) {
    if (!board_.WayOut(stone)) return Refuse(stone);
    board_.Slide(stone);
    Sound("audio/level1/aud_clk_chip");
    Glide(Stone(stone), "obj_mggripsack_items", PlaceOf(stone), slide_time);
    HoldFor(slide_time);
    if (!IsHome(stone)) Fade(Ring(stone), 0, slide_time / 2);
    Get<Timing>().DelayFunc(slide_time, [this, stone] {
      // Asked again when the delay ends, since the board may have changed meanwhile, for example
      // by a reset.
      if (!IsHome(stone)) return;
      Shine(Stone(stone));
      Fade(Ring(stone), 1, slide_time / 2);
    });
    Moved(slide_time);
  }

  // It shakes, and those that a rail joins to the empty place shine.
  void Refuse(int stone) {
    // With these numbers the stone is 4 to the left at 0.06 s, 4 to the right at 0.18, 2 to the
    // left at 0.3 and back at 0.36.
    constexpr double away = 4, time = 0.06;
    const auto [x, y] = PlaceOf(stone);
    scene.Animate(Stone(stone), pos_xy,
                  {{time, Ease::smooth, x - away, y},
                   {time * 3, Ease::smooth, x + away, y},
                   {time * 5, Ease::smooth, x - away / 2, y},
                   {time * 6, Ease::smooth, x, y}});
    for (int other = 1; other <= GripsackBoard::stones; ++other)
      if (board_.WayOut(other)) Shine(Stone(other));
  }

  // The stone that nothing could move finds its place by itself, and then the bag opens.
  void GoOn(double seconds) override {
    // A solved board may still have a stone away from its sign. That stone fades out, Solve and
    // Show put it home, and it fades in. The inner GoOn(0) then finds no such stone and reaches
    // the base class. Both callbacks carry the hold on input, so it lasts through both fades.
    for (int stone = 1; stone <= GripsackBoard::stones; ++stone) {
      if (!board_.IsSolved() || IsHome(stone)) continue;
      return Fade(Stone(stone), 0, 0.5, [this, stone, held = Get<int_lock>().Hold()] {
        board_.Solve();
        Show();
        Fade(Stone(stone), 1, 0.5, [this, held] { GoOn(0); });
      });
    }
    PuzzleModule::GoOn(seconds);
  }

  GripsackBoard board_;
};

template struct Registered<mg_mggripsack, "mg_mggripsack">;
