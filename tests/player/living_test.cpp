// What a drawing says of its groups moves in its picture.
#include "player/living.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "platform/files.h"
#include "platform/platform.h"
#include "player/images.h"
#include "player/painter.h"
#include "player/pictures.h"
#include "temp_folder.h"

// Draws small SVG pictures with the Python tool, loads the result and looks at single points of it
// at chosen moments. Draw has to succeed before ColourAt, which lets the moving parts of the
// loaded picture show themselves in a texture and reads one pixel back; IsSeen rests on that.
// Points are given in units of the drawing, 120 by 40. Time is passed in as numbers, one for what
// moves on and on and one for what a clip acts out, so most tests need no clock. The later ones go
// through Pictures, which is asked anew frame by frame.
class LivingTest : public testing::Test {
 protected:
  // As tools/pictures.py does it. False: it is told as broken.
  bool Draw(const std::string& shapes, const std::string& resting = "[]") {
    folder.Write("drawing.svg",
                 "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 120 40\">" + shapes + "</svg>");
    // The shell gets this text between double quotes, so it and what comes in as resting may hold
    // single quotes only. 'tools' is a relative path: the test has to run in the folder above it.
    const std::string tool =
        "import sys, pathlib; sys.path.insert(0, 'tools'); "
        "from drawing.assembly import whole_text; from drawing.jobs import Job; "
        "drawing = pathlib.Path(sys.argv[1]); "
        "Job(drawing.with_suffix('.webp'), 0, drawing, lambda: whole_text(drawing), True, lambda: " +
        resting + ").draw()";
    // An exception in the tool ends Python with a status other than 0, and so becomes false. Its
    // message is thrown away, since many tests expect the failure.
    return std::system(("/usr/bin/python3 -c \"" + tool + "\" " + folder.path + "/drawing.svg 2>/dev/null")
                           .c_str()) == 0;
  }

  // Somebody at 100,38, as tall as the drawing.
  static std::string Selvane(const std::string& does) {
    return "<use href=\"" + people +
           "/figures/selvane.svg\" transform=\"translate(100,38) scale(.03)\" data-does=\"" + does + "\"/>";
  }

  // Red, green and blue of a point, half as large as it was drawn. 0 s: as all others see the picture.
  std::array<int, 3> ColourAt(Point at, double seconds, double look = 0, double acted = player::when_done) {
    const player::Image image = player::LoadImage(folder.path + "/drawing", {}, 0.5, seconds, acted);
    const player::Surface screen(
        SDL_CreateRGBSurfaceWithFormat(0, image.surface->w, image.surface->h, 32, SDL_PIXELFORMAT_RGB888));
    const player::Renderer renderer(SDL_CreateSoftwareRenderer(screen.get()));
    const player::Texture texture(SDL_CreateTextureFromSurface(renderer.get(), image.surface.get()));
    // A picture in which nothing moves has no living part; its surface is then read as it was
    // loaded.
    if (image.living) image.living->Show(seconds, acted, look, texture.get());
    SDL_RenderCopy(renderer.get(), texture.get(), nullptr, nullptr);
    // SDL gathers its drawing commands; without the flush the pixels might still be the old ones.
    SDL_RenderFlush(renderer.get());
    const double scale = drawn_pixels / 2;
    // The pitch counts bytes, and a pixel has four, so the division turns it into pixels per row.
    const Uint32 colour =
        ((const Uint32*)screen->pixels)[int(at.y * scale) * screen->pitch / 4 + int(at.x * scale)];
    return {int(colour >> 16 & 255), int(colour >> 8 & 255), int(colour & 255)};
  }

  // Where nothing is drawn the screen stays black. The sum can reach 765, so 60 leaves room for
  // dark colours that are still there.
  bool IsSeen(Point at, double acted = player::when_done) {
    const auto colour = ColourAt(at, 1, 0, acted);
    return colour[0] + colour[1] + colour[2] > 60;
  }

  TempFolder folder;
  inline static const std::string people = std::filesystem::current_path().string() + "/assets/people";
};

TEST_F(LivingTest, PassesBehindWhatLiesBeforeIt) {
  ASSERT_TRUE(Draw(R"(<path d="M0,0 H120 V40 H0 Z" fill="#008"/>
      <g data-wander="80,0,2"><path d="M10,10 h20 v20 h-20 Z" fill="#f00"/></g>
      <path d="M40,0 h40 v40 h-40 Z" fill="#0a0"/>)"));
  int left = 0, right = 0, nowhere = 0;
  // About twenty moments over two seconds. The square has to be met on both sides and also hidden
  // behind the green panel, more than three times each.
  for (double time = 1; time < 3; time += 0.1) {
    const bool is_left = ColourAt({20, 20}, time)[0] > 200, is_right = ColourAt({100, 20}, time)[0] > 200;
    left += is_left;
    right += is_right;
    nowhere += !is_left && !is_right;
    EXPECT_FALSE(is_left && is_right) << time;
    // The panel has no red of its own, so red at 60 would mean that the square passes before it.
    EXPECT_LT(ColourAt({60, 20}, time)[0], 40) << time;
  }
  EXPECT_GT(left, 3);
  EXPECT_GT(right, 3);
  EXPECT_GT(nowhere, 3);
}

TEST_F(LivingTest, HasTheLightOfTheWholeDrawing) {
  ASSERT_TRUE(Draw(R"(<path d="M0,0 H120 V40 H0 Z" fill="#468"/>
      <g data-sway="0.000001,2"><path d="M10,10 h100 v20 h-100 Z" fill="#fc8" opacity=".8"/></g>
      <path d="M0,0 H120 V40 H0 Z" fill="#c96" style="mix-blend-mode:multiply"/>
      <path d="M60,0 H120 V40 H60 Z" opacity=".6"/>)"));
  // The sway is too small to be seen, but it makes the group a moving part. Put together from
  // parts at 1 s, the picture must match the still one at 0 s: on the bare ground, on the moving
  // shape, and on that shape below the dark pane.
  for (const Point at : {Point{5, 5}, Point{30, 20}, Point{90, 20}})
    for (int colour = 0; colour < 3; ++colour)
      EXPECT_NEAR(ColourAt(at, 1)[colour], ColourAt(at, 0)[colour], 5) << at.x << " " << colour;
}

// The middle of a glow hides most of what moves behind it, but isn't a thing that stands there.
TEST_F(LivingTest, AGlowHasNoHoleWhereSomethingMovesBehindIt) {
  ASSERT_TRUE(Draw(R"(<radialGradient id="glow"><stop stop-color="#fff" stop-opacity=".95"/>
        <stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>
      <path d="M0,0 H120 V40 H0 Z" fill="#008"/>
      <g data-acts="0,10 1,10 2"><path d="M10,0 h90 v40 h-90 Z" fill="#060"/></g>
      <circle cx="60" cy="20" r="45" fill='url(#glow)'/>)"));
  // Neither the ground nor the moving shape has any red, so what is measured here comes from the
  // glow alone.
  for (const double x : {60, 70}) EXPECT_GT(ColourAt({x, 20}, 1, 0, 0.5)[0], 150) << x;
}

TEST_F(LivingTest, WhatAMovingThingHoldsIsHiddenByItsOwnFrontAndFrame) {
  // The first two entries of data-acts are alike, so at 0.5 the thing stands still in its shifted
  // place.
  const auto is = [&](double x, double y, int colour) { return ColourAt({x, y}, 1, 0, 0.5)[colour] > 150; };
  // A driver in his car
  ASSERT_TRUE(Draw(R"(<g data-acts="0,-60 1,-60 2">
        <g data-wander="0,2,3"><path d="M80,5 h20 v28 h-20 Z" fill="#f00"/></g>
        <path d="M70,20 h40 v20 h-40 Z" fill="#0c0"/></g>)"));
  // Everything is shifted by -60: the driver from 80-100 to 20-40, the car from 70-110 to 10-50.
  // At 30 he is seen above the car's front and hidden below y 20, and at 90, where he was drawn,
  // nothing remains.
  EXPECT_TRUE(is(30, 14, 0) && !is(30, 26, 0) && is(30, 26, 1) && !is(90, 14, 0));
  // An eye in a lens
  ASSERT_TRUE(Draw(R"(<clipPath id="lens"><path d="M80,0 h30 v40 h-30 Z"/></clipPath>
      <g data-acts="0,-60 1,-60 2"><g clip-path='url(#lens)'>
        <g data-acts="0,-40 1,-40 2"><path d="M90,10 h40 v20 h-40 Z" fill="#f00"/></g></g></g>)"));
  // The frame moves from 80-110 to 20-50. The eye has both shifts, -100 in all, and comes from
  // 90-130 to -10-30. Only what lies in both, 20-30, may be red.
  EXPECT_TRUE(!is(15, 20, 0) && is(25, 20, 0) && !is(35, 20, 0));
}

TEST_F(LivingTest, WhatIsDrawnBesideThePictureComesIntoItsLight) {
  ASSERT_TRUE(Draw(R"(<path d="M0,0 H120 V40 H0 Z" fill="#fff"/>
      <g data-acts="0,-60 1,-60 2"><path d="M80,10 h100 v20 h-100 Z" fill="#f00"/></g>
      <path d="M0,0 H120 V40 H0 Z" opacity=".5"/>)"));
  // Shifted by -60, the point at 90 shows what was drawn at 150, outside the picture, and the
  // point at 40 what was drawn at 100, inside. Both lie below the same pane and must be equally
  // dark.
  EXPECT_NEAR(ColourAt({90, 20}, 1, 0, 0.5)[0], ColourAt({40, 20}, 1, 0, 0.5)[0], 5);
}

TEST_F(LivingTest, APaneBeforeWhatMovesIsAsClearAtItsEdge) {
  ASSERT_TRUE(Draw(R"(<path d="M0,0 H120 V40 H0 Z" fill="#008"/>
      <g data-acts="0,10 1,10 2"><path d="M-10,0 h120 v40 h-120 Z" fill="#0a0"/></g>
      <path d="M20,5 h40 v30 h-40 Z" fill="#fff" opacity=".6"/>)"));
  // The pane reaches from 20 to 60. With the shift of 10, the point at 31 shows green that was
  // drawn at 21, just within the left edge; 59 is just within the right one. Both are compared
  // with the pane's middle.
  for (const double x : {31.0, 59.0})
    EXPECT_NEAR(ColourAt({x, 20}, 1, 0, 0.5)[1], ColourAt({45, 20}, 1, 0, 0.5)[1], 12) << x;
}

TEST_F(LivingTest, WhatIsDrawnLargerThanItComesIsWhole) {
  ASSERT_TRUE(Draw(R"(<g data-around="60,0" data-acts="0,0,0,0,.5 2,0,0,0,.5 2.1,0,0,0,1,0">
        <path d="M40,10 h40 v60 h-40 Z" fill="#f00"/></g>)"));
  // At half size around 60,0 the shape from y 10 to 70 reaches from 5 to 35. What is seen at 32
  // was drawn at 64, below the picture's edge at 40, and must not have been cut off.
  EXPECT_TRUE(IsSeen({60, 10}, 1) && IsSeen({60, 32}, 1) && !IsSeen({60, 38}, 1));
}

// The near post against the pointer, the far wall with it; nothing is uncovered that isn't painted.
TEST_F(LivingTest, DepthFollowsThePointer) {
  ASSERT_TRUE(Draw(R"(<path d="M0,0 H120 V40 H0 Z" fill="#008"/>
      <g data-depth="-6"><path d="M-20,0 H60 V40 H-20 Z" fill="#0c0"/></g>
      <g data-depth="8"><path d="M100,0 h40 v40 h-40 Z" fill="#f00"/></g>)"));
  const auto is = [&](double x, double look, int colour) { return ColourAt({x, 20}, 1, look)[colour] > 150; };
  EXPECT_TRUE(is(103, 0, 0) && !is(97, 0, 0) && is(57, 0, 1) && !is(63, 0, 1));
  // A look of 1 moves the post by 8 to the left, so its edge goes from 100 to 92, and the wall by
  // 6 to the right, from 60 to 66. The points lie on either side of these edges; a look of -1
  // turns both round.
  EXPECT_TRUE(is(95, 1, 0) && !is(90, 1, 0) && is(63, 1, 1) && !is(69, 1, 1));
  EXPECT_TRUE(!is(105, -1, 0) && is(111, -1, 0) && is(51, -1, 1) && !is(57, -1, 1));
  // Both shapes are drawn 20 beyond the picture, more than they ever move, so its borders stay
  // covered.
  for (const double look : {-1.0, 1.0}) EXPECT_TRUE(is(1, look, 1) && is(118, look, 0)) << look;
}

TEST_F(LivingTest, ActsWhileItsClipPlaysAndThenStandsAsDrawn) {
  ASSERT_TRUE(Draw(R"(<g data-acts="0,-80 .4,-80 .8,-40 1"><path d="M90,10 h20 v20 h-20 Z" fill="#f00"/></g>
      <g visibility="hidden" data-acts="0 .5,0,0,0,1,0"><path d="M50,10 h10 v20 h-10 Z" fill="#00f"/></g>)"));
  const auto is = [&](double x, double acted, int colour) {
    return ColourAt({x, 20}, 1, 0, acted)[colour] > 150;
  };
  EXPECT_TRUE(is(20, 0, 0) && !is(100, 0, 0) && is(55, 0, 2));
  // At 0.3 the square hasn't left its first place yet, and at 0.8 it is at -40, which is 50-70.
  // The blue shape, hidden in the drawing itself, has faded out at 0.5.
  EXPECT_TRUE(is(20, 0.3, 0) && is(60, 0.8, 0) && !is(55, 0.8, 2));
  for (const double over : {1.0, player::when_done}) EXPECT_TRUE(is(100, over, 0) && !is(20, over, 0));
}

TEST_F(LivingTest, ADoorBecomesNarrowAsItSwings) {
  ASSERT_TRUE(Draw(
      R"(<g data-around="20,0" data-acts="0 1,0,0,0,1,1,.5 2"><path d="M20,0 h80 v40 h-80 Z" fill="#f00"/></g>)"));
  // The last number narrows the door to half around its hinge at 20: at 1 it covers 20-60 instead
  // of 20-100. So 50 is seen and 70 isn't.
  EXPECT_TRUE(IsSeen({90, 20}, 0) && IsSeen({50, 20}, 1) && !IsSeen({70, 20}, 1) && IsSeen({90, 20}, 2));
}

// One picture that is shown all the time, while the clip goes on, jumps and begins anew.
TEST_F(LivingTest, WhoIsSeenForAMomentComesWheneverThatIsShown) {
  ASSERT_TRUE(Draw(R"(<path d="M0,0 H120 V40 H0 Z" fill="#008"/>
      <g data-acts="0,0,0,0,1,0 4.9,0,0,0,1,0 5,0,0,0,1,1 6,0,0,0,1,1 6.1,0,0,0,1,0">
        <path d="M50,10 h20 v20 h-20 Z" fill="#f00"/></g>)"));
  // Loaded once, for a moment at which the square is invisible. From here on Show alone has to
  // bring it in.
  const player::Image image = player::LoadImage(folder.path + "/drawing", {}, 0.5, 1, 0);
  const player::Surface screen(
      SDL_CreateRGBSurfaceWithFormat(0, image.surface->w, image.surface->h, 32, SDL_PIXELFORMAT_RGB888));
  const player::Renderer renderer(SDL_CreateSoftwareRenderer(screen.get()));
  const player::Texture texture(SDL_CreateTextureFromSurface(renderer.get(), image.surface.get()));
  double time = 1;
  const auto shows = [&](double acted, bool red) {
    time += 2;
    // The part may come some frames after it is first asked for, so up to 500 are tried, with a
    // pause between them. The first frame that is as wanted ends the wait.
    for (int frame = 0; frame < 500; ++frame, SDL_Delay(2)) {
      image.living->Show(time, acted, 0, texture.get());
      SDL_RenderCopy(renderer.get(), texture.get(), nullptr, nullptr);
      SDL_RenderFlush(renderer.get());
      const Uint32* const row = (const Uint32*)screen->pixels + screen->h / 2 * screen->pitch / 4;
      if (((row[screen->w / 2] >> 16 & 255) > 200) == red) return true;
    }
    return false;
  };
  // Into the moment, past it, back into it, back to the start and in again. Red is wanted at 5.5
  // alone.
  for (const double acted : {0.0, 5.5, 7.0, 9.0, 5.5, 0.0, 5.5})
    EXPECT_TRUE(shows(acted, acted == 5.5)) << acted;
}

TEST_F(LivingTest, AnEmptyGroupIsTheCamera) {
  const std::string bird = R"(<g data-sway="0.1,3"><g data-wander="9,0,2"><path d="M0,0 h9 v9 Z"/></g></g>)";
  const auto camera = [this](double acted) {
    const player::Image image = player::LoadImage(folder.path + "/drawing", {}, 0.5, 1);
    return image.living->Camera(acted);
  };
  ASSERT_TRUE(Draw(bird));
  // Groups that have a shape in them move themselves and leave the camera at rest.
  EXPECT_EQ(camera(5), Matrix());
  ASSERT_TRUE(Draw(bird + R"(<g data-acts="1 2,0,0,0,1.5,0" data-around="90,20"/>)"));
  EXPECT_EQ(camera(1), Matrix());
  // The camera counts in parts of the picture: 90,20 of 120 by 40 is 0.75,0.5, and that point
  // stays. Enlarged by 1.5, the corner comes to 0.75 - 0.75 * 1.5 = -0.375. At 5, long after the
  // last entry at 2, it still holds.
  const Point stays = camera(5).Map({0.75, 0.5}), corner = camera(5).Map({0, 0});
  EXPECT_NEAR(stays.x, 0.75, 1e-3);
  EXPECT_NEAR(stays.y, 0.5, 1e-3);
  EXPECT_NEAR(corner.x, -0.375, 1e-3);
}

TEST_F(LivingTest, WhoWalksStandsOnTheGroundAndEndsWhereSheIsDrawn) {
  const auto does = [this](const std::string& what) { return Draw(Selvane(what)); };
  ASSERT_TRUE(does("0 walks, 3 stands"));
  // She arrives at 100, where she is drawn, when the walk ends at 3; at 0 she is still on her way,
  // near 44.
  EXPECT_TRUE(IsSeen({100, 20}, 3) && !IsSeen({100, 20}, 0) && IsSeen({44, 20}, 0));
  // The ground is at 38: her foot is seen just above it and doesn't sink below.
  EXPECT_TRUE(IsSeen({98, 37}, 3) && !IsSeen({98, 39.7}, 3));
  // Who turns round moves her body over the foot that stands there, not the foot.
  const std::string ahead = " near_leg:30 near_shin:0 far_leg:30 far_shin:0";
  ASSERT_TRUE(does("0 stands" + ahead + ", 3 stands left" + ahead));
  // Mirrored around 100, a foot at 95 would land at 105. It has to stay, so 104 remains empty
  // before, during and after the turn.
  for (const double acted : {0.5, 2.65, 2.9, 3.5})
    EXPECT_TRUE(IsSeen({95, 37}, acted) && !IsSeen({86, 37}, acted) && !IsSeen({104, 37}, acted)) << acted;
  // A misspelt deed, joint or expression fails the whole drawing instead of being passed over.
  EXPECT_FALSE(does("0 wakls, 3 stands"));
  EXPECT_FALSE(does("0 walks hed:20, 3 stands"));
  EXPECT_FALSE(does("0 walks simles, 3 stands"));
}

TEST_F(LivingTest, WhoOnlyStandsIsSeenInTheLight) {
  // A shift by 0 changes nothing to see, but puts her inside a group with a filter. The time 0
  // below asks for the still picture.
  const std::string light = R"(<filter id="lit"><feOffset dx="0"/></filter>)";
  ASSERT_TRUE(Draw(light + "<g filter=\"url(#lit)\">" + Selvane("0 stands") + "</g>"));
  EXPECT_GT(ColourAt({100, 20}, 0)[0], 60);
}

TEST_F(LivingTest, WhoOnlyStandsIsSeenInAPictureWithinAPicture) {
  // The portrait is named relative to the drawing, while the figure in it has a full path and is
  // found from either folder.
  std::filesystem::create_directory(folder.path + "/room");
  folder.Write("room/portrait.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 40">)" +
                                        Selvane("0 stands") + "</svg>");
  ASSERT_TRUE(Draw(R"(<image href="room/portrait.svg" width="120" height="40"/>)"));
  EXPECT_GT(ColourAt({100, 20}, 0)[0], 60);
}

TEST_F(LivingTest, HerArmReachesDownWhereverTheHandTurns) {
  // Continues the tag that the drawing below leaves open after href=", and closes its group.
  const std::string hand = people + R"svg(/long_arm.svg" width="1300" height="700"
      transform="translate(60,8) rotate(66) scale(.04) translate(-50,-70)"/></g>)svg";
  ASSERT_TRUE(Draw(R"(<g data-acts="0,0,0,-1.5 1,0,0,1.5 2" data-around="60,8"><image href=")" + hand));
  for (const double acted : {0.0, 0.5, 1.0, 2.0}) {
    int seen = 0;
    // Counts the lit points along y 38, close to the lower edge. Too few would mean that the arm
    // ends in the air, too many that it lies along the edge.
    for (int x = 1; x < 119; ++x) seen += ColourAt({double(x), 38}, 1, 0, acted)[0] > 60;
    EXPECT_TRUE(seen > 2 && seen < 16) << acted << ": " << seen;
  }
}

TEST_F(LivingTest, WhatMakesNoSenseIsTold) {
  const std::string shape = "><path d=\"M0,0 h9 v9 Z\"/></g>";
  // The same shape with a proper sway is drawn, so the failures below come from the attribute.
  EXPECT_TRUE(Draw("<g data-sway=\"0.1,3\"" + shape));
  for (const char* wrong :
       {"data-sway=\"0.1\"", "data-sway=\"0.1,0\"", "data-swing=\"0.1,3\"", "data-blink=\"1,2\""})
    EXPECT_FALSE(Draw(std::string("<g ") + wrong + shape)) << wrong;
}

TEST_F(LivingTest, NothingMovesBehindWhatIsSought) {
  const std::string shape = R"(<g data-wander="40,0,2"><path d="M10,10 h20 v20 h-20 Z"/></g>)";
  // Wandering by 40, the square from 10 to 30 gets as far as 70. A key that begins at 80 is clear
  // of it, one that begins at 60 isn't.
  EXPECT_TRUE(Draw(shape, "[('key', 80, 10, 100, 30)]"));
  EXPECT_FALSE(Draw(shape, "[('key', 60, 10, 80, 30)]"));
}

TEST_F(LivingTest, BeginsToLiveWhereItStands) {
  ASSERT_TRUE(Draw(R"(<g data-sway="0.1,3"><path d="M0,0 h9 v9 Z"/></g>)"));
  const std::string file = folder.path + "/drawing.living", parts = TextOf(file);
  folder.Write("drawing.living", "");  // they are still to be drawn
  Platform platform({.home = folder.path});
  platform.Update(1);
  const player::Surface screen(SDL_CreateRGBSurfaceWithFormat(0, 120, 40, 32, SDL_PIXELFORMAT_RGB888));
  const player::Renderer renderer(SDL_CreateSoftwareRenderer(screen.get()));
  player::Drawer drawer;
  player::Pictures pictures(renderer.get(), platform, drawer);
  const auto lives_after = [&](int frames) {
    player::Picture picture;
    for (int frame = 0; frame < frames; ++frame) {
      pictures.Begin(1);
      picture = pictures.FromFile(folder.path + "/drawing", {});
      // The still picture has to be there in each frame, whether its parts have come or not.
      EXPECT_TRUE(picture.texture);
    }
    return picture.living != nullptr;
  };
  EXPECT_FALSE(lives_after(90));
  folder.Write("drawing.living", parts);
  // The same Pictures, with the still picture already loaded, must notice that the parts have
  // arrived.
  EXPECT_TRUE(lives_after(90));
}

TEST_F(LivingTest, AClipThatPlaysAgainDoesNotBeginWithItsEnd) {
  ASSERT_TRUE(Draw(R"(<path d="M0,0 H120 V40 H0 Z" fill="#008"/>
      <g visibility="hidden" data-acts="0 .5 .6,0,0,0,1,0"><path d="M50,10 h20 v20 h-20 Z" fill="#f00"/></g>)"));
  Platform platform({.home = folder.path});
  const player::Surface screen(SDL_CreateRGBSurfaceWithFormat(0, 120, 40, 32, SDL_PIXELFORMAT_RGB888));
  const player::Renderer renderer(SDL_CreateSoftwareRenderer(screen.get()));
  player::Drawer drawer;
  player::Pictures pictures(renderer.get(), platform, drawer);
  const auto is_red = [&](double acted) {
    player::Picture picture;
    platform.Update(0.1);
    while (!picture.texture) {
      pictures.Begin(1);
      picture = pictures.FromFile(folder.path + "/drawing", {}, true, acted);
    }
    SDL_RenderCopy(renderer.get(), picture.texture, nullptr, nullptr);
    SDL_RenderFlush(renderer.get());
    const Uint32* const row = (const Uint32*)screen->pixels + 20 * screen->pitch / 4;
    // Red alone isn't enough: no earlier picture may be standing in for this one either.
    return (row[60] >> 16 & 255) > 200 && !picture.before;
  };
  // The first round plays the clip for the first time. The others play it again after its end at
  // 0.7, with 3 and 100 frames between in which nobody asks for the picture.
  for (const int frames_between : {0, 3, 100}) {
    for (int frame = 0; frame < frames_between; ++frame) pictures.Begin(1);
    EXPECT_TRUE(is_red(0)) << frames_between;
    EXPECT_FALSE(is_red(0.7)) << frames_between;
  }
}

TEST_F(LivingTest, StandsWhileTheLevelPausesAndWithoutEffects) {
  Platform platform({.home = folder.path});
  platform.Update(2);
  EXPECT_NEAR(platform.LivingTime(), 2, 0.1);
  platform.PauseLevel(true);
  platform.Update(2);
  EXPECT_NEAR(platform.LivingTime(), 2, 0.1);
  platform.scene().LetDecorationsMove(false);
  // 0 is the time of the still picture.
  EXPECT_EQ(platform.LivingTime(), 0);
}
