// What a drag on the deck shows and answers. React draws nothing of it.
import { isFullyVisible } from '@quendal/design-system/deck-card/boxes'
import { measureStampGeometry, type StampGeometry } from '@quendal/design-system/deck-card/stamp-geometry'
import { attachDeckDrag, catchCard, DECK_IGNORE_SELECTOR, dragCard, lightEdge } from '@quendal/design-system/deck-hand'
import {
  degreeAnswer,
  degreeZoneAt,
  dragAngle,
  edgeValues,
  readoutText,
  valueStamp,
  valueStampAnswer,
} from '@quendal/design-system/deck-rules/degrees'
import { type Direction, directionOf } from '@quendal/design-system/deck-rules/directions'
import type { CardChoice } from '@quendal/design-system/deck-rules/records'
import { type RefObject, useEffect } from 'react'
import { showingKey } from './hand'
import type { DeckRun } from './run/use-deck-run'

/** Answers and plain buttons on the card may start a swipe; a button that opens something may not. */
const IGNORED = DECK_IGNORE_SELECTOR.replace(
  'button',
  'button:not([data-sd-choice]):not(.orvek-sd-card button:not([aria-haspopup]))',
)
/** How far a card follows towards an edge that answers nothing. */
const RELUCTANCE = 0.25

/**
 * What a drag points at just now; without an answer the card follows only reluctantly.
 */
interface Aimed {
  readonly answer?: CardChoice
  readonly direction?: Direction
  readonly value?: number
}

/**
 * Decides in a fixed order: a value zone of the grades wins, then an edge zone whose edge has an
 * answer, and last the live direction that the drag reported.
 */
function aimedAt({ item, grades: degree }: DeckRun, dx: number, dy: number, live: Direction | undefined): Aimed {
  const target = degree && degreeZoneAt(degree, dx, dy)
  if (degree && target?.kind === 'value') {
    return { answer: valueStampAnswer(degree, target.value), direction: directionOf(dx, dy), value: target.value }
  }
  const direction = target?.kind === 'edge' && item?.answers[target.dir] ? target.dir : live
  const answer = (direction && item?.answers[direction]) ?? undefined
  const value = direction && degree && edgeValues(degree)[direction]
  // An edge that stands for a grade value gets that value as its stamp, unless its answer brings a
  // stamp of its own. The answer is copied, so the item's own stays unchanged.
  if (degree && answer && value !== undefined && !answer.stamp && degreeAnswer(degree).id === answer.id) {
    return { answer: { ...answer, stamp: valueStamp(degree, value) }, direction, value }
  }
  return { answer, direction }
}

export function useDeckPointer(latest: RefObject<DeckRun>, readout: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const { parts } = latest.current
    const root = parts.root.current
    if (!root) return
    // Measured once per drag, at its first drawn frame, and dropped at the start and the stop so
    // that the next card is measured anew.
    let geometry: StampGeometry | undefined
    let choices: readonly HTMLElement[] = []
    // Directions whose choice on the card is not fully visible; for these the wash has to tell the
    // answer.
    let cutChoices: ReadonlySet<string | undefined> = new Set()
    let shownHot: Direction | null = null
    let frame = 0
    let moved: { dx: number; dy: number; live: Direction | undefined; progress: number } | undefined
    // Outlives stop, unlike moved, because commit still needs the last distance to work out the
    // angle and the zone.
    let offset = { dx: 0, dy: 0 }
    // The key of the card in front when the drag began. It holds the serial too, so the same card
    // shown anew counts as another.
    let held = ''
    const inFront = () => showingKey(latest.current.entry?.id, latest.current.state.serial)
    /** A drag ends with its card: its time may run out in the hand. */
    const isGone = () => parts.busy || held !== inFront()

    function showReadout(value: number | undefined): void {
      const element = readout.current
      const { grades } = latest.current
      if (!element) return
      const text = grades && value !== undefined ? readoutText(grades, value) : ''
      element.toggleAttribute('data-on', text !== '')
      // The same text is neither written nor spoken again, so small moves within one value stay
      // quiet.
      if (!text || element.textContent === text) return
      element.textContent = text
      if (grades?.announce !== false) latest.current.say(text)
    }

    /** Draws the drag once for each frame, as the last move has left it: a mouse sends more moves than are seen. */
    function draw(): void {
      frame = 0
      const run = latest.current
      const layer = parts.layer.current
      if (!moved || !layer) return
      const { dx, dy, live, progress } = moved
      const { answer, direction, value } = aimedAt(run, dx, dy, live)
      // Has to come before dragCard below, so that the layout is read before this drag's first
      // shift.
      if (!geometry) {
        geometry = measureStampGeometry(layer)
        choices = [...layer.querySelectorAll<HTMLElement>('.orvek-sd-choice[data-dir]')]
        cutChoices = new Set(choices.filter((choice) => !isFullyVisible(choice)).map(({ dataset }) => dataset.dir))
      }
      const follows = answer !== undefined && !answer.pressOnly
      // Towards an edge without an answer, or with one that can only be pressed, a drag of 100
      // pixels moves the card by 25.
      const part = follows ? 1 : RELUCTANCE
      dragCard(layer, dx * part, dy * part)
      showReadout(value)
      const isHot = follows && progress >= 1
      const hot = isHot ? (direction ?? null) : null
      // The edges and choices are touched only when the lit direction changes, not on each frame.
      if (hot !== shownHot) {
        lightEdge(parts.edges, hot)
        for (const choice of choices) choice.toggleAttribute('data-hot', choice.dataset.dir === hot)
        shownHot = hot
      }
      const { current: wash } = parts.wash
      if (!answer || !direction) {
        wash?.hide()
        return
      }
      const isCut = cutChoices.has(direction)
      // An answer that can only be pressed is still named, but its progress stays at 0.
      wash?.show(answer, direction, follows ? progress : 0)
      wash?.litOff(isCut)
      // Where the lit choice tells the answer, there is no stamp to place.
      if (choices.length === 0 || isCut) wash?.aim(dx * part, dy * part, geometry)
    }

    function stop(): void {
      cancelAnimationFrame(frame)
      frame = 0
      moved = undefined
      geometry = undefined
      shownHot = null
      showReadout(undefined)
    }

    const detach = attachDeckDrag(root, {
      enabled: () => latest.current.canDrag && !parts.busy && !parts.stopDemo && !latest.current.isUnseen(),
      directions: () => latest.current.item?.answers ?? {},
      start() {
        geometry = undefined
        held = inFront()
        latest.current.touch()
        return catchCard(parts.layer.current)
      },
      move(dx, dy, live, progress) {
        if (isGone()) {
          stop()
          return
        }
        moved = { dx, dy, live, progress }
        offset = moved
        // Asks for a frame only when none is pending; the moves in between just replace what draw
        // will read.
        frame ||= requestAnimationFrame(draw)
      },
      release() {
        stop()
        // A card that has left the front meanwhile is not put back, as the layer may already show
        // another.
        if (!isGone()) latest.current.putBack()
      },
      accepts(dx, dy) {
        const { grades, item } = latest.current
        const target = grades && degreeZoneAt(grades, dx, dy)
        // Outside the grade zones this gives undefined, which is neither yes nor no.
        if (!target) return undefined
        return target.kind === 'value' || Boolean(item?.answers[target.dir])
      },
      commit(direction, speed) {
        const run = latest.current
        const { dx, dy } = offset
        stop()
        if (isGone()) return
        // The remainder is taken after rounding: 359.6 rounds to 360 and is noted as 0.
        const how = { via: 'swipe', angle: Math.round(dragAngle(dx, dy)) % 360, speed } as const
        // The zone under the last offset goes before the direction handed in, which serves only
        // where no zone is hit or as a companion to a value.
        const target = run.grades && degreeZoneAt(run.grades, dx, dy)
        if (target?.kind === 'value') run.answerValue(target.value, direction, how)
        else if (target?.kind === 'edge') run.answerDirection(target.dir, how)
        else run.answerDirection(direction, how)
      },
      tap: (pressed) => showBubble(root, pressed.closest('[data-sd-part]')),
      hold: (word) => {
        if (!isGone()) latest.current.openPart(Number(word.getAttribute('data-sd-t')))
      },
      holdSelector: '[data-sd-t]',
      ignoreSelector: IGNORED,
    })
    // Stops first, so that no pending frame draws after the listeners are gone.
    return () => {
      stop()
      detach()
    }
  }, [latest, readout])
}

/** Names a marked part that was tapped. */
function showBubble(root: HTMLElement, part: Element | null): void {
  // Looks only among the root's direct children, so a bubble nested deeper is not taken.
  const bubble = root.querySelector<HTMLElement>(':scope > .orvek-sd-bubble')
  if (!bubble) return
  bubble.toggleAttribute('data-on', part !== null)
  if (!part) return
  const [box, around] = [part.getBoundingClientRect(), root.getBoundingClientRect()]
  bubble.textContent = part.getAttribute('data-sd-part-label')
  // Centres the bubble on the part, measured from the root's left edge: a part at 120 that is 40
  // wide, in a root at 100, gives 40px.
  bubble.style.left = `${box.left + box.width / 2 - around.left}px`
  bubble.style.top = `${box.top - around.top}px`
}
