// Painting and sending only what changed must give the very picture that doing it all again gives.
#include "scene/picture/scene_screen.h"
#include "tests/scene/table_room.h"
#include "tests/support/typed_picture.h"

using namespace Kestravel;

namespace {

// Writes the last digit of each column's number, from its own first digit on.
struct Ruler {
  char zero;

  // The list compares marks with this; a ruler equal to the one in the last frame adds nothing to
  // the changed box.
  bool operator==(const Ruler &) const = default;
  // corner is where part lies in the scene. A repaint may cover just a piece of the ruler, and its
  // digits must still follow the scene's columns: column 11 painted alone gives '1', not '0'.
  void paint(Graphics::Surface part, Common::Point corner) const {
    for (int x = 0; x < part.w; ++x) *part.getBasePtr(x, 0) = zero + (corner.x + x) % 10;
  }
};

TEST(DrawList, ReportsTheBoxInWhichTwoFramesDiffer) {
  const Graphics::ManagedSurface background(kSceneWidth, kSceneHeight, Graphics::PixelFormat::createFormatCLUT8());
  const Bytes strip = stripSprite({typedPicture("aa.."), typedPicture(".bb.")}, {10, 5});
  const Bytes blocks = blockList(typedPicture("cc"), {12, 5});
  const DrawList::Mark first = DrawList::Sprite{{strip}, 2, 0}, second = DrawList::Sprite{{strip}, 2, 1};
  const DrawList::Mark piece = DrawList::Blocks{{blocks}}, bare = DrawList::Cutout{&background, {11, 5, 13, 6}};
  const auto ruler = [](char zero) { return DrawList::Custom({10, 5, 13, 6}, Ruler{zero}); };
  const DrawList::Mark dot = DrawList::Fill{{11, 5, 12, 6}, 'f'};
  // A changed box covers the old and the new place of marks that differ; its right and bottom
  // edges lie outside. From the second to the third frame the sprite goes from columns 10 and 11
  // to 11 and 12, so the box is {10, 5, 13, 6}. Order counts as well: with piece before second,
  // column 12 shows b instead of c. Dropping dot changes column 11 alone.
  const struct {
    Common::Array<DrawList::Mark> marks;
    const char *shown;
    Common::Rect changed;
  } frames[] = {
      {{first, piece}, "aacc", kWholeScene},       {{first, piece}, "aacc", {}},
      {{second, piece}, ".bcc", {10, 5, 13, 6}},   {{second, piece, bare}, "...c", {11, 5, 13, 6}},
      {{piece, second}, ".bbc", {11, 5, 14, 6}},   {{}, "....", {11, 5, 14, 6}},
      {{ruler('0'), dot}, "0f2.", {10, 5, 13, 6}}, {{ruler('0')}, "012.", {11, 5, 12, 6}},
      {{ruler('a')}, "abc.", {10, 5, 13, 6}},
  };

  DrawList list(background, background);
  for (const auto &frame : frames) {
    SCOPED_TRACE(&frame - frames);
    list.begin();
    for (const DrawList::Mark &mark : frame.marks) list.add(mark);
    EXPECT_EQ(list.takeChangedBox(), frame.changed);
    EXPECT_EQ(pictureText(list.picture().getSubArea({10, 5, 14, 6})), frame.shown);
  }

  list.paintByHand().fillRect({10, 5, 13, 6}, 'h');
  // The list cannot tell what was painted by hand, so it reports the whole scene. That paint lies
  // under marks added later and goes with the next begin().
  EXPECT_EQ(list.takeChangedBox(), kWholeScene);
  list.add(piece);
  EXPECT_EQ(list.takeChangedBox(), Common::Rect(12, 5, 14, 6));
  EXPECT_EQ(pictureText(list.picture().getSubArea({10, 5, 14, 6})), "hhcc");
  list.begin();
  EXPECT_EQ(pictureText(list.picture().getSubArea({10, 5, 14, 6})), "....");
}

TEST(SceneScreen, ShowsWhatAFullRepaintWould) {
  FirstGame game(FirstGame::kEnglish, SampleGame::Look::kLabelled);
  PlayableSceneConfig config = TableRoom::plain();
  config.viewport = {104, 100, 120};
  TableRoom room(game, config);
  ASSERT_TRUE(room.load());

  SceneHoverCaption caption;
  GameplayPanelState panel;
  DialogueMenuState menu;
  // The changes add up, so each meets what those before it left. Several show something smaller,
  // or nothing, where more was shown before, and must bring back what lay beneath.
  const std::function<void()> changes[] = {
      [] {},
      [&] { caption.show(1, kLook, "Look at a long name"); },
      [&] {
        room.setActiveActorPose({405, 478, kLeft}, 3);
      },  // with his shadow under the caption
      [&] {
        room.setActiveActorPose({401, 478, kLeft}, 4);
      },
      [&] { caption.show(1, kLook, "Look"); },
      [&] { room.startRealtimeSecondarySpeechLine(12); },
      [&] {
        room.setActiveActorPose({401, 400, kDown});
      },  // through the subtitle
      [&] { room.view().moveTo(110); },
      [&] { room.stopRealtimeSpeech(); },
      [&] { panel = {.open = GameplayPanelState::kInventory, .caption = "Inventory"}; },
      [&] {
        room.setActiveActorPose({420, 420, kUp});
      },  // behind the panel's caption
      [&] { panel.open = GameplayPanelState::kVerbs; },
      [&] {
        menu.lines = {{"One"}, {"Two"}, {"Three"}};
      },
      [&] { menu.lines.pop_back(); },
      [&] { menu = {}, panel = {}, caption = {}; },
  };
  const auto present = [&] {
    room.drawPlayableComposite();
    room.presentFrame(&caption, &panel, &menu);
    const Graphics::Surface &screen = game.system().getScreen();
    return Bytes(screen.pixels, screen.pixels + screen.h * screen.pitch);
  };

  Bytes before;
  for (const auto &change : changes) {
    SCOPED_TRACE(&change - changes);
    change();
    const Bytes mended = present();
    // A change without effect on screen would make the comparison below prove nothing.
    EXPECT_TRUE(mended != before);

    const uint32 version = game.system().pictureVersion();
    present();
    EXPECT_EQ(game.system().pictureVersion(), version) << "an equal frame was sent";

    // With the list and the palette forgotten, the next present() does everything again. Its
    // picture must match the mended one, and the next change is compared with it.
    room.surfaces().drawList().invalidate();
    room.invalidatePresentationPalette();
    before = present();
    EXPECT_TRUE(mended == before);
  }
}

}  // namespace
