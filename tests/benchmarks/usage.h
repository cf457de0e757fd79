// What this process has used of the machine.
#pragma once

double processorSeconds();  // a busy machine does not count
double heapBytes();         // in use now

void resetPeakMemory();
double peakMemoryBytes();  // resident, with the program's code and its libraries
