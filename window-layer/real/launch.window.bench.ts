import { type ChildProcess, spawn } from 'node:child_process'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { localTrust } from '@quendal/local-platform/certificates'
import { settings } from '@quendal/settings'
import { benchmark, median, ratio } from '@quendal/testing/benchmark'
import { descendantsOf, megabytesOf, processFile, until } from '@quendal/testing/desktop'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { buildDesktop } from '../../tools/build/desktop'
import { realSide } from '../testing/real-side'

const RUNS = 5
const SETTLE_MS = 1500
const LAUNCH_FOLDER = join(import.meta.dirname, '../testing/launch')
const PAGE = `<h1>A page</h1><script>requestAnimationFrame(() => requestAnimationFrame(() => fetch('/drawn')))</script>`

const { site, desktop, hostFolder } = realSide()

/** The time until that many pages have drawn their second frame, and then the memory of all processes. */
async function measure(pages: number, launch: () => readonly ChildProcess[]) {
  site().requests.splice(0)
  const start = performance.now()
  const children = launch()
  const drawn = await until('the pages', async () => site().requestsFor('/drawn')[pages - 1])
  await pause(SETTLE_MS)
  const ids = children.flatMap(({ pid = -1 }) => [pid, ...descendantsOf(pid).map(({ id }) => id)])
  const memory = ids.reduce((sum, id) => sum + megabytesOf(id), 0)
  for (const child of children) child.kill()
  await until('their end', async () => ids.every((id) => processFile(id, 'cmdline') === '') || undefined)
  return { time: drawn.at - start, memory }
}

benchmark('Window layer: windows of a strip and a page, against bare web views of the same page', async (row) => {
  const trust = await localTrust()
  const outFolder = temporaryFolder()
  await buildDesktop({ outFolder, settings: { ...settings, localTrust: trust } }, join(LAUNCH_FOLDER, 'layer.ts'))
  const address = site().address('/', { html: PAGE })
  const run = (program: string, ...args: string[]) => spawn(program, args, { env: desktop().env, stdio: 'ignore' })
  const bareArgs = [trust.certificate, new URL(address).hostname, address]
  const bareView = () => run('gjs', '-m', join(LAUNCH_FOLDER, 'bare-view.js'), temporaryFolder(), ...bareArgs)

  for (const [count, what, aim] of [
    [1, 'one window', 'at most 1.30×'],
    [5, 'five windows', 'under 1.00×'],
  ] as const) {
    const ourArgs = () => [join(outFolder, 'main.js'), hostFolder(), temporaryFolder(), String(count), address]
    const pairs: Record<'ours' | 'bare', { time: number; memory: number }>[] = []
    while (pairs.length < RUNS) {
      const bare = await measure(count, () => Array.from({ length: count }, bareView))
      pairs.push({ bare, ours: await measure(count, () => [run(process.execPath, ...ourArgs())]) })
    }
    const compared = (figure: 'time' | 'memory') =>
      ratio(median(pairs.map(({ ours }) => ours[figure])), median(pairs.map(({ bare }) => bare[figure])))
    row(`${what}: from launch to the second frame`, compared('time'), aim)
    row(`${what}: memory of all processes`, compared('memory'), aim)
  }
})
