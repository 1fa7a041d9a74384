import { knownWord, type Word } from '@quendal/design-system/attributes'
import { isGiven, isText } from '@quendal/design-system/children'
import { Button } from '@quendal/design-system/control-button'
import {
  PeekBody,
  PeekCard,
  type PeekCardProps,
  type PeekDoor,
  PeekFooter,
  type PeekFooterProps,
  type PeekGlyph,
  PeekHeader,
  PeekLine,
  PeekRows,
  PeekSection,
  PeekText,
} from '@quendal/design-system/peek'
import { glyphElement } from '@quendal/design-system/peek/pieces/glyph'
import { BellOffGlyph, ClockGlyph, ExternalLinkGlyph, InfoGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { ReactNode } from 'react'

interface AssistEvidence {
  /** Where it was observed. */
  readonly label: string
  readonly href: string
  readonly snippet?: string
  readonly items?: readonly string[]
}

const CLOSE_WORDS = { 'not-now': 'Not now', dismiss: 'Dismiss', none: undefined }

export interface AssistPeekCardProps extends Pick<PeekFooterProps, 'primary' | 'copy' | 'decide'> {
  title: string
  icon?: PeekGlyph
  subtitle?: ReactNode
  children?: ReactNode
  why?: string
  evidence?: AssistEvidence
  /** Leads to all suggestions of the same kind. */
  kindDoor?: { readonly label: string; readonly href: string }
  yourNote?: string
  /** What the primary action does; null when this version cannot do it. */
  explainer?: string | null
  /** The choices behind "Later". */
  later?: PeekDoor['menu']
  stopShowing?: PeekDoor['menu']
  /** A choice is being carried out. */
  deciding?: boolean
  openHref?: string
  onNotNow?: () => unknown
  closeAs?: Word<keyof typeof CLOSE_WORDS>
  /** Stands last in the body. */
  step?: ReactNode
  /** "fixed" has one line of title, and a line for date and certainty. */
  layout?: Word<'classic' | 'fixed'>
  /** From 0 to 1. */
  certainty?: number | null
  date?: string
  details?: ReactNode
  /** The word of the title that says what it is about. */
  subject?: string
  width?: PeekCardProps['width']
}

/** One suggestion that the system makes on its own. */
export function AssistPeekCard(props: AssistPeekCardProps) {
  const { title, icon, subtitle, explainer, primary, deciding = false, copy, decide, width = 'size' } = props
  const isFixed = props.layout === 'fixed'
  const close = CLOSE_WORDS[knownWord(CLOSE_WORDS, props.closeAs) ?? 'not-now']
  const cannotAct = !isFixed && explainer === null
  return (
    <PeekCard size="xl" height="content" width={width} data-orvek-assist-peek="" data-orvek-notice-surface="">
      <PeekHeader
        title={isFixed ? titleWithSubject(title, props.subject) : title}
        leading={glyphElement(icon)}
        subtitle={isFixed ? undefined : subtitle}
        singleLine={isFixed}
        trailing={
          !isFixed &&
          close && (
            <Button
              variant="quiet"
              aria-label={close}
              title={close}
              icon={<XGlyph />}
              disabled={primary?.busy || deciding}
              onClick={() => props.onNotNow?.()}
            />
          )
        }
      />
      <AssistBody {...props} isFixed={isFixed} />
      <PeekFooter
        primaryAt="end"
        primary={primary && { ...primary, disabled: primary.disabled || cannotAct || deciding }}
        decide={isFixed ? decide : undefined}
        doors={doorsOf(props, isFixed)}
        copy={copy}
        meta={isFixed ? <FootLine date={props.date} certainty={props.certainty} /> : undefined}
      />
    </PeekCard>
  )
}

function doorsOf(props: AssistPeekCardProps, isFixed: boolean): PeekDoor[] {
  const { later, stopShowing, openHref, deciding } = props
  const hasChoices = (menu: PeekDoor['menu']) => menu?.some(({ items }) => items.length > 0)
  const doors: PeekDoor[] = []
  if (hasChoices(later)) {
    const label = isFixed ? 'Snooze' : 'Later'
    doors.push({ kind: 'action', id: 'later', label, icon: ClockGlyph, menu: later, busy: deciding })
  }
  if (isFixed) return doors
  if (hasChoices(stopShowing)) {
    doors.push({
      kind: 'action',
      id: 'stop',
      label: 'Stop showing',
      icon: BellOffGlyph,
      menu: stopShowing,
      busy: deciding,
    })
  }
  if (openHref) {
    doors.push({
      kind: 'action',
      id: 'open',
      label: 'Open in All assists',
      icon: ExternalLinkGlyph,
      href: openHref,
      newTab: true,
    })
  }
  return doors
}

function titleWithSubject(title: string, subject: string | undefined): ReactNode {
  const start = subject ? title.indexOf(subject) : -1
  if (!subject || start < 0) return title
  return (
    <span className="block truncate" title={title}>
      {title.slice(0, start)}
      <strong data-orvek-assist-subject="" className="font-semibold text-primary-ink">
        {subject}
      </strong>
      {title.slice(start + subject.length)}
    </span>
  )
}

const EVIDENCE_ITEMS = 6

function AssistBody(props: AssistPeekCardProps & { isFixed: boolean }) {
  const { children, details, why, evidence, kindDoor, yourNote, explainer, step, isFixed } = props
  return (
    <PeekBody>
      {isGiven(children) && (
        <div data-orvek-assist-body="">{isText(children) ? <PeekText breaks>{children}</PeekText> : children}</div>
      )}
      {isFixed && isGiven(details) && <div data-orvek-assist-details="">{details}</div>}
      {why && (
        <PeekSection label="Why">
          <PeekText>{why}</PeekText>
        </PeekSection>
      )}
      {evidence && (
        <PeekSection label="Observed">
          <PeekRows rows={[{ key: 'source', text: evidence.label, title: evidence.label, href: evidence.href }]} />
          {evidence.snippet && (
            <PeekText clamp={4} breaks>
              {evidence.snippet}
            </PeekText>
          )}
          {evidence.items && evidence.items.length > 0 && (
            <PeekRows
              limit={EVIDENCE_ITEMS}
              rows={evidence.items.map((text, index) => ({ key: `${index}:${text}`, text, title: text }))}
            />
          )}
        </PeekSection>
      )}
      {kindDoor && (
        <PeekSection label="All of this kind">
          <PeekRows rows={[{ key: 'kind', text: kindDoor.label, title: kindDoor.label, href: kindDoor.href }]} />
        </PeekSection>
      )}
      {yourNote && (
        <PeekSection label="Note">
          <PeekText>{yourNote}</PeekText>
        </PeekSection>
      )}
      {explainer && (
        <PeekLine icon={InfoGlyph} tone="muted" wrap>
          {explainer}
        </PeekLine>
      )}
      {explainer === null && !isFixed && (
        <PeekSection label="Not available here" tone="danger">
          <PeekText>This version of the app does not know how to do this.</PeekText>
        </PeekSection>
      )}
      {step}
    </PeekBody>
  )
}

function FootLine({ date, certainty }: Pick<AssistPeekCardProps, 'date' | 'certainty'>) {
  return (
    <span className="flex items-center gap-2">
      <span data-orvek-assist-date="" className="w-12 shrink-0 tabular-nums">
        {date}
      </span>
      <span data-orvek-assist-certainty="" title="How sure the AI is" className="truncate">
        {`Certainty: ${isFiniteNumber(certainty) ? `${Math.round(certainty * 100)}%` : '—'}`}
      </span>
    </span>
  )
}
