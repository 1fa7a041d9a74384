import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'

interface ExampleProps {
  title: string
  /** What to try, or what to look for. */
  note?: string
  /** Replaces the wrapping row, with a grid or a column for instance. */
  className?: string
  children: ReactNode
}

/** One titled group of a section. */
export function Example({ title, note, className, children }: ExampleProps) {
  return (
    <div className="flex flex-col gap-2.5">
      <div>
        <h3 className="text-headline">{title}</h3>
        {note && <p className="text-callout text-label-secondary">{note}</p>}
      </div>
      <div className={cn('flex flex-wrap items-center gap-2', className)}>{children}</div>
    </div>
  )
}
