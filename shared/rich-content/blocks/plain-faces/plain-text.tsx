import { cn } from '@quendal/design-system/cn'
import { BARE_HOST_ATTRS } from '@quendal/rich-content/missing'

/** A text as it was written. */
export function PlainText({ text, className }: { text: string; className?: string }) {
  return (
    <div {...BARE_HOST_ATTRS} className={cn('whitespace-pre-wrap [overflow-wrap:anywhere]', className)}>
      {text}
    </div>
  )
}
