import { Button, type ButtonProps } from '@quendal/design-system/control-button'

interface BlockHeaderButtonProps extends Omit<ButtonProps, 'aria-label' | 'title'> {
  readonly label: string
  /** The tooltip, where it says something else than the label. */
  readonly hint?: string
}

export const BlockHeaderButton = ({ label, hint = label, ...button }: BlockHeaderButtonProps) => (
  <Button variant="quiet" aria-label={label} title={hint} {...button} />
)
