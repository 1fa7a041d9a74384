/*
 * Carries a flag down the React tree, false where no provider sets it.
 */
import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

export const InsidePopoverContext = sharedContext('quendal.design-system.inside-popover', false)

export const useInsidePopover = (): boolean => use(InsidePopoverContext)
