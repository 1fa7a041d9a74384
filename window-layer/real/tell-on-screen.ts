import { spawn } from 'node:child_process'

/**
 * A shell function that shows a title and a text with whatever the desktop has for that. It is for a copy that can't open
 * a window of its own.
 */
export const TELL_ON_SCREEN = `tell_on_screen() {
  if [ -z "\${DISPLAY:-}\${WAYLAND_DISPLAY:-}" ]; then return; fi
  if command -v zenity; then zenity --error --no-markup --title="$1" --text="$2"
  elif command -v kdialog; then kdialog --title "$1" --error "$2"
  elif command -v xmessage; then
    # It breaks no lines, and draws only what its old fonts have.
    xmessage -center "$(printf '%s\\n\\n%s' "$1" "$2" | sed "s/’/'/g" | fmt -s -w 72)"
  elif command -v notify-send; then notify-send "$1" "$2"
  fi >/dev/null 2>&1 || true
}`

/** It outlives this process, which ends for the same reason. */
export function tellOnScreen(title: string, text: string, env: NodeJS.ProcessEnv): void {
  const command = ['-c', `${TELL_ON_SCREEN}\ntell_on_screen "$@"`, 'sh', title, text]
  spawn('/bin/sh', command, { env, detached: true, stdio: 'ignore' }).unref()
}
