import { readFileSync } from 'node:fs'
import { rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { shellQuoted } from '@quendal/kit/shell-quoted'
import { TELL_ON_SCREEN } from '@quendal/window-layer/real/tell-on-screen'
import { sha256 } from '../../main/built/sha256'
import { outputOf } from '../command'
import { filledIn } from './filled-in'
import type { Packing } from './identity'

/** One executable file: a script that unpacks and starts the copy, and behind it the copy's archive. */
export async function makeOneFile({ folder, identity, version, out, quick }: Packing): Promise<void> {
  const draft = `${out}.writing`
  try {
    // gzip, because it is the one compression that every Linux can unpack.
    const compression = `--use-compress-program=gzip -${quick ? 1 : 9}`
    await outputOf(['tar', '-cf', draft, compression, '--sort=name', '--owner=0', '--group=0', '-C', folder, '.'])
    const archive = readFileSync(draft)
    const script = readFileSync(join(import.meta.dirname, 'one-file.sh'), 'utf8')
    const head = filledIn(script, {
      NAME: identity.name,
      VERSION: version,
      DIGEST: sha256(archive).slice(0, 12),
      TITLE: shellQuoted(identity.title),
      TELL_ON_SCREEN,
      ARCHIVE_LINE: String(script.split('\n').length + TELL_ON_SCREEN.split('\n').length - 1),
    })
    await rm(draft)
    await writeFile(draft, [head, archive], { mode: 0o755 })
    await rename(draft, out)
  } finally {
    await rm(draft, { force: true })
  }
}
