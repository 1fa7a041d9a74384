import { useMemo } from 'react'
import type { Slices } from '../../source/json-text/format'
import { useSliced } from '../panes/use-sliced'

/**
 * What the work makes of what is given. If that is long, the last result stands until the work ends, and `isWorking`
 * says so. `work` must be the same function at each draw.
 */
export function useWork<Given extends object, Result>(
  given: Given | undefined,
  work: (given: Given) => Slices<Result>,
  isLong: boolean,
): { readonly result: Result | undefined; readonly isWorking: boolean } {
  const run = useMemo(() => {
    if (!given) return undefined
    return function* () {
      return { of: given, result: yield* work(given) }
    }
  }, [given, work])
  const done = useSliced(run, isLong)
  return { result: done?.result, isWorking: done?.of !== given }
}
