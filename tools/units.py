"""Puts source files together, so that the compiler reads their headers once for several: units.py TREE

Writes TREE/units/*.cpp, which include some files of one folder each, and TREE/units/units.cmake, which names them. Files
that call different things by one name never come together. What stays as it was is not written again."""

import glob
import os
import re
import sys
import zlib

tree = sys.argv[1]
# So many pages of 4 KB in each: then one compiler has as much to do as the next.
most = 20
# What is named there has options of its own, or is in two programs.
alone = open("CMakeLists.txt").read() + open("tests/CMakeLists.txt").read()


def space(path):
    """The namespace that the file's own one lies in."""
    folder = path.split("/")[1]
    return folder if folder in ("engine", "hospital", "server") else ""


header_types = {
    (space(path), name)
    for path in glob.glob("src/**/*.h", recursive=True) + glob.glob("tests/**/*.h", recursive=True)
    for name in re.findall(r"^(?:struct|class|enum class|using) (\w+)", open(path).read(), re.MULTILINE)
}


def names(path):
    """What each of the file's own names stands for."""
    # Whoever opens another namespace whole does so for all files behind it. Engine and server have names of their own.
    found = {"using namespace": ""}
    unnamed = False
    lines = iter(open(path))
    for line in lines:
        if line.startswith("namespace {"):
            unnamed = True
        elif line.startswith("}  // namespace\n"):
            unnamed = False
        elif opened := re.match(r"using namespace (?!engine|server)", line):
            found[opened[0].strip()] += line
        elif using := re.match(r"using ([\w:]+)::(\w+);", line):
            found[using[2]] = using[0]
        elif macro := re.match(r"#define (\w+)", line):
            found[macro[1]] = path
        elif member := re.match(r"(?:[^\s(][^(=]*[ *&])?(\w+)::~?\w+\(", line):
            found.setdefault(member[1], "a class of some header")
        elif unnamed and line[0].isalpha() and not line.startswith(("using namespace", "template", "TEST", "INSTANTIATE")):
            while not re.search(r"[;{(=]", line):
                line += next(lines, ";")
            if kind := re.match(r"(?:struct|class|enum class|using) (\w+)", line):
                found[kind[1]] = path
                # A header that another file brings has the same.
                if (space(path), kind[1]) in header_types:
                    found["using namespace"] = path
            elif line.startswith("enum "):
                while "}" not in line:
                    line += next(lines)
                found |= dict.fromkeys(re.findall(r"\w+", line), path)
            elif function := re.match(r"[^=({;]*?(\w+)\(", line):
                found[function[1]] = path
            else:
                while ";" not in line:
                    line += next(lines)
                found |= dict.fromkeys(re.findall(r"([a-z]\w*)(?:\[[^]]*\])*\s*[={]", line), path)
    return found


def pages(paths):
    return sum(os.path.getsize(path) // 4096 + 1 for path in paths)


def together(paths):
    units, block = [], 0
    for path in sorted(paths):
        # A file that comes, goes or takes another name for something changes no unit but the few around it.
        if zlib.crc32(path.encode()) % 48 == 0:
            block = len(units)
        own = names(path)
        for files, known in units[block:]:
            if pages([*files, path]) <= most and all(known.get(name, meaning) == meaning for name, meaning in own.items()):
                break
        else:
            files, known = [], {}
            units.append((files, known))
        files.append(path)
        known.update(own)
    return [files for files, _ in units]


def write(path, text):
    if not os.path.exists(path) or open(path).read() != text:
        open(path, "w").write(text)


def include(path):
    folder, name = path.split("/", 1)
    if folder != "bench" or "/" in name:
        return f'#include "{name}"\n'
    # Each is a program of its own, and all of them are one here.
    return f'#define main bench_{name[:-4]}\n#include "{name}"\n#undef main\n'


os.makedirs(tree + "/units", exist_ok=True)
lists = ""
for folder in sorted(["bench", *glob.glob("src/*/"), *glob.glob("tests/*/")]):
    folder = folder.strip("/")
    paths = glob.glob(folder + "/**/*.cpp", recursive=True)
    single = [path for path in paths if path.split("/", 1)[1] in alone]
    sources = ["${CMAKE_SOURCE_DIR}/" + path for path in single]
    for files in together(set(paths) - set(single)):
        # Named for the first of them: so it stays the same unit when others change.
        unit = "units/" + files[0].replace("/", "_")
        write(f"{tree}/{unit}", "".join(map(include, files)))
        sources.append("${CMAKE_BINARY_DIR}/" + unit)
    if sources:
        lists += f"set({folder}_UNITS\n  " + "\n  ".join(sorted(sources)) + ")\n"
write(tree + "/units/units.cmake", lists)
