/*
 * Lays a console over the running game and turns keys, presses and typed lines into cheats, events
 * and looks at places. Messages and log lines come in through what the constructor hooks up. Open
 * builds the bar, ShowPage swaps the page below it, and that page's Fill method hands its rows to
 * list_. The bar and its page hang under one object, which Open makes anew from is_open_, page_
 * and searched_ when a level has started. While the console is open a timer runs Tick, which
 * refreshes the state and searches for what is typed.
 */
#include "console/console.h"

#include <algorithm>

#include "bot/progress_tools.h"
#include "console/script.h"
#include "interface/int_lock.h"
#include "rules/hints.h"
#include "rules/travel.h"
#include "shared/names.h"

namespace {

// `said` stands before a typed line in the log, and Enter looks for it there to scroll to that
// line.
constexpr char said[] = "> ", console_bar[] = "cheater", corner[] = "spr_cheater_corner",
               field[] = "ted_cheater";
constexpr int tab = 9, shift = 16, plus = 107, minus = 109, f1 = 112, f12 = 123, above_tab = 192;
constexpr double tick = 0.2, usual_row = 26, row_for_fingers = 44;
// longest_line counts bytes, not letters; FillLog sees to it that no letter is split.
constexpr size_t most_lines = 1000, longest_line = 140;
constexpr Colour grey{0.85, 0.85, 0.8}, lit{1, 0.85, 0.4}, dark{0.1, 0.1, 0.1};

// By the kind of an event or a place.
const std::map<std::string, Colour> colours = {
    {"use", {1, 0.8, 0.8}},  {"get", {0.8, 1, 0.8}},   {"see", {0.85, 0.55, 0.35}},
    {"opn", {0, 0, 0}},      {"win", {0.9, 0.3, 0.9}}, {"dlg", {0, 0.8, 0.8}},
    {"rm", {1, 0.85, 0.85}}, {"ho", {1, 1, 0.85}},     {"mg", {1, 0.85, 1}}};

Colour ColourOf(const std::string& name) {
  const auto found = colours.find(GetObjectPrefix(name));
  return found == colours.end() ? Colour() : found->second;
}

// Takes 0.4 from each part that is brighter than that: {1, 0.8, 0.8} becomes {0.6, 0.4, 0.4}.
// Darker parts stay, so none falls below 0, and black remains black.
Colour Darker(const Colour& colour) {
  const auto part = [](double light) { return light > 0.4 ? light - 0.4 : light; };
  return {part(colour.r), part(colour.g), part(colour.b)};
}

}  // namespace

// The flag marks pages that need a story; ShowBar and ShowPage leave them out in the menu and in
// replays. The names are compared as text elsewhere, "Log" in Open and Enter and "Events" in
// ShowField, so a new name has to be changed there too.
const std::vector<Console::Page> Console::pages = {
    {"Rooms", "Press a place to look at it. Nothing that you do there counts", true, &Console::FillRooms},
    {"Events", "A press takes the story there. D: in an opened item, M: item used again", true,
     &Console::FillEvents},
    {"Cheats", "Type to search. Letters are short cuts while no page is open", false, &Console::FillCheats},
    {"Log", "Say what to do, such as: happen get_cipher", false, &Console::FillLog}};

// All that is hooked up here holds `this`, so the console must stay in its place as long as the
// game can call it.
Console::Console(Application& game) : game_(game) {
  Messages& messages = game.platform.messages;
  subscriptions_.push_back(
      messages.Subscribe("Event_Level_CheatKeyPressed", [this](const Record& fields, Record&) {
        const auto alt = fields.find("alt");
        const auto key = fields.find("key");
        // KeyPressed needs the hub, so a key that comes while there is none is dropped.
        if (game_.hub && key != fields.end())
          KeyPressed(int(key->second.Number()), alt != fields.end() && alt->second.Flag());
      }));
  // What the console has drawn is made again for the new level, and the switches are applied
  // again. searched_ holds what was typed at the last Tick, so an open console gets its text back.
  subscriptions_.push_back(messages.Subscribe("Event_Level_Started", [this](const Record&, Record&) {
    MakeCorner();
    overlay_.Show();
    switches_.Apply();
    if (is_open_) Open(searched_);
  }));
  subscriptions_.push_back(messages.Subscribe("Command_Interface_UpdateTextures",
                                              [this](const Record&, Record&) { MakeCorner(); }));
  subscriptions_.push_back(
      messages.Subscribe("Event_Android_BackPressed", [this](const Record&, Record&) { review_.Finish(); }));
  // Keeps the last 1000 lines, and the oldest goes first. A Log page that is already open doesn't
  // grow by this: its rows are made when the page is filled.
  game.platform.on_log = [this](const std::string& line) {
    log_.push_back(line);
    if (log_.size() > most_lines) log_.pop_front();
  };
}

// --- Keys

void Console::KeyPressed(int key, bool with_alt) {
  // The order matters: the size of the mark and F12 work during a review as well, and the line
  // after them keeps all other keys away from the game until it ends.
  if (key == plus) return review_.SizeMark(0.1);
  if (key == minus) return review_.SizeMark(-0.1);
  if (key == f12) return ReviewMode();
  if (review_.IsOn()) return;
  if (key == above_tab || (key == f1 && with_alt)) return Toggle();
  const bool is_digit = key >= '1' && key <= '9';
  // Function keys, and digits with Alt, work even while someone types. Other keys, such as Q or
  // Delete, belong to the text then.
  if ((key < f1 || key > f12) && !(is_digit && with_alt)) {
    if (game_.platform.input().IsTyping()) return;
  }
  if (overlay_.MoveObject(key)) return;
  // A digit needs Alt, and any other key must come without it. The first entry with the key is
  // used, so the order in AllCheats decides between two that share one.
  for (const Cheat& cheat : AllCheats())
    if (cheat.key == key && with_alt == is_digit) return Use(cheat);
}

void Console::Use(const Cheat& cheat) {
  // Ending a look puts all back as it stood before, so a change that is to last has to come after
  // that.
  if (cheat.is_kept) Get<ProgressTools>().ReturnToStory();
  const std::string done = cheat.use();
  if (!done.empty()) game_.platform.Log(game_.platform.LocalTime() + " " + done);
}

std::vector<Cheat> Console::AllCheats() {
  std::vector<Cheat> all = Get<Cheats>().All();
  const std::vector<Cheat> others = {
      {'T', "T", "The bot plays, or stops", [this] { return StartStopBot(); }},
      {f12, "F12", "Review: notes on the screen, and a picture of it", [this] { return ReviewMode(), ""; }},
      {0, "", "All is large enough for fingers, or as usual",
       [this] {
         // Row() answers differently from here on, so the corner and an open bar are built again
         // in the new size.
         is_for_fingers_ = !is_for_fingers_;
         MakeCorner();
         if (is_open_) Open();
         return is_for_fingers_ ? "The console is made for fingers" : "The console is as usual";
       }},
      {tab, "Tab", "What takes a press is lit, or not",
       [this] { return overlay_.ToggleLights() ? "What takes a press is lit" : "Nothing is lit"; }},
      {0, "", "The frame rate stays on the screen, or not",
       [this] { return overlay_.ToggleRate() ? "The frame rate is shown" : "The frame rate is hidden"; }},
      {'Z', "Z", "Chooses what is seen under the pointer; the number pad moves it",
       [this] { return ">> " + overlay_.ChooseObject(); }},
      {'X', "X", "... and this tells where it is", [this] { return "|| " + overlay_.WhereIsObject(); }},
      {shift, "Shift", "... in steps of 10, or of 1",
       [this] { return overlay_.ToggleLargeSteps() ? "Steps of 10" : "Steps of 1"; }}};
  for (const std::vector<Cheat>& more : {switches_.All(), others})
    all.insert(all.end(), more.begin(), more.end());
  return all;
}

void Console::ReviewMode() {
  review_.ReviewMode();
  // The field gets the typing back after a review, but it exists only while a page is open.
  if (!review_.IsOn() && !page_.empty()) game_.platform.input().SetFocus(field);
}

std::string Console::StartStopBot() {
  // A bot that has ended doesn't count as playing, so the next press starts a new one instead of
  // stopping the old.
  const bool plays = bot && !bot->HasEnded();
  if (plays) bot->Interrupt();
  bot.reset();
  // Done before a new bot is made, so that it plays the story and not a place that was merely
  // looked at. In the menu no bot is made, and the answer says so.
  Get<ProgressTools>().ReturnToStory();
  if (!plays && !game_.hub->is_inmenunow) bot.emplace(game_);
  if (is_open_) ShowPage("");  // a list would lie over what it presses
  return bot ? "The bot plays" : "No bot plays";
}

// --- The bar

double Console::Row() const { return is_for_fingers_ ? row_for_fingers : usual_row; }

// It shows when the pointer comes there.
void Console::MakeCorner() {
  if (!game_.platform.config.Flag("developer")) return;
  // The left edge of the window, measured in a picture 1024 wide: at a width of 1366 it lies at
  // -171.
  PutPlate(game_, "zt_root",
           {.name = "corner",
            .area = {(1024 - game_.platform.ApplicationWidth()) / 2, 0, Row(), Row()},
            .text = "=",
            .press = [this] { Toggle(); }});
  Object& plate = scene()[corner];
  plate.alp = 0;
  // Above the bar, which has 1e4, so that the same corner also closes the console.
  plate.pos_z = 1e5;
  // Looked up by name at each call, because MakeCorner may have replaced the object that `plate`
  // refers to.
  plate.event_menter = [this] { scene()[corner].alp = 1; };
  plate.event_mleave = [this] { scene()[corner].alp = 0; };
}

void Console::Toggle() {
  is_open_ = !is_open_;
  // Forgotten both ways, so the console opens with its bar alone. The timer hangs on the bar and
  // goes with it.
  page_.clear();
  is_open_ ? Open() : scene().Delete(console_bar);
}

// `typed` is taken by value: callers pass searched_, which ShowPage empties before the text is put
// back.
void Console::Open(std::string typed) {
  Object& console = scene().Create(Kind::plain, console_bar);
  console.pos_z = 1e4;
  scene().Attach(console_bar, "zt_root");
  scene().Create(Kind::timer, "tmr_cheater");
  scene().Attach("tmr_cheater", console_bar);
  const double row = Row();
  list_.row_height = is_for_fingers_ ? 40 : 22;
  // What is left below three rows: the state, the buttons and the field. With rows of 26 the list
  // starts at 80 and is 688 high.
  list_.area = {0, 3 * row + 2, 1024, 768 - 3 * row - 2};
  PutPlate(game_, console_bar, {.name = "state", .area = {row, 0, 1024 - row, row}, .colour = dark});
  ShowPage(page_);
  scene()[field].text = typed;
  // On other pages searched_ stays empty, so Tick notices the difference and searches again for
  // what was typed.
  if (page_ == "Log") searched_ = typed;  // it was said, not sought
  Tick();
}

void Console::ShowBar() {
  const double row = Row();
  // Each button moves x on by 100, so the order of the calls below is the order on the screen.
  double x = row;  // right of the corner
  const auto button = [&](const std::string& name, bool is_on, Action press) {
    PutPlate(game_, console_bar,
             {.name = name,
              .area = {x, row, 100, row},
              .text = name,
              .press = std::move(press),
              .colour = is_on ? lit : grey});
    x += 100;
  };
  const bool is_in_story = Get<ProgressTools>().IsInStory();
  for (const Page& page : pages)
    if (is_in_story || !page.is_of_story)
      button(page.name, page_ == page.name,
             [this, name = page.name] { ShowPage(page_ == name ? "" : name); });
  // What follows acts on the story, and there is none to act on.
  if (!is_in_story) return;
  button("Next event", false, [this] { Get<ProgressTools>().ProgressStep(); });
  button("Bot", bot && !bot->HasEnded(), [this] { StartStopBot(); });
  if (Get<ProgressTools>().IsLook())
    button("End look", true, [this] { Get<ProgressTools>().ReturnToStory(); });
}

// A name that is no page, such as "", closes the open one. So does a story page when there is no
// story, for instance when Open comes back to "Events" in the menu.
void Console::ShowPage(const std::string& name) {
  for (const char* part : {"cheater_list", "cheater_field", "cheater_keyboard", "spr_cheater_preview"})
    scene().Delete(part);
  const auto page = std::ranges::find(pages, name, &Page::name);
  const bool is_there = page != pages.end() && (!page->is_of_story || Get<ProgressTools>().IsInStory());
  page_ = is_there ? name : "";
  // The new field starts empty, and so must this, or Tick would take the difference for something
  // typed.
  searched_.clear();
  // Comes after page_ is set, since the button of the open page is lit by it.
  ShowBar();
  if (!is_there) return;
  ShowField(page->help);
  (this->*page->fill)();
  game_.platform.input().SetFocus(field);
}

// --- What is typed searches the page, and the Enter key has it done.

void Console::ShowField(const std::string& help) {
  const std::string hub = "cheater_field";
  const double row = Row(), left = row, y = 2 * row;
  scene().Create(Kind::plain, hub);
  scene().Attach(hub, console_bar);
  PutPlate(game_, hub, {.name = "field", .area = {left, y, 500, row}, .text = help});
  scene()["txt_cheater_field"].font = {0.55, 0.55, 0.55};
  Object& entry = scene().Create(Kind::entry, field);
  entry.disprawtext = true;
  entry.align = 0;
  entry.fontsize = 15;
  entry.font = {0, 0, 0};
  // Counted from the middle of the plate, which is 500 wide: the text starts 6 to the right of its
  // left edge. The rectangle below goes back by those 6, so a press anywhere on the plate reaches
  // the field.
  entry.pos_x = 6 - 250;
  entry.inputrect = Rect{-6, -row / 2, 500, row};
  entry.event_enter = [this] { Enter(); };
  scene().Attach(field, "spr_cheater_field");
  PutPlate(game_, hub, {.name = "found", .area = {left + 500, y, 100, row}, .colour = dark});

  double x = left + 600;
  const auto button = [&](const std::string& name, Action press) {
    PutPlate(
        game_, hub,
        {.name = name, .area = {x, y, 100, row}, .text = name, .press = std::move(press), .colour = grey});
    x += 100;
  };
  button("Clear", [this] { scene()[field].text.clear(); });
  button("Keyboard", [this] { keyboard_.Toggle(); });
  if (page_ == "Events")
    button(is_show_done_ ? "Hide done" : "Show done", [this] {
      is_show_done_ = !is_show_done_;
      ShowPage(page_);
    });
}

void Console::Enter() {
  // A copy, because closing the page deletes the field that holds the text.
  const std::string line = scene()[field].text;
  if (line.empty()) return;
  game_.platform.Log(said + line);
  ShowPage("");  // keys that it sends are short cuts
  for (const std::string& answer : Get<Script>().Run(line)) game_.platform.Log(answer);
  // The line may have closed the console, and then no page must be drawn.
  if (!is_open_) return;
  ShowPage("Log");
  list_.ShowLast(said);
  // Both get the line, so that Tick doesn't search the log for a command that was just carried
  // out.
  scene()[field].text = searched_ = line;
  game_.platform.input().SetFocus(field);
}

// --- How things stand

void Console::Tick() {
  scene()["txt_cheater_state"].text = State();
  const std::string typed = scene()[field].text;
  scene()["txt_cheater_field"].visible = typed.empty();
  // Tick comes five times a second, but the list is searched only when the text has changed since
  // the last time.
  if (typed != searched_) {
    searched_ = typed;
    const int found = list_.Search(typed);
    scene()["txt_cheater_found"].text = typed.empty() ? ""
                                        : found == 0  ? "Not found"
                                                      : "Found: " + std::to_string(found);
  }
  // Each run arms the next one; without this the state would stand still and typing would find
  // nothing.
  scene().Arm("tmr_cheater", tick, [this] { Tick(); });
}

std::string Console::State() {
  std::string state = game_.hub->is_inmenunow ? "menu" : game_.zt_global.Played().common.chapter;
  std::vector<std::string> places = Get<Travel>().GetPlacesShown();  // from what lies on top
  // Read from the back, so that the room comes first and what lies over it follows, as in " /
  // rm_agency / zz_desktop".
  for (; !places.empty(); places.pop_back()) state += " / " + places.back();
  if (Get<ProgressTools>().IsLook()) state += "   ONLY A LOOK";
  if (Get<int_lock>().IsLocked()) state += "   LOCKED";
  if (Get<ProgressTools>().IsInStory()) state += "   next: " + Get<ProgressTools>().ProgressFind();

  return state + "   " + overlay_.FrameRate() + "; draws: " + std::to_string(game_.platform.drawn.pictures) +
         ";   ver: " + game_.platform.config["project.version"];
}

// --- The pages

void Console::FillRooms() {
  std::vector<ListRow> rows;
  for (const std::string& name : game_.game.room_names) {
    if (name.starts_with("inv_")) continue;  // opened from the bar
    const auto go = [this, name] {
      // The page closes after the look has begun, or the list would cover the place.
      Get<ProgressTools>().Look(name);
      ShowPage("");
    };
    rows.push_back({name, go, ColourOf(name), scene()[name].res, game_.platform.strings[name]});
  }
  list_.Show(rows);
}

// In front of an event stands "D" when it happens in an opened item, and "M" when its item is used again. A
// frame marks what gives an item that can be opened.
void Console::FillEvents() {
  const auto& hints = Get<Hints>().hint;
  const auto marks = [&](const ProgressRow& event) -> std::string {
    const auto hint = hints.find(event.event);
    const std::string item = hint == hints.end() ? "" : hint->second.inv_obj;
    // The event's own hint is counted as well, so more than 1 means that another event uses the
    // item too. An event without an item gets no mark.
    const bool is_used_again = !item.empty() && std::ranges::count_if(hints, [&](const auto& other) {
                                                  return other.second.inv_obj == item;
                                                }) > 1;
    return std::string(event.place.starts_with("inv_") ? "D " : "") + (is_used_again ? "M " : "");
  };
  std::vector<ListRow> rows;
  std::map<std::string, size_t> row_of;
  for (const ProgressRow& event : game_.game.progress_names_room) {
    const bool is_done = Get<ProgressTools>().IsDone(event.event);
    // Left out before it gets a row, so later steps don't find it in row_of either.
    if (is_done && !is_show_done_) continue;
    const Colour colour = ColourOf(event.event);
    const auto execute = [this, name = event.event] {
      Get<ProgressTools>().ProgressExecute(name);
      ShowPage("");
    };
    // For "get_ipfolder" this looks for "deploy_inv_ipfolder".
    const bool gives_place = scene().Exists("deploy_inv_" + GetObjectName(event.event));
    row_of[event.event] = rows.size();
    rows.push_back({.text = marks(event) + event.event,
                    .press = execute,
                    .colour = is_done ? Darker(colour) : colour,
                    .is_framed = event.event.starts_with("get_") && gives_place});
  }
  // A second pass, since an event may change one that stands further down and had no row number
  // before. Changed events that are hidden have no row and are passed over.
  for (const auto& [event, row] : row_of)
    for (const std::string& changed : Get<ProgressTools>().Changed(event))
      if (row_of.contains(changed)) rows[row].with.push_back(row_of[changed]);
  list_.Show(rows);
}

void Console::FillCheats() {
  std::vector<ListRow> rows;
  // Each function keeps its own copy of the cheat, because the list from AllCheats is gone after
  // the loop.
  for (const Cheat& cheat : AllCheats())
    rows.push_back(
        {cheat.key_name + (cheat.key_name.empty() ? "" : ":  ") + cheat.text, [this, cheat] { Use(cheat); }});
  list_.Show(rows, 2);
}

void Console::FillLog() {
  std::vector<ListRow> rows;
  // A copy, as the line is cut up below while log_ keeps it whole. The colour is chosen before
  // that, so all pieces of an error look alike.
  for (std::string line : log_) {
    const Colour colour = line.starts_with("error")     ? Colour{1, 0.7, 0.7}
                          : line.starts_with("warning") ? Colour{1, 0.9, 0.6}
                                                        : Colour();
    while (line.size() > longest_line) {
      // Cuts after the last space or comma within the first 140 bytes: one at index 131 gives a
      // row of 132. Without any, npos + 1 wraps to 0, which the next line turns into a cut at 140.
      // Bytes that continue a UTF-8 letter begin with the bits 10, so the cut then moves back to
      // where that letter starts.
      size_t end = line.find_last_of(" ,", longest_line - 1) + 1;
      if (end == 0) end = longest_line;
      while ((line[end] & 0xC0) == 0x80) --end;  // not inside a letter
      rows.push_back({line.substr(0, end), {}, colour});
      line.erase(0, end);
    }
    rows.push_back({line, {}, colour});
  }
  list_.Show(rows, 1);
  // The newest lines stand at the end, so the page opens there.
  list_.ShowLast();
}
