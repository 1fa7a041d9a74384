import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Brand } from '../../../main/brand'
import { newKeys, type ReleaseKeys } from '../../releasing/keys'
import { makeDeb } from '../deb'
import { identityOf } from '../identity'
import { LICENSES_FILE } from '../licenses'
import { cannotStart } from '../packaged-copy'
import { smallCopy } from './small-copy'

interface SmallDebOptions {
  readonly keys?: ReleaseKeys
  readonly brand?: Brand | null
  /** Its Node ends at once. */
  readonly cannotStart?: boolean
}

/** Makes a real package of a small copy, and answers its file. */
export async function smallDeb(version: string, options: SmallDebOptions = {}): Promise<string> {
  const { keys = newKeys(), brand = null } = options
  const packing = await smallCopy(version, 'package.deb')
  if (options.cannotStart) {
    const put = (name: string, text: string) => writeFileSync(join(packing.folder, name), text, { mode: 0o755 })
    put('runtime/node', '#!/bin/sh\nexit 1\n')
    put('resources/identity', 'A Name\nits-data\n')
    put('resources/cannot-start', cannotStart("Jo's Orders", 'https://www.b.example'))
  }
  writeFileSync(join(packing.folder, 'package.json'), JSON.stringify({ version }))
  writeFileSync(join(packing.folder, LICENSES_FILE), '# Licenses\n')
  await makeDeb({
    ...packing,
    identity: identityOf(brand),
    maintainer: 'A <a@b.example>',
    homepage: 'https://www.b.example',
    updateKey: keys.pageKey,
  })
  return packing.out
}
