import { readFileSync } from 'node:fs'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { Picture, Pictures } from '@quendal/window-layer/port'

/** Null for a file that is missing, cannot be read or holds no picture: each caller has something else to show. */
export function readPictureFile(pictures: Pictures, file: string): Picture | null {
  const bytes = nullIfThrown(() => readFileSync(file))
  return bytes && pictures.decode(bytes)
}
