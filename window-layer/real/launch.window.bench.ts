import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { localTrust } from '@quendal/local-platform/certificates'
import { settings } from '@quendal/settings'
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { bareViewCommand, compareLaunches, DRAWN_PATH, measureLaunch, TIMED_PAGE } from '@quendal/testing/launches'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { buildDesktop } from '../../tools/build/desktop'
import { realSide } from '../testing/real-side'

const ENTRY = join(import.meta.dirname, '../testing/launch/layer.ts')

const { site, desktop, hostFolder } = realSide()
const reports = async () => site().requestsFor(DRAWN_PATH)
const run = (program: string, ...args: string[]) => spawn(program, args, { env: desktop().env, stdio: 'ignore' })

benchmark('Window layer: windows of a strip and a page, against bare web views of the same page', async (row) => {
  const trust = await localTrust()
  const outFolder = temporaryFolder()
  await buildDesktop({ outFolder, settings: { ...settings, localTrust: trust } }, ENTRY)
  const address = site().address('/', { html: TIMED_PAGE })

  for (const [count, what, aim] of [
    [1, 'one window', 'at most 1.30×'],
    [5, 'five windows', 'under 1.00×'],
  ] as const) {
    const ourArgs = [join(outFolder, 'main.js'), hostFolder(), temporaryFolder(), String(count), address]
    const bareViews = Array.from({ length: count }, () =>
      bareViewCommand(temporaryFolder(), trust.certificate, address),
    )
    const { ours, bare } = await compareLaunches({
      bare: () => measureLaunch(reports, count, () => bareViews.map((command) => run(...command))),
      ours: () => measureLaunch(reports, count, () => [run(process.execPath, ...ourArgs)]),
    })
    row(`${what}: from launch to the second frame`, ratio(ours.milliseconds, bare.milliseconds), aim)
    row(`${what}: memory of all processes`, ratio(ours.megabytes, bare.megabytes), aim)
  }
})
