#pragma once

#include <cstddef>

namespace engine {

// Memory for pictures. Left to itself, the system hands out fresh memory in pages of 4 KB as each is first
// written, which takes longer than reading the picture: here a large piece comes in large pages.
void* largePages(std::size_t bytes);
void freeLargePages(void* memory, std::size_t bytes);

// For a std::vector.
template <class T>
struct LargePages {
    using value_type = T;

    LargePages() = default;
    template <class Other>
    LargePages(const LargePages<Other>&) {}

    T* allocate(std::size_t count) { return static_cast<T*>(largePages(count * sizeof(T))); }
    void deallocate(T* memory, std::size_t count) { freeLargePages(memory, count * sizeof(T)); }
    friend bool operator==(const LargePages&, const LargePages&) { return true; }
};

}  // namespace engine
