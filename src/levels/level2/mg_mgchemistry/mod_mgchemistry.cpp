// The weed killer: four flasks of nine, poured into a bottle one after the other. The cards on the wall tell
// which: they show how a weed fades.
#include <algorithm>

#include "content/code_puzzle.h"
#include "interface/timing.h"

namespace {

// Runs a code puzzle whose buttons are nine flasks. Init notes where each flask stands, and Show
// rebuilds the whole picture from board_.Presses(). Respond animates the pouring of the newest
// press and returns how long that takes; Refuse plays the wrong brew and then refills the flasks.
// Init has to run before the other two, since homes_ would give a default Point for a flask it
// does not know.
constexpr int flasks = 9, signs_on_bottle = 4;
constexpr char clear_water[] = "spr_mgchemistry_water_default", wrong_brew[] = "anm_mgchemistry_wrong",
               pictures[] = "assets/levels/level2/mg_mgchemistry/";
constexpr Point over_bottle{448, 244};
constexpr double tipped = -1.9;
constexpr double there = 0.5, pouring = 0.8, poured = 1.6;  // seconds since the press
constexpr double refill_time = 0.6;

std::string Flask(int flask) { return "anm_mgchemistry_use_flask" + std::to_string(flask); }
std::string Water(int flask) { return "spr_mgchemistry_water" + std::to_string(flask); }
std::string SignOnBottle(size_t place) { return "spr_mgchemistry_bottle_symbol" + std::to_string(place); }

}  // namespace

class mg_mgchemistry : public CodePuzzle {
 public:
  // The code must not be longer than signs_on_bottle: a fifth press would mark a sprite that Init
  // has not asked for.
  explicit mg_mgchemistry(Hub& hub) : CodePuzzle(hub, {.signs = flasks, .code = {9, 7, 4, 5}}) {}

  void Init() override {
    CodePuzzle::Init();
    for (int flask = 1; flask <= flasks; ++flask) {
      Need(Flask(flask));
      Need(Water(flask));
      homes_[flask] = {scene[Flask(flask)].pos_x, scene[Flask(flask)].pos_y};
    }
    for (const char* object : {clear_water, wrong_brew}) Need(object);
    for (size_t place = 1; place <= signs_on_bottle; ++place) Need(SignOnBottle(place));
  }

 private:
  std::string Sign(int flask) const override { return "obj_mgchemistry_button" + std::to_string(flask); }
  std::vector<std::string> Pieces() const override { return {"obj_mgchemistry_bottle_symbols"}; }

  void Show() override {
    CodePuzzle::Show();
    for (int flask = 1; flask <= flasks; ++flask) {
      // Place, angle and picture are all set back, because Respond moves the flask, tilts it and
      // swaps in its tipped picture.
      Put(Flask(flask), scene.Parent(Flask(flask)), homes_[flask]);
      scene[Flask(flask)].ang = 0;
      scene[Flask(flask)].res = pictures + Flask(flask);
      scene[Flask(flask)].alp = board_.IsPressed(flask) ? 0 : 1;
      scene[Water(flask)].alp = ShareOf(flask, board_.Presses());
    }
    scene[clear_water].alp = board_.Presses().empty() ? 1 : 0;
    scene[wrong_brew].alp = 0;
    for (size_t place = 1; place <= signs_on_bottle; ++place) {
      // Places count from one, presses from zero. After two presses places 1 and 2 are marked; the
      // test keeps Mark from reading past the end for 3 and 4.
      const bool is_marked = place <= board_.Presses().size();
      if (is_marked) Mark(place);
      scene[SignOnBottle(place)].alp = is_marked ? 1 : 0;
    }
  }

  void Mark(size_t place) {
    scene[SignOnBottle(place)].res =
        std::string(pictures) + "symbol_" + std::to_string(board_.Presses()[place - 1]);
  }

  double Respond(int flask) override {
    HoldFor(poured);
    Sound("audio/level2/aud_clk_glass_pour");
    const std::string tipping = Flask(flask);
    const Point home = homes_[flask];
    scene.Animate(tipping, pos_xy,
                  {{0, Ease::linear, home.x, home.y}, {there, Ease::smooth, over_bottle.x, over_bottle.y}});
    // The tilt runs from 0.25 to 0.8 seconds, so it begins before the flask arrives at 0.5. The
    // tipped picture comes in halfway, at 0.525.
    scene.Animate(tipping, &Properties::ang, {{there / 2, Ease::linear, 0}, {pouring, Ease::smooth, tipped}});
    // Its liquid stays level while the flask turns.
    Get<Timing>().DelayFunc((there / 2 + pouring) / 2,
                            [this, tipping] { scene[tipping].res = pictures + tipping + "_tipped"; });
    scene.Animate(tipping, &Properties::alp, {{poured - 0.3, Ease::linear, 1}, {poured, Ease::linear, 0}});

    // The new press must already be on the board: its place is the size of the list, and dropping
    // the last entry gives the mixture before it.
    const std::vector<int>& all = board_.Presses();
    const size_t place = all.size();
    Mark(place);
    Turn(SignOnBottle(place), 0, 1);
    const std::vector<int> before(all.begin(), all.end() - 1);
    for (const int poured_in : all)
      Turn(Water(poured_in), ShareOf(poured_in, before), ShareOf(poured_in, all));
    if (place == 1) Turn(clear_water, 1, 0);
    if (board_.IsSolved()) Get<Timing>().DelayFunc(poured, [this] { Sound("aud_chemistry_copmlete"); });
    return poured;
  }

  // While the flask runs out.
  void Turn(const std::string& object, double from, double to) {
    scene.Animate(object, &Properties::alp, {{pouring, Ease::linear, from}, {poured, Ease::smooth, to}});
  }

  // How much of a flask's colour is seen, so that all are mixed alike: the waters lie over each other.
  static double ShareOf(int flask, const std::vector<int>& mixed) {
    // Without this a flask lower than all those in the mixture would count nothing and divide by
    // zero.
    if (std::ranges::find(mixed, flask) == mixed.end()) return 0;
    // This relies on higher numbers lying over lower ones. For 9, 7, 4 and 5 the shares are 1/4,
    // 1/3, 1 and 1/2: the 9 on top covers a quarter, the 7 a third of the remaining three
    // quarters, and so on, a quarter each.
    return 1.0 / double(std::ranges::count_if(mixed, [flask](int other) { return other <= flask; }));
  }

  // The weed thrives on it. Then the flasks are full again.
  void Refuse(Action end) override {
    Sound("audio/aud_wrongapply3");
    // The presses are copied into the callback, so the loop still knows the flasks whatever end()
    // does to the board.
    Get<Timing>().AnimPlay(wrong_brew, [this, end = std::move(end), poured_in = board_.Presses()] {
      end();
      for (const int flask : poured_in) {
        // Opacity is set again after end(), so that the refill starts from the poured state even
        // if the scene has been redrawn.
        scene[Flask(flask)].alp = 0;
        Fade(Flask(flask), 1, refill_time);
        scene[Water(flask)].alp = ShareOf(flask, poured_in);
        Fade(Water(flask), 0, refill_time);
      }
    });
  }

  std::map<int, Point> homes_;
};

template struct Registered<mg_mgchemistry, "mg_mgchemistry">;
