import { readFileSync, writeFileSync } from 'node:fs'
import type { Shortcuts } from '../port'

/** Windows shortcuts as files of JSON, so that they can be listed, renamed and deleted like the real ones. */
export const fakeShortcuts: Shortcuts = {
  read(file) {
    const shortcut = JSON.parse(readFileSync(file, 'utf8'))
    if (typeof shortcut?.target !== 'string') throw new Error(`${file} is no shortcut`)
    return shortcut
  },
  write(file, shortcut) {
    try {
      writeFileSync(file, JSON.stringify(shortcut))
      return true
    } catch {
      // The system's own call tells of a failure in no other way.
      return false
    }
  },
}
