// Shows a first-time visitor, with a drawn finger, where the card can go. Any press or key ends it.
import { isShownOnScreen } from '@quendal/design-system/deck-card/boxes'
import { dragCard, hasFinePointer, lightEdge, restCard } from '@quendal/design-system/deck-hand'
import { DECK_DIRECTIONS, DIRECTION_VECTORS } from '@quendal/design-system/deck-rules/directions'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import type { DeckRun } from './run/use-deck-run'

/**
 * Eases in and out: progress 0.25 gives 0.125, 0.5 gives 0.5 and 0.75 gives 0.875. The two halves
 * meet at 0.5, so the finger does not jump midway.
 */
const eased = (p: number) => (p < 0.5 ? 2 * p * p : 1 - (2 - 2 * p) ** 2 / 2)

interface DemoParts {
  readonly finger: HTMLElement | null
  readonly label: HTMLElement | null
  readonly ripple: HTMLElement | null
}

export async function runDemo(run: DeckRun, { finger, label, ripple }: DemoParts): Promise<void> {
  const { parts, item, props, labels } = run
  const layer = parts.layer.current
  const stage = layer?.parentElement
  const root = parts.root.current
  // Leaves without a trace when an element is missing, the card is busy, a box is open, or another
  // demo still has its `stopDemo` registered.
  if (!item || !layer || !stage || !finger || !root || parts.busy || parts.stopDemo || run.state.box) return

  const stopping = new AbortController()
  const isStopped = () => stopping.signal.aborted
  /** At once: the press that ends it counts, and finds the card in its place. */
  const stop = () => {
    // Several paths lead here: the window listeners, `parts.stopDemo` and the `finally` below.
    // Only the first call may act, or a late one would put back a card that the person has since
    // taken hold of.
    if (isStopped()) return
    stopping.abort()
    parts.stopDemo = undefined
    run.patch({ demo: false })
    run.clearSigns()
    restCard(layer)
  }
  parts.stopDemo = stop
  run.patch({ demo: true })
  for (const type of ['pointerdown', 'keydown', 'wheel'] as const) {
    // Capture lets the demo end before the handlers further down see the same press. Aborting the
    // signal removes all three listeners at once.
    window.addEventListener(type, stop, { capture: true, signal: stopping.signal })
  }
  const still = prefersReducedMotion()

  const play = (ms: number, step: (progress: number) => void) =>
    new Promise<void>((resolve) => {
      const startedAt = performance.now()
      const frame = () => {
        // With reduced motion the duration counts as 1 ms, so a move jumps to its end within a
        // frame or so.
        const progress = Math.min(1, (performance.now() - startedAt) / (still ? 1 : ms))
        // Once stopped, nothing more is drawn, but the promise still resolves. Otherwise the
        // awaiting code would hang and never reach its `finally`.
        if (!isStopped()) step(progress)
        if (progress >= 1 || isStopped()) resolve()
        else requestAnimationFrame(frame)
      }
      frame()
    })
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, isStopped() ? 0 : ms))

  const around = root.getBoundingClientRect()
  const box = stage.getBoundingClientRect()
  // Measured from the root's corner, since both rectangles are relative to the window while the
  // finger is placed by `left` and `top`.
  const centre = { x: box.left + box.width / 2 - around.left, y: box.top + box.height / 2 - around.top }
  const { clean } = props
  // Taken from the shorter side: a stage of 300 by 400 gives 102 px, or 36 px when `clean`.
  const reach = Math.min(box.width, box.height) * (clean ? 0.12 : 0.34)
  const point = (x: number, y: number) => Object.assign(finger.style, { left: `${x}px`, top: `${y}px` })
  point(centre.x, centre.y)
  finger.style.opacity = clean ? '0' : '1'

  try {
    // The suggested edge goes first. The set drops its second appearance among the directions, and
    // the filter drops it when there is none.
    const order = [...new Set([run.suggestedEdge, ...DECK_DIRECTIONS])].filter((direction) => direction !== undefined)
    for (const direction of order) {
      const answer = item.answers[direction]
      if (isStopped() || !answer || answer.pressOnly) continue
      if (props.edgeButtons !== 'none' && !isShownOnScreen(layer, parts.edges[direction], direction)) continue
      const vector = DIRECTION_VECTORS[direction]
      // Finger, card and wash all follow the one `share`, so they cannot drift apart.
      const move = (share: number, stamp: number) => {
        const [dx, dy] = [vector.x * reach * share, vector.y * reach * share]
        point(centre.x + dx, centre.y + dy)
        dragCard(layer, dx, dy)
        parts.wash.current?.show(answer, direction, share * stamp)
      }
      finger.dataset.down = ''
      await play(clean ? 380 : 620, (progress) => {
        move(eased(progress), clean ? 0.6 : 1.05)
        lightEdge(parts.edges, !clean && progress > 0.8 ? direction : null)
      })
      await pause(clean ? 520 : 420)
      // The way back runs evenly from share 1 to 0, without easing.
      await play(clean ? 260 : 240, (progress) => move(1 - progress, clean ? 0.6 : 1))
      delete finger.dataset.down
      // When stopped, `stop` has already cleared the signs and rested the card, and doing so again
      // could disturb the person's own drag.
      if (isStopped()) break
      run.clearSigns()
      restCard(layer)
      await pause(140)
    }

    const word = layer.querySelector<HTMLElement>(
      '[data-sd-teach] [data-sd-t], [data-sd-part] [data-sd-t], [data-sd-t]',
    )
    if (!isStopped() && word && label && props.editParts !== false && !clean) {
      const target = word.getBoundingClientRect()
      const at = { x: target.left + target.width / 2 - around.left, y: target.top + target.height / 2 - around.top }
      await play(420, (progress) => {
        const share = eased(progress)
        point(centre.x + (at.x - centre.x) * share, centre.y + (at.y - centre.y) * share)
      })
      label.textContent = hasFinePointer() ? labels.clickHint : labels.holdHint
      Object.assign(label.style, { left: `${at.x}px`, top: `${at.y - 40}px` })
      label.dataset.on = ''
      finger.dataset.down = ''
      word.dataset.sdPress = ''
      if (ripple && !still) {
        Object.assign(ripple.style, { left: `${at.x}px`, top: `${at.y}px` })
        ripple.animate(
          [
            { opacity: 1, transform: 'scale(.6)' },
            { opacity: 0, transform: 'scale(1.9)' },
          ],
          { duration: 900, iterations: 2 },
        )
      }
      await pause(1700)
      delete word.dataset.sdPress
    }
  } finally {
    // Ends a demo that ran to its close or threw. After a press it does nothing.
    stop()
    delete finger.dataset.down
    delete label?.dataset.on
    finger.style.opacity = '0'
  }
}
