import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { isKeyboardFocus, isTouchHost } from '@quendal/design-system/input-mode'
import type { PointerEvent } from 'react'

interface HoverOwner {
  readonly openDelay: number
  readonly closeDelay: number
  wish(open: boolean): void
}

/** Turns what pointer and keyboard do on a trigger and its card into wishes to open and to close. */
export class HoverIntent {
  trigger: HTMLElement | null = null
  card: HTMLElement | null = null
  #timer: number | undefined
  #pointerInside = false
  #keyboardInCard = false
  #handingBack = false
  /** It then stays until it is closed outright: a finger that is lifted has not left. */
  #openedByTap = false
  #latestOver: Event | undefined

  constructor(private readonly owner: () => HoverOwner) {}

  readonly callOff = (): void => window.clearTimeout(this.#timer)

  enterTrigger(event: PointerEvent): void {
    if (event.pointerType === 'touch' || isTouchHost()) return
    this.#pointerInside = true
    this.#wishAfter(this.owner().openDelay, true)
  }

  tapTrigger(): void {
    this.#openedByTap = true
    this.callOff()
    this.owner().wish(true)
  }

  /** Also told of the menus that the card has opened, wherever they lie. */
  overCard(event: PointerEvent): void {
    this.#latestOver = event.nativeEvent
    if (event.pointerType === 'touch' || this.#pointerInside) return
    this.#pointerInside = true
    this.callOff()
    this.owner().wish(true)
  }

  leave(event: { pointerType: string }): void {
    if (event.pointerType === 'touch') return
    this.#pointerInside = false
    this.#closeWhenLeft()
  }

  /** A menu that closed under the pointer never says that the pointer left it; the next thing entered does. */
  readonly overPage = (event: globalThis.PointerEvent): void => {
    const onTrigger = event.target instanceof Node && this.trigger?.contains(event.target)
    if (this.#pointerInside && event !== this.#latestOver && !onTrigger) this.leave(event)
  }

  focusTrigger(): void {
    if (!this.#handingBack && isKeyboardFocus()) this.#wishAfter(this.owner().openDelay, true)
  }

  focusCard(): void {
    this.#keyboardInCard = isKeyboardFocus()
    if (this.#keyboardInCard) this.callOff()
  }

  blur(): void {
    this.#keyboardInCard = false
    this.#closeWhenLeft()
  }

  /** Puts the keyboard on the trigger without that asking for the card. */
  handBack(): void {
    this.#handingBack = true
    focusInPlace(this.trigger)
    this.#handingBack = false
    this.callOff()
  }

  cardClosed(): void {
    if (this.#keyboardInCard && !focusedElement()) this.handBack()
    this.#keyboardInCard = false
    this.#openedByTap = false
    this.#pointerInside &&= this.trigger?.matches(':hover') ?? false
  }

  #closeWhenLeft(): void {
    if (this.#openedByTap || this.#pointerInside || this.#keyboardInCard) return
    this.#wishAfter(this.owner().closeDelay, false)
  }

  #wishAfter(delayMs: number, open: boolean): void {
    this.callOff()
    this.#timer = window.setTimeout(() => (open || !this.#holdsSelection()) && this.owner().wish(open), delayMs)
  }

  /** Text that was selected in the card is about to be copied. */
  #holdsSelection(): boolean {
    const selection = document.getSelection()
    return selection?.isCollapsed === false && this.card?.contains(selection.anchorNode) === true
  }
}
