import { runReported } from '@quendal/design-system/press'
import { isPromise } from '@quendal/design-system/press/outcome'
import { useState } from 'react'

/** A throw becomes a rejection, so that it is told like one. */
function attempt(action: () => unknown): unknown {
  try {
    return action()
  } catch (error) {
    return Promise.reject(error)
  }
}

/** Runs a dialog's action. Being pending belongs to one opening: the end of an old action frees no newer one. */
export function usePendingAction(open: boolean): [pending: boolean, run: (action: () => unknown) => void] {
  const [pending, setPending] = useState<{ readonly work: PromiseLike<unknown> }>()
  const [wasOpen, setWasOpen] = useState(open)
  if (open !== wasOpen) {
    setWasOpen(open)
    if (open) setPending(undefined)
  }

  function run(action: () => unknown): void {
    const work = runReported(() => attempt(action))
    if (!isPromise(work)) return
    const mine = { work }
    const end = () => setPending((current) => (current === mine ? undefined : current))
    setPending(mine)
    work.then(end, end)
  }

  return [pending !== undefined, run]
}
