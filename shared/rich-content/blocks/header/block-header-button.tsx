import { Button, type ButtonProps } from '@quendal/design-system/control-button'

interface BlockHeaderButtonProps extends Omit<ButtonProps, 'aria-label' | 'title'> {
  /** Its name. */
  readonly label: string
  /** What is seen over it, where that isn't its name. */
  readonly hint?: string
}

/** One of the actions in a block's header. */
export const BlockHeaderButton = ({ label, hint = label, ...button }: BlockHeaderButtonProps) => (
  <Button variant="quiet" aria-label={label} title={hint} {...button} />
)
