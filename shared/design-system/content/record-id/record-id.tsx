/*
 * Turns a record id into a placeholder, a bare text or a group of live controls. The outer
 * component prepares the noun, the hover text and the shortened form, and answers empty and inert
 * ids by itself, so that only the live part touches the clipboard, the notifier and the table
 * around. There the id is drawn as a locked text, an opening button, a link or selectable text,
 * with the further controls beside it. Failed copies and openings go through one notifier, whose
 * notice, if it has one, is drawn inside the same wrapper.
 */
import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { OutboundLink } from '@quendal/design-system/links'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { CopyGlyph, ExternalLinkGlyph, EyeGlyph, LockGlyph, PanelRightOpenGlyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { displayId } from '@quendal/kit/format'
import { NO_VALUE } from '@quendal/kit/no-value'
import { type ReactNode, useRef, useState } from 'react'
import { useRecordIdNotify } from './use-record-id-notify'

export interface RecordIdProps {
  value: string | null | undefined
  /** What it is the id of. */
  label?: string
  show?: 'auto' | 'short' | 'full'
  /** "icon" is the copy button alone. */
  look?: Word<'plain' | 'chip' | 'icon'>
  /** Puts the label before the id. */
  labelled?: boolean
  /** A further word for the hover text. */
  hint?: string
  /** Only a text. */
  inert?: boolean
  /** Opens the record; "forbidden" says that this person may not. */
  onOpen?: (value: string) => unknown
  /**
   * Without onOpen the id itself links here; with it, a separate new-tab link is added. An address
   * that the table resolves takes precedence.
   */
  href?: string
  /** The record's type, for the table around, which may know more about it. */
  token?: string
  /**
   * Locks the id and removes the opening, quick look and new-tab controls, even when their props
   * are given. Copying stays possible.
   */
  forbidden?: boolean
  className?: string
  trailing?: ReactNode
}

function nounOf(label = ''): string {
  const words = label.trim()
  // The underscore endings need their own branches, because an underscore is a word character and
  // "order_id" has no word boundary before "id". The boundary keeps a word like "Paid" from
  // passing as an id, so it becomes "Paid ID".
  return /(?:\b(?:id|uuid|key)|_id|_key)$/i.test(words) ? words : `${words} ID`.trim()
}

const CODE = 'truncate font-mono text-footnote text-muted-foreground'

/** A record's id in its short form, to copy whole, and where the page allows it to look at or to open. */
export function RecordId(props: RecordIdProps) {
  const { value, label, show = 'auto', labelled = false, hint, inert = false, className } = props
  if (!value) {
    return (
      <span data-orvek-record-id="" className={cn('text-muted-foreground', className)}>
        {NO_VALUE}
      </span>
    )
  }
  const noun = nounOf(label)
  // Label "Order", value "abc" and hint "draft" give "Order ID: abc — draft"; without a label the
  // text starts with the bare value.
  const whole = (label ? `${noun}: ${value}` : value) + (hint ? ` — ${hint}` : '')
  const shown = displayId(value, show)
  if (inert) {
    return (
      <span data-orvek-record-id="" title={whole} className={cn(CODE, className)}>
        {labelled && `${noun} `}
        {shown}
      </span>
    )
  }
  // The hooks live in the child, so the early returns above cannot change their order between
  // renders. The prepared values follow the spread.
  return <LiveRecordId {...props} id={value} noun={noun} whole={whole} shown={shown} />
}

interface LiveProps extends RecordIdProps {
  id: string
  noun: string
  whole: string
  shown: string
}

function LiveRecordId({
  id,
  noun,
  whole,
  shown,
  label,
  look = 'plain',
  labelled = false,
  onOpen,
  href,
  token,
  forbidden = false,
  className,
  trailing,
}: LiveProps) {
  const { copied, copies, flash } = useCopyFlash()
  const { resolveEntityDoors, ResourcePeek } = useOrvekDataTableHost()
  const { notify, notice } = useRecordIdNotify()
  const [isPeeking, setPeeking] = useState(false)
  // Without a token, or in a table that cannot resolve one, this is undefined: the address is then
  // the plain href and there is no quick look.
  const doors = token ? resolveEntityDoors?.(token, id, href) : undefined
  const address = doors?.href ?? href
  // The table must both allow the look and supply the component that draws it.
  const canPeek = Boolean(doors?.canPeek && ResourcePeek) && !forbidden
  const isIcon = look === 'icon'
  const what = label || 'record'

  async function copy(): Promise<void> {
    // The check mark waits for the clipboard to report success, so a failed copy never looks like
    // a finished one.
    if (await copyTextToClipboard(id)) flash()
    else notify.error('Not copied', { description: noun })
  }
  /** Whether it opened, for the button's look. */
  async function open(): Promise<boolean> {
    try {
      // Awaiting takes handlers that answer at once as well as promises. Only the exact word
      // "forbidden" counts as a refusal; undefined, or even false, counts as opened. A throw or a
      // rejection ends in the catch, so the caller gets false and not an error.
      if ((await onOpen?.(id)) !== 'forbidden') return true
      notify.error('No access', { description: "This account can't open this record" })
    } catch (error) {
      notify.error('Not opened', { description: peopleErrorSentence(error, undefined, { card: true }) })
    }
    return false
  }
  /** A button takes another press after a while, but a slow network must not open the record twice. */
  const opening = useRef<Promise<boolean>>(undefined)
  const openOnce = () => {
    // While an opening is under way, further presses get the same promise and onOpen is not called
    // again. A ref holds it because a second press can come before the next render. Clearing it in
    // finally lets the person try again after success and failure alike.
    opening.current ??= open().finally(() => {
      opening.current = undefined
    })
    return opening.current
  }

  // The order of the checks is the rule: a forbidden record stays locked whatever else is given,
  // and a handler wins over an address.
  function mainPart(): ReactNode {
    if (forbidden) {
      return (
        <span title={`No access · ${whole}`} className={cn(CODE, 'inline-flex items-center gap-1')}>
          <LockGlyph className="size-3 shrink-0" /> {shown}
        </span>
      )
    }
    if (onOpen) {
      return (
        <Button
          variant="link"
          size="xs"
          title={whole}
          aria-label={`Open ${what} ${shown}`}
          iconEnd={<PanelRightOpenGlyph />}
          onClick={openOnce}
        >
          <code>{shown}</code>
        </Button>
      )
    }
    if (address) {
      return (
        <Button variant="link" size="xs" title={whole} iconEnd={<ExternalLinkGlyph />} asChild>
          <OutboundLink href={address} aria-label={`Open ${what} ${shown} in a new tab`}>
            <code>{shown}</code>
          </OutboundLink>
        </Button>
      )
    }
    return (
      <code title={whole} className={cn(CODE, 'select-all')}>
        {shown}
      </code>
    )
  }

  return (
    // biome-ignore lint/a11y: no control; it only keeps presses from the row behind it.
    <span
      data-orvek-record-id=""
      data-orvek-cell-control=""
      className={cn(
        'inline-flex max-w-full items-center gap-0.5',
        look === 'chip' && 'rounded-full border bg-muted ps-2 pe-0.5',
        // The notice stands below, on a line of its own.
        notice && 'flex-wrap',
        notice && look === 'chip' && 'rounded-lg',
        className,
      )}
      onClick={(event) => event.stopPropagation()}
    >
      {labelled && !isIcon && (
        <span className="me-1 shrink-999 truncate text-footnote text-muted-foreground">{noun}</span>
      )}
      {!isIcon && mainPart()}
      <Button
        variant="quiet"
        size="xs"
        aria-label={copied ? 'Copied' : `Copy ${noun}`}
        title={copied ? 'Copied' : `Copy ${noun}: ${id}`}
        icon={copied ? <CopiedCheck copies={copies} className="text-success-ink" /> : <CopyGlyph />}
        onClick={() => void copy()}
      />
      {canPeek && !isIcon && (
        <Button
          variant="quiet"
          size="xs"
          aria-label={`Quick look at ${what}`}
          title={`Quick look at ${what}`}
          icon={<EyeGlyph />}
          onClick={() => setPeeking(true)}
        />
      )}
      {onOpen && address && !forbidden && !isIcon && (
        <Button variant="quiet" size="xs" title={`Open ${what} in a new tab`} icon={<ExternalLinkGlyph />} asChild>
          <OutboundLink href={address} aria-label={`Open ${what} in a new tab`} />
        </Button>
      )}
      {trailing}
      {notice}
      {canPeek && isPeeking && ResourcePeek && (
        <ResourcePeek
          kind={doors?.peekKind ?? token ?? 'record'}
          id={id}
          {...(href && { href })}
          onClose={() => setPeeking(false)}
        />
      )}
    </span>
  )
}
