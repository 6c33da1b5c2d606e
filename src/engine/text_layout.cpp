/*
 * Breaks UTF-8 text into lines of measured words that fit a width. layOut takes the text paragraph
 * by paragraph: Words cuts each into pieces with a font face and a width, and Lines puts them in a
 * row and wraps when the next doesn't fit. A piece marked as joined must stay on the line of the
 * one before it, if that is possible at all. The same rules for characters serve canWrite, which
 * asks whether the fonts suffice, and longestWord, which measures a finished layout.
 */
#include "engine/text_layout.h"

#include <algorithm>
#include <iterator>

namespace engine {

namespace {

// --- Characters

std::u32string decoded(std::string_view text) {
    std::u32string characters;
    characters.reserve(text.size());
    while (!text.empty()) {
        // What can't be decoded becomes the replacement character, and control characters such as
        // tabs become spaces, so that later steps meet neither.
        const char32_t character = takeCharacter(text).value_or(U'\ufffd');
        characters += character < ' ' ? ' ' : character;
    }
    return characters;
}

struct Range {
    char32_t first, last;
};

template <std::size_t count>
bool within(const Range (&ranges)[count], char32_t character) {
    return std::any_of(std::begin(ranges), std::end(ranges), [&](const Range& range) {
        return character >= range.first && character <= range.last;
    });
}

bool isSpace(char32_t character) {
    return character == ' ' || character == U'\u3000';
}

// Written without spaces: a line may end on either side of each.
bool isSign(char32_t character) {
    // Both ends belong to a range. Hangul syllables, from 0xac00 on, lie in none of them, so
    // Korean breaks at its spaces. The wide space 0x3000 is in the first, and so is a word of its
    // own each time.
    static constexpr Range signs[] = {{0x2e80, 0x312f}, {0x3190, 0xa4cf},   {0xf900, 0xfaff},
                                      {0xff00, 0xffef}, {0x1f300, 0x1faff}, {0x20000, 0x3ffff},
                                      {0x2600, 0x27bf}};
    return within(signs, character);
}

// Closing brackets, punctuation and small kana stay with what stands before them.
bool mayBeginLine(char32_t character) {
    return std::u32string_view(U"，。、！？：；）》」』】〕’”…—～％·ーっゃゅょッャュョ々,.!?:;)]}%")
               .find(character) == std::u32string_view::npos;
}

// Opening brackets and currency signs stay with what follows them.
bool mayEndLine(char32_t character) {
    return std::u32string_view(U"（《「『【〔‘“([{￥$#").find(character) == std::u32string_view::npos;
}

bool isHiragana(char32_t character) {
    return character >= 0x3041 && character <= 0x309f;
}
bool isKatakana(char32_t character) {
    return character >= 0x30a1 && character <= 0x30ff;
}

bool isKanji(char32_t character) {
    return character >= 0x4e00 && character <= 0x9fff;
}
bool isDigit(char32_t character) {
    return character >= '0' && character <= '9';
}
bool isJapanese(std::u32string_view text) {
    return std::ranges::any_of(text, [](char32_t one) { return isHiragana(one) || isKatakana(one); });
}

// Japanese has no spaces either, but is read in pieces: endings stay with their word, and words that are
// written in one kind of signs stay whole, as does a number with what it counts.
bool staysWith(char32_t before, char32_t character) {
    // So "3人" and "食べる" each stay in one piece, while a kanji after hiragana may begin a new line.
    if (isKatakana(character)) return isKatakana(before);
    if (isKanji(character)) return isKanji(before) || isDigit(before);
    const bool ends_word =
        isHiragana(before) || isKanji(before) || isKatakana(before) || isDigit(before) || before == U'々';
    // The middle dot lies in the range of katakana, and would hold the hiragana after it without
    // this test.
    return isHiragana(character) && ends_word && before != U'・';
}

// --- Words

// The character at `i`, up to the one given back.
std::size_t nextCharacter(std::u32string_view text, std::size_t i) {
    // The state goes from pair to pair, as whether two code points are one character can depend on
    // those before them. `i` must lie within the text.
    std::int32_t state = 0;
    for (++i; i < text.size() && areOne(text[i - 1], text[i], state); ++i) {
    }
    return i;
}

std::size_t nextWord(std::u32string_view text, std::size_t i) {
    const char32_t first = text[i];
    i = nextCharacter(text, i);
    if (isSign(first)) return i;
    // A run of spaces is a word, and so is a run of anything else up to the next space or sign:
    // "go 日本" gives "go", " ", "日" and "本".
    while (i < text.size() && isSpace(text[i]) == isSpace(first) && !isSign(text[i]))
        i = nextCharacter(text, i);
    return i;
}

class Words {
 public:
    Words(FontFaces& faces, int size) : faces_(faces), size_(size) {}

    std::vector<TextLayout::Word> split(std::u32string_view text) {
        // Decided for the whole paragraph: one kana in it is enough. Without any, a line may break
        // between two kanji.
        const bool is_japanese = isJapanese(text);
        for (std::size_t begin = 0, end = 0; begin < text.size(); begin = end) {
            end = nextWord(text, begin);
            const bool joined = begin > 0 && (!mayBeginLine(text[begin]) || !mayEndLine(text[begin - 1]) ||
                                              (is_japanese && staysWith(text[begin - 1], text[begin])));
            add(text.substr(begin, end - begin), joined);
        }
        // Moving them out leaves words_ empty for the next call. That also lets layOut call broken
        // while it still walks through what split gave it.
        return std::move(words_);
    }

    // A word that no line can hold, in characters.
    std::vector<TextLayout::Word> broken(const TextLayout::Word& word) {
        const std::u32string_view text = word.text;
        for (std::size_t begin = 0, end = 0; begin < text.size(); begin = end) {
            end = nextCharacter(text, begin);
            add(text.substr(begin, end - begin), false);
        }
        return std::move(words_);
    }

 private:
    // Where no font has the whole word, its characters come from several.
    void add(std::u32string_view text, bool joined) {
        if (const int face = faces_.faceWith(text); face >= 0) return addIn(face, text, joined);
        for (std::size_t begin = 0, end = 0; begin < text.size(); begin = end) {
            end = nextCharacter(text, begin);
            const auto character = text.substr(begin, end - begin);
            // Only the first code point decides, so that a mark or selector after it doesn't rule
            // out a font. If none has it, the first face takes it.
            const int face = faces_.faceWith(character.substr(0, 1));
            // A change of font inside a word is no place to break, so all pieces but the first are
            // joined.
            addIn(face >= 0 ? face : faces_.firstFace(), character, joined || begin > 0);
        }
    }

    void addIn(int face, std::u32string_view text, bool joined) {
        const int width = faces_.measure(face, encodeUtf8(text), size_);
        // The text is copied, as the view may point into a decoded string that is gone before the
        // word is used.
        words_.push_back({std::u32string(text), face, width, isSpace(text.front()), joined});
    }

    FontFaces& faces_;
    int size_;
    std::vector<TextLayout::Word> words_;
};

// --- Lines

class Lines {
 public:
    Lines(int width, TextLayout& layout) : width_(width), layout_(layout) {}

    void add(TextLayout::Word word) {
        // Remembers the latest place where the line may be cut: before this word, if it isn't
        // joined.
        if (!word.space && !word.joined) breakAt_ = line_.words.size();
        // With a width of 50, words of 30 and 20 and a space of 5 between them make 55, so the 20
        // goes down. Spaces don't wrap, but may hang over the edge. It can take several rounds, as
        // what goes down may again be too long together with this word. An empty line takes any
        // word, however wide.
        while (!word.space && !line_.words.empty() && width_ > 0 && line_.width + word.width > width_)
            wrap(word);
        if (word.space && line_.words.empty() && wrapped_) return;
        line_.width += word.width;
        line_.words.push_back(std::move(word));
    }

    void finish() {
        layout_.width = std::max(layout_.width, line_.width);
        layout_.lines.push_back(std::exchange(line_, {}));
        breakAt_ = 0;
        wrapped_ = false;
    }

 private:
    // What must stay beside the next word goes down with it; the spaces at the end are dropped.
    void wrap(const TextLayout::Word& following) {
        auto& words = line_.words;
        // Behind breakAt_ there are only spaces and joined words, so all of that moves down as
        // one. Either way at least one word stays, which is why the loop in add comes to an end.
        const auto cut =
            words.begin() + static_cast<std::ptrdiff_t>(breakAt_ > 0 ? breakAt_ : tearAt(following));
        TextLayout::Line next{{std::move_iterator(cut), std::move_iterator(words.end())}, 0};
        words.erase(cut, words.end());
        while (words.size() > 1 && words.back().space) words.pop_back();
        // Both widths are added up anew, since words have moved and spaces may have been dropped.
        // This must come before finish, which hands line_ to the layout and resets it.
        line_.width = widthOf(line_);
        next.width = widthOf(next);
        finish();
        line_ = std::move(next);
        wrapped_ = true;
    }

    // What stays together but is longer than a line: even there, some signs can't begin the next one.
    std::size_t tearAt(const TextLayout::Word& following) const {
        const auto& words = line_.words;
        // Starts with a cut right before the following word and steps back while the next line
        // would begin with a sign that mustn't. For "a", "b" and then a comma, "b" goes down with
        // the comma.
        std::size_t at = words.size();
        while (at > 1 && !mayBeginLine((at < words.size() ? words[at] : following).text.front())) --at;
        return at;
    }

    static int widthOf(const TextLayout::Line& line) {
        int width = 0;
        for (const auto& word : line.words) width += word.width;
        return width;
    }

    int width_;
    TextLayout& layout_;
    TextLayout::Line line_;
    // An index into the words of line_; 0 means that there is no place to break yet.
    std::size_t breakAt_ = 0;
    bool wrapped_ = false;
};

}  // namespace

int longestWord(const TextLayout& layout) {
    // More signs than that are several words.
    constexpr int signsOfAWord = 8;
    int longest = 0;
    for (const auto& line : layout.lines) {
        int width = 0, signs = 0;
        for (const auto& word : line.words) {
            const char32_t first = word.text.front();
            const bool goesOn = word.joined && !word.space;
            // Joined pieces add up until a space or a piece that isn't joined starts anew.
            width = word.space ? 0 : word.width + (goesOn ? width : 0);
            signs = (goesOn ? signs : 0) + (isSign(first) && !isKatakana(first));
            // A sign by itself doesn't count, nor does a run once it has more than eight; katakana
            // aren't counted as signs here. Three joined hiragana of 20 each are passed over at
            // 20, then give 40 and 60.
            if (signs != 1 && signs <= signsOfAWord) longest = std::max(longest, width);
        }
    }
    return longest;
}

bool canWrite(FontFaces& faces, std::string_view text) {
    const std::u32string characters = decoded(text);
    for (std::size_t begin = 0, end = 0; begin < characters.size(); begin = end) {
        end = nextCharacter(characters, begin);
        // Looks at the first code point of each character, just as Words does when it picks a
        // face.
        if (faces.faceWith(std::u32string_view(characters).substr(begin, 1)) < 0) return false;
    }
    return true;
}

TextLayout layOut(FontFaces& faces, std::string_view text, int size, int width) {
    // Far more than anybody reads in one piece. Some texts come from elsewhere.
    constexpr std::size_t longest = 64 << 10;
    // The limit is in bytes and may fall inside a character.
    text = text.substr(0, longest);
    TextLayout layout;
    Lines lines(width, layout);
    Words words(faces, size);
    // The end of the text counts as a beginning too: an empty text gives one empty line, and "a\n"
    // gives two lines.
    for (std::size_t begin = 0; begin <= text.size();) {
        const std::size_t end = std::min(text.find('\n', begin), text.size());
        for (auto& word : words.split(decoded(text.substr(begin, end - begin)))) {
            // A width of zero or less means no limit, and each paragraph stays on one line.
            if (width <= 0 || word.width <= width) {
                lines.add(std::move(word));
            } else {
                // The characters come back without being joined, so that the line can break before
                // any of them.
                for (auto& character : words.broken(word)) lines.add(std::move(character));
            }
        }
        lines.finish();
        begin = end + 1;
    }
    return layout;
}

}  // namespace engine
