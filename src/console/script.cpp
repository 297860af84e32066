#include "console/script.h"

#include <sstream>

#include "bot/hand.h"
#include "bot/progress_tools.h"
#include "platform/scene_file.h"
#include "rules/progress.h"
#include "rules/travel.h"
#include "shared/profile.h"

namespace {

// "key=value" in two; without a value the second part is missing.
std::pair<std::string, std::optional<std::string>> Split(const std::string& text, char at) {
  const size_t place = text.find(at);
  if (place == text.npos) return {text, {}};
  return {text.substr(0, place), text.substr(place + 1)};
}

std::string Describe(const Scene& scene, const Object& object) {
  const auto on = [](bool flag) { return flag ? "on" : "off"; };
  std::ostringstream text;
  text << object.name << " in " << scene.Parent(object.name) << ": at=" << object.pos_x << ',' << object.pos_y
       << " z=" << object.pos_z << " size=" << object.draw_width << ',' << object.draw_height
       << " scale=" << object.scale_x << ',' << object.scale_y << " ang=" << object.ang
       << " alp=" << object.alp << " visible=" << on(object.visible) << " active=" << on(object.active)
       << " input=" << on(object.input);
  if (!object.text.empty()) text << " text=" << object.text;
  return text.str();
}

}  // namespace

const std::vector<Script::Command> Script::commands = {
    {"happen", "EVENT", "and all that it needs", &Script::Happen},
    {"undo", "EVENT", "and all that depends on it", &Script::Undo},
    {"room", "ROOM", "looks there; nothing that one does there counts", &Script::GoToRoom},
    {"zone", "ZONE", "looks closer", &Script::OpenZone},
    {"press", "OBJECT", "as the player would", &Script::Press},
    {"send", "MESSAGE", "such as Command_Pause_Show", &Script::Send},
    {"config", "KEY[=VALUE]", "reads or sets the configuration", &Script::Configure},
    {"profile", "FIELD[=VALUE]", "such as feats/hints=3", &Script::ReadProfile}};

std::vector<std::string> Script::Run(const std::string& line) {
  const auto [word, rest] = Split(line, ' ');
  for (const Command& command : commands)
    if (word == command.word && rest) return {(this->*command.run)(*rest)};
  if (game.Row(word))
    return {word + (Get<Progress>().IsEventDone(word) ? " has happened" : " has not happened")};
  if (scene.Exists(word)) return {Change(word, rest.value_or(""))};

  std::vector<std::string> answer = {"ERROR console can't execute '" + line + "'. It knows:"};
  for (const Command& command : commands)
    answer.push_back(std::string("  ") + command.word + " " + command.rest + "   " + command.what);
  answer.push_back("  OBJECT [at=10,20 alp=0.5 ...]   reads or sets what a scene file tells of it");
  answer.push_back("  EVENT   whether it has happened");
  return answer;
}

std::string Script::Happen(const std::string& event) {
  if (!game.Row(event)) return "There is no event " + event;
  Get<ProgressTools>().HappenWithNeeds(event);
  return Run(event).front();
}

std::string Script::Undo(const std::string& event) {
  if (!game.Row(event)) return "There is no event " + event;
  Get<ProgressTools>().Undo({event});
  return Run(event).front();
}

std::string Script::GoToRoom(const std::string& room) {
  if (!scene.Exists(room)) return "There is no room " + room;
  if (Get<ProgressTools>().IsInStory())
    Get<ProgressTools>().Look(room);
  else
    Get<Travel>().GotoRoom(room);
  return room;
}

std::string Script::OpenZone(const std::string& zone) {
  Get<Travel>().GotoSubRoom(zone);
  return zone;
}

std::string Script::Press(const std::string& object) {
  Hand hand(platform);
  return hand.Press(object) ? "pressed" : hand.Obstacle();
}

std::string Script::Send(const std::string& message) {
  platform.messages.Send(message);
  return "sent";
}

std::string Script::Configure(const std::string& setting) {
  const auto [key, value] = Split(setting, '=');
  if (value) platform.config.Set(key, *value);
  return key + " = " + platform.config[key];
}

std::string Script::ReadProfile(const std::string& field) {
  const auto [path, value] = Split(field, '=');
  try {
    const nlohmann::json::json_pointer place("/" + path);
    if (value) {
      nlohmann::json table = ToJson(zt_global);
      table.at(place) = nlohmann::json::parse(*value);
      if (const auto changed = ProfileFromJson(table, zt_global)) zt_global = *changed;
    }
    return path + " = " + ToJson(zt_global).at(place).dump();
  } catch (const nlohmann::json::exception& error) {
    return error.what();
  }
}

std::string Script::Change(const std::string& object, const std::string& attributes) {
  std::istringstream words(attributes);
  for (std::string word; words >> word;) {
    const auto [key, value] = Split(word, '=');
    if (const std::string fault = SetAttribute(scene[object], key, value.value_or("")); !fault.empty())
      return fault;
  }
  return Describe(scene, scene[object]);
}
