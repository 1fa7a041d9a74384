import { cn } from '@quendal/design-system/cn'
import { KitText, type KitTextProps } from './pieces/text'

/** Says why a press failed, next to where it was made. It is hidden while there is nothing to say. */
export function ErrorLine({ className, children, ...props }: KitTextProps) {
  return (
    <KitText
      as="p"
      variant="callout"
      tone="danger"
      role="alert"
      hidden={!children}
      className={cn('wrap-anywhere text-center', className)}
      {...props}
    >
      {children}
    </KitText>
  )
}
