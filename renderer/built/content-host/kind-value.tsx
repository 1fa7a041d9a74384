import { sharedContext } from '@quendal/kit/shared-context'
import { isRecord, jsonOf } from '@quendal/kit/unknown-value'
import type { ValueProps } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { StructuredValueView } from '@quendal/rich-content/blocks/app-bindings/values'
import { SafeBlockRenderer } from '@quendal/rich-content/renderer/block-frame/safe-block-renderer'
import { use, useMemo } from 'react'

/**
 * The values that this one is drawn inside, as JSON. A value without a view of its own would come back to this
 * component for ever; here it is noticed.
 */
const DrawnContext = sharedContext<readonly string[]>('@quendal/applets/drawn-kind-values', [])

const nothing = () => {}

function jsonOfKind(value: unknown, kind: string | null | undefined): string | undefined {
  if (!isRecord(value)) return undefined
  return jsonOf(kind && !value.__kind ? { __kind: kind, ...value } : value)
}

interface KindValueProps extends ValueProps {
  /** Where the value came from. Without its message, what people do in it is lost with the page. */
  conversationId?: string
  messageId?: string
}

/** The value of a kind as an answer would show it: as an artifact, in the kind's own view, or by its fields. */
export function KindValue({ conversationId, messageId, ...props }: KindValueProps) {
  const { value, data, kind } = props
  const drawn = use(DrawnContext)
  const shown = value ?? data
  const json = useMemo(() => jsonOfKind(shown, kind), [shown, kind])
  const drawnInside = useMemo(() => (json === undefined ? drawn : [...drawn, json]), [drawn, json])
  const block = useMemo(() => ({ type: 'code', language: 'json', content: json, isStreamingBlock: false }), [json])
  if (json === undefined || drawn.includes(json)) return <StructuredValueView {...props} />
  return (
    <DrawnContext value={drawnInside}>
      <SafeBlockRenderer index={0} {...{ block, conversationId, messageId }} replaceBlockContent={nothing} />
    </DrawnContext>
  )
}
