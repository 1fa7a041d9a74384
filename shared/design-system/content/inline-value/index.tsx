import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { valueSummary } from '@quendal/design-system/configuration/value-summary'
import { useHostJson } from '@quendal/design-system/host-json'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { type ReactNode, useState } from 'react'

interface InlineValueProps {
  value: unknown
  label?: ReactNode
  /** Stands for a value that is missing. */
  empty?: ReactNode
  /** The greatest height of the opened value, in pixels. */
  maxHeight?: number
  className?: string
}

/** A value in a line. One that holds others opens to show them. */
export function InlineValue({ value, label, empty = '', maxHeight = 160, className }: InlineValueProps) {
  const [open, setOpen] = useState(false)
  if (value == null || value === '') return <span className={className}>{empty}</span>
  if (typeof value !== 'object') return <span className={className}>{String(value)}</span>
  return (
    <details
      className={cn('inline-block max-w-full align-top', className)}
      onToggle={({ currentTarget }) => setOpen(currentTarget.open)}
    >
      <summary className="focus-ring wrap-anywhere cursor-pointer list-none rounded-sm font-mono text-muted-foreground [&::-webkit-details-marker]:hidden">
        {isGiven(label) && <>{label} </>}
        {valueSummary(value)}
      </summary>
      {open && (
        <div className="mt-1 min-w-48">
          <Opened {...{ value, maxHeight }} />
        </div>
      )}
    </details>
  )
}

function Opened({ value, maxHeight }: { value: object; maxHeight: number }) {
  const Viewer = useHostJson()
  // None for a value that holds itself, which would take the viewer down.
  const json = nullIfThrown(() => JSON.stringify(value))
  if (Viewer && json !== null) return <Viewer value={value} maxHeight={maxHeight} />
  return <code className="wrap-anywhere font-mono">{json ?? valueSummary(value)}</code>
}
