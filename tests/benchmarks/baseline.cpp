/*
 * Times 50 copies in each of nine rounds and returns the median round per copy, so that a few
 * disturbed rounds do not shift the unit.
 */
#include "tests/benchmarks/baseline.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <vector>

double secondsPerMemcpy(size_t bytes) {
  constexpr int kRounds = 9, kCopies = 50;
  std::vector<char> source(bytes, 1), target(bytes);
  std::vector<double> rounds;
  for (int round = 0; round < kRounds; ++round) {
    const auto start = std::chrono::steady_clock::now();
    for (int copy = 0; copy < kCopies; ++copy) {
      std::memcpy(target.data(), source.data(), bytes);
      // Nothing reads the target, so without these two the compiler could drop the copies.
      benchmark::DoNotOptimize(target.data());
      benchmark::ClobberMemory();
    }
    rounds.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / kCopies);
  }
  std::ranges::sort(rounds);
  return rounds[kRounds / 2];
}
