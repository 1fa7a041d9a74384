import type { OutboundHoleMessage } from '@quendal/rich-content/html/sandbox/render-blocks/messages'
import { PREFIX } from './messages'

/** What a framed page may know of the holes that the page around draws into. */
const FIELDS: Readonly<Record<OutboundHoleMessage['type'], readonly string[]>> = {
  'render-block-size': ['holeId', 'height'],
  'render-block-state': ['holeId', 'state', 'sentence', 'reason'],
  'render-block-focus-out': ['holeId', 'edge'],
  layout: ['mode', 'readerViewportWidth', 'readerViewportHeight'],
  'render-block-scroll': ['dx', 'dy'],
}

export function holeMessageForPage(message: OutboundHoleMessage): Readonly<Record<string, unknown>> {
  const allowed = Object.entries(message).filter(([name]) => FIELDS[message.type].includes(name))
  return { ...Object.fromEntries(allowed), type: PREFIX + message.type }
}
