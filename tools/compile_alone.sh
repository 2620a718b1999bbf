#!/usr/bin/env bash
# compile_alone.sh BUILD_FOLDER: compiles every file by itself instead of in its batch, and names the files that lack an include. It still
# uses the precompiled headers, so it doesn't notice when one of those is missing.
set -euo pipefail

# Prints a line for each file: the compile command, a tab, and the file.
list_files() {
  awk -F'"' '/"command":/ { command = $0; sub(/^ *"command": "/, "", command); sub(/",?$/, "", command)
                             gsub(/\\\\/, "\001", command); gsub(/\\"/, "\"", command); gsub("\001", "\\", command) }
             /"file":/ { print command "\t" $4 }' "$1/compile_commands.json" |
    while IFS=$'\t' read -r command file; do
      command="${command%% -o *} -fsyntax-only"
      case $file in
        */Unity/*) sed -n "s|^#include \"\(/.*\.cpp\)\".*|$command\t\1|p" "$file" ;;
        */cmake_pch.*) ;;
        *) printf '%s\t%s\n' "$command" "$file" ;;
      esac
    done
}

compile() {
  local complaints
  complaints=$(eval "${1%%$'\t'*} '${1#*$'\t'}'" 2>&1) && return
  grep -m 3 'error:' <<<"$complaints"
  return 1
}
export -f compile

list_files "$1" | tr '\n' '\0' | xargs -0 -P "${LUDO_JOBS:-$(nproc)}" -I{} bash -c 'compile "$1"' _ {}
