import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { bareViewCommand, compareLaunches, type LaunchCost, measureLaunch } from '@quendal/testing/launches'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { buildPackagedCopy } from '../tools/packaging/packaged-copy'
import { FIRST_PAGES, prepareJourneys } from './testing'
import { computerWithApps } from './testing/installed-apps'
import { serveLongJson } from './testing/long-json'
import { type Command, RIVALS } from './testing/rivals'

const journeys = await prepareJourneys()
const { settings } = journeys.platform

/** One app as soon as in Chromium, and five in less memory than in any of them. */
function aimOf(apps: number, figure: keyof LaunchCost, rival: string): string | undefined {
  if (apps === 1) return figure === 'milliseconds' && rival === 'Chromium' ? 'at most 1.00×' : undefined
  return figure === 'megabytes' ? 'under 1.00×' : undefined
}

for (const [count, what] of [
  [1, 'one app'],
  [5, 'five apps with storage of their own'],
] as const) {
  benchmark(`The whole application against what a person would pick instead: ${what}`, async (row) => {
    const { computer, apps, reports } = await computerWithApps(journeys)
    const opened = apps.slice(0, count)
    // Not the journeys' copy, which has a probe in it.
    const copy = temporaryFolder()
    await buildPackagedCopy({ folder: copy, settings, pages: FIRST_PAGES, brand: null, pagesTo: temporaryFolder() })
    const env = { ...computer.desktop.env, COMPANY_APP_USER_DATA: computer.dataFolder, COMPANY_APP_ENTRIES: '1' }
    const measure = (commands: readonly Command[]) =>
      measureLaunch(reports, count, () =>
        commands.map(([name, ...args]) => spawn(name, args, { env, stdio: 'ignore' })),
      )

    const rivals = Object.entries(RIVALS)
      .filter(([name]) => count > 1 || !name.includes('profiles'))
      .map(([name, rival]) => {
        const folder = temporaryFolder()
        const commands = () => opened.map(({ address }, nth) => rival(folder, nth, address, settings.localTrust))
        return [name, () => measure(commands())] as const
      })
    const { ours, ...theirs } = await compareLaunches({
      ...Object.fromEntries(rivals),
      // As the apps' desktop entries start it.
      ours: () => measure([[join(copy, 'launch'), ...opened.map(({ link }) => link)]]),
    })

    for (const [figure, label, unit] of [
      ['milliseconds', 'from launch to the second frame', 'ms'],
      ['megabytes', 'memory of all processes', 'MB'],
    ] as const) {
      for (const [name, cost] of Object.entries<LaunchCost>(theirs)) {
        const both = `${Math.round(ours[figure])} ${unit} against ${Math.round(cost[figure])}`
        row(`${label}, against ${name}`, `${ratio(ours[figure], cost[figure])}  ${both}`, aimOf(count, figure, name))
      }
    }
  })
}

benchmark('10 MB of JSON in the viewer, against the same text in Chromium', async (row) => {
  const { desktop } = await journeys.newComputer()
  const { viewer, plain, reports } = await serveLongJson(settings)
  const measure = ([name, ...args]: Command) =>
    measureLaunch(reports, 1, () => [spawn(name, args, { env: desktop.env, stdio: 'ignore' })])
  const { certificate } = settings.localTrust
  const { ours, chromium } = await compareLaunches({
    chromium: () => measure(RIVALS.Chromium(temporaryFolder(), 0, plain, settings.localTrust)),
    ours: () => measure(bareViewCommand(temporaryFolder(), certificate, viewer)),
  })
  const both = `${Math.round(ours.milliseconds)} ms against ${Math.round(chromium.milliseconds)}`
  row('from launch to its first lines', `${ratio(ours.milliseconds, chromium.milliseconds)}  ${both}`)
})
