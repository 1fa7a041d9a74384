// The jobs that actions have asked for, by what was asked. Nobody may know yet whether the service has one, and whoever
// presses again, also after a reload, must not pay for a second.
import type { KeptJobRun } from '@quendal/applets/contract'
import type { HostClient } from '@quendal/data/connection/host-clients'
import { clientMemory } from '../surfaces/client-memory'
import { dayStore } from './day-store'

/** The name's beginning has it go with all else that applets keep, when somebody signs out. */
const stored = dayStore<{ readonly run: KeptJobRun; readonly at: number }>('quendal.applets.asked-jobs', 20)

/** Without room in the storage, the page still knows them. */
const askedHere = clientMemory<KeptJobRun>()

export function askedJobs(client: HostClient) {
  const here = askedHere(client)
  return {
    read: (name: string) => here.get(name) ?? stored.read().get(name)?.run,
    write(name: string, run: KeptJobRun): void {
      here.set(name, run)
      stored.write(stored.read().set(name, { run, at: Date.now() }))
    },
    forget(name: string): void {
      here.delete(name)
      const jobs = stored.read()
      if (jobs.delete(name)) stored.write(jobs)
    },
  }
}
