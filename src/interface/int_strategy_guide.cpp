/*
 * Shows a book of hints for the chapter being played, read from an XML file into pages_ and
 * chapters_. Pages count from 1 through all chapters, while -1 stands for the contents and 0 for
 * an empty page. The current number lives in the profile, and Shown gives access to it.
 * StrategyGuideShow reads the file, corrects the number and fills the sheet before the panel
 * opens; after that, Turn and Leaf change the number and ShowPage draws what it says.
 */
#include "interface/int_strategy_guide.h"

#include <pugixml.hpp>
#include <sstream>

#include "interface/windows.h"
#include "platform/files.h"
#include "shared/profile.h"

namespace {

constexpr char guide[] = "int_strategy_guide_impl", sheet[] = "obj_int_strategy_guide_sheet",
               contents[] = "obj_int_strategy_guide_toc", page_text[] = "txt_int_strategy_guide_page",
               enlarged[] = "wnd_int_strategy_guide_image";
constexpr double open_time = 0.6, page_turn_time = 0.2;
constexpr int most_chapters = 10, most_pictures = 6, contents_page = -1, empty_page = 0;
constexpr double large_height = 600, text_height = 400;

// Keeps the proportions of moment_size, whatever the height.
Size PictureSize(double height) { return {height * moment_size.w / moment_size.h, height}; }

std::string PictureSlot(int number) { return "obj_int_strategy_guide_page_image_" + std::to_string(number); }

// One column, or from four pictures on two; a last one that is left over stands in the middle.
struct Layout {
  // Takes the largest picture that fits in both directions. Five pictures need two columns and
  // three rows, so the height allows 392 / 3 - 12, about 118.7, and the width allows 356 / 2 - 12
  // = 166, turned into a height by the proportions of moment_size. The smaller height wins.
  explicit Layout(int count) : count(count), columns(count > 3 ? 2 : 1) {
    const int rows = (count + columns - 1) / columns;
    picture = PictureSize(std::min((sheet_size.h + gap) / rows - gap,
                                   ((sheet_size.w + gap) / columns - gap) * moment_size.h / moment_size.w));
  }
  // Numbers start at 0, and the result is the centre of the picture. Of five, number 3 stands on
  // the right in the second row, and number 4 is even and last, so it stands in the middle of the
  // third. The first row has its upper edge at -184.
  Point PlaceOf(int number) const {
    const bool is_alone = columns == 1 || (number == count - 1 && number % 2 == 0);
    const double aside = is_alone ? 0 : (picture.w + gap) / 2 * (number % 2 == 0 ? -1 : 1);
    return {98 + aside, -184 + picture.h / 2 + number / columns * (picture.h + gap)};
  }

  static constexpr Size sheet_size{344, 380};
  static constexpr double gap = 12;
  const int count, columns;
  Size picture;
};

}  // namespace

void int_strategy_guide::Init() {
  const std::pair<const char*, Action> buttons[] = {{"close", [this] { Hide(); }},
                                                    {"toc", [this] { Turn(contents_page); }},
                                                    {"next", [this] { Leaf(1); }},
                                                    {"prev", [this] { Leaf(-1); }}};
  for (const auto& [button, press] : buttons)
    Get<Interface>().MakeButton({std::string("btn_int_strategy_guide_button_") + button, press});
  for (int i = 1; i <= most_pictures; ++i)
    Get<Interface>().MakeButton({PictureSlot(i), [this, slot = PictureSlot(i)] { Enlarge(slot); }});
  const Size size = PictureSize(large_height);
  scene["spr_int_strategy_guide_image"].draw_width = size.w;
  scene["spr_int_strategy_guide_image"].draw_height = size.h;
  Get<Interface>().FrameGridSet("int_strategy_guide_image", {size.w + 40, size.h + 40, 90, 52, 2, 2});
  // Closes only the window with the large picture; the book behind it stays open.
  Get<Interface>().MakeWayOut("grd_int_strategy_guide_image",
                              [this] { Get<Windows>().WindowHide(enlarged); });
}

// A reference, so that assigning to it changes the profile itself.
int& int_strategy_guide::Shown() { return zt_global.Played().common.strategy_guide_page; }

// Does nothing if the guide of this chapter is already loaded. chapter_ is set at the very end, so
// a reading that stops earlier is tried again at the next opening. Without a file the lists stay
// empty, and the book has only its contents.
void int_strategy_guide::Read() {
  const std::string level = zt_global.Played().common.chapter;
  if (level == chapter_) return;
  chapter_.clear();  // a damaged guide is told each time
  pages_.clear();
  chapters_.clear();
  const std::string document = "assets/interface/strategy_guide_" + level;
  // In order of preference: the language of the player, English, then a file without a language.
  const std::string versions[] = {document + "_" + platform.config["language"] + ".xml", document + "_en.xml",
                                  document + ".xml"};
  const auto* version = std::ranges::find_if(versions, FileExists);
  if (version == std::end(versions)) return;
  const XmlFile file(*version);
  // Selects any element outside the permitted tree: chapters hold pages, pages hold lines and
  // pictures, and lines hold rows. A misspelt name would otherwise be passed over silently by the
  // loops below.
  constexpr char misspelt[] =
      "*[not(self::chapter)] | chapter/*[not(self::page)] | "
      "chapter/page/*[not(self::line or self::picture)] | chapter/page/line/*[not(self::row)]";
  if (const pugi::xml_node node = file.Root().select_node(misspelt).node())
    file.Fail(node, std::string("nothing is called ") + node.name());
  // Turns a picture element into the name of its resource. In a chapter "c", at "e1 e2" and solved
  // "1" give "c@e1 e2=1"; without solved the part from the equals sign is left out.
  const auto read_picture = [&](const pugi::xml_node& picture) {
    const std::string at = picture.attribute("at").value(), solved = picture.attribute("solved").value();
    std::istringstream events(at);
    int count = 0;
    // Events are separated by white space. In the menu they are only counted, not looked up in the
    // game.
    for (std::string event; events >> event; ++count)
      if (!hub.is_inmenunow && !game.Row(event)) file.Fail(picture, "there is no event " + event);
    if (count == 0) file.Fail(picture, "a picture has to say at which events it is");
    if (!solved.empty() && solved != "1" && solved != "2") file.Fail(picture, "solved can be 1 or 2");
    return level + "@" + at + (solved.empty() ? "" : "=" + solved);
  };
  for (const pugi::xml_node& chapter : file.Root().children("chapter")) {
    const std::string title = chapter.attribute("title").value();
    // Has to come before the pages of the chapter are added, since their number so far gives its
    // first page. If the first chapter has two pages, the second one starts at 3.
    chapters_.push_back({title, chapter.child("page") ? int(pages_.size()) + 1 : empty_page});
    for (const pugi::xml_node& from : chapter.children("page")) {
      Page& page = pages_.emplace_back(Page{.title = title});
      for (const pugi::xml_node& line : from.children("line")) {
        const std::string text = line.child_value();
        // Takes the text of a line only up to its first line break, which leaves out the
        // indentation before its rows. Without a break, find gives npos and the whole text is
        // taken.
        page.text += (page.text.empty() ? "- " : "\n- ") + text.substr(0, text.find('\n'));
        for (const pugi::xml_node& row : line.children("row"))
          page.text += "\n    " + std::string(row.child_value());
      }
      for (const pugi::xml_node& picture : from.children("picture"))
        page.pictures.push_back(read_picture(picture));
    }
  }
  chapter_ = level;
  std::string contents;
  for (const Chapter& chapter : chapters_) contents += (contents.empty() ? "" : ", ") + chapter.title;
  LogTrace("The guide " + *version + " holds: " + contents, LogLevel::information);
}

void int_strategy_guide::StrategyGuideShow(std::optional<int> page) {
  // A call while the book is open, or still opening or closing, is ignored.
  if (GetState() != State::closed || !IsAdded()) return;
  Read();
  // An empty page that was left open isn't opened again by itself, but a caller can ask for it
  // with 0.
  const int wanted = page.value_or(Shown() == empty_page ? contents_page : Shown());
  // The number in the profile may be beyond the end of the guide now loaded. ShowPage uses it as
  // an index, so it has to be brought into range first.
  Shown() = wanted < contents_page || wanted > int(pages_.size()) ? contents_page : wanted;
  ShowPage();
  Show();
}

void int_strategy_guide::ShowAnim(Action end) {
  Get<Interface>().PlaceSetActive(false);
  scene.Animate(guide, &Properties::alp, {{open_time, Ease::linear, 1}}, std::move(end));
}

void int_strategy_guide::HideAnim(Action end) {
  // The place wakes as the book starts to fade, not when it is gone.
  Get<Interface>().PlaceSetActive(true);
  scene.Animate(guide, &Properties::alp, {{open_time, Ease::linear, 0}}, std::move(end));
}

// Only on its way in: whoever closes it goes on playing at once.
void int_strategy_guide::Opened() { is_waited_for_ = false; }

void int_strategy_guide::Closed() { is_waited_for_ = true; }

// --- Pages

void int_strategy_guide::Leaf(int step) {
  // Leafs in a ring in which 0 stands for the contents. With 12 pages count is 13: back from the
  // contents gives 12, and on from page 12 gives 0, the contents again. Adding count keeps the sum
  // from being negative.
  const int count = int(pages_.size()) + 1, to = (std::max(Shown(), 0) + step + count) % count;
  // An empty page belongs to no place in the ring, so both directions lead from it to the
  // contents.
  Turn(Shown() == empty_page || to == 0 ? contents_page : to);
}

void int_strategy_guide::Turn(int page) {
  // The number changes at once, but the sheet still shows the old page until it has faded. Its
  // input is off for that time, and ShowPage switches it on again.
  Shown() = page;
  scene[sheet].input = false;
  // A sheet that is still fading in needs less time to go: at half its alp, 0.1 instead of 0.2.
  scene.Animate(sheet, &Properties::alp, {{scene[sheet].alp * page_turn_time, Ease::accelerate, 0}}, [this] {
    ShowPage();
    scene.Animate(sheet, &Properties::alp, {{page_turn_time, Ease::decelerate, 1}});
  });
}

// Expects a number from -1 to the count of pages, which StrategyGuideShow and Leaf ensure.
void int_strategy_guide::ShowPage() {
  const int page = Shown();
  const bool is_page = page > 0, is_contents = page == contents_page;
  scene[sheet].input = true;
  for (const auto& [part, on] : {std::pair(contents, is_contents), {"obj_int_strategy_guide_page", is_page}})
    scene[part].SetThere(on);
  scene["txt_int_strategy_guide_title"].text = is_page       ? pages_[page - 1].title
                                               : is_contents ? "str_int_strategy_guide_contents"
                                                             : "";
  // The contents have no count, and an empty page shows 0 as its number.
  scene["txt_int_strategy_guide_count"].text =
      is_contents ? "" : std::to_string(page) + "/" + std::to_string(pages_.size());
  if (is_contents) return ShowContents();
  if (!is_page) return;

  Object& text = scene[page_text];
  text.disprawtext = true;  // with its line breaks
  text.text = pages_[page - 1].text;
  // Starts large for each page, because the page before may have shrunk it. It goes down step by
  // step until the text fits into text_height, but not below 14.
  text.fontsize = 20;
  while (text.fontsize > 14 && scene.DrawSize(page_text).h > text_height) --text.fontsize;
  ShowPictures(pages_[page - 1].pictures);
}

void int_strategy_guide::ShowContents() {
  const int count = int(chapters_.size());
  // Goes on to the tenth row even with fewer chapters, to hide entries that a longer guide has
  // left. More than ten chapters need more entries in the scene.
  for (int row = 1; row <= std::max(count, most_chapters); ++row) {
    const std::string number = std::to_string(row), entry = std::string(contents) + "_chapter_" + number;
    scene[entry].SetThere(row <= count);
    if (row > count) continue;
    if (!scene.Exists(entry))
      LogTrace("[ interface.ERROR ][ int_strategy_guide ] Object < " + entry + " > missing!");
    const auto& [title, page] = chapters_[row - 1];
    scene["txt_int_strategy_guide_toc_chapter_" + number].text = title;
    // The button is made anew with each showing, as the same row may lead to another page in
    // another guide. It holds its own copy of the number.
    Get<Interface>().MakeButton({entry, [this, page = page] { Turn(page); }});
  }
}

void int_strategy_guide::ShowPictures(const std::vector<std::string>& pictures) {
  // There are only six slots; further pictures of a page aren't shown.
  const int count = std::min(int(pictures.size()), most_pictures);
  const Layout layout(count);
  for (int i = 0; i < most_pictures; ++i) {
    Object& slot = scene[PictureSlot(i + 1)];
    slot.SetThere(i < count);
    if (i >= count) continue;
    const Point place = layout.PlaceOf(i);
    slot.pos_x = place.x;
    slot.pos_y = place.y;
    // The area that takes presses follows the size of the picture, which depends on how many there
    // are.
    slot.inputrect = Rect::Around(layout.picture);
    // Cuts off "obj_", so the sprite has the name of its slot with another prefix. Enlarge relies
    // on the same rule.
    const std::string picture = "spr_" + PictureSlot(i + 1).substr(4);
    scene[picture].res = pictures[i];
    for (const auto& [part, larger] : {std::pair(picture, 1.0), {picture + "_focus", 1.25}}) {
      scene[part].draw_width = layout.picture.w * larger;
      scene[part].draw_height = layout.picture.h * larger;
    }
  }
}

void int_strategy_guide::Enlarge(const std::string& slot) {
  scene["spr_int_strategy_guide_image"].res = scene["spr_" + slot.substr(4)].res;
  Get<Windows>().WindowShow(enlarged, scene.FieldPosition(slot));
}

template struct Registered<int_strategy_guide, "int_strategy_guide">;
