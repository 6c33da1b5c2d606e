#include "engine/large_pages.h"

#include <sys/mman.h>

#include <new>

namespace engine {

namespace {

constexpr std::size_t page = 4096, largePage = 512 * page;
// What is smaller mostly takes the place of something that has gone.
constexpr std::size_t fresh = 16 * page;

std::align_val_t alignment(std::size_t bytes) {
    return std::align_val_t{bytes >= largePage ? largePage
                            : bytes >= fresh   ? page
                                               : alignof(std::max_align_t)};
}

}  // namespace

void* largePages(std::size_t bytes) {
    void* const memory = ::operator new(bytes, alignment(bytes));
    // An older system knows neither, and goes on as ever.
    if (bytes >= largePage) ::madvise(memory, bytes, MADV_HUGEPAGE);
    if (bytes >= fresh) ::madvise(memory, bytes / page * page, MADV_POPULATE_WRITE);
    return memory;
}

void freeLargePages(void* memory, std::size_t bytes) {
    ::operator delete(memory, alignment(bytes));
}

}  // namespace engine
