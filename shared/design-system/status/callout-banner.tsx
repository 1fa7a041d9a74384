/*
 * Draws a notice with an optional icon, a description, actions and a dismiss button. It keeps no
 * state: the owner removes the banner after `onDismiss` and tells through `dismissing` that this
 * is under way. The tone is settled once and then picks the box, the icon colour and the data
 * attribute together. Its `status` role makes it a polite live region, which does not interrupt a
 * screen reader as an alert does.
 */
import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { XGlyph } from '@quendal/icons/glyphs'
import type { ComponentType, ReactNode } from 'react'

/**
 * Each tone needs both a `box` and an `icon` entry, because the banner reads the two without a
 * check.
 */
const TONES = {
  neutral: { box: 'border-border bg-muted', icon: 'text-muted-foreground' },
  info: { box: 'border-info/40 bg-info/5', icon: 'text-info' },
  success: { box: 'border-success/40 bg-success/5', icon: 'text-success' },
  warning: { box: 'border-warning/40 bg-warning/5', icon: 'text-warning' },
  danger: { box: 'border-destructive/40 bg-destructive/5', icon: 'text-destructive' },
}

interface CalloutBannerProps {
  tone?: WordOf<typeof TONES>
  /**
   * A component and not a ready element, so that the banner can set its size and colour and hide
   * it from screen readers.
   */
  icon?: ComponentType<{ className?: string; 'aria-hidden'?: boolean }>
  title: ReactNode
  description?: ReactNode
  actions?: ReactNode
  /**
   * Its presence alone brings out the dismiss button, and with it the row for actions even when
   * `actions` is empty.
   */
  onDismiss?(): unknown
  dismissing?: boolean
  className?: string
}

/** A notice in the page, with what can be done about it. */
export function CalloutBanner({
  tone,
  icon: Icon,
  title,
  description,
  actions,
  onDismiss,
  dismissing,
  className,
}: CalloutBannerProps) {
  // A missing or unknown tone becomes `neutral`, so the look-ups below find an entry: `danger`
  // stays `danger`, while `purple` gives the muted box.
  const word = knownWord(TONES, tone) ?? 'neutral'
  return (
    <div
      role="status"
      data-slot="callout-banner"
      data-tone={word}
      className={cn(
        'flex flex-col gap-3 rounded-xl border px-4 py-3 sm:flex-row sm:items-center',
        TONES[word].box,
        className,
      )}
    >
      <div className="flex min-w-0 flex-1 gap-3">
        {Icon && <Icon aria-hidden className={cn('orvek-line-icon mt-0.5 size-4 shrink-0', TONES[word].icon)} />}
        <div className="wrap-anywhere min-w-0">
          <div className="font-medium text-callout">{title}</div>
          {isGiven(description) && <div className="text-footnote text-muted-foreground">{description}</div>}
        </div>
      </div>
      {(isGiven(actions) || onDismiss) && (
        <div className="flex shrink-0 flex-wrap items-center gap-2">
          {actions}
          {onDismiss && (
            <Button
              variant="quiet"
              icon={<XGlyph />}
              aria-label="Dismiss"
              // Switched off for good, it would drop the keyboard.
              aria-disabled={dismissing || undefined}
              onClick={onDismiss}
            />
          )}
        </div>
      )}
    </div>
  )
}
