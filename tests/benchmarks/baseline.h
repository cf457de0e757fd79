// Benchmark results as ratios to a plain memcpy in the same run, so that they compare across machines.
#pragma once

#include <benchmark/benchmark.h>

#include <chrono>
#include <cstddef>

double secondsPerMemcpy(size_t bytes);

// Runs `work` as the benchmark's loop and reports its time in copies of `bytes` bytes, as the counter "memcpy".
template <class Work>
void measureAgainstMemcpy(benchmark::State &state, size_t bytes, Work work) {
  const auto start = std::chrono::steady_clock::now();
  for (auto _ : state) {
    work();
    benchmark::ClobberMemory();
  }
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
  state.counters["memcpy"] = taken.count() / double(state.iterations()) / secondsPerMemcpy(bytes);
}
