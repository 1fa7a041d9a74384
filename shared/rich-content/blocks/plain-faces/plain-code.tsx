import { cn } from '@quendal/design-system/cn'
import { ScrollBox } from '@quendal/design-system/peek/card/scroll-box'
import { BARE_HOST_ATTRS } from '@quendal/rich-content/missing'
import type { CSSProperties } from 'react'

interface PlainCodeProps {
  code: string
  /** In pixels; what is higher scrolls. */
  maxHeight?: number
  className?: string
}

/** Code without colours or controls. */
export function PlainCode({ code, maxHeight, className }: PlainCodeProps) {
  const style = { '--code-height': maxHeight === undefined ? 'none' : `${maxHeight}px` } as CSSProperties
  return (
    <div
      {...BARE_HOST_ATTRS}
      style={style}
      className={cn('w-full min-w-0 overflow-hidden rounded-lg bg-fill-secondary', className)}
    >
      <ScrollBox className="max-h-(--code-height) px-3 py-2">
        <pre className="whitespace-pre-wrap font-mono text-code [overflow-wrap:anywhere]">{code}</pre>
      </ScrollBox>
    </div>
  )
}
