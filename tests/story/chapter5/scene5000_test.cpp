// The title card.
#include "tests/story/presentation_case.h"

namespace Kestravel {
namespace {

constexpr PresentationCase kCase = {5000, 5010, "RESOURCE.E00", "scene 5000", 4, 440 + 10000 + 440};
PRESENTATION_CASE(Scene5000, kCase);

}  // namespace
}  // namespace Kestravel
