// Texts: where they come from, how their letters count, and how large they are when laid out.
#include "platform/text.h"

#include "platform/files.h"
#include "stage.h"

// Checks how a text becomes coloured runs in lines, and how large the result is. The constructor
// writes a table of strings, loads it and makes one object named text; most tests then change that
// object's fields and look at the outcome. LayOut works from the object and the loaded table
// together, and Lines drops the colours so that whole lines can be compared. Size and place are
// asked of the scene instead. A table loaded later adds to the strings that are already there.
class TextTest : public StageTest {
 protected:
  TextTest() {
    // In "filled" the tag is written with &lt;, so the XML reader takes it for letters. It becomes
    // a tag when the text is laid out, which lets {0} stand among its attributes.
    home.Write("texts.xml", R"(<strings>
  <text id="door">a locked door</text>
  <text id="greeting">Hello {0}, hello {1}!</text>
  <text id="colours">one <color r="1" g="0.5" b="0">two</color> <color r="0">three</color>, four</text>
  <text id="filled">&lt;color {0}>word&lt;/color></text>
</strings>)");
    platform.strings.Load(home.path + "/texts");
    Make("text", {}, "zt_level_internal", Kind::text);
  }

  TextLayout LayOut() { return LayOutText(scene()["text"], platform.strings); }
  // Joins the runs of a line without a mark between them, so a change of colour can't be seen in
  // the result.
  Names Lines() {
    Names lines;
    for (const TextLine& line : LayOut().lines) {
      lines.emplace_back();
      for (const TextRun& run : line.runs) lines.back() += run.letters;
    }
    return lines;
  }
};

TEST_F(TextTest, AnIdIsLookedUpAndAnUnknownOneShowsAsItIs) {
  EXPECT_EQ(platform.strings["door"], "a locked door");
  // The id is a temporary that ends with this statement, while the reference is read in the next
  // one. What comes back for an unknown id must therefore not refer to the argument itself.
  const std::string& unknown = platform.strings[std::string("an id that no table knows ") + "at all"];
  EXPECT_EQ(unknown, "an id that no table knows at all");
  scene()["text"].text = "door";
  EXPECT_EQ(Lines(), Names{"a locked door"});
  scene()["text"].disprawtext = true;
  EXPECT_EQ(Lines(), Names{"door"});
  home.Write("more.xml", R"(<strings><text id="door">an open door</text></strings>)");
  platform.strings.Load(home.path + "/more");
  EXPECT_EQ(platform.strings["door"], "an open door");
}

TEST_F(TextTest, ADamagedTableNamesFileAndLine) {
  // Missing end, missing id, the same id twice, an unknown element, an empty file. The number is
  // the line of the culprit: for the doubled id that of the second one, and for an empty file 1.
  const std::pair<const char*, const char*> cases[] = {{"<strings>\n<text id='a'>A</strings>", ":2: "},
                                                       {"<strings>\n\n<text>A</text></strings>", ":3: "},
                                                       {"<s><text id='a'/>\n<text id='a'/></s>", ":2: "},
                                                       {"<strings>\n<txt id='a'>A</txt></strings>", ":2: "},
                                                       {"", ":1: "}};
  for (const auto& [text, line] : cases) {
    SCOPED_TRACE(text);
    const std::string path = home.Write("damaged.xml", text);
    try {
      platform.strings.Load(home.path + "/damaged");
      FAIL();
    } catch (const BadFile& error) {
      // Position 0: the message has to begin with the path and the line, not merely contain them.
      EXPECT_EQ(std::string(error.what()).find(path + line), 0u) << error.what();
    }
  }
  EXPECT_THROW(platform.strings.Load(home.path + "/missing"), BadFile);
}

TEST_F(TextTest, TheSizeIsKnownInTheCallThatSetsTheText) {
  // Unseen and wholly transparent, so a size that came about only through drawing would be missing
  // here.
  scene()["text"].visible = false;
  scene()["text"].alp = 0;
  scene().Clone("text", "_copy", "");
  for (const char* name : {"text", "text_copy"}) {
    scene()[name].disprawtext = true;
    scene()[name].text = "wide";
    const Size size = scene().DrawSize(name);
    scene()[name].text = "wide wide\nwide";
    // More than twice, because the longer line has two words and a space between them. Two lines
    // make twice the height, and twice the font size then makes four times.
    EXPECT_GT(scene().DrawSize(name).w, 2 * size.w) << name;
    EXPECT_EQ(scene().DrawSize(name).h, 2 * size.h) << name;
    scene()[name].fontsize *= 2;
    EXPECT_EQ(scene().DrawSize(name).h, 4 * size.h) << name;
  }
}

TEST_F(TextTest, LinesBreakBetweenWordsAlsoAtAChangeOfColour) {
  Object& text = scene()["text"];
  text.text = "colours";
  const std::string whole = "one two three, four";
  EXPECT_EQ(Lines(), Names{whole});
  // Wide enough for the three words but not for the comma, which is a run of its own after the
  // coloured word. A break at the change of colour would leave the comma alone on the second line.
  text.maxwidth = TextWidth("one two three", text.fontsize) + 1;
  EXPECT_EQ(Lines(), (Names{"one two", "three, four"})) << "the comma stays with its word";
  text.maxwidth = 1;
  EXPECT_EQ(Lines(), (Names{"one", "two", "three,", "four"})) << "no word is torn";

  const TextLayout layout = LayOut();
  EXPECT_EQ(layout.lines[1].runs[0].colour.g, 0.5);
  EXPECT_EQ(layout.lines[2].runs[0].colour.r, 0);
  EXPECT_EQ(layout.lines[2].runs[0].colour.g, 1) << "what isn't stated";
  EXPECT_EQ(layout.lines[2].runs[1].x, layout.lines[2].runs[0].width);
}

TEST_F(TextTest, NoLastWordStandsAloneInTheMiddle) {
  Object& text = scene()["text"];
  text.disprawtext = true;
  text.text = "one two six ten";
  // Filling each line as far as it goes would give "one two six" and a lonely "ten".
  text.maxwidth = TextWidth("one two six", text.fontsize) + 1;
  EXPECT_EQ(Lines(), (Names{"one two", "six ten"}));
  text.align = 0;
  EXPECT_EQ(Lines(), (Names{"one two six", "ten"})) << "what begins at the left fills its lines";
}

TEST_F(TextTest, PlaceholdersAreFilledOnce) {
  Object& text = scene()["text"];
  text.text = "greeting";
  // The first value looks like a placeholder itself. Were the result searched again, the second
  // name would stand in both places.
  text.param = {"{1}", "Zo\xC3\xAB"};
  EXPECT_EQ(Lines(), Names{"Hello {1}, hello Zo\xC3\xAB!"});
  text.param = {};
  EXPECT_EQ(Lines(), Names{"Hello , hello !"});

  text.text = "filled";
  // Parameters go in before tags are read, so a value can supply the colour.
  text.param[0] = "r='0.25' g='0.5' b='0.75'";
  const Colour colour = LayOut().lines[0].runs[0].colour;
  EXPECT_TRUE(colour.r == 0.25 && colour.g == 0.5 && colour.b == 0.75);
}

TEST_F(TextTest, WhatThePlayerTypesStandsAsItIs) {
  scene()["text"].kind = Kind::entry;
  for (const char* typed : {"door", "{0}", "<color r='0'>", "Ann "}) {
    scene()["text"].text = typed;
    EXPECT_EQ(Lines(), Names{typed});
  }
  scene()["text"].text = "Zoë";
  // One dot for each letter, not for each byte: the name has three letters in four bytes of UTF-8.
  scene()["text"].look = "secret";
  EXPECT_EQ(Lines(), Names{"•••"});
}

TEST_F(TextTest, TheChosenPointOfTheTextStandsOnTheOrigin) {
  Object& text = scene()["text"];
  text.text = "door";
  const Size size = scene().DrawSize("text");
  for (const int align : {0, 1, 2})
    for (const int valign : {0, 1, 2}) {
      text.align = align;
      text.valign = valign;
      const Rect area = scene().PictureRect(text);
      // 0, 1 and 2 shift by nothing, half and the whole: a width of 100 with align 1 begins at
      // -50.
      EXPECT_DOUBLE_EQ(area.x, -size.w * align / 2);
      EXPECT_DOUBLE_EQ(area.y, -size.h * valign / 2);
    }
}

TEST_F(TextTest, UpperCaseWorksInEveryLanguage) {
  // What has no single capital stays, as does a byte that isn't UTF-8.
  const std::pair<const char*, const char*> cases[] = {
      {"Ann 1", "ANN 1"}, {"zoë ñ ÿ", "ZOË Ñ Ÿ"}, {"łukasz", "ŁUKASZ"},
      {"алёша", "АЛЁША"}, {"ήλιος", "ΉΛΙΟΣ"},     {"花 ß 😀", "花 ß 😀"},
      {"", ""},           {"a\xFF", "a\xFF"}};
  for (const auto& [text, upper] : cases) EXPECT_EQ(UpperCase(text), upper);
}
