import { globSync } from 'node:fs'
import { preparedDatabase } from '@quendal/local-platform/database/prepared'
import { finished } from '../command'
import { PROJECT_FOLDER } from '../project'
import { hasKeptLibraries } from '../testing/library-cache'

/**
 * Makes what all tests stand on: the filled database, the bundled libraries of pages, and the copy that journeys use.
 * Without it each run would begin by making its own, all at the same time.
 */
export async function makeSharedGround(): Promise<void> {
  await Promise.all([
    preparedDatabase().then(({ dump }) => dump()),
    bundleLibraries(),
    finished(['tools/run', 'journeys/testing/make-shared-copy.ts']),
  ])
}

async function bundleLibraries(): Promise<void> {
  if (hasKeptLibraries()) return
  // The browser bundles them before it loads its first test file, also when that has no test to run.
  const [file = ''] = globSync('**/*.page.test.ts', { cwd: PROJECT_FOLDER, exclude: ['node_modules', 'dist'] })
  await finished(['tools/vitest', '--project=page', file, '-t', 'no test has this name'])
}
