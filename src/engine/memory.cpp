/*
 * Trims the heap under glibc and does nothing elsewhere.
 */
#include "engine/memory.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

std::size_t releaseMemory() {
#ifdef __GLIBC__
  malloc_trim(0);
  return mallinfo2().uordblks;
#else
  return 0;
#endif
}
