import { isFiniteNumber, isPlainRecord } from '@quendal/kit/unknown-value'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { MAX_INLINE_HEIGHT } from './document/inline-document'
import { FRAME_CANVAS, FRAME_SIZE } from './messages'

export interface InlineSize {
  readonly height: number
  /** The page kept growing, so it scrolls in its frame from now on. */
  readonly canvas: boolean
}

/** How tall the framed page says it is; nothing for any other message. */
export function inlineFrameHeight(message: unknown, nonce: string): InlineSize | undefined {
  if (!isPlainRecord(message) || message.nonce !== nonce || !isFiniteNumber(message.height)) return undefined
  if (message.type !== FRAME_SIZE && message.type !== FRAME_CANVAS) return undefined
  const height = Math.min(MAX_INLINE_HEIGHT, Math.max(1, Math.ceil(message.height)))
  return { height, canvas: message.type === FRAME_CANVAS }
}

export interface InlineIncident {
  readonly code: 'inline_growth_loop'
  readonly height: number
}

export function reportInlineIncident(
  incident: InlineIncident,
  onIncident: ((incident: InlineIncident) => void) | undefined,
  title: string,
): void {
  if (onIncident) onIncident(incident)
  else {
    captureRichContentError({
      source: 'html-frame',
      message: `The inline page "${title}" kept growing itself, so it is shown as a scrolling page at the reader's height.`,
      ...incident,
    })
  }
}
