import type { ButtonProps } from '@quendal/design-system/control-button'
import type { ReactNode } from 'react'
import type { CopyContent } from './copy-content'

/** How somebody has come to the button. */
export type WokenBy = 'hover' | 'focus' | 'click' | 'hold'

interface CopyTriggerProps {
  onClick(): void
  'data-content-copy': ''
}

export interface CopyMenuButtonProps extends CopyContent {
  /** What is copied, in words. */
  label?: string
  size?: 'xs' | 'sm'
  ink?: ButtonProps['ink']
  /** A press leaves what is selected in the page as it is. */
  preserveSelection?: boolean
  disabled?: boolean
  className?: string
  /** Draws another control in the button's place. */
  trigger?(props: CopyTriggerProps): ReactNode
  /** Names the place in a copy for a model. */
  title?: string
  /** Gives the whole text of a copy for a model. */
  copyForAi?(): Promise<string>
}

export const copyButtonLook = (size: CopyMenuButtonProps['size'], ink?: ButtonProps['ink']) =>
  ({ variant: 'quiet', size, ink, placement: size === 'xs' ? 'toolbar' : undefined }) as const
