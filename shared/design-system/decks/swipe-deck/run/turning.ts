// Turns a card over, and notes that its back was seen.
import { catchCard, restCard } from '@quendal/design-system/deck-hand'
import { cardStepId } from '@quendal/design-system/deck-rules/steps'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import type { SharedRun } from './shared-run'
import type { RunSigns } from './signs'

/** Turns the layer up to its narrow edge, changes what it shows, and turns it on. */
function turnOver(layer: HTMLElement, toBack: boolean, show: () => void, onShown: () => void): void {
  catchCard(layer)
  restCard(layer)
  layer.setAttribute('data-sd-turning', '')
  // Both halves rotate the same way. To the back, the layer goes from 0 to -90 degrees, jumps to
  // 90 while it stands on edge and cannot be seen, then runs on through -6 to 0.
  const away = toBack ? -90 : 90
  const at = (degrees: number, z: number, scale: number, offset?: number) => ({
    transform: `perspective(1400px) rotateY(${degrees}deg) translateZ(${z}px) scale(${scale})`,
    ...(offset !== undefined && { offset }),
  })
  // A cancelled animation rejects its finished promise. Catching that lets the next step still
  // run, so the new side is shown and busy is cleared.
  const half = (frames: Keyframe[], duration: number, easing: string) =>
    layer.animate(frames, { duration, easing }).finished.catch(() => undefined)
  void half([at(0, 0, 1), at(away, 60, 1.04)], 230, 'cubic-bezier(0.45, 0, 0.75, 0.3)').then(() => {
    show()
    // Waits a frame so that the new side can be drawn before the second half starts. The turn
    // stops being busy here, before that half has played out.
    requestAnimationFrame(() => {
      onShown()
      const frames = [at(-away, 60, 1.04), at(toBack ? -6 : 6, 8, 1.005, 0.72), at(0, 0, 1)]
      void half(frames, 380, 'cubic-bezier(0.2, 0.7, 0.3, 1)').then(() => layer.removeAttribute('data-sd-turning'))
    })
  })
}

export function runTurning({ parts, latest, patch }: SharedRun, { say }: RunSigns) {
  function turn(): void {
    const { item, side, state, props } = latest.current
    if (!item || !side || parts.busy || parts.stopDemo || state.box) return
    const back = side === 'front'
    // The reveal time of a card that stays turned is kept, so turning it to and fro does not
    // overwrite the first measure. The time is taken before the animation, which therefore does
    // not count.
    const kept = state.turned?.id === item.id ? state.turned.revealMs : undefined
    const since = performance.now() - (parts.firstShownAt.get(item.id) ?? performance.now())
    const show = () => {
      if (back) parts.seenBacks.add(item.id)
      patch({
        turned: { id: item.id, back, revealMs: kept ?? (back ? Math.round(since) : undefined) },
        touched: cardStepId(item.id),
        hint: null,
      })
      say(back ? props.labels.revealed : props.labels.frontShown)
    }
    const layer = parts.layer.current
    if (!layer?.animate || prefersReducedMotion()) {
      show()
      return
    }
    parts.busy = true
    turnOver(layer, back, show, () => {
      parts.busy = false
    })
  }

  return { turn }
}

export type RunTurning = ReturnType<typeof runTurning>
