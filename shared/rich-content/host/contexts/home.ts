import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

/** The organization of the application around, such as an applet's. Null where the person doesn't belong to it. */
export const HomeContext = sharedContext<string | null | undefined>('@quendal/rich-content/home', undefined)

/** Whether content may offer to act with the rights of the person who looks at it, as an import into their tasks does. */
export const useActsOffered = (): boolean => use(HomeContext) !== null

/**
 * Where that is saved which people make of the content. An answer may hold what only its application's organization knows,
 * and the person may work in another one by now. Nothing where they don't belong to it.
 */
export const useHomeOfSaves = (): string | undefined => use(HomeContext) ?? undefined
