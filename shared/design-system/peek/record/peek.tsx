import { isGiven } from '@quendal/design-system/children'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { Fragment, use, useCallback, useEffect } from 'react'
import { addressOf } from '../address'
import { blockViews } from '../blocks/block-view'
import { PeekBody } from '../card/body'
import { PeekCard, type PeekCardLook } from '../card/card'
import { PeekHoldContext, useHoldCount } from '../card/hold'
import { PeekFooter } from '../footer/footer'
import { PeekChoices } from './choices'
import type { PeekRecord } from './record'
import { PeekFailure, PeekTabs, RecordCallout, RecordMedia } from './record-body'
import { peekRecordData, textOfTitle } from './record-data'
import { RecordHeader } from './record-header'

// Body and footer are made by plain functions: the card finds them among its direct children.

function bodyOf({ id, failure, media, callout, choices = [], body = [], tabs = [], live, aside = [] }: PeekRecord) {
  const hasBody =
    failure || media || callout || isGiven(live) || [choices, body, tabs, aside].some((list) => list.length > 0)
  if (!hasBody) return null
  // Blocks are keyed by the record too: what was typed for one must not be committed to the next.
  return (
    <PeekBody aside={aside.length > 0 && <Fragment key={id}>{blockViews(aside)}</Fragment>}>
      {failure && <PeekFailure {...failure} />}
      {media && <RecordMedia {...media} />}
      {callout && <RecordCallout {...callout} />}
      {choices.length > 0 && <PeekChoices choices={choices} />}
      <Fragment key={id}>{blockViews(body)}</Fragment>
      <PeekTabs tabs={tabs} recordId={id} />
      {isGiven(live) && <div data-orvek-peek-live="">{live}</div>}
    </PeekBody>
  )
}

function footerOf(record: PeekRecord) {
  const { primary, onSettings, doors, href, copyData } = record
  const copies = copyData !== false
  if (!(primary || onSettings || doors?.length || addressOf(href) || copies)) return null
  const copy = {
    data: copyData ?? (() => peekRecordData(record)),
    dataType: record.kind,
    label: textOfTitle(record.title),
    sourceId: record.id,
  }
  return (
    <PeekFooter
      primary={primary && { label: primary.label, onClick: primary.onSelect, href: primary.href }}
      onSettings={onSettings}
      doors={doors}
      openHref={href}
      copy={copies ? copy : undefined}
      at={record.actionsAt}
      onClose={record.onClose}
    />
  )
}

export interface PeekProps extends PeekCardLook {
  record: PeekRecord
  /** Tells whether something in the card is in use, for an owner that opens and closes the surface itself. */
  onHoldChange?(held: boolean): void
}

/** The card of one record. */
export function Peek({ record, onHoldChange, ...look }: PeekProps) {
  const [held, changeHold] = useHoldCount()
  const holdSurface = use(PeekHoldContext)
  const hold = useCallback(
    (holds: boolean) => {
      changeHold(holds)
      holdSurface(holds)
    },
    [changeHold, holdSurface],
  )
  const tell = useLatestRef(onHoldChange)
  useEffect(() => void tell.current?.(held), [held, tell])
  // A card that goes while it is held would leave its owner waiting for the release.
  const isHeld = useLatestRef(held)
  useEffect(() => () => void (isHeld.current && tell.current?.(false)), [isHeld, tell])

  const footer = footerOf(record)
  const footerLeads = footer !== null && record.actionsAt === 'top'
  return (
    <PeekHoldContext value={hold}>
      <PeekCard {...look}>
        {footerLeads && footer}
        <RecordHeader record={record} onClose={footerLeads ? undefined : record.onClose} />
        {bodyOf(record)}
        {!footerLeads && footer}
      </PeekCard>
    </PeekHoldContext>
  )
}
