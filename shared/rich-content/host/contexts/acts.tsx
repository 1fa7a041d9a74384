import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

const ActsContext = sharedContext('@quendal/rich-content/acts', true)

/** Whether content may offer to act with the rights of the person who looks at it, as an import into their tasks does. */
export const useActsOffered = (): boolean => use(ActsContext)

/** Around what somebody else's application shows, with the value false. What is withheld further out stays so. */
export function ActsOffered({ value, children }: { value: boolean; children?: ReactNode }) {
  return value ? children : <ActsContext value={false}>{children}</ActsContext>
}
