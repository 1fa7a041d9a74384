// The layer that tells, while a card is dragged or answered, what that means: a tint, and the answer's word on a stamp.
// It is changed without React, which would cost the drag its frames.
import { DECK_DIRECTIONS, type Direction, directionOf } from '@quendal/design-system/deck-rules/directions'
import type { CardChoice, EdgeMap } from '@quendal/design-system/deck-rules/records'
import { type Ref, useImperativeHandle, useRef } from 'react'
import { visibleFrame } from './boxes'
import { AnswerGlyph } from './glyphs'
import { placeStamp } from './place-stamp'
import { moveObstacles, type StampGeometry } from './stamp-geometry'

export interface WashHandle {
  /** At a progress of 1 the answer is given when the card is let go. */
  show(answer: CardChoice, direction: Direction | null, progress: number): void
  /** Puts the stamp where it covers nothing of the card, which has been dragged so far. */
  aim(dx: number, dy: number, geometry: StampGeometry): void
  /** Shows the wash although the card has choices of its own: the one that would light up cannot be seen. */
  litOff(on: boolean): void
  hide(): void
}

/** After so many pixels the stamp looks for a new place. */
const STAYS_PX = 64
const SCALES = [1, 0.85, 0.72, 0.6]

const hintOf = ({ pressOnly, label }: CardChoice) => (typeof pressOnly === 'string' ? pressOnly : label)

interface DeckWashProps {
  ref: Ref<WashHandle>
  keyMap: EdgeMap
}

export function DeckWash({ ref, keyMap }: DeckWashProps) {
  const root = useRef<HTMLDivElement>(null)
  const bar = useRef<HTMLDivElement>(null)
  const label = useRef<HTMLDivElement>(null)
  const word = useRef<HTMLElement>(null)

  useImperativeHandle(ref, () => {
    let shown = ''
    let sizes = new Map<number, { w: number; h: number }>()
    let baseSize = 0
    let frame: ReturnType<typeof visibleFrame> | undefined
    let corner = { left: 0, top: 0 }
    /** Where the stamp was put last, and how far the card had been dragged then. */
    let placed: { dx: number; dy: number; towards: Direction; text: string; x: number; y: number } | undefined
    const wash = () => root.current
    const set = (name: string, value: string | null) => {
      if (value === null) wash()?.removeAttribute(name)
      else if (wash()?.getAttribute(name) !== value) wash()?.setAttribute(name, value)
    }

    function put(x: number, y: number): void {
      if (!label.current) return
      label.current.style.transform = `translate3d(${Math.round(x)}px,${Math.round(y)}px,0) translate(-50%,-50%)`
    }

    function setStrength(ofBar: number, ofLabel: number): void {
      if (bar.current) bar.current.style.opacity = String(Math.min(1, ofBar))
      if (label.current) label.current.style.opacity = String(Math.min(1, ofLabel))
    }

    /** Measures each word only once at a scale. */
    function sizeAt(scale: number) {
      const size = sizes.get(scale)
      if (size || !label.current || !word.current) return size ?? { w: 0, h: 0 }
      word.current.style.fontSize = scale === 1 ? '' : `${Math.round(baseSize * scale)}px`
      const measured = { w: label.current.offsetWidth, h: label.current.offsetHeight }
      sizes.set(scale, measured)
      return measured
    }

    return {
      show(answer, direction, progress) {
        const text = answer.pressOnly ? hintOf(answer) : (answer.stamp ?? answer.label)
        if (word.current && text !== shown) {
          word.current.textContent = text
          word.current.style.fontSize = ''
          sizes = new Map()
          shown = text
        }
        set('data-tone', answer.pressOnly ? 'neutral' : (answer.tone ?? 'neutral'))
        set('data-dir', direction)
        set('data-press-only', answer.pressOnly ? '' : null)
        set('data-glyph', direction && keyMap[direction]?.id === answer.id ? direction : null)
        const far = Math.max(0, progress)
        const strength = answer.pressOnly ? 0.35 + far : Math.min(1, far) ** 1.5
        setStrength(answer.pressOnly ? 0 : strength, strength)
      },
      aim(dx, dy, geometry) {
        const element = wash()
        if (!element || !word.current) return
        if (!frame) {
          frame = visibleFrame(element)
          const { left, top } = element.getBoundingClientRect()
          corner = { left, top }
        }
        const towards = directionOf(dx, dy)
        if (placed?.text === shown && placed.towards === towards) {
          const [byX, byY] = [dx - placed.dx, dy - placed.dy]
          if (Math.hypot(byX, byY) < STAYS_PX) {
            put(placed.x + byX, placed.y + byY)
            return
          }
        }
        if (sizes.size === 0) baseSize = Number.parseFloat(getComputedStyle(word.current).fontSize)
        const { card, avoid } = moveObstacles(geometry, dx, dy)
        let place = { x: 0, y: 0, free: false }
        let scale = 1
        for (scale of SCALES) {
          place = placeStamp({ x: dx, y: dy }, sizeAt(scale), card, avoid, frame)
          if (place.free) break
        }
        word.current.style.fontSize = scale === 1 ? '' : `${Math.round(baseSize * scale)}px`
        placed = { dx, dy, towards, text: shown, x: place.x - corner.left, y: place.y - corner.top }
        put(placed.x, placed.y)
      },
      litOff: (on) => set('data-lit-off', on ? '' : null),
      hide() {
        frame = undefined
        placed = undefined
        if (label.current) label.current.style.transform = ''
        set('data-lit-off', null)
        if (word.current) word.current.style.fontSize = ''
        setStrength(0, 0)
      },
    }
  }, [keyMap])

  return (
    <div ref={root} className="orvek-sd-wash" aria-hidden>
      <div ref={bar} className="orvek-sd-wash-bg" />
      <div ref={label} className="orvek-sd-wash-label">
        {DECK_DIRECTIONS.map((direction) => {
          const answer = keyMap[direction]
          return answer && !answer.pressOnly ? (
            <span key={direction} className="orvek-sd-wash-glyph" data-of={direction}>
              <AnswerGlyph answer={answer} dir={direction} meaning />
            </span>
          ) : null
        })}
        <b ref={word} />
      </div>
    </div>
  )
}
