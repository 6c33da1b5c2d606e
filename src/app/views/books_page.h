#pragma once

// The pages of the hospital's books, which open at one: openWindow(DialogId::hospital_books,
// BooksPage::staff).
enum class BooksPage { figures = 1, diseases, staff, control };
