import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

export const ArrivingTextContext = sharedContext('@quendal/rich-content/arriving-text', false)

/** Whether the text around is still arriving, so that what it lacks may yet come. */
export const useIsTextArriving = (): boolean => use(ArrivingTextContext)
