#include "console/script.h"

#include <iterator>
#include <sstream>

#include "bot/hand.h"
#include "bot/progress_tools.h"
#include "bot/settings.h"
#include "interface/int_dialog_video.h"
#include "interface/int_inventory.h"
#include "interface/int_tutorial.h"
#include "interface/timing.h"
#include "interface/windows.h"
#include "platform/scene_file.h"
#include "platform/sound_files.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "rules/talks.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/game_config.h"
#include "shared/names.h"
#include "shared/place.h"
#include "shared/profile.h"

namespace {

constexpr char no_story[] = "What is played again has no story to change";

// "key=value" in two; without a value the second part is missing.
std::pair<std::string, std::optional<std::string>> Split(const std::string& text, char at) {
  const size_t place = text.find(at);
  if (place == text.npos) return {text, {}};
  return {text.substr(0, place), text.substr(place + 1)};
}

std::string Switches(const Object& object) {
  const auto on = [](bool flag) { return flag ? "on" : "off"; };
  std::ostringstream text;
  text << " alp=" << object.alp << " visible=" << on(object.visible) << " active=" << on(object.active)
       << " input=" << on(object.input);
  return text.str();
}

std::string Describe(const Scene& scene, const Object& object) {
  std::ostringstream text;
  text << object.name << " in " << scene.Parent(object.name) << ": at=" << object.pos_x << ',' << object.pos_y
       << " z=" << object.pos_z << " size=" << object.draw_width << ',' << object.draw_height
       << " scale=" << object.scale_x << ',' << object.scale_y << " ang=" << object.ang << Switches(object);
  if (!object.text.empty()) text << " text=" << object.text;
  return text.str();
}

}  // namespace

const std::vector<Script::Command> Script::commands = {
    {"happen", "EVENT", "takes the story to the moment right after it", &Script::Happen},
    {"undo", "EVENT", "and all that depends on it", &Script::Undo},
    {"room", "ROOM", "looks there; nothing that one does there counts", &Script::GoToRoom},
    {"zone", "ZONE", "looks closer", &Script::OpenZone},
    {"point", "OBJECT or X,Y", "moves the pointer there", &Script::PointAt},
    {"press", "OBJECT or X,Y", "as the player would", &Script::Press},
    {"drag", "OBJECT ONTO", "as the player would; each can be X,Y, too", &Script::Drag},
    {"give", "ITEM", "puts it into the bar, such as inv_coin", &Script::GiveItem},
    {"take", "ITEM", "out of the bar", &Script::TakeItem},
    {"note", "OBJECT", "opens the note, if it lies in sight", &Script::OpenNote},
    {"message", "MESSAGE", "such as cannotsave", &Script::ShowMessage},
    {"tip", "TIP", "such as tutorial_hint", &Script::ShowTip},
    {"send", "MESSAGE [KEY=VALUE ...]", "such as Event_Level_CheatKeyPressed key=85", &Script::Send},
    {"sound", "SOUND", "such as aud_door_open", &Script::PlaySound},
    {"film", "OBJECT", "such as vid_agency_trip", &Script::PlayFilm},
    {"talk", "TALK SPEAKER ...", "of this place, one speaker for each phrase", &Script::PlayTalk},
    {"create", "OBJECT", "a sprite, to be hung somewhere", &Script::Create},
    {"delete", "OBJECT", "and all that hangs under it", &Script::Delete},
    {"attach", "OBJECT PARENT", "hangs it there", &Script::Attach},
    {"parents", "OBJECT", "all that it hangs under, from the top, and what hides or parks it",
     &Script::Parents},
    {"config", "KEY[=VALUE]", "reads or sets the configuration", &Script::Configure},
    {"profile", "FIELD[=VALUE]", "such as feats/hints=3", &Script::ReadProfile}};

std::vector<std::string> Script::Run(const std::string& line) {
  has_failed = false;
  const auto [word, rest] = Split(line, ' ');
  for (const Command& command : commands) {
    if (word != command.word || !rest) continue;
    std::istringstream lines((this->*command.run)(*rest));
    std::vector<std::string> answer;
    for (std::string each; std::getline(lines, each);) answer.push_back(each);
    return answer;
  }
  if (game.Row(word) && rest.value_or("").empty())
    return {word + (Get<Progress>().IsEventDone(word) ? " has happened" : " has not happened")};
  if (scene.Exists(word)) return {Change(word, rest.value_or(""))};

  const bool is_asked = line == "what else";
  std::vector<std::string> answer = {
      is_asked ? "The console knows:" : Fail("ERROR console can't execute '" + line + "'. It knows:")};
  for (const Command& command : commands)
    answer.push_back(std::string("  ") + command.word + " " + command.rest + "   " + command.what);
  answer.push_back("  OBJECT [at=10,20 alp=0.5 ...]   reads or sets what a scene file tells of it");
  answer.push_back("  EVENT   whether it has happened");
  return answer;
}

std::string Script::Fail(const std::string& why) {
  has_failed = true;
  return why;
}

std::string Script::Happen(const std::string& event) {
  if (!game.Row(event)) return Fail("There is no event " + event);
  if (!Get<ProgressTools>().ReturnToStory()) return Fail(no_story);
  Get<ProgressTools>().ProgressExecute(event);
  return Run(event).front();
}

std::string Script::Undo(const std::string& event) {
  if (!game.Row(event)) return Fail("There is no event " + event);
  if (!Get<ProgressTools>().ReturnToStory()) return Fail(no_story);
  Get<ProgressTools>().Undo({event});
  return Run(event).front();
}

std::string Script::GoToRoom(const std::string& room) {
  if (!hub.Find<Place>(room) || room.starts_with("inv_")) return Fail(room + " is no room");
  if (Get<ProgressTools>().IsInStory())
    Get<ProgressTools>().Look(room);
  else
    Get<Travel>().GotoRoom(room);
  return room;
}

std::string Script::OpenZone(const std::string& zone) {
  if (!Get<Travel>().IsZone(zone)) return Fail(zone + " is no zone");
  Get<Travel>().GotoSubRoom(zone);
  return zone;
}

std::string Script::PointAt(const std::string& object) {
  Hand hand(platform);
  return hand.Show(object) ? "pointed at" : Fail(hand.Obstacle());
}

std::string Script::Press(const std::string& object) {
  Hand hand(platform);
  return hand.Press(object) ? "pressed" : Fail(hand.Obstacle());
}

std::string Script::Drag(const std::string& object_and_target) {
  const auto [object, target] = Split(object_and_target, ' ');
  const auto hand = std::make_shared<Hand>(platform);
  if (!hand->Drag(object, target.value_or(""))) return Fail(hand->Obstacle());
  Get<Timing>().DelayFunc(0.5, [hand] { hand->Drop(); });
  return "dragged";
}

std::string Script::GiveItem(const std::string& item) {
  if (!item.starts_with("inv_") || !scene.Exists(item)) return Fail("There is no item " + item);
  Get<int_inventory>().InventoryItemAdd(item);
  return "given";
}

std::string Script::TakeItem(const std::string& item) {
  if (scene.Parent(item) != "itm_int_inventory_" + item.substr(item.find('_') + 1))
    return Fail(item + " is not in the bar");
  Get<int_inventory>().InventoryItemRemove(item);
  return "taken";
}

std::string Script::OpenNote(const std::string& note) {
  if (!scene.Exists(note + "_big")) return Fail("There is no note " + note);
  if (!Get<int_tutorial>().IsSeen(note)) return Fail(note + " is not in sight");
  scene.Run([open = scene[note].event_mdown, note] { open({note}); });
  return "opened";
}

std::string Script::ShowMessage(const std::string& message) {
  const std::string text = "str_dialog_common_" + message.substr(0, message.find(' '));
  if (!platform.strings.Has(text)) return Fail("There is no message " + message);
  Get<Windows>().Tell(message);
  return "told";
}

// As it looks, wherever the player is and whatever he has read before.
std::string Script::ShowTip(const std::string& tip) {
  static const TutorialPage page;
  if (!platform.strings.Has("str_" + tip)) return Fail("There is no tip " + tip);
  int_tutorial& tips = Get<int_tutorial>();
  if (!tips.is_busy) tips.is_busy = [] { return false; };
  tips.ShowPage(tip, [] { return &page; }, [](const std::string&) {}, {});
  return "shown";
}

std::string Script::Send(const std::string& message) {
  std::istringstream words(message);
  std::string id;
  words >> id;
  if (!platform.messages.IsHeard(id)) return Fail("Nobody hears " + id);
  Record fields;
  for (std::string word; words >> word;) {
    const auto [key, told] = Split(word, '=');
    const std::string value = told.value_or("1");
    char* end;
    const double number = std::strtod(value.c_str(), &end);
    fields[key] = value.empty() || *end ? Value(value) : Value(number);
  }
  try {
    platform.messages.Send(id, fields);
  } catch (const std::out_of_range&) {
    return Fail(id + " needs more fields");
  }
  return "sent";
}

std::string Script::PlaySound(const std::string& sound) {
  const std::string path = Get<Audio>().PathOf(sound);
  if (SoundFile(path).empty() && !IsMusic(path)) return Fail("There is no sound " + sound);
  Get<Audio>().PlayAudio("sfx", sound);
  return sound;
}

std::string Script::PlayFilm(const std::string& film) {
  if (!film.starts_with("vid_") || !scene.Exists(film)) return Fail("There is no film " + film);
  Get<int_dialog_video>().DialogVideoShow(film, [](bool) {});
  return film;
}

std::string Script::PlayTalk(const std::string& talk_and_speakers) {
  std::istringstream words(talk_and_speakers);
  std::string talk;
  words >> talk;
  const std::vector<std::string> speakers{std::istream_iterator<std::string>(words), {}};
  if (speakers.empty()) return Fail("Who speaks?");
  const std::string phrase = "str_" + GetObjectName(Get<Rooms>().GetCurrent()) + "_" + talk + "_";
  for (size_t i = 0; i < speakers.size(); ++i)
    for (const std::string& text : {phrase + std::to_string(i + 1), "str_dialog_character_" + speakers[i]})
      if (!platform.strings.Has(text)) return Fail("There is no text " + text);
  Get<Talks>().DialogCharacterStart(talk, speakers, [] {});
  return talk;
}

// --- Objects

std::string Script::Create(const std::string& object) {
  if (object.empty() || object.find(' ') != object.npos) return Fail("A name is one word");
  if (scene.Exists(object)) return Fail(object + " exists already");
  scene.Create(Kind::sprite, object);
  return Describe(scene, scene[object]);
}

std::string Script::Delete(const std::string& object) {
  if (!scene.Exists(object)) return Fail("there is no " + object);
  scene.Delete(object);
  return "deleted";
}

std::string Script::Attach(const std::string& object_and_parent) {
  const auto [object, parent] = Split(object_and_parent, ' ');
  for (const std::string& name : {object, parent.value_or("")})
    if (!scene.Exists(name)) return Fail("there is no " + name);
  scene.Attach(object, *parent);
  if (scene.Parent(object) != *parent) return Fail(object + " can't hang under itself");
  return Describe(scene, scene[object]);
}

std::string Script::Parents(const std::string& object) {
  if (!scene.Exists(object)) return Fail("there is no " + object);
  std::string lines;
  for (std::string name = object, parent; !name.empty(); name = parent) {
    parent = scene.Parent(name);
    const Object& shown = scene[name];
    const bool is_hidden = !shown.visible || shown.alp <= 0 || shown.scale_x == 0 || shown.scale_y == 0;
    const bool is_parked = name == "room_hub" || (parent.empty() && name != "zt_root");
    lines = name + ":" + Switches(shown) + (is_hidden ? " HIDDEN" : "") + (is_parked ? " PARKED" : "") +
            "\n" + lines;
  }
  return lines;
}

std::string Script::Configure(const std::string& setting) {
  const auto [key, value] = Split(setting, '=');
  for (const std::string& fault : {FaultOfSetting(key, value.value_or("")), FaultOfClicker(key)})
    if (!fault.empty()) return Fail(fault);
  if (value) platform.config.Set(key, *value);
  return key + " = " + platform.config[key];
}

std::string Script::ReadProfile(const std::string& field) {
  const auto [path, value] = Split(field, '=');
  try {
    const nlohmann::json::json_pointer place("/" + path);
    if (value) {
      Get<ProgressTools>().ReturnToStory();  // or it would be forgotten
      nlohmann::json table = ToJson(zt_global);
      table.at(place) = nlohmann::json::parse(*value);
      const StoredProfile changed = ProfileFromJson(table, zt_global);
      if (changed.is_mended || changed.has_lost_story) return Fail(path + " can't be " + *value);
      zt_global = changed.profile;
    }
    return path + " = " + ToJson(zt_global).at(place).dump();
  } catch (const nlohmann::json::exception& error) {
    return Fail(error.what());
  }
}

std::string Script::Change(const std::string& object, const std::string& attributes) {
  std::istringstream words(attributes);
  for (std::string word; words >> word;) {
    const auto [key, value] = Split(word, '=');
    if (const std::string fault = SetAttribute(scene[object], key, value.value_or("")); !fault.empty())
      return Fail(fault);
  }
  return Describe(scene, scene[object]);
}
