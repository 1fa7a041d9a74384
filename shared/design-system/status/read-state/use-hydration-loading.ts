import { flag } from '@quendal/design-system/attributes'
import { useId } from 'react'

/**
 * For organizations' page code, which may also be drawn by a server: there this tells what the server drew. Here pages
 * are drawn in their window alone, so the answer is the flag as given, with the marks that such code selects on.
 */
export function useHydrationLoading(loading: boolean) {
  const key = useId()
  return { loading, marker: { 'data-hydration-key': key, 'data-hydration-loading': flag(loading) } }
}
