/*
 * Turns the live notices into a stack of cards. Notices are grouped by what they say, then folded
 * into the groups to show and a number for the rest. Each card takes its icon, colour and role
 * from the tone, rewords raw error text, and closes itself before it runs the action that was
 * pressed. The cards share one ref to the element that had the focus before them.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ErrorActions, type ErrorFacts } from '@quendal/design-system/errors'
import { type Focusable, isFocusable } from '@quendal/design-system/focusable'
import { useNextFocus } from '@quendal/design-system/next-focus'
import {
  dismissNotice,
  foldNotices,
  groupNotices,
  type LiveNotice,
  noticeFingerprint,
} from '@quendal/design-system/notices'
import { CircleCheckGlyph, CircleXGlyph, InfoGlyph, TriangleAlertGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isRawErrorText, peopleErrorSentence } from '@quendal/kit/error-sentences'
import { ownValue } from '@quendal/kit/own-value'
import { type RefObject, useRef } from 'react'
import { NoticeText } from './notice-text'

/**
 * The role does more than inform screen readers: "alert" also turns on the rewording of raw text
 * and the host's error actions.
 */
const TONES = {
  info: { Glyph: InfoGlyph, ink: 'text-primary', role: 'status' },
  success: { Glyph: CircleCheckGlyph, ink: 'text-success', role: 'status' },
  warning: { Glyph: TriangleAlertGlyph, ink: 'text-warning', role: 'alert' },
  danger: { Glyph: CircleXGlyph, ink: 'text-destructive', role: 'alert' },
}

/**
 * Must match the data-slot of the card below, or moves between cards would look like arrivals from
 * outside.
 */
const CARD = '[data-slot=notice-card]'

/**
 * Notices with the same words but different keys stay apart. The NUL character marks where the
 * fingerprint ends: without it "a" with "bc" and "ab" with "c" would both read "abc".
 */
const groupKeyOf = ({ tone, title, line, key = '' }: LiveNotice) => `${noticeFingerprint(tone, title, line)}\0${key}`

/**
 * The order matters: a state set on the notice wins, then a sign-in fix, then the tone. A warning
 * that offers sign-in is thus "signed-out", not "guidance".
 */
function errorStateOf({ state, fix, fixToken, tone }: LiveNotice): ErrorFacts['state'] {
  if (state) return state
  if (fix === 'sign_in' || fixToken === 'sign_in') return 'signed-out'
  return tone === 'warning' ? 'guidance' : undefined
}

/** The newest live notices as cards. Those that read the same share one card, with a count. */
export function NoticeCards({ notices }: { notices: readonly LiveNotice[] }) {
  const { shown, folded } = foldNotices(groupNotices(notices, groupKeyOf))
  // Kept here and not in a card, because it has to outlive the card that recorded it.
  const cameFrom = useRef<Focusable>(null)
  return (
    <>
      {folded > 0 && <p className="px-3 text-footnote text-muted-foreground">{folded} more</p>}
      {shown.map(({ item, count }) => (
        // One that is told anew stays the same card, so that a press on it isn't lost.
        <NoticeCard key={item.key || item.id} notice={item} count={count} cameFrom={cameFrom} />
      ))}
    </>
  )
}

interface NoticeCardProps {
  notice: LiveNotice
  count: number
  /** What had the keyboard before it came to the cards. The last one gives it back. */
  cameFrom: RefObject<Focusable | null>
}

function NoticeCard({ notice, count, cameFrom }: NoticeCardProps) {
  const card = useRef<HTMLDivElement>(null)
  useNextFocus(card, CARD, cameFrom)
  const { title, action, cancel } = notice
  // An unknown tone looks like info, and so isn't treated as a failure.
  const { Glyph, ink, role } = ownValue(TONES, notice.tone) ?? TONES.info
  const isFailure = role === 'alert'
  // Only a plain string can be raw error text; a line of any other type is shown as it is.
  const isRaw = isFailure && typeof notice.line === 'string' && isRawErrorText(notice.line)
  // The host's error actions get this same line as their message. If there is no line, the title
  // becomes the message.
  const line = isRaw ? peopleErrorSentence(undefined, notice.line, { card: true }) : notice.line
  const dismiss = () => dismissNotice(notice.id)

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears where the keyboard comes from.
    <div
      ref={card}
      data-slot="notice-card"
      onFocus={({ relatedTarget }) => {
        // The related target is null when the focus came from no element. Moves from card to card
        // are skipped, since they would replace the outside element with one that may soon be
        // gone.
        if (isFocusable(relatedTarget) && !relatedTarget.closest(CARD)) cameFrom.current = relatedTarget
      }}
      data-tone={notice.tone}
      role={role}
      className="pointer-events-auto flex flex-wrap items-start justify-end gap-x-1.5 rounded-group bg-popover p-2 ps-3 text-popover-foreground shadow-raised"
    >
      <div className="flex min-w-0 flex-1 basis-32 gap-2.5 py-1.25">
        <Glyph className={cn('size-4.5 shrink-0', ink)} />
        <NoticeText title={title} line={line} count={count} />
      </div>
      {isFailure && (
        <ErrorActions
          {...(line ? { title, message: line } : { message: title })}
          source="alert"
          origin="design-system/NoticeHost"
          state={errorStateOf(notice)}
        />
      )}
      {action && (
        <Button
          variant="outline"
          data-fix={notice.fixToken}
          onClick={() => {
            // Dismissed first, so the card goes even if the action throws or takes long. The
            // action's result is handed back to the button.
            dismiss()
            return action.run()
          }}
        >
          {action.label}
        </Button>
      )}
      {cancel && (
        <Button
          variant="quiet"
          onClick={() => {
            dismiss()
            return cancel.run()
          }}
        >
          {cancel.label}
        </Button>
      )}
      <Button
        variant="quiet"
        icon={<XGlyph />}
        aria-label="Dismiss"
        title="Dismiss"
        onClick={() => {
          // Of the card's buttons, only this one calls onClose; the action and cancel buttons
          // dismiss without it.
          dismiss()
          notice.onClose?.()
        }}
      />
    </div>
  )
}
