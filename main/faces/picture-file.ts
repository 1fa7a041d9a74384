import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { Picture, Pictures } from '@quendal/window-layer/port'

/**
 * Returns what `make` makes of a picture file, and makes it again only once the file has changed: menus and strips
 * ask at every focus. `make` gets null for a file that is missing, cannot be read or is no picture.
 */
export function pictureFileReader<Made>(
  pictures: Pictures,
  make: (picture: Picture | null) => Made,
): (file: string) => Made {
  const known = new Map<string, { readonly digest: string; readonly made: Made }>()
  return (file) => {
    const bytes = nullIfThrown(() => readFileSync(file))
    const digest = bytes && createHash('sha1').update(bytes).digest('hex')
    const last = known.get(file)
    if (last && last.digest === digest) return last.made
    const made = make(bytes && pictures.decode(bytes))
    if (digest) known.set(file, { digest, made })
    else known.delete(file)
    return made
  }
}
