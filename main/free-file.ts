import { join } from 'node:path'

/** The first of "<name>", "<name> 2", "<name> 3" … in the folder that is not somebody else's. */
export function freeFile(folder: string, name: string, ending: string, isTaken: (file: string) => boolean): string {
  for (let number = 1; ; number++) {
    const file = join(folder, `${name}${number === 1 ? '' : ` ${number}`}${ending}`)
    if (!isTaken(file)) return file
  }
}
