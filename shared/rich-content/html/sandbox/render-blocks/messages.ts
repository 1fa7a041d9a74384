import { isPlainRecord } from '@quendal/kit/unknown-value'
import { checkRenderBlockRequest, hasOnly, type RenderBlockRequest } from './requests'
import { type HoleView, isHoleView } from './views'

export type HoleState = 'drawn' | 'refused' | 'unsupported' | 'failed'

/** From the framed page. */
export type InboundHoleMessage =
  | {
      readonly type: 'render-block-open'
      readonly holeId: string
      readonly block: RenderBlockRequest
      readonly view: HoleView
    }
  | { readonly type: 'render-block-view'; readonly holeId: string; readonly view: HoleView }
  | { readonly type: 'render-block-close'; readonly holeId: string }
  | { readonly type: 'render-block-focus'; readonly holeId: string; readonly edge: 'start' | 'end' }

/** To the framed page. */
export type OutboundHoleMessage =
  | {
      readonly type: 'render-block-state'
      readonly holeId: string
      readonly state: HoleState
      readonly sentence?: string
      readonly reason?: string
    }
  | { readonly type: 'render-block-size'; readonly holeId: string; readonly height: number }
  | { readonly type: 'render-block-focus-out'; readonly holeId: string; readonly edge: 'before' | 'after' }
  | {
      readonly type: 'layout'
      readonly mode: 'inline' | 'canvas'
      readonly readerViewportWidth: number
      readonly readerViewportHeight: number
    }
  | { readonly type: 'render-block-scroll'; readonly dx: number; readonly dy: number }

export type RenderBlockMessage = InboundHoleMessage | OutboundHoleMessage

const HOLE_ID = /^[\w-]{1,64}$/
const VIEW_SENTENCE = `A hole's view is {rect, clip?, occluders?} in CSS pixels, with nothing else.`

const FIELDS = new Map([
  ['render-block-open', ['holeId', 'block', 'view']],
  ['render-block-view', ['holeId', 'view']],
  ['render-block-close', ['holeId']],
  ['render-block-focus', ['holeId', 'edge']],
])

export const isInboundType = (type: string): boolean => FIELDS.has(type)

type CheckedMessage =
  | { readonly message: InboundHoleMessage }
  /** With a hole's id only the request is bad, and the framed page hears of it. */
  | { readonly problem: string; readonly holeId?: string }

/** Both `block` and `view` may be missing here: they have checks with sentences of their own. */
export function checkRenderBlockMessage(type: string, payload: unknown): CheckedMessage {
  const fields = FIELDS.get(type)
  if (!fields) return { problem: `${type} is not a Render Block message.` }
  const own = { problem: `A ${type} message carries only its own fields.` }
  if (!isPlainRecord(payload) || !hasOnly(payload, ['holeId'], fields)) return own
  const { holeId, edge, view, block } = payload
  if (typeof holeId !== 'string' || !HOLE_ID.test(holeId)) return own
  if (fields.includes('edge') && edge !== 'start' && edge !== 'end') return own
  if (fields.includes('view') && !isHoleView(view)) return { problem: VIEW_SENTENCE }
  if (fields.includes('block')) {
    const checked = checkRenderBlockRequest(block)
    if ('problem' in checked) return { ...checked, holeId }
  }
  return { message: { ...payload, type } as unknown as InboundHoleMessage }
}
