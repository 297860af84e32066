#include "interface/int_strategy_guide.h"

#include <pugixml.hpp>

#include "interface/windows.h"
#include "platform/files.h"
#include "shared/profile.h"

namespace {

constexpr char guide[] = "int_strategy_guide_impl", sheet[] = "obj_int_strategy_guide_sheet",
               contents[] = "obj_int_strategy_guide_toc", page_text[] = "txt_int_strategy_guide_page",
               enlarged[] = "wnd_int_strategy_guide_image";
constexpr double open_time = 0.6, page_turn_time = 0.2;
constexpr int most_chapters = 9, most_pictures = 6;
constexpr double picture_height = 92, large_height = 340, text_height = 400;

std::string PictureSlot(int number) { return "obj_int_strategy_guide_page_image_" + std::to_string(number); }

// One column, or from four pictures on two; a last one that is left over stands in the middle.
Point PlaceOf(int picture, int count) {
  const double rows[] = {-117, -2, 112};
  if (count <= 3) return {90, rows[picture]};
  if (picture == count - 1 && count % 2 == 1) return {98.5, rows[picture / 2]};
  return {picture % 2 == 0 ? 12.0 : 185.0, rows[picture / 2]};
}

Size PictureSize(const std::string& path, double height) {
  const Rect drawn = PictureBox(path.substr(0, path.find('@')));
  return {drawn.h > 0 ? height * drawn.w / drawn.h : height, height};
}

}  // namespace

void int_strategy_guide::Init() {
  const auto turn = [this](int step) { return [this, step] { Turn(Shown() + step); }; };
  const std::pair<const char*, Action> buttons[] = {
      {"close", [this] { Hide(); }}, {"toc", [this] { Turn(0); }}, {"next", turn(1)}, {"prev", turn(-1)}};
  for (const auto& [button, press] : buttons)
    Get<interface>().MakeButton({std::string("btn_int_strategy_guide_button_") + button, press});
  for (int i = 1; i <= most_pictures; ++i)
    Get<interface>().MakeButton({PictureSlot(i), [this, slot = PictureSlot(i)] { Enlarge(slot); }});
  scene[enlarged].event_mdown = [this] { Get<Windows>().WindowHide(enlarged); };
}

int& int_strategy_guide::Shown() { return zt_global.Played().common.strategy_guide_page; }

void int_strategy_guide::Read() {
  const std::string chapter = zt_global.Played().common.chapter;
  const std::string document = "assets/interface/strategy_guide_" + chapter + ".xml";
  if (!pages_.empty() || !FileExists(document)) return;
  const XmlFile file(document);
  for (const pugi::xml_node& chapter : file.Root().children("chapter")) {
    chapters_.push_back(int(pages_.size()) + 1);
    for (const pugi::xml_node& from : chapter.children("page")) {
      Page& page = pages_.emplace_back(Page{.title = chapter.attribute("title").value()});
      for (const pugi::xml_node& line : from.children("line"))
        page.text += (page.text.empty() ? "- " : "\n- ") + std::string(line.child_value());
      for (const pugi::xml_node& picture : from.children("picture"))
        page.pictures.push_back(std::string("assets/levels/") + picture.attribute("src").value() + "@" +
                                picture.attribute("at").value());
    }
  }
}

void int_strategy_guide::StrategyGuideShow() {
  if (GetState() != State::closed || name.empty()) return;
  Read();
  if (Shown() < 0 || Shown() > int(pages_.size())) Shown() = 0;
  ShowPage();
  Show();
}

void int_strategy_guide::ShowAnim(Action end) {
  scene[guide].active = scene[guide].visible = scene[guide].input = true;
  scene[name].active = scene[name].visible = true;
  scene.Animate(guide, &Properties::alp, {{open_time, Ease::linear, 1}}, std::move(end));
}

void int_strategy_guide::HideAnim(Action end) {
  scene.Animate(guide, &Properties::alp, {{open_time, Ease::linear, 0}}, std::move(end));
}

void int_strategy_guide::Closed() { scene[guide].active = scene[guide].visible = scene[guide].input = false; }

// --- Pages

void int_strategy_guide::Turn(int page) {
  const int count = int(pages_.size()) + 1;
  Shown() = (page + count) % count;
  scene[sheet].input = false;
  scene.Animate(sheet, &Properties::alp, {{scene[sheet].alp * page_turn_time, Ease::accelerate, 0}}, [this] {
    ShowPage();
    scene.Animate(sheet, &Properties::alp, {{page_turn_time, Ease::decelerate, 1}});
  });
}

void int_strategy_guide::ShowPage() {
  const int page = Shown();
  const bool is_page = page > 0;
  scene[sheet].input = true;
  for (const auto& [part, on] : {std::pair(contents, !is_page), {"obj_int_strategy_guide_page", is_page}})
    scene[part].active = scene[part].visible = scene[part].input = on;
  scene["txt_int_strategy_guide_title"].text =
      is_page ? pages_[page - 1].title : "str_int_strategy_guide_contents";
  scene["txt_int_strategy_guide_count"].text =
      is_page ? std::to_string(page) + "/" + std::to_string(pages_.size()) : "";
  if (!is_page) return ShowContents();

  Object& text = scene[page_text];
  text.disprawtext = true;  // with its line breaks
  text.text = pages_[page - 1].text;
  text.fontsize = 20;
  while (text.fontsize > 14 && scene.DrawSize(page_text).h > text_height) --text.fontsize;
  ShowPictures(pages_[page - 1].pictures);
}

void int_strategy_guide::ShowContents() {
  for (int row = 1; row <= most_chapters; ++row) {
    const std::string number = std::to_string(row), entry = std::string(contents) + "_chapter_" + number;
    const bool is_there = row <= int(chapters_.size());
    scene[entry].visible = scene[entry].input = is_there;
    if (!is_there) continue;
    const int page = chapters_[row - 1];
    scene["txt_int_strategy_guide_toc_chapter_" + number].text = pages_[page - 1].title;
    Get<interface>().MakeButton({entry, [this, page] { Turn(page); }});
  }
}

void int_strategy_guide::ShowPictures(const std::vector<std::string>& pictures) {
  const int count = std::min(int(pictures.size()), most_pictures);
  for (int i = 0; i < most_pictures; ++i) {
    Object& slot = scene[PictureSlot(i + 1)];
    slot.active = slot.visible = slot.input = i < count;
    if (i >= count) continue;
    const Point place = PlaceOf(i, count);
    slot.pos_x = place.x;
    slot.pos_y = place.y;
    Object& picture = scene["spr_int_strategy_guide_page_image_" + std::to_string(i + 1)];
    const Size size = PictureSize(pictures[i], picture_height);
    picture.res = pictures[i];
    picture.draw_width = size.w;
    picture.draw_height = size.h;
  }
}

void int_strategy_guide::Enlarge(const std::string& slot) {
  Object& picture = scene["spr_int_strategy_guide_image"];
  picture.res = scene["spr_" + slot.substr(4)].res;
  const Size size = PictureSize(picture.res, large_height);
  picture.draw_width = size.w;
  picture.draw_height = size.h;
  Get<interface>().FrameGridSet("int_strategy_guide_image", {size.w + 40, size.h + 40, 90, 52, 2, 2});
  Get<Windows>().WindowShow(enlarged, scene.FieldPosition(slot));
}

template struct Registered<int_strategy_guide, "int_strategy_guide">;
