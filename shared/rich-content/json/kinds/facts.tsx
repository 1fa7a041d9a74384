// The rows of the kind view: a name, and what is known under it.
import { cn } from '@quendal/design-system/cn'
import { Spinner } from '@quendal/design-system/spinner'
import { CheckGlyph, XGlyph } from '@quendal/icons/glyphs'
import { toPlainJobError } from '@quendal/kit/job-errors'
import type { ReactNode } from 'react'
import { cutText } from '../panes/cut-text'
import { JsonErrorMenuSlot } from '../viewer/slots'

const TONES = {
  success: 'text-success-ink',
  destructive: 'text-destructive-ink',
  warning: 'text-warning-ink',
  muted: 'text-muted-foreground',
} as const

type Tone = keyof typeof TONES

export const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  // Where there is little room, what doesn't fit beside its label stands below it.
  <div className="flex min-w-0 items-center gap-x-2 max-sm:flex-wrap">
    <span className="w-32 shrink-0 text-muted-foreground">{label}</span>
    <span className="flex min-w-0 items-center gap-1.5 truncate">{children}</span>
  </div>
)

export const Checking = () => (
  <>
    <Spinner size="xs" />
    <span className={TONES.muted}>Checking</span>
  </>
)

export const Good = ({ children }: { children: ReactNode }) => (
  <span className={cn('flex min-w-0 items-center gap-1', TONES.success)}>
    <CheckGlyph className="size-3 shrink-0" />
    <span className="truncate">{children}</span>
  </span>
)

export const Bad = ({ tone = 'destructive', children }: { tone?: Tone; children: ReactNode }) => (
  <span className={cn('flex min-w-0 items-center gap-1', TONES[tone])}>
    <XGlyph className="size-3 shrink-0" />
    <span className="truncate">{children}</span>
  </span>
)

export const Unread = ({ error }: { error: string }) => (
  <>
    <span className={cn('truncate', TONES.warning)}>{`Could not read: ${toPlainJobError(error).text}`}</span>
    <JsonErrorMenuSlot error={error} />
  </>
)

/** More on the row above, a line for each. */
export const Details = ({ lines, tone }: { lines: readonly string[]; tone: Tone }) => (
  <>
    {lines
      .map((line) => cutText(line))
      .map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines may be alike, and are only replaced together.
        <div key={index} title={line} className={cn('truncate whitespace-pre ps-34 max-sm:ps-0', TONES[tone])}>
          {line}
        </div>
      ))}
  </>
)
