import type { BridgeMethod } from '../port/bridge-world'
import type { Boxed, ToBridge } from '../wire/bridge'

export interface ToHiddenWorld {
  readonly channel: string
  readonly args: readonly Boxed[]
  readonly ask: string
}

export type ToPageWorld = ToBridge | { readonly expose: string; readonly methods: Record<string, BridgeMethod> }

type Side = 'hidden' | 'page'

/**
 * Joins the two worlds of one document, which share nothing but the DOM: they pass events on an element that is in no
 * tree. They agree on it before the page's first script runs.
 */
export function linkWorlds<Out, In>(side: Side, receive: (message: In) => void): (message: Out) => void {
  const other: Side = side === 'page' ? 'hidden' : 'page'
  // Taken now: the page's scripts may replace any of these later.
  const { CustomEvent } = window
  const { parse, stringify } = JSON
  const { apply } = Reflect
  const readDetail = Object.getOwnPropertyDescriptor(CustomEvent.prototype, 'detail')?.get as () => string
  const waiting: Out[] = []
  let dispatch: ((event: Event) => void) | undefined

  function send(message: Out): void {
    if (dispatch) dispatch(new CustomEvent(other, { detail: stringify(message) }))
    else waiting.push(message)
  }

  const listenOn = (link: EventTarget) =>
    link.addEventListener(side, (event) => receive(parse(apply(readDetail, event, []))))

  function sendOn(link: EventTarget): void {
    dispatch = link.dispatchEvent.bind(link)
    for (const message of waiting.splice(0)) send(message)
  }

  const offered = document.createElement('span')
  listenOn(offered)
  const unheard = dispatchEvent(new MouseEvent(`orvek-${other}`, { relatedTarget: offered, cancelable: true }))
  if (!unheard) {
    sendOn(offered)
    return send
  }
  const take = (event: Event) => {
    const link = (event as MouseEvent).relatedTarget
    if (!link) return
    event.preventDefault()
    listenOn(link)
    sendOn(link)
  }
  addEventListener(`orvek-${side}`, take, { once: true })
  return send
}
