import { sharedContext } from '@quendal/kit/shared-context'
import { useContext } from 'react'

export interface DirectiveFence {
  readonly streaming: boolean
  readonly conversationId: string | null
}

/** Goes around a directive that is drawn, and tells what is inside it where it stands. */
export const DirectiveFenceProvider = sharedContext<DirectiveFence>('quendal.content-ir.directive-fence', {
  streaming: false,
  conversationId: null,
})

export const useDirectiveFence = (): DirectiveFence => useContext(DirectiveFenceProvider)

const InDirectiveContext = sharedContext('quendal.content-ir.in-directive-fence', false)

export const useInDirectiveFence = (): boolean => useContext(InDirectiveContext)
