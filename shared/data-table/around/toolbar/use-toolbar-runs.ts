import type { ToolbarSettings } from '@quendal/data-table/model/settings/toolbar-settings'
import { errorMessageText, peopleErrorSentence } from '@quendal/kit/error-sentences'
import { toast } from '@quendal/kit/notify'
import { useRef, useState } from 'react'

interface RunWords {
  /** Begins the message that stays. */
  readonly what: string
  readonly notice: string
}

/** One action of the host that may take a while. A second press does nothing until it has ended. */
function useRun(act: (() => unknown) | undefined, { what, notice }: RunWords, tell: (message?: string) => void) {
  const [isRunning, setRunning] = useState(false)
  const guard = useRef(false)
  const run = async () => {
    if (!act || guard.current) return
    guard.current = true
    setRunning(true)
    tell(undefined)
    try {
      // The press ends first, so that the button looks busy also while the host's own work blocks the page.
      await Promise.resolve()
      await act()
    } catch (error) {
      const message = errorMessageText(error)
      tell(`${what} failed: ${message}`)
      toast.error(notice, { description: peopleErrorSentence(error, null, { card: true, fallback: message }) })
    } finally {
      guard.current = false
      setRunning(false)
    }
  }
  return { isRunning, run: () => void run() }
}

/** "Refresh" and "Add" of a toolbar, and why the last one of them failed. */
export function useToolbarRuns({ refresh, add }: ToolbarSettings) {
  const [failure, setFailure] = useState<string>()
  return {
    failure,
    refresh: useRun(refresh && (() => refresh.onRefresh()), { what: 'Refresh', notice: 'Not refreshed' }, setFailure),
    add: useRun(add && (() => add.onAdd()), { what: 'Add', notice: 'Not added' }, setFailure),
  }
}
