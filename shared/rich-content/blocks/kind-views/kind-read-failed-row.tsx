import { LOOKUP_BOUND_MS, useContentIrRender } from '@quendal/content-ir/components'
import { Button } from '@quendal/design-system/control-button'
import { useState } from 'react'
import { backgroundTimer } from '../../kinds/content-ir/reads/background-timer'

/** Says that the view of a kind could not be read, and reads it again. */
export function KindReadFailedRow({ kind }: { kind: string }) {
  const { kinds, components, platform } = useContentIrRender()
  const [isReading, setReading] = useState(false)

  function tryAgain(): void {
    setReading(true)
    const free = () => setReading(false)
    const cancelBound = backgroundTimer(free, LOOKUP_BOUND_MS)
    // A registry that knows no kinds has nothing to read again.
    kinds.retrySchema?.(kind)
    void components.refreshKind(kind, platform, 0).then(free, free).then(cancelBound)
  }

  return (
    <div data-kind-read-failed="" className="flex flex-wrap items-center gap-x-3 gap-y-1 text-callout">
      <span className="text-label-secondary">Couldn't load this view</span>
      <Button variant="link" disabled={isReading} onClick={tryAgain}>
        Try again
      </Button>
    </div>
  )
}
