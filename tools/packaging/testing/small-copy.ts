import { cpSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { buildLauncher } from '../../build/host'
import { PROJECT_FOLDER } from '../../project'
import { identityOf, type Packing } from '../identity'

/** A copy whose Node is a script: it prints its version, `APPIMAGE` and its arguments, and runs until its input ends. */
export async function smallCopy(version: string, fileName: string): Promise<Packing> {
  const workshop = temporaryFolder()
  const folder = join(workshop, 'copy')
  mkdirSync(join(folder, 'runtime'), { recursive: true })
  const node = `#!/bin/sh
shift
printf '%s\\n' ${version} "$APPIMAGE" "$@"
[ -z "$COMPANY_APP_FAILED_VERSION" ] || echo "instead of $COMPANY_APP_FAILED_VERSION"
cat
`
  writeFileSync(join(folder, 'runtime/node'), node, { mode: 0o700 })
  await buildLauncher(join(folder, 'launch'))
  cpSync(join(PROJECT_FOLDER, 'build/icons/icon.png'), join(folder, 'resources/icon.png'))
  return { folder, identity: identityOf(null), version, out: join(workshop, fileName), quick: true }
}
