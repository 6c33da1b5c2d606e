#!/bin/sh
# What CMake starts for each file. ccache would take the precompiled header that a new one replaces for a part of it, and
# so never find the one that another checkout has made.
for word; do
    case $word in *.gch) rm -f "$word" ;; esac
done
exec ccache "$@"
