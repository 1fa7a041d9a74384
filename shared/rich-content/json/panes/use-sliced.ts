import { useEffect, useMemo, useState } from 'react'
import { atOnce, type Slices } from '../../source/json-text/format'
import { runInSlices } from '../viewer/run-in-slices'

/**
 * The result of work on a text. For a long text the work pauses now and then, so that nothing on the page waits for it;
 * until it ends, the last result stands. The work is begun anew whenever it is another function.
 */
export function useSliced<Result>(work: (() => Slices<Result>) | undefined, isLong: boolean): Result | undefined {
  const ready = useMemo(() => (work && !isLong ? { result: atOnce(work()) } : undefined), [work, isLong])
  const [late, setLate] = useState<{ readonly result: Result }>()
  useEffect(() => {
    if (!work) setLate(undefined)
    else if (isLong) return runInSlices(work(), (result) => setLate({ result }))
    return undefined
  }, [work, isLong])
  return work && (ready ?? late)?.result
}
