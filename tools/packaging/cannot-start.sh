#!/bin/sh
# The launcher runs this when its version has ended before anything of it stood on the screen:
#   cannot-start <the version's folder> <arguments…>
# Only the application fetches updates, so the version before it opens in its place, and fetches the next.
@TELL_ON_SCREEN@

copy=$1
shift
before=
case $copy in */versions/*)
  for other in "${copy%/*}"/*; do
    # Older packages left a link there, which leads to the failed version again.
    if [ -L "$other/launch" ]; then continue; fi
    if [ -x "$other/launch" ] && [ "$copy" -nt "$other" ] && { [ -z "$before" ] || [ "$other" -nt "$before" ]; }
    then before=$other; fi
  done
esac

version_in() { sed -n 's/^.*"version": *"\([^"]*\)".*$/\1/p' "$1/package.json" | head -n 1; }
failed=$(version_in "$copy")
if [ -z "$before" ]; then
  why="Version $failed can’t start. Please install the newest one from @DOWNLOAD_PAGE@"
  echo "$why" >&2
  tell_on_screen @TITLE@ "$why"
  exit 1
fi
echo "Version $failed can’t start, so $(version_in "$before") opens instead." >&2
# It tells the person, over its first window, and does not offer the failed version as its update.
export COMPANY_APP_FAILED_VERSION="$failed"
exec "$before/launch" "$@"
