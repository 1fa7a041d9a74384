import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import { readText } from './gjs'

const NOTES = `${GLib.get_user_runtime_dir()}/.flatpak`
const OURS = `webkit-${new Gio.Credentials().get_unix_pid()}-`

function hasEnded(note: string): boolean {
  try {
    return !GLib.file_test(`/proc/${JSON.parse(readText(note))['child-pid']}`, GLib.FileTest.EXISTS)
  } catch {
    // The process is only now starting.
    return false
  }
}

/**
 * For each process in its sandbox the engine writes a note, by which the desktop knows it. It lies in the computer's memory, and
 * the engine leaves it there.
 */
export function removeNotesOfEnded(): void {
  if (!GLib.file_test(NOTES, GLib.FileTest.IS_DIR)) return
  const folders = Gio.File.new_for_path(NOTES).enumerate_children('standard::name', Gio.FileQueryInfoFlags.NONE, null)
  for (let found = folders.next_file(null); found !== null; found = folders.next_file(null)) {
    const name = found.get_name()
    const note = `${NOTES}/${name}/bwrapinfo.json`
    if (!name.startsWith(OURS) || !hasEnded(note)) continue
    GLib.unlink(note)
    GLib.rmdir(`${NOTES}/${name}`)
  }
  folders.close(null)
}
