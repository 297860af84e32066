// The locks of the customs vault, seen in a mirror: one of each column is chosen, and two keys exchange them.
#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/level3/mg_mgotherside/locks_board.h"

namespace {

constexpr double lock_x[] = {346, 680}, rest_x[] = {380, 640}, pulled_x[] = {462, 570};  // left, right
constexpr double row_y[LocksBoard::rows] = {88, 158, 229, 301, 375, 445, 515, 587};
constexpr char locks[] = "obj_mgotherside_items", mirror[] = "obj_mgotherside_over",
               keys[] = "obj_mgotherside_key", raise[] = "obj_mgotherside_showmg";
const std::string lock_columns[] = {"obj_mgotherside_items_left", "obj_mgotherside_items_right"};
const std::string mirror_sides[] = {"spr_mgotherside_over_left", "spr_mgotherside_over_right"};

std::string LockOf(int number) { return "spr_mgotherside_item_" + std::to_string(number); }
std::string NumberOf(int lock) { return "spr_mgotherside_home_" + std::to_string(lock); }
std::string KeyOf(int column) { return "spr_mgotherside_key_" + std::to_string(column + 1); }

}  // namespace

// Entering a lock sends its column's key there, and pressing one lock in each column starts the
// exchange. The board changes at once; the scene follows through a chain of callbacks, from
// Exchange to PullWhenKeysAreIn, Cross and PutIn, whose last key movement calls the action taken
// from Moving.
class mg_mgotherside : public PuzzleModule {
  using PuzzleModule::PuzzleModule;
  using Pair = std::array<int, 2>;     // a lock of each column
  using Spots = std::array<Point, 2>;  // of both keys

  Board& GetBoard() override { return board_; }
  std::vector<std::string> Pieces() const override { return {locks}; }

  void Init() override {
    for (const std::string& column : lock_columns) Need(column);
    for (int lock = 1; lock <= LocksBoard::locks; ++lock) {
      OnPress(LockOf(lock), [this, lock] { Choose(lock); });
      Need(LockOf(lock) + "_addclick");
      Need(NumberOf(lock));
      Handler& enter = scene[LockOf(lock)].event_menter;
      // The handler already there is copied into the new one and called first, so the lock keeps
      // what it did before on entering.
      enter = [this, lock, light_up = enter](const ::Event& event) {
        light_up(event);
        // A chosen lock keeps its column's key: entering another lock moves the key only while
        // that column has no choice.
        if (!chosen_[size_t(board_.ColumnOf(lock))]) PutKeyInto(lock);
      };
    }
    for (const std::string& side : mirror_sides) OnPress(side, [this] { HoldMirror(false); });
    OnPress(raise, [this] { HoldMirror(true); });
  }

  void Show() override {
    for (int lock = 1; lock <= LocksBoard::locks; ++lock) {
      Release(lock);
      Lie(lock);
      Fade(NumberOf(lock), board_.IsHome(lock) ? 1 : 0, 0.3);
    }
    for (int column : {0, 1}) Put(KeyOf(column), keys, {rest_x[column], scene[KeyOf(column)].pos_y});
    chosen_ = {};
  }

  // Without it one sees the vault, and no lock can be reached.
  void HoldMirror(bool on) {
    Sound(on ? "audio/level3/aud_show_all_locks" : "audio/level3/aud_hide_all_locks");
    for (const char* seen : {mirror, keys}) Fade(seen, on ? 1 : 0, 0.3);
    for (const std::string& side : mirror_sides) scene[side].input = on;
    scene[locks].input = on;
    scene[raise].input = !on;
  }

  Point PlaceOf(int lock) const {
    // Place 12 is in column 1 and row (12 - 1) % 8 = 3, so its point is 680, 301.
    return {lock_x[board_.ColumnOf(lock)], row_y[(board_.PlaceOf(lock) - 1) % LocksBoard::rows]};
  }

  void Lie(int lock) {
    Put(LockOf(lock), lock_columns[board_.ColumnOf(lock)], PlaceOf(lock));
    // A lock is mirrored while it lies in the other column than its number's: lock 3 at place 10
    // gets -1.
    scene[LockOf(lock)].scale_x = board_.IsInItsColumn(lock) ? 1 : -1;
  }

  // --- Choosing

  void Choose(int lock) {
    Sound("audio/level3/aud_clk_lock");
    int& chosen = chosen_[size_t(board_.ColumnOf(lock))];
    if (chosen) Release(chosen);
    chosen = lock;
    Light(LockOf(lock), 1, "_addclick");
    scene[LockOf(lock)].input = false;
    PutKeyInto(lock);
    // chosen_ is emptied before Exchange gets the pair, so the next press begins a new choice.
    if (chosen_[0] && chosen_[1]) Exchange(std::exchange(chosen_, {}));
  }

  void Release(int lock) {
    Light(LockOf(lock), 0, "_addclick");
    scene[LockOf(lock)].input = true;
  }

  // Out of another lock, along the column and in. A new way takes the place of the one that the key is on.
  void PutKeyInto(int lock) {
    const int column = board_.ColumnOf(lock);
    const Object& key = scene[KeyOf(column)];
    const Point from{key.pos_x, key.pos_y}, to = PlaceOf(lock);
    scene.StopAnimation(KeyOf(column), pos_xy);  // it may be about to leave for another lock
    if (from == to) return;
    // These are end times, not durations: from y 88 to 229 the key is out at 0.1, has gone along
    // at 0.241 and is in at 0.441.
    const double out = 0.1, along = out + std::abs(to.y - from.y) / 1000, in = along + 0.2;
    scene.Animate(KeyOf(column), pos_xy,
                  {{out, Ease::linear, rest_x[column], from.y},
                   {along, Ease::linear, rest_x[column], to.y},
                   {in, Ease::linear, to.x, to.y}},
                  [this] { Sound("audio/level3/aud_key_occusion"); });
  }

  // --- Exchanging: the keys pull both locks out, pass each other and turn over, and put them in.

  void Exchange(Pair pair) {
    // Taken before the board changes, since PlaceOf reads the board and would then answer the new
    // places.
    const Spots places = {PlaceOf(pair[0]), PlaceOf(pair[1])};
    board_.Exchange(pair[0], pair[1]);
    PullWhenKeysAreIn(pair, places, Moving());
  }

  void PullWhenKeysAreIn(Pair pair, Spots places, const Action& exchanged) {
    for (int column : {0, 1}) {
      const Object& key = scene[KeyOf(column)];
      // A key may still be on its way to the lock just chosen, so this tries again until both
      // stand exactly there.
      if (places[size_t(column)] != Point{key.pos_x, key.pos_y})
        return Get<Timing>().DelayFunc(0, [=, this] { PullWhenKeysAreIn(pair, places, exchanged); });
    }
    Sound("audio/level3/aud_change_locks");
    for (int column : {0, 1}) {
      Release(pair[size_t(column)]);
      Put(LockOf(pair[size_t(column)]), KeyOf(column), {});
    }
    const Spots pulled = {{{pulled_x[0], places[0].y}, {pulled_x[1], places[1].y}}};
    MoveKeys(pulled, 0.3, [=, this] { Cross(pair, pulled, [=, this] { PutIn(pair, places, exchanged); }); });
  }

  void Cross(Pair pair, Spots from, const Action& end) {
    // From x 462 and 570 the way is 108 / 1.8 = 60, which brings the keys to 522 and 510, just
    // past each other.
    const Point way{(from[1].x - from[0].x) / 1.8, (from[1].y - from[0].y) / 1.8};
    TurnKeys(0);
    MoveKeys({{{from[0].x + way.x, from[0].y + way.y}, {from[1].x - way.x, from[1].y - way.y}}}, 0.2,
             [=, this] {
               for (int column : {0, 1}) {
                 const std::string lock = LockOf(pair[size_t(column)]);
                 // The locks change keys when these have shrunk to no width, which takes the same
                 // 0.2 seconds as the way; then each key goes back to its own side with the
                 // other's lock.
                 Put(lock, KeyOf(1 - column), {});
                 scene[lock].scale_x *= -1;
               }
               TurnKeys(1);
               MoveKeys(from, 0.2, end);
             });
  }

  void PutIn(Pair pair, Spots places, const Action& exchanged) {
    MoveKeys(places, 0.25, [=, this] {
      // The board has held the new places since Exchange, so Lie takes each lock off its key and
      // sets it down in its new column before the keys go back empty.
      for (int lock : pair) Lie(lock);
      MoveKeys({{{rest_x[0], places[0].y}, {rest_x[1], places[1].y}}}, 0.1, exchanged);
    });
  }

  void MoveKeys(Spots to, double seconds, const Action& end) {
    for (int column : {0, 1}) {
      const Point goal = to[size_t(column)];
      // Both keys take equally long, so only the second carries end; given to both, it would run
      // twice.
      scene.Animate(KeyOf(column), pos_xy, {{seconds, Ease::linear, goal.x, goal.y}},
                    column == 1 ? end : Action());
    }
  }

  void TurnKeys(double width) {
    for (int column : {0, 1})
      scene.Animate(KeyOf(column), &Properties::scale_x,
                    {{0, Ease::linear, 1 - width}, {0.2, Ease::linear, width}});
  }

  LocksBoard board_;
  // Indexed by column; 0 means none, as locks count from 1.
  Pair chosen_ = {};
};

template struct Registered<mg_mgotherside, "mg_mgotherside">;
