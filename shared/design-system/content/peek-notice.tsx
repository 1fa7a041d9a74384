import { knownWord, type Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { Button } from '@quendal/design-system/control-button'
import { PeekBody } from '@quendal/design-system/peek/card/body'
import { PeekCard } from '@quendal/design-system/peek/card/card'
import { PeekHeader } from '@quendal/design-system/peek/card/header'
import { PeekRows } from '@quendal/design-system/peek/pieces/rows'
import { CircleCheckGlyph, CircleXGlyph, InfoGlyph, TriangleAlertGlyph, XGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'

const PEEK_NOTICE_LEVELS = {
  success: { Glyph: CircleCheckGlyph, ink: 'text-success-ink', label: 'Done' },
  info: { Glyph: InfoGlyph, ink: 'text-info-ink', label: 'Notice' },
  warning: { Glyph: TriangleAlertGlyph, ink: 'text-warning-ink', label: 'Warning' },
  error: { Glyph: CircleXGlyph, ink: 'text-destructive-ink', label: 'Error' },
}

interface PeekNoticeProps {
  level: Word<keyof typeof PEEK_NOTICE_LEVELS>
  title: string
  subtitle?: ReactNode
  items?: readonly { readonly text: string; readonly detail?: ReactNode }[]
  /** How many of the items are shown. */
  limit?: number
  onDismiss?: () => unknown
}

/** A short notice, with what it is about. */
export function PeekNotice({ level: given, title, subtitle, items = [], limit = 5, onDismiss }: PeekNoticeProps) {
  const level = knownWord(PEEK_NOTICE_LEVELS, given) ?? 'info'
  const { Glyph, ink, label } = PEEK_NOTICE_LEVELS[level]
  return (
    <PeekCard
      size="md"
      height="content"
      density="compact"
      role={level === 'error' ? 'alert' : 'status'}
      aria-label={`${label}: ${title}`}
      data-orvek-peek-notice={level}
    >
      <PeekHeader
        title={title}
        subtitle={isGiven(subtitle) ? subtitle : undefined}
        leading={<Glyph aria-hidden className={`size-4 ${ink}`} />}
        trailing={
          onDismiss && (
            <Button
              variant="quiet"
              aria-label="Dismiss"
              title="Dismiss"
              icon={<XGlyph className="size-3.5" />}
              onClick={() => onDismiss()}
            />
          )
        }
      />
      {items.length > 0 && (
        <PeekBody>
          <PeekRows
            limit={limit}
            rows={items.map(({ text, detail }, index) => ({ key: `${index}:${text}`, text, title: text, detail }))}
          />
        </PeekBody>
      )}
    </PeekCard>
  )
}
