import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Brand } from '../../../main/brand'
import { newKeys, type ReleaseKeys } from '../../releasing/keys'
import { makeDeb } from '../deb'
import { identityOf } from '../identity'
import { LICENSES_FILE } from '../licenses'
import { smallCopy } from './small-copy'

/** Makes a real package of a small copy, and answers its file. */
export async function smallDeb(
  version: string,
  { keys = newKeys(), brand = null }: { readonly keys?: ReleaseKeys; readonly brand?: Brand | null } = {},
): Promise<string> {
  const packing = smallCopy(version, 'package.deb')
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
