import { localSettings } from '@quendal/settings'
import { AUTHORITY_FILE } from './certificates'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from './demo'
import { originOf } from './hosts'
import type { PlatformOptions } from './platform'

const table = (rows: readonly (readonly string[])[]) =>
  rows
    .map(
      (cells) =>
        `  ${cells
          .map((cell) => cell.padEnd(22))
          .join(' ')
          .trimEnd()}`,
    )
    .join('\n')

/** Whom to sign in as, with their passwords. */
export const demoPeople = () =>
  `Sign in as\n\n${table(Object.values(DEMO_PEOPLE).map(({ name, email, password }) => [name, email, password]))}`

/** What a person needs to know of a platform that has started. The accounts come last, where a terminal still shows them. */
export function welcome({ port, dataFolder, releasesFolder }: PlatformOptions): string {
  const { web, database, chat, releaseSite, publishableKey } = localSettings(port)
  const companies = Object.values(DEMO_ORGANIZATIONS).filter(({ archived }) => !archived)
  return [
    'The local platform is running.',
    table([
      ['Web site', web],
      ['Mailed codes', `${web}/mail`],
      ['Database', database],
      ['Chat', chat],
      ['Releases', `${releaseSite} (${releasesFolder})`],
      ...companies.map(({ name, slug }) => [name, originOf(slug, web)]),
      ['Publishable key', publishableKey],
      ['Certificate', AUTHORITY_FILE],
      ['Data', dataFolder ?? 'in memory'],
    ]),
    demoPeople(),
  ].join('\n\n')
}
