// What the launch benchmarks share: the page that everybody shows, the stopwatch, and the bare web view.
import type { ChildProcess } from 'node:child_process'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { median } from './benchmark'
import { descendantsOf, megabytesOf, processFile, until } from './desktop'

const RUNS = 5
/** What a program starts after its page has drawn belongs to its memory too. */
export const SETTLE_MS = 2500

export const DRAWN_PATH = '/drawn'

/**
 * At its second frame it tells the time to its own host, so that the way there is not measured. It does so by GET: after
 * a POST, WebKit keeps a connection of 3.7 MB, which would count as the program's memory.
 */
export const TIMED_PAGE = `<!doctype html><title>A page</title><h1>A page</h1><script>
requestAnimationFrame(() => requestAnimationFrame(() => fetch('${DRAWN_PATH}?' + Date.now())))
</script>`

/** What the page's host was asked for at `DRAWN_PATH`, oldest first. */
type Reports = () => Promise<readonly { readonly query: string }[]>

export interface LaunchCost {
  /** Until the last page's second frame. */
  readonly milliseconds: number
  /** Of all processes, once they have settled. */
  readonly megabytes: number
}

const withDescendants = (id: number) => [id, ...descendantsOf(id).map((descendant) => descendant.id)]

export const megabytesWithDescendants = (id: number) =>
  withDescendants(id).reduce((sum, one) => sum + megabytesOf(one), 0)

/** The milliseconds from the cause until the last of that many further pages has drawn. */
export async function timeUntilDrawn(reports: Reports, pages: number, cause: () => unknown): Promise<number> {
  const before = (await reports()).length
  const start = Date.now()
  await cause()
  return until('the pages', async () => {
    const times = (await reports()).slice(before).map(({ query }) => Number(query.slice(1)))
    return times.length >= pages ? Math.max(...times) - start : undefined
  })
}

export async function measureLaunch(reports: Reports, pages: number, launch: () => readonly ChildProcess[]) {
  let children: readonly ChildProcess[] = []
  const milliseconds = await timeUntilDrawn(reports, pages, () => {
    children = launch()
  })
  await pause(SETTLE_MS)
  const roots = children.flatMap(({ pid }) => pid ?? [])
  const megabytes = roots.reduce((sum, id) => sum + megabytesWithDescendants(id), 0)
  const ids = roots.flatMap(withDescendants)
  for (const child of children) child.kill()
  await until('their end', async () => ids.every((id) => processFile(id, 'cmdline') === '') || undefined)
  return { milliseconds, megabytes }
}

/** Each one's medians. They take turns, so that all meet the same machine, and a first round only warms them. */
export async function compareLaunches<Name extends string>(
  contestants: Readonly<Record<Name, () => Promise<LaunchCost>>>,
): Promise<Record<Name, LaunchCost>> {
  const runs = (Object.keys(contestants) as Name[]).map((name) => ({ name, costs: [] as LaunchCost[] }))
  for (let round = 0; round <= RUNS; round++) for (const { name, costs } of runs) costs.push(await contestants[name]())
  const medians = runs.map(({ name, costs }) => {
    const middle = (figure: keyof LaunchCost) => median(costs.slice(1).map((cost) => cost[figure]))
    return [name, { milliseconds: middle('milliseconds'), megabytes: middle('megabytes') }]
  })
  return Object.fromEntries(medians)
}

/** The command line of one web view in one window, with its storage in the folder. */
export function bareViewCommand(folder: string, certificate: string, address: string): [string, ...string[]] {
  const script = join(import.meta.dirname, 'bare-view.js')
  return ['gjs', '-m', script, folder, certificate, new URL(address).hostname, address]
}
