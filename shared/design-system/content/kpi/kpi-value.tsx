import { plainTextOf } from '@quendal/design-system/children'
import { CountFailed, countIsStale, countReadState } from '@quendal/design-system/failed-count'
import type { ReadState } from '@quendal/design-system/read-state'
import type { ReactNode } from 'react'

export interface KpiValueProps {
  value?: ReactNode
  /** False when the figure may be wrong and must not show. */
  trustworthy?: boolean
  read?: ReadState
  label: string
  className?: string
  onRetry?: () => unknown
}

/** A bare figure with the state of its read. */
export function KpiValue({ value, trustworthy, read, label, className, onRetry = read?.onRetry }: KpiValueProps) {
  const state = countReadState({ read, trustworthy })
  if (state === 'failed') return <CountFailed label={label} onRetry={onRetry} className={className} />
  if (state === 'loading') {
    return (
      <span role="img" aria-busy="true" aria-label={`${label} loading`} className={className}>
        …
      </span>
    )
  }
  if (!countIsStale(read)) return <span className={className}>{value}</span>
  // A value that is no text speaks for itself.
  const text = plainTextOf(value)
  return (
    <span
      title="Couldn't refresh — last known value"
      {...(text && { role: 'img', 'aria-label': `${label} ${text} — last known value, couldn't refresh` })}
      className={className}
    >
      {value}
    </span>
  )
}
