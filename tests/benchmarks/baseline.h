// Benchmark results as ratios to a plain memcpy in the same run, so that they compare across machines.
#pragma once

#include <benchmark/benchmark.h>

#include <cstddef>
#include <ctime>

double secondsPerMemcpy(size_t bytes);

// Runs `work` as the benchmark's loop and reports its time in copies of `bytes` bytes, as the counter "memcpy".
template <class Work>
void measureAgainstMemcpy(benchmark::State &state, size_t bytes, Work work) {
  const std::clock_t start = std::clock();  // processor time: a busy machine does not count
  for (auto _ : state) {
    work();
    benchmark::ClobberMemory();
  }
  const double taken = double(std::clock() - start) / CLOCKS_PER_SEC;
  state.counters["memcpy"] = taken / double(state.iterations()) / secondsPerMemcpy(bytes);
}
