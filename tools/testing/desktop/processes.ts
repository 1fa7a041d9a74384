import { readdirSync, readFileSync } from 'node:fs'

export interface RunningProcess {
  readonly id: number
  readonly parent: number
  readonly command: string
}

/** Empty for a process that ended meanwhile, or belongs to somebody else. */
export function processFile(id: number, name: string): string {
  try {
    return readFileSync(`/proc/${id}/${name}`, 'utf8')
  } catch {
    // Processes come and go while they are being listed.
    return ''
  }
}

export function runningProcesses(): RunningProcess[] {
  return readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name))
    .map(Number)
    .map((id) => ({
      id,
      parent: Number(/^PPid:\s*(\d+)/m.exec(processFile(id, 'status'))?.[1]),
      command: processFile(id, 'cmdline').replaceAll('\0', ' '),
    }))
    .filter(({ command }) => command !== '')
}

export function descendantsOf(id: number, all = runningProcesses()): RunningProcess[] {
  return all.filter(({ parent }) => parent === id).flatMap((child) => [child, ...descendantsOf(child.id, all)])
}

/** A process's share of the memory in use: what several share counts in part. */
export const megabytesOf = (id: number) =>
  Number(/^Pss:\s*(\d+)/m.exec(processFile(id, 'smaps_rollup'))?.[1] ?? 0) / 1024

export function killProcess(id: number): void {
  try {
    process.kill(id, 'SIGKILL')
  } catch {
    // It ended by itself meanwhile.
  }
}
