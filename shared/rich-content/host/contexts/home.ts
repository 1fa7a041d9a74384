import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'
import { useActsOffered } from './acts'

/** The organization of the application around, such as an applet's. */
export const HomeContext = sharedContext<string | undefined>('@quendal/rich-content/home', undefined)

/**
 * Where that is saved which people make of the content. An answer may hold what only its application's organization knows,
 * and the person may work in another one by now. Nothing where they don't belong to it.
 */
export function useHomeOfSaves(): string | undefined {
  const home = use(HomeContext)
  return useActsOffered() ? home : undefined
}
