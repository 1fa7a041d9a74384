import { cpSync, mkdirSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { BuildSettings } from '@quendal/settings'
import project from '../../package.json'
import { PROJECT_FOLDER } from '../project'
import { fullPagesIn, type PagesRelease } from '../releasing/pages'
import { buildBuiltPages, makeCore } from './built-pages'
import { buildBridges, buildDesktop } from './desktop'
import { buildHost } from './host'
import { buildShellPages } from './shell-pages'

export interface CopyOptions {
  /** The project's folder, or an empty one. */
  readonly folder: string
  readonly settings: BuildSettings
  /** What the built pages inside are stamped with. */
  readonly pages: PagesRelease
  /** The version of a copy outside the project's folder. Without it, the copy has the project's own. */
  readonly version?: string
  /** Another entry than `main/index.ts`, for tests that look into a running copy. */
  readonly entry?: string
}

/** Builds a copy of the application that `node <folder>` starts. */
export async function buildCopy({ folder, settings, pages, version, entry }: CopyOptions): Promise<void> {
  const target = (name: string) => ({ outFolder: join(folder, 'dist', name), settings })
  if (folder !== PROJECT_FOLDER) furnish(folder, version ?? project.version)
  await Promise.all([
    buildHost(target('host').outFolder),
    buildDesktop(target('desktop'), entry),
    buildBridges(target('bridges')),
    buildShellPages(target('renderer')),
    buildBuiltPages({ outFolder: fullPagesIn(folder), settings }),
  ])
  makeCore(fullPagesIn(folder), target('renderer-built').outFolder, pages)
}

/** Puts into a copy's folder what the project's own folder has beside `dist`. */
function furnish(folder: string, version: string): void {
  const { name, productName, type, main } = project
  mkdirSync(folder, { recursive: true })
  writeFileSync(
    join(folder, 'package.json'),
    `${JSON.stringify({ name, productName, version, type, main }, null, 2)}\n`,
  )
  cpSync(join(PROJECT_FOLDER, 'build'), join(folder, 'build'), { recursive: true })
  symlinkSync(join(PROJECT_FOLDER, 'node_modules'), join(folder, 'node_modules'))
}
