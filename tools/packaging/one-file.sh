#!/bin/sh
# A whole application in one file. What follows this script is its archive, which is unpacked once per version.
name='@NAME@'
version='@VERSION@'
digest='@DIGEST@'

@TELL_ON_SCREEN@

failed() {
  why="$COMPANY_APP_ONE_FILE could not be unpacked into $copies. Is the disk full, or the file incomplete?"
  echo "$why" >&2
  # Whoever pressed an icon sees no console.
  tell_on_screen @TITLE@ "$why"
}

set -eu
# Opened first: an update may give its name to another file at any moment.
exec 7<"$0"
COMPANY_APP_ONE_FILE=$(readlink -f "$0")
export COMPANY_APP_ONE_FILE
copies="${XDG_CACHE_HOME:-$HOME/.cache}/$name/copies"
copy="$copies/$version-$digest"
trap failed EXIT
# Folders come and go by a rename from and to this one, so a copy is either whole or not there.
draft="$copies/.draft"

# In a folder that others can write to, any copy may be theirs by now.
if [ -n "$(find -L "$copies" -maxdepth 0 -perm /022 2>/dev/null)" ]; then
  mv "$copies" "$copies.$$"
  rm -rf "$copies.$$" || true
fi
# One start at a time.
mkdir -p -m 700 "$copies"
# Whoever can open a folder can hold its lock, and then nothing would ever start.
chmod 700 "$copies"
exec 8<"$copies"
flock 8

if [ ! -x "$copy/runtime/node" ]; then
  rm -rf "$draft" "$copy"
  mkdir "$draft"
  if ! tail -n +@ARCHIVE_LINE@ <&7 | tar -xz --no-same-owner -C "$draft"; then
    rm -rf "$draft"
    exit 1
  fi
  find "$draft" -exec sync {} +
  mv "$draft" "$copy"
fi

# The running copy holds this lock until it ends. Versions that nobody holds are cleared away.
exec 9<"$copy"
flock --shared 9
for other in "$copies"/*; do
  if [ "$other" != "$copy" ] && flock --nonblock "$other" true; then
    { rm -rf "$draft" && mv "$other" "$draft" && rm -rf "$draft"; } || true
  fi
done

exec "$copy/launch" "$@" 7<&- 8<&-
