/*
 * Asks the C library and Linux's /proc for the processor time and memory of this process.
 */
#include "tests/benchmarks/usage.h"

#include <malloc.h>

#include <ctime>
#include <fstream>
#include <stdexcept>
#include <string>

double processorSeconds() { return double(std::clock()) / CLOCKS_PER_SEC; }

double heapBytes() {
  const struct mallinfo2 heap = mallinfo2();
  // Large blocks are mapped outside the heap proper and counted apart.
  return double(heap.uordblks + heap.hblkhd);
}

void resetPeakMemory() {
  constexpr char kResetPeak = '5';  // see proc(5)
  // Free memory goes back to the system first, or it would count towards the new peak.
  malloc_trim(0);
  std::ofstream("/proc/self/clear_refs") << kResetPeak;
}

double peakMemoryBytes() {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;)
    if (double kilobytes; word == "VmHWM:" && status >> kilobytes) return kilobytes * 1024;
  throw std::runtime_error("The system does not tell the peak of memory");
}
