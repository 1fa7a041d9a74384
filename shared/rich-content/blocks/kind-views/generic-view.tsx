import { useContentIrRender } from '@quendal/content-ir/components'
import { parseJson } from '@quendal/kit/parse-json'
import { PlainCode } from '@quendal/rich-content/blocks/plain-faces/plain-code'
import { readDeclaredKind } from '@quendal/rich-content/kind-json/kind-signals'
import { type ReactNode, useMemo } from 'react'
import { type IrEnvelope, readIrEnvelope } from '../../kinds/content-ir/envelope'
import { valueFromEnvelope } from '../../kinds/content-ir/envelope-value'
import { type RouteReason, readIrRoute } from '../../kinds/content-ir/routes/ir-route'
import { KindReadFailedRow } from './kind-read-failed-row'

const RAW_HEIGHT_PX = 320
const NO_VIEW = 'no custom view yet'

/** Why a value isn't shown in a view of its own. */
const NOTES: Readonly<Record<RouteReason, string>> = {
  inactive: 'a custom view is registered but held inactive',
  'broken-instance': "this instance did not match the shape's schema",
  'read-failed': 'this view could not be loaded',
  'generic-row': NO_VIEW,
  'no-component': NO_VIEW,
}

/** Nothing when the value can't be recovered. */
function recoveredValue(content: string, envelope: IrEnvelope | null): unknown {
  try {
    const value = envelope ? valueFromEnvelope(envelope) : undefined
    if (value !== undefined) return value
  } catch {
    // An envelope may hold anything below its root, and then can't be read. The block's text still holds the value.
  }
  return parseJson(content)
}

export interface ContentIrGenericViewProps {
  /** The block's text. */
  content: string
  /** The block's metadata, with what is known of its value and of who draws it. */
  metadata?: unknown
  /** Shown while the value arrives. */
  streamingIndicator?: ReactNode
  className?: string
}

/** A value of a kind that has no view of its own here. */
export function ContentIrGenericView(props: ContentIrGenericViewProps) {
  const { content, metadata, className } = props
  const { streamingIndicator = <p className="text-footnote text-label-secondary">Still arriving…</p> } = props
  const { renderValue } = useContentIrRender()
  const envelope = readIrEnvelope(metadata)
  const value = useMemo(() => recoveredValue(content, envelope), [content, envelope])
  const kind = envelope?.root.kind || readDeclaredKind(value) || ''
  const reason = readIrRoute(metadata)?.reason
  const isArriving = envelope?.root.status === 'streaming'
  const isLost = reason === 'read-failed' && kind !== ''
  const note = (reason && NOTES[reason]) ?? NO_VIEW

  return (
    <div className={className}>
      {isArriving && streamingIndicator}
      {isLost && <KindReadFailedRow kind={kind} />}
      {value === undefined ? (
        <PlainCode code={content} maxHeight={RAW_HEIGHT_PX} />
      ) : (
        renderValue({ value, note, ...(kind !== '' && { kind }), ...((isLost || isArriving) && { footer: false }) })
      )}
    </div>
  )
}
