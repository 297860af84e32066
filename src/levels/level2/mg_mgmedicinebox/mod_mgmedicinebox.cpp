// The butler's medicine box: of three recipes one is for sore heads, and it wants to be followed.
#include "content/puzzle_module.h"
#include "interface/timing.h"
#include "levels/level2/mg_mgmedicinebox/medicine_board.h"

namespace {

constexpr int recipes = 3, right_recipe = 1;
constexpr double recipe_size = 0.45, looked_at_size = 0.49, recipe_time = 0.4;
constexpr char choice[] = "obj_mgmedicinebox_paper_chose", things[] = "obj_mgmedicinebox_items_up",
               carrier[] = "obj_mgmedicinebox_drag";

std::string Sprite(const std::string& thing) { return "spr_mgmedicinebox_" + thing; }
std::string ClipOf(const std::string& name) { return "anm_mgmedicinebox_" + name; }

// What is put where, and what is seen then. The clip shows it together with these others.
const struct {
  // Rows are read as works[step], so they stand in the order of MedicineStep; a step inserted
  // there needs its row here at the same position. An empty clip means that the thing just fades
  // out.
  const char *thing, *place, *clip, *sound;
  std::vector<std::string> others = {};
} works[medicine_steps] = {
    {"base", "base", "", "aud_pour_medicine"},
    {"yellowFlower", "yellowFlower", "yellowFlower", "aud_knife_flower"},
    {"yellowFlowerCut", "yellowFlowerCut", "", "aud_flask_flower"},
    {"pipette", "pipette", "pipette", "aud_dropper_juice", {"bottle"}},
    {"presser", "berries", "presser", "aud_wooden_masher"},
    {"berries", "berries", "", "aud_drop_ho"},
    {"bowl", "bowl", "bowl", "aud_pour_medicine", {"saucer"}},
    {"matches_drag", "matches", "matches", "aud_match_burner"},
    {"saucer", "saucer", "tablette", "aud_match_saucer"},
};

}  // namespace

// A drop goes from Drop to board_.Do, and then either to PutBack or to PlayWork. Progress is kept
// in board_ alone, and Show sets the pictures from it, so a new picture belongs in State() and a
// new rule in the board.
class mg_mgmedicinebox : public PuzzleModule {
  using PuzzleModule::PuzzleModule;

  static std::string Recipe(int number) { return Sprite("paper_" + std::to_string(number) + "_chose"); }
  static std::string Thing(MedicineStep step) { return Sprite(works[step].thing); }
  Board& GetBoard() override { return board_; }

  void Init() override {
    for (int recipe = 1; recipe <= recipes; ++recipe) MakeRecipe(recipe);
    for (int i = 0; i < medicine_steps; ++i) {
      const auto step = MedicineStep(i);
      const std::string thing = Thing(step);
      homes_[thing] = {scene[thing].pos_x, scene[thing].pos_y};
      OnDrag(
          thing, carrier, [this, thing] { Lift(thing); },
          [this, step](const ::Event& drop) { Drop(step, drop); });
    }
    Need(choice);
    // The names in State() are the same for any board and just the flags change, so this asks for
    // every object that Show will set from the list, however far the work has come.
    for (const auto& [object, is_there] : State()) Need(object);
  }

  // --- The choice

  void MakeRecipe(int recipe) {
    const std::string paper = Recipe(recipe);
    OnPress(paper, [this, recipe] { recipe == right_recipe ? Choose(recipe) : Refuse(recipe); });
    scene[paper].event_menter = [this, paper] { LookAt(paper, looked_at_size, 10); };
    scene[paper].event_mleave = [this, paper] { LookAt(paper, recipe_size, 0); };
  }

  void LookAt(const std::string& paper, double size, double pos_z) {
    // The size also tells entering from leaving: 0.49 is above recipe_size and gives the hand,
    // 0.45 is not and gives the default cursor.
    Get<Cursors>().SetCursor(size > recipe_size ? CURSOR_HAND : CURSOR_DEFAULT);
    scene.Animate(paper, scale_xy, {{0.12, Ease::smooth, size, size}});
    scene[paper].pos_z = pos_z;
  }

  void Choose(int recipe) {
    Sound("audio/aud_find_rune");
    scene.Animate(Recipe(recipe), color_rgb, {{0, Ease::linear, 0.45, 1, 0.45}});
    board_.ChooseRecipe();
    Fade(choice, 0, recipe_time, Moving());
  }

  void Refuse(int recipe) {
    Sound("audio/aud_wrongapply3");
    // The paper turns red at once and is back to white at 0.4. The last callback is empty and
    // matters for its capture: what Hold() returned lives as long as the callback does.
    scene.Animate(Recipe(recipe), color_rgb,
                  {{0, Ease::linear, 1, 0.45, 0.45}, {recipe_time, Ease::linear, 1, 1, 1}},
                  [held = Hold()] {});
  }

  // --- The work

  void Lift(const std::string& thing) {
    // The matches may still be fading from PutBack when they are grabbed again. Without the stop,
    // that fade could go on and make them vanish in the hand.
    scene.StopAnimation(thing, &Properties::alp);
    scene[thing].alp = 1;  // the match was still in its box
    scene[thing + "_sh"].alp = 0;
    Sound("audio/aud_drag_ho");
  }

  void Drop(MedicineStep step, const ::Event& drop) {
    const auto& work = works[step];
    const bool were_mashed = board_.IsMashed();
    const bool is_there = IsDroppedOn(drop, "obj_mgmedicinebox_use_" + std::string(work.place));
    // Do is reached only when the place is right, since || stops at the first true side. It both
    // tests and records the step, so it must not be called for a miss.
    if (!is_there || !board_.Do(step)) {
      if (is_there) Shine(Sprite("paper_1"));  // it isn't its turn
      return PutBack(step);
    }
    std::string clip = work.clip;
    // Masher and berries may come in either order, and the second of them plays the mashing.
    // Masher first: "presser" plays, then the berries' empty clip becomes "berries". Berries
    // first: they fade, then "presser" becomes "berries".
    if (board_.IsMashed() && !were_mashed) clip = "berries";
    PlayWork(step, clip);
  }

  void PutBack(MedicineStep step) {
    const std::string thing = Thing(step);
    Sound("audio/aud_drop_ho");
    Glide(thing, things, homes_[thing]);
    scene[thing + "_sh"].alp = 1;
    // State() has the matches hidden at rest and Lift made them visible, so after a failed drop
    // they have to fade again.
    if (step == burner_lit) Fade(thing, 0, 0.2);
  }

  void PlayWork(MedicineStep step, const std::string& clip) {
    const Action done = Moving();
    if (clip.empty()) {
      Sound("audio/level2/" + std::string(works[step].sound));
      return Fade(Thing(step), 0, 0.4, done);
    }
    scene[Thing(step)].alp = 0;
    for (const std::string& other : works[step].others) scene[Sprite(other)].alp = 0;
    // Whichever came first is still on show: the standing masher as the presser clip, or the
    // waiting berries as berries_drop. The mashing clip takes the place of both.
    if (clip == "berries") scene[ClipOf("presser")].alp = scene[Sprite("berries_drop")].alp = 0;
    Get<Timing>().AnimPlay(ClipOf(clip), done, works[step].sound);
  }

  // What is seen, by how far the work has come.
  std::vector<std::pair<std::string, bool>> State() const {
    const auto is = [this](MedicineStep step) { return board_.IsDone(step); };
    const bool is_mashed = board_.IsMashed();
    // Of baseWhite, baseGreen and baseOrange just one is on until the paste leaves the bowl: white
    // before the juice, green after it, orange when mashed. Once paste_on_saucer is done, none is.
    std::vector<std::pair<std::string, bool>> state = {
        {Sprite("base"), true},
        {ClipOf("base"), !is(powder_in_bowl)},
        {Sprite("bowl"), is(powder_in_bowl)},
        {Sprite("baseWhite"), !is(juice_in_bowl)},
        {Sprite("baseGreen"), is(juice_in_bowl) && !is_mashed},
        {Sprite("baseOrange"), is_mashed && !is(paste_on_saucer)},
        {Sprite("paste_sh"), !is(paste_on_saucer)},
        {Sprite("berries_drop"), is(berries_in_bowl) && !is_mashed},
        {Sprite("yellowFlower"), !is(flower_cut)},
        {ClipOf("yellowFlower"), false},
        {Sprite("yellowFlowerCut"), is(flower_cut) && !is(flower_in_flask)},
        {ClipOf("yellowFlowerCut"), !is(flower_in_flask)},
        {Sprite("bottle"), is(flower_in_flask)},
        {Sprite("pipette"), true},
        {ClipOf("pipette"), false},
        {Sprite("presser"), board_.CanTake(masher_in_bowl)},
        {ClipOf("presser"), !board_.CanTake(masher_in_bowl)},
        {Sprite("berries"), !is(berries_in_bowl)},
        {ClipOf("berries"), false},
        {ClipOf("bowl"), false},
        {Sprite("saucer"), !is(saucer_heated)},
        {Sprite("saucerOrange"), is(paste_on_saucer)},
        {Sprite("matches_drag"), false},
        {ClipOf("matches"), false},
        {ClipOf("fire"), is(burner_lit) && !is(saucer_heated)},
        {ClipOf("tablette"), false},  // they hop into their tin
    };
    int line = 0;  // of the recipe
    // Seven lines stand for nine steps: flower_cut has no tick, and masher and berries share the
    // fourth. burner_lit comes before paste_on_saucer here, unlike in the enum, which fits the
    // board's rule that the paste waits for a lit burner.
    for (const bool is_done : {is(powder_in_bowl), is(flower_in_flask), is(juice_in_bowl), is_mashed,
                               is(burner_lit), is(paste_on_saucer), is(saucer_heated)}) {
      const std::string tick = Sprite("done" + std::to_string(++line));
      state.insert(state.end(), {{tick, is_done}, {tick + "_big", is_done}});
    }
    return state;
  }

  void Show() override {
    scene[choice].alp = board_.HasRecipe() ? 0 : 1;
    scene[choice].input = !board_.HasRecipe();
    scene[things].input = board_.HasRecipe() && !board_.IsSolved();
    for (int step = 0; step < medicine_steps; ++step) {
      const std::string thing = Thing(MedicineStep(step));
      Put(thing, things, homes_[thing]);
      // CanTake lets base, pipette and matches be lifted even when their steps are done. Do
      // refuses the repeat, and Drop puts them back.
      scene[thing].input = board_.CanTake(MedicineStep(step));
      scene[thing + "_sh"].alp = 1;
    }
    for (const auto& [object, is_there] : State()) scene[object].alp = is_there ? 1 : 0;
  }

  MedicineBoard board_;
  std::map<std::string, Point> homes_;
};

template struct Registered<mg_mgmedicinebox, "mg_mgmedicinebox">;
