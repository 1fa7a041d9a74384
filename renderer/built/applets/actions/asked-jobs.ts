// The jobs that actions have asked for, by what was asked. Nobody may know yet whether the service has one, and whoever
// presses again, also after a reload, must not pay for a second.
import type { KeptJobRun } from '@quendal/applets/contract'
import type { HostClient } from '@quendal/data/connection/host-clients'
import { recordOf } from '@quendal/data/stored-values'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { fieldOf, isFiniteNumber } from '@quendal/kit/unknown-value'
import { clientMemory } from '../surfaces/client-memory'

interface AskedJob {
  readonly run: KeptJobRun
  readonly at: number
}

/** Its beginning has it go with all else that applets keep, when somebody signs out. */
const NAME = 'quendal.applets.asked-jobs'
/** The latest stay longest. */
const MOST_STORED = 20
/** On the next day the same press is meant anew. */
const STORED_FOR_MS = 12 * 60 * 60 * 1000

function storedJobs(): Map<string, AskedJob> {
  const isOfToday = (at: unknown) => isFiniteNumber(at) && Math.abs(Date.now() - at) < STORED_FOR_MS
  const known = Object.entries(recordOf(storedJson(pageStorage('localStorage'), NAME)))
  return new Map(known.filter((entry): entry is [string, AskedJob] => isOfToday(fieldOf(entry[1], 'at'))))
}

function storeJobs(jobs: ReadonlyMap<string, AskedJob>): void {
  try {
    const latest = Object.fromEntries([...jobs].slice(-MOST_STORED))
    pageStorage('localStorage')?.setItem(NAME, JSON.stringify(latest))
  } catch {
    // Without room in the storage, the page still knows them.
  }
}

const askedHere = clientMemory<KeptJobRun>()

export function askedJobs(client: HostClient) {
  const here = askedHere(client)
  return {
    read: (name: string) => here.get(name) ?? storedJobs().get(name)?.run,
    write(name: string, run: KeptJobRun): void {
      here.set(name, run)
      storeJobs(storedJobs().set(name, { run, at: Date.now() }))
    },
    forget(name: string): void {
      here.delete(name)
      const jobs = storedJobs()
      if (jobs.delete(name)) storeJobs(jobs)
    },
  }
}
