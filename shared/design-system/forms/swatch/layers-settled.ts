/*
 * Puts off opening a layer until menus that are closing have gone and the page takes the mouse
 * again. layersNow takes a snapshot of the page, waitForLayersToSettle repeats it frame by frame
 * until it has an answer, and afterLayersSettle opens in each case, with a warning if time ran
 * out.
 */
import { POPPER_WRAPPER } from '@quendal/design-system/layers/outside-presses'

const LAYER = '[role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"]'
/**
 * Whatever sits in a popper wrapper counts as passing too, even if its role is dialog.
 */
const FLOATING = `[role="menu"], [role="listbox"], ${POPPER_WRAPPER} *`

/**
 * About half a second at 60 frames a second; a faster screen uses them up before the time limit.
 */
const MOST_FRAMES = 30
const MOST_MS = 500

const isFading = (layer: Element): boolean =>
  layer.getAnimations().some(({ pending, playState }) => pending || playState === 'running')

function layersNow(): { transient: boolean; persistent: boolean; free: boolean } {
  // Layers hidden from assistive technology, such as those behind a modal one, have no say.
  const layers = [...document.querySelectorAll<HTMLElement>(LAYER)].filter(
    (layer) => !layer.closest('[aria-hidden=true]'),
  )
  const isOpen = (layer: HTMLElement) => layer.dataset.state === 'open'
  return {
    transient: layers.some(
      (layer) => layer.matches(FLOATING) && (isOpen(layer) || (layer.dataset.state === 'closed' && isFading(layer))),
    ),
    persistent: layers.some((layer) => !layer.matches(FLOATING) && isOpen(layer)),
    free: getComputedStyle(document.body).pointerEvents !== 'none',
  }
}

export type Settled = 'clear' | 'nested' | 'timed-out'

/**
 * Waits until closing menus have given the page back. A dialog that opened before would have them take the keyboard
 * and the mouse out of it.
 */
async function waitForLayersToSettle(): Promise<Settled> {
  // On a server there is no page to wait for.
  if (typeof document === 'undefined') return 'clear'
  const first = layersNow()
  if (!first.transient && !first.persistent && first.free) return 'clear'
  const { promise, resolve } = Promise.withResolvers<Settled>()
  // A page that is out of sight draws no frames.
  const timer = setTimeout(resolve, MOST_MS, 'timed-out')
  let [frames, freeFrames] = [0, 0]
  let frame = requestAnimationFrame(function look() {
    const { transient, persistent, free } = layersNow()
    // Two free frames in a row are needed, so a single one between two layers does not count.
    freeFrames = !transient && free ? freeFrames + 1 : 0
    // An open dialog may keep the page locked for as long as it stands, so waiting for a free page
    // could not end.
    if (!transient && persistent) resolve('nested')
    else if (freeFrames === 2) resolve('clear')
    else if (++frames > MOST_FRAMES) resolve('timed-out')
    else frame = requestAnimationFrame(look)
  })
  const settled = await promise
  clearTimeout(timer)
  cancelAnimationFrame(frame)
  return settled
}

export async function afterLayersSettle<Result>(open: () => Result): Promise<Awaited<Result>> {
  if ((await waitForLayersToSettle()) === 'timed-out') {
    console.warn(
      '[modal-layers] a closing layer never released the screen within ~500ms; opening the next layer anyway. If the page feels unresponsive afterwards, reload — and report it: two modal layers are fighting over the body pointer lock.',
    )
  }
  return await open()
}
