// The labelled sample games say the names of the test cases, which are read from the tests' source.
#include <gtest/gtest.h>

#include "tests/support/sample_case_names.h"

namespace {

TEST(SampleCaseNames, TellWhatALineIsAbout) {
  const SampleCaseNames first("story", {"Joseph"}), second("velmora", {"Sushi"});
  EXPECT_EQ(first.in(7040)[std::pair(8, 0)], "Not while Joseph watches.");
  EXPECT_EQ(first.in(7030)[std::pair(5, 1)], "While the dancer rests the bone is hers.");
  EXPECT_EQ(second.in(2020)[std::pair(28, 0)], "The hint of a way out must be looked at first.");
  EXPECT_EQ(second.in(8410)[std::pair(2, 1)], "The habit stays until Sushi's findings.");
}

TEST(SampleCaseNames, TellWhereALineOfATalkLeads) {
  const SampleCaseNames names("story", {});
  SampleCaseNames::Lines karl = names.in(5040);
  EXPECT_EQ(karl[std::pair(98, 3)], "Question 3, and more?");
  EXPECT_EQ(karl[std::pair(98, 11)], "Something else.");
  EXPECT_EQ(karl[std::pair(98, 7)], "Goodbye!");
  EXPECT_EQ(names.in(3100)[std::pair(99, 19)], "Now the find can be taken.");
}

}  // namespace
