import { createListeners } from '@quendal/kit/listeners'
import { fieldOf } from '@quendal/kit/unknown-value'
import { renderBlockMaxPerFrame } from './limits'
import {
  checkRenderBlockMessage,
  type HoleState,
  type InboundHoleMessage,
  isInboundType,
  type OutboundHoleMessage,
} from './messages'
import type { RenderBlockRequest } from './requests'
import type { HoleView } from './views'

const REFUSED_RECORD_SENTENCE = "This record can't be shown here."
const REFUSED_BLOCK_SENTENCE = "This block can't be shown here."

/** A place in a framed page where the page around it draws. */
export interface RenderBlockHole {
  readonly holeId: string
  readonly request: RenderBlockRequest
  readonly view: HoleView
  /** How the keyboard last came into the hole. Each time has a number of its own. */
  readonly focus?: { readonly edge: 'start' | 'end'; readonly seq: number }
}

interface RenderBlockHolesOptions {
  readonly send: (message: OutboundHoleMessage) => void
  readonly maxPerFrame?: () => number
  /** Hears why a message was dropped. */
  readonly onDropped?: (sentence: string) => void
}

/** The open holes of one framed page. */
export interface RenderBlockHoles {
  /** Whether the message is one of holes, whatever came of it. */
  receive(type: string, payload: unknown): boolean
  closeAll(): void
  subscribe(listener: () => void): () => void
  snapshot(): readonly RenderBlockHole[]
  dropped(): number
  reportState(holeId: string, state: HoleState, sentence?: string): void
  reportSize(holeId: string, height: number): void
  focusOut(holeId: string, edge: 'before' | 'after'): void
}

/** What the framed page was last told of a hole. */
interface Told {
  state?: HoleState
  sentence?: string
  height?: number
}

export function createRenderBlockHoles(options: RenderBlockHolesOptions): RenderBlockHoles {
  const { send, maxPerFrame = renderBlockMaxPerFrame, onDropped } = options
  let holes: readonly RenderBlockHole[] = []
  let dropped = 0
  let focusSeq = 0
  const { subscribe, tell } = createListeners('[rich-content] a listener of the holes in a frame threw')
  const told = new Map<string, Told>()

  const isOpen = (id: string) => holes.some(({ holeId }) => holeId === id)
  const others = (id: string) => holes.filter(({ holeId }) => holeId !== id)

  function setHoles(next: readonly RenderBlockHole[]): void {
    holes = next
    tell()
  }
  const change = (id: string, changes: Partial<RenderBlockHole>) =>
    setHoles(holes.map((hole) => (hole.holeId === id ? { ...hole, ...changes } : hole)))

  function tellState(holeId: string, state: HoleState, sentence?: string, reason?: string): void {
    const last = told.get(holeId)
    if (last?.state === state && (last.sentence ?? '') === (sentence ?? '')) return
    told.set(holeId, { ...last, state, sentence })
    send({
      type: 'render-block-state',
      holeId,
      state,
      ...(sentence && { sentence }),
      ...(reason && reason !== sentence && { reason }),
    })
  }
  function refuse(holeId: string, sentence: string, reason?: string): void {
    if (isOpen(holeId)) setHoles(others(holeId))
    told.delete(holeId)
    tellState(holeId, 'refused', sentence, reason)
    // Nobody asks for a hole again that isn't open, and a page could name ever new ones.
    told.delete(holeId)
  }

  function openHole({ holeId, block, view }: Extract<InboundHoleMessage, { type: 'render-block-open' }>): void {
    const rest = others(holeId)
    const most = maxPerFrame()
    if (rest.length >= most) {
      refuse(holeId, `A frame shows at most ${most} blocks at once.`)
      return
    }
    told.delete(holeId)
    setHoles([...rest, { holeId, request: block, view }])
  }

  function take(message: InboundHoleMessage): void {
    const { type, holeId } = message
    if (type === 'render-block-open') openHole(message)
    else if (isOpen(holeId)) {
      if (type === 'render-block-view') change(holeId, { view: message.view })
      else if (type === 'render-block-focus') change(holeId, { focus: { edge: message.edge, seq: ++focusSeq } })
      else {
        told.delete(holeId)
        setHoles(others(holeId))
      }
    } else if (type === 'render-block-focus') {
      // The keyboard goes on to what comes next in its direction.
      focusOut(holeId, message.edge === 'start' ? 'after' : 'before')
    }
  }

  const focusOut = (holeId: string, edge: 'before' | 'after') => send({ type: 'render-block-focus-out', holeId, edge })

  return {
    receive(type, payload) {
      if (!isInboundType(type)) return false
      const checked = checkRenderBlockMessage(type, payload)
      if ('message' in checked) take(checked.message)
      else if (checked.holeId === undefined) {
        dropped += 1
        onDropped?.(checked.problem)
      } else {
        const asked = fieldOf(fieldOf(payload, 'block'), 'type')
        const isRecord = asked === 'kind' || asked === undefined
        refuse(checked.holeId, isRecord ? REFUSED_RECORD_SENTENCE : REFUSED_BLOCK_SENTENCE, checked.problem)
      }
      return true
    },
    closeAll() {
      told.clear()
      if (holes.length > 0) setHoles([])
    },
    subscribe,
    snapshot: () => holes,
    dropped: () => dropped,
    reportState(holeId, state, sentence) {
      if (isOpen(holeId)) tellState(holeId, state, sentence)
    },
    reportSize(holeId, height) {
      const last = told.get(holeId)
      if (!isOpen(holeId) || (last?.state ?? 'drawn') !== 'drawn') return
      if (last?.height !== undefined && Math.abs(last.height - height) < 1) return
      told.set(holeId, { ...last, height })
      send({ type: 'render-block-size', holeId, height })
    },
    focusOut,
  }
}
