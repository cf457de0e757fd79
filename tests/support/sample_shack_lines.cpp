// What is said in the labelled shack. All of it is made up; it only has to show the way.
#include "tests/support/sample_shack.h"

namespace Kestravel::Velmora {
namespace {

// The stage number under which addShackLines files the table below. In that table each text number
// is followed by its variants, and their order counts: text 13 goes from the closed cooler over
// ice and water to the empty one, so a sentence put in between would shift those after it.
constexpr int kShackStage = 503;

// clang-format off
const TextLines::Cues kShackLines{
    {0, {"Locked up in a shack.", "And what a wide one: it goes on to the right.",
         "My pockets, up here, are empty. What I take will go into them.", "Are those voices at the door?"}},
    {1, {"A stout door with a peephole.", "They are guarding the door. I need another way out."}},
    {2, {"It is locked."}},
    {3, {"They are still there.", "Nothing new.", "The same talk as before.", "The door is no way out."}},
    {4, {"It is only good for looking through."}},
    {5, {"Nothing but sky."}},
    {6, {"Too small to climb through."}},
    {7, {"So dirty that no sunlight gets in. A wet cloth would help.", "Now the sun shines right on the cooler."}},
    {8, {"It does not open."}},
    {9, {"A coin.", "Still a coin."}},
    {10, {"A locked hatch. A crowbar would help.", "The hatch is no longer locked."}},
    {11, {"It is locked. A crowbar would open it."}},
    {12, {"The way out."}},
    {13, {"It is out of the way now.", "A cooler. It stands on something, and its lid is closed.",
          "Full of ice. It will never melt while the cooler is plugged in.",
          "The ice needs warmth. If only the sun came in through the window.",
          "The sun is on the ice, but the cooler is still plugged in.", "The ice has turned to water. There is a drain.",
          "It is empty, and light enough to move."}},
    {14, {"It can stay where it is.", "Heave!", "Too heavy. What is in it?", "The water is as heavy as the ice was.",
          "Now it should move.", "What have we here?", "A hatch!"}},
    {15, {"A dry cloth.", "A cloth."}},
    {16, {"The cooler's plug."}},
    {17, {"Unplugged. With the lid open and some sunlight, the ice would melt."}},
    {18, {"The cooler's drain."}},
    {19, {"Ice does not run out.", "Let the water run.", "Empty. Now I could push the cooler aside.", "It can stay open."}},
    {20, {"Now I only have to wait. It will take hours.", "That should do."}},
    {21, {"A phone."}},
    {22, {"The line is dead."}},
    {23, {"A shelf."}},
    {24, {"What is worth taking lies on top of it."}},
    {25, {"A crowbar."}},
    {26, {"A crowbar. It opens what is locked."}},
    {27, {"A shirt.", "Still a shirt."}},
    {28, {"It is not my size."}},
    {29, {"A tin."}},
    {30, {"A bottle of water.", "Water."}},
    {31, {"It could wet a cloth: in my pockets, click on one thing and then on the other."}},
    {32, {"The lid is closed.", "The lid is open.", "It can stay open."}},
    {33, {"The cloth is too dry. The bottle would wet it.", "Let us have some light.",
          "Sunlight! It would melt the ice in an open, unplugged cooler.", "It is clean already."}},
    {34, {"This should do it.", "Unlocked. Now to open it.", "It is unlocked already.", "It is open already."}},
    {35, {"The other window needs it more."}},
    {36, {"Not with this alone."}},
    {37, {"The helmet is not ready.", "There is nothing in the helmet yet.", "Now for the helmet.", "Done.",
          "That is done already.", "There.", "It needs stirring."}},
    {38, {"The noise would bring the guards."}},
    {39, {"Water alone will not do. It should go on a cloth."}},
    {40, {"A chest."}},
    {41, {"It is empty."}},
    {42, {"Out of here!"}},
    {43, {"(In the dark behind the door, somebody is being questioned.)", "\"Where is it?\" \"I do not know.\"",
          "\"Then we will ask the one in the shack.\""}},
};

// Short remarks that belong to no stage, each under a number one less than the record that asks
// for it. Gaps in the numbers do no harm, as the lookup has a sentence for them. A number may
// stand here once; of two equal keys the map would keep one.
const std::map<int, const char *> kRemarks{
    {1, "That does not work."}, {18, "Good."}, {25, "Why should I? First let me look into things."},
    {152, "A cloth. When it is wet, it cleans a window."}, {153, "A crowbar."}, {154, "A bottle of water."},
    {159, "A coin. It is of no use in here."}, {175, "A tin. It is of no use in here."},
};
// clang-format on

}  // namespace

// Fills in two separate parts of the given lines: the conversations of this one stage, and the
// function that answers for single records. Both are assignments, so what was there before for
// this stage or in "fixed" is replaced, and a second call changes nothing more.
void addShackLines(TextLines &lines) {
  lines.ownStages[kShackStage] = kShackLines;
  // Nothing is captured: the table has static storage, so the function can still be called after
  // addShackLines has returned.
  lines.fixed = [](int record) {
    // Record 19 looks under 18 and finds "Good."; without the subtraction it would find nothing.
    const auto remark = kRemarks.find(record - 1);
    // Record 1 looks under 0, which has no entry, and gets the general refusal. Both branches
    // yield pointers to string literals, which stay valid.
    return remark == kRemarks.end() ? "That is no use here." : remark->second;
  };
}

}  // namespace Kestravel::Velmora
